/*
 * Attaches trails to a test car, steps them in fixed frames of 1/60 s and judges them mostly by
 * what their group would draw. The particle level, the choice of whose trails show and the
 * photosensitivity flag are shared by all trails, so they are set afresh before each test. The
 * last group of tests leaves the trails aside and runs the silhouette's build by itself.
 */
import { BoxGeometry, type BufferGeometry, type Material, Mesh, type Object3D } from 'three';
import { beforeAll, beforeEach, describe, expect, test, vi } from 'vitest';
import { TRAIL_IDS } from '@/cars/cosmetics/trails';
import { applyParticles } from '@/render/effects/particles';
import { a11yState } from '@/shell/a11y/a11yState';
import { objectsPerCall } from '../../../tests/support/allocations';
import { effectCar } from '../../../tests/support/cars/effectCar';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { type GhostSource, ghostSilhouette } from './ghostSilhouette';
import { setTrailShow, TrailFx } from './TrailFx';

const DT = 1 / 60;
const NITRO = { scroll: 60, boosting: true, throttle: true };
/**
 * A scroll of 0 is below the speed from which a trail counts the car as moving, so ribbons record
 * no new points.
 */
const STANDING = { scroll: 0, boosting: false, throttle: false };
const TRAILS = TRAIL_IDS.filter((id) => id !== 'off');

type Drawn = Object3D & { geometry: BufferGeometry; material: Material };

function trailOf(id: string): TrailFx {
  const trail = new TrailFx();
  trail.attach(id, effectCar());
  return trail;
}

/**
 * A part of a frame at the end counts as a whole one.
 */
function run(trail: TrailFx, seconds: number, input = NITRO): void {
  for (let step = 0; step < seconds / DT; step++) trail.update(DT, input);
}

/**
 * Groups have no geometry and drop out. `traverse` also finds hidden objects, which
 * `traverseVisible` skips along with their children.
 */
function drawn({ group }: TrailFx, walk: 'traverse' | 'traverseVisible' = 'traverseVisible'): Drawn[] {
  const objects: Drawn[] = [];
  group[walk]((object) => 'geometry' in object && objects.push(object as Drawn));
  return objects;
}

beforeAll(installCanvas);

beforeEach(() => {
  applyParticles({ particles: 'high', particlesAuto: false, quality: 'high' });
  setTrailShow('all');
  Object.assign(a11yState, { photo: false });
});

test.each(TRAILS)('%s draws under way, dies out at rest, clears, and releases all that it made', (id) => {
  const trail = trailOf(id);
  // Does nothing for a kind whose rule has no `burst`.
  trail.burst(1);
  run(trail, 0.3);
  expect(drawn(trail)).not.toEqual([]);
  for (const { geometry } of drawn(trail))
    expect(geometry.getAttribute('position').array.every(Number.isFinite)).toBe(true);
  run(trail, 3.2, STANDING);
  expect(drawn(trail)).toEqual([]);

  run(trail, 0.3);
  trail.clear();
  expect([drawn(trail), trail.heat]).toEqual([[], 0]);

  // Gathered before `dispose`, which empties the group, and with the hidden objects, since `clear`
  // has just hidden what was drawn. Ghosts share a geometry, so one resource may be listed several
  // times.
  const resources = drawn(trail, 'traverse').flatMap(({ geometry, material }) => [geometry, material]);
  const releases = resources.map((resource) => vi.spyOn(resource, 'dispose'));
  trail.dispose();
  for (const release of releases) expect(release).toHaveBeenCalled();
  expect(trail.group.children).toEqual([]);
});

test('no trail allocates while it runs', async () => {
  const trails = TRAILS.map(trailOf);
  // The calls take the trails in turn, one update each.
  const made = await objectsPerCall((step) => trails[step % trails.length].update(DT, NITRO));
  expect(made).toBeLessThan(0.5);
});

