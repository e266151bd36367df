/** Toy traffic, and police cars on holiday, in a temper or on parade: other paint for the cars of the road. */
import { Color, type Mesh, MeshStandardMaterial } from 'three';
import { once } from '@/base/loading/once';
import { applyTrafficShade } from '@/cars/traffic/fogThinning';
import type { TrafficCar } from '@/cars/traffic/trafficCars';
import { dressMesh, undressMesh } from '@/traffic/looks/meshOverrides';
import type { LiveModId } from '../liveRecords';
import type { LiveGame } from './LiveGame';

type Palette = () => readonly MeshStandardMaterial[];

/** Each colour glows a little by itself, so that the cars stay easy to see at night. */
function palette(colors: readonly string[], roughness: number, metalness: number, glow: number): Palette {
  return once(() =>
    colors.map(
      (color) =>
        new MeshStandardMaterial({ color, roughness, metalness, emissive: new Color(color).multiplyScalar(glow) }),
    ),
  );
}

const toyPaints = palette(['#ff4fa3', '#2fd3ff', '#ffd23a', '#6dff7a', '#b47bff', '#ff8a3d'], 0.35, 0.05, 0.18);
const vacationPaints = palette(['#ff7ab8', '#34e0c8', '#ffe066'], 0.4, 0, 0.12);
const paradePaints = palette(['#f3c552', '#1fd17a', '#ff4fa3', '#8a4dff'], 0.25, 0.55, 0.28);
const turboPaint = once(() => [
  new MeshStandardMaterial({
    color: '#141018',
    roughness: 0.3,
    metalness: 0.6,
    emissive: new Color('#ff5a10').multiplyScalar(0.55),
  }),
]);

export class Repaint {
  /** The meshes that wear live paint. */
  readonly painted = new Set<Mesh>();
  /** A car keeps its place in every palette. */
  private readonly places = new WeakMap<TrafficCar, number>();

  placeOf(car: TrafficCar, count: number): number {
    const place = this.places.get(car) ?? count;
    if (place === count) this.places.set(car, place);
    return place;
  }
}

function policePalette(on: ReadonlySet<LiveModId>): Palette | null {
  if (on.has('police_parade')) return paradePaints;
  if (on.has('police_vacation')) return vacationPaints;
  return on.has('police_turbo') ? turboPaint : null;
}

export function updatePaint(live: LiveGame): void {
  const { repaint, onSet, game } = live;
  const police = policePalette(onSet);
  const others = onSet.has('toy_traffic') ? toyPaints : null;
  if (!police && !others) {
    if (repaint.painted.size > 0) restorePaint(live);
    return;
  }
  const cars = game.traffic.cars;
  for (let i = 0; i < cars.length; i++) {
    const { build } = cars[i];
    const paints = build.siren ? police : others;
    if (paints) paintCar(repaint, build, paints(), i + 1);
    else if (repaint.painted.has(build.paintMeshes[0])) unpaintCar(repaint, build);
  }
}

function paintCar(repaint: Repaint, build: TrafficCar, paints: readonly MeshStandardMaterial[], count: number): void {
  const paint = paints[repaint.placeOf(build, count) % paints.length];
  const isNew = !repaint.painted.has(build.paintMeshes[0]);
  for (const mesh of build.paintMeshes) {
    dressMesh(mesh, 'paint', paint);
    repaint.painted.add(mesh);
  }
  // In dense fog, traffic has to be seen from as far as in its own paint.
  if (isNew) applyTrafficShade(build);
}

function unpaintCar({ painted }: Repaint, { paintMeshes }: TrafficCar): void {
  for (const mesh of paintMeshes) {
    undressMesh(mesh, 'paint');
    painted.delete(mesh);
  }
}

export function restorePaint({ repaint: { painted } }: LiveGame): void {
  for (const mesh of painted) undressMesh(mesh, 'paint');
  painted.clear();
}
