/** The hollow that shows when a hood is raised or gone: a tub between the fenders, and the ledges round it. */
import { BufferGeometry, Float32BufferAttribute, type Mesh } from 'three';
import { clamp } from '@/base/maths';
import type { BodyEntry } from '@/cars/body/bodyCache';
import { type SurfaceField, splitByFields } from '@/cars/body/panelSplitter';
import { type BuildContext, surfaceY } from '@/cars/build/buildContext';
import { bumperLines } from '@/cars/catalogue/CarSpec';
import { panelOf } from '@/cars/fittings/shapes/placing';
import { evenly, sharp, sheet, type Vec3 } from '@/cars/fittings/shapes/solids';
import { compactGeometry } from '@/cars/geometry/compactGeometry';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import { mergeStripped } from '@/cars/geometry/shapes/strippedShapes';

export const BAY_DEPTH_M = 0.34;
const BAY = {
  stations: 16,
  overFloorM: 0.24,
  narrowestM: 0.2,
  fromTyreM: 0.05,
  overTyreM: 0.08,
  ledgeDropM: 0.012,
} as const;
const EXTENT = { shortestM: 0.45, stepM: 0.04, steepestDropM: 0.05 } as const;
/** The ledge reaches this far over the tub's rim, so that no slit shows between them. */
const LEDGE = { overlapM: 0.02, detail: 0.05, depth: 2 } as const;

/** The stretch of a hood under which an engine has room. */
export interface BayExtent {
  frontZ: number;
  rearZ: number;
}

interface Station {
  z: number;
  floor: number;
  /** Half-widths at the floor and at the rim. */
  inner: number;
  outer: number;
  /** Where the wall steps out over the wheel. */
  shoulder: number;
}

export interface EngineBay {
  /** Walls, floor and ledges. */
  geo: BufferGeometry;
  /** Floor height and half-width in the middle. */
  floor: number;
  hw: number;
  /** The panels round the bay, to be drawn from behind. */
  under: BufferGeometry | null;
}

/** A bay holds for every look, and goes when its body leaves the cache. */
const bays = new WeakMap<BodyEntry, EngineBay>();

export function bayExtent(build: BuildContext): BayExtent {
  const { spec, measures } = build;
  const rearZ = -measures.cabinFront;
  const lowest = bumperLines(spec).front + 0.01;
  const isHood = (z: number) =>
    z > -spec.length / 2 &&
    surfaceY(build, 0, z) >= lowest &&
    surfaceY(build, 0, z + EXTENT.stepM) - surfaceY(build, 0, z) <= EXTENT.steepestDropM;
  let frontZ = rearZ - EXTENT.shortestM;
  while (isHood(frontZ - EXTENT.stepM) && isHood(frontZ - 3 * EXTENT.stepM)) frontZ -= EXTENT.stepM;
  return { frontZ, rearZ };
}

function stationAt(build: BuildContext, z: number): Station {
  const { spec, measures, entry } = build;
  const top = surfaceY(build, 0, z);
  const floor = Math.min(top - 0.05, Math.max(spec.clearance + BAY.overFloorM, top - BAY_DEPTH_M));
  const besideTyre = measures.halfTrack - measures.tireWidth / 2 - BAY.fromTyreM;
  const inner = clamp(entry.shell.halfWidth(floor, z) - 0.1, BAY.narrowestM, besideTyre);
  const outer = Math.max(inner + 0.02, Math.min(inner + 0.1, entry.shell.halfWidth(top - 0.06, z) - 0.1));
  const overAxle = spec.wheelR ** 2 - (z - measures.frontZ) ** 2;
  const overTyre = overAxle > 0 ? spec.wheelR + Math.sqrt(overAxle) + BAY.overTyreM : floor;
  return { z, floor, inner, outer, shoulder: clamp(overTyre, floor, surfaceY(build, inner, z) - 0.03) };
}