test.each([
  { mode: 'mine', others: false, preview: false, active: 'neon' },
  { mode: 'mine', others: true, preview: false, active: 'off' },
  { mode: 'none', others: false, preview: false, active: 'off' },
  { mode: 'none', others: false, preview: true, active: 'neon' },
] as const)(
  'showing $mode, others $others, preview $preview: $active, even in a pause',
  ({ mode, active, ...flags }) => {
    // The flags come after `attach`, so the trail has already been built under the mode 'all' and
    // the update has to take it down again where it may not show.
    const trail = Object.assign(trailOf('neon'), flags);
    setTrailShow(mode);
    // A step of 0 still settles which trail is built, because `update` does that before it returns
    // early.
    trail.update(0, NITRO);
    expect([trail.active, trail.group.children.length]).toEqual([active, active === 'off' ? 0 : 1]);
  },
);

test('ribbons start behind the rear tyres and stay where the road carries them', () => {
  const trail = trailOf('neon');
  // Longer than the 0.9 s that a point lasts, so the ribbon has reached its full length.
  run(trail, 2);
  const { geometry } = drawn(trail)[0];
  geometry.computeBoundingBox();
  const { min, max } = geometry.boundingBox ?? expect.unreachable();
  expect([min.x, max.x]).toEqual([expect.closeTo(-0.98), expect.closeTo(0.98)]);
  expect(min.z).toBeCloseTo(1.4);
  // In 0.9 s the road carries a point 0.9 × 60 = 54 m. Points are recorded every second frame
  // here, 2 m apart, so the oldest may fall short by almost that much.
  expect(Math.abs(max.z - 1.4 - 0.9 * NITRO.scroll)).toBeLessThan(2.1);
});

test('a graze throws 70 gold streaks and 24 glows', () => {
  const trail = trailOf('goldspark');
  trail.burst(-1);
  trail.update(DT, STANDING);
  // The emitters stand in the order in which the kind added them. Exact counts need a level that
  // drops no particles at random.
  expect(trail.parts?.emitters.map(({ alive }) => alive)).toEqual([70, 24]);
});

test.each(['redbolt', 'storm'])('%s never draws a bolt for a photosensitive player', (id) => {
  const framesWithBolts = (photo: boolean): number => {
    Object.assign(a11yState, { photo });
    const trail = trailOf(id);
    return Array.from({ length: 60 }).filter(() => {
      trail.update(DT, NITRO);
      // Counts on the bolts being the last part that these kinds add to the group.
      return trail.group.children.at(-1)?.visible;
    }).length;
  };
  expect(framesWithBolts(false)).toBeGreaterThan(10);
  expect(framesWithBolts(true)).toBe(0);
});

describe('the silhouette', () => {
  // Runs every step at once, where `GhostPool` spreads them over updates.
  function silhouetteOf(car: GhostSource): BufferGeometry | null {
    const build = ghostSilhouette(car);
    for (;;) {
      const step = build.next();
      if (step.done) return step.value;
    }
  }

  test('welds corners, leaves out the glows, and keeps a mirrored twin of a piece only once', () => {
    const car = effectCar();
    const twin = new Mesh(new BoxGeometry(1.9, 1.2, 4.4).scale(-1, 1, 1).toNonIndexed());
    // Nine numbers make one triangle, changed in place; the slices are copies, so the swap does
    // not overwrite its own input.
    const { array } = twin.geometry.getAttribute('position');
    // Mirroring turned its faces inside out: two corners of each are swapped back.
    for (let at = 0; at < array.length; at += 9)
      array.set([...array.slice(at + 6, at + 9), ...array.slice(at + 3, at + 6)], at + 3);
    // Mirrors the mirrored box back, so that it looks just like the car's own.
    twin.scale.x = -1;
    car.group.add(twin).position.x = 5;

    const silhouette = silhouetteOf(car);
    // A welded box has 8 corners and 12 triangles, hence 36 indices; a twin that was kept would
    // add its own.
    expect([silhouette?.getAttribute('position').count, silhouette?.index?.count]).toEqual([8, 36]);
    expect(silhouette?.boundingSphere?.center.length()).toBeCloseTo(0);
  });

  test('is absent for a car with nothing to show', () => {
    const car = effectCar();
    // The first child is the body; once it is hidden nothing is left to outline.
    car.group.children[0].visible = false;
    expect(silhouetteOf(car)).toBeNull();
  });
});