function tubOf(build: BuildContext, stations: readonly Station[]): BufferGeometry {
  const rim = (x: number, z: number): Vec3 => [x, surfaceY(build, x, z) - BAY.ledgeDropM, z];
  const rows = stations.map(({ z, floor, inner, outer, shoulder }) => {
    const right: Vec3[] = [[inner, floor, z], [inner, shoulder, z], rim(outer, z)];
    return sharp([...right.map(([x, y]): Vec3 => [-x, y, z]).reverse(), ...right]);
  });
  const bulkheads = [stations[0], stations[stations.length - 1]].map(({ z, floor, inner, outer }) =>
    sheet(
      evenly(-1, 1, 10).map((share): Vec3[] => [[share * inner, floor, z], rim(share * outer, z)]),
      [0, 0, 1],
    ),
  );
  return joinShapes([sheet(rows, [0, 1, 0]), ...bulkheads]);
}

/** What is left of the hood's own surface round the tub, dropped a little: it meets the fenders exactly. */
function* ledgesOf(hood: Mesh, stations: readonly Station[]): Generator<void, BufferGeometry[]> {
  const [first, last] = [stations[0], stations[stations.length - 1]];
  const opening: SurfaceField = ({ x, z }) => {
    const at = clamp((z - first.z) / (last.z - first.z), 0, 0.999) * BAY.stations;
    const [before, after] = [stations[Math.floor(at)], stations[Math.floor(at) + 1]];
    const outer = before.outer + (after.outer - before.outer) * (at % 1);
    return Math.min(outer - Math.abs(x), z - first.z, last.z - z) - LEDGE.overlapM;
  };
  const parts = yield* splitByFields(
    hood.geometry,
    [{ key: 'opening', field: opening, detail: LEDGE.detail }],
    'ledge',
    LEDGE.depth,
  );
  const ledge = parts.get('ledge');
  return ledge ? [ledge.translate(0, -BAY.ledgeDropM / 2, 0)] : [];
}

/** The triangles of the fenders and the nose that can be seen from inside, past the edge of the hood. */
function* undersideOf(build: BuildContext, { rearZ }: BayExtent): Generator<void, BufferGeometry | null> {
  const corners: number[] = [];
  for (const key of ['body', 'bumperF']) {
    const geometry = panelOf(build, key)?.geometry;
    if (!geometry?.index) continue;
    const { index } = geometry;
    const { position } = geometry.attributes;
    const isNearHood = (vertex: number) => {
      const z = position.getZ(vertex);
      return z < rearZ + 0.2 && position.getY(vertex) > build.measures.profile.topY(-z) - 0.15;
    };
    for (let at = 0; at < index.count; at += 3) {
      if (at % 1500 === 0) yield;
      if (!isNearHood(index.getX(at))) continue;
      for (let corner = at; corner < at + 3; corner++) {
        corners.push(...[0, 1, 2].map((axis) => position.getComponent(index.getX(corner), axis)));
      }
    }
  }
  const skin = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3));
  skin.computeVertexNormals();
  return corners.length > 0 ? yield* compactGeometry(skin) : null;
}

export function* engineBayOf(build: BuildContext, extent: BayExtent): Generator<void, EngineBay> {
  const known = bays.get(build.entry);
  if (known) return known;
  const stations = evenly(extent.frontZ, extent.rearZ, BAY.stations).map((z) => stationAt(build, z));
  const tub = tubOf(build, stations);
  yield;
  const hood = panelOf(build, 'hood');
  const whole = mergeStripped([tub, ...(hood ? yield* ledgesOf(hood, stations) : [])]);
  const { floor, inner } = stations[BAY.stations / 2];
  const bay = {
    geo: (yield* compactGeometry(whole)) ?? whole,
    floor,
    hw: inner,
    under: yield* undersideOf(build, extent),
  };
  bays.set(build.entry, bay);
  return bay;
}
