/*
 * Steps the effects by hand, without a renderer, and reads the results from instance counts,
 * visibility flags and vertex buffers. Most tests follow one pattern: set the level, emit, update
 * for a number of fixed steps, then compare. The particle level and the skid quality belong to
 * their modules and not to an effect, so they are reset before each test. The last test runs the
 * effects together and measures what they allocate.
 */
import { Matrix4, PerspectiveCamera, Vector3 } from 'three';
import { beforeEach, describe, expect, test } from 'vitest';
import { objectsPerCall } from '../../../tests/support/allocations';
import { SpeedFx } from './air/SpeedFx';
import { applyParticles, PARK_Y, type ParticleLevel } from './particles';
import { CrashDebris } from './smoke/CrashDebris';
import { SkiddingWheel, SkidMarks, setSkidQuality } from './smoke/SkidMarks';
import { SparkEmitter } from './sparks/SparkEmitter';
import { StrikeSparks } from './sparks/StrikeSparks';

const DT = 1 / 60;
const camera = new PerspectiveCamera();

/**
 * `particlesAuto` must be off here, or `applyParticles` would replace the asked level with one
 * derived from the quality.
 */
const setLevel = (particles: ParticleLevel) => applyParticles({ particles, particlesAuto: false, quality: 'high' });

function repeat(times: number, work: () => void): void {
  for (let left = times; left > 0; left--) work();
}

// Without this, a test that ends at 'low' or 'off' would change the counts in the next one.
beforeEach(() => {
  setLevel('high');
  setSkidQuality('full');
});

describe('sparks', () => {
  // At 'low' the factor is 0.3: 70 become 21, and a single spark rounds to 0 but is raised to 1.
  // At 'high', 500 are cut to the 160 slots of the pool.
  test.each([
    ['high', 70, 70],
    ['low', 70, 21],
    ['low', 1, 1],
    ['high', 500, 160],
  ] as const)('at level %s, %i asked for are %i, and all end parked', (level, asked, alive) => {
    setLevel(level);
    const sparks = new SparkEmitter(160);
    sparks.emit(0, 0.7, 0, asked, 7);
    sparks.update(DT, 50);
    expect([sparks.alive, sparks.points.visible]).toEqual([alive, true]);

    // One second outlasts the sparks. Every third number from index 1 is a height, and the set
    // holds a single value only if all slots are parked, including those that were never used.
    repeat(60, () => sparks.update(DT, 50));
    const heights = sparks.points.geometry.getAttribute('position').array.filter((_, at) => at % 3 === 1);
    expect([new Set(heights), sparks.points.visible]).toEqual([new Set([PARK_Y]), false]);
  });

  // A pause is an update with a `dt` of 0. The buffer is copied first because it is rewritten in
  // place, so comparing it with itself would prove nothing.
  test('struck sparks stand in a pause, stay above the road, and are gone after clear', () => {
    const sparks = new StrikeSparks();
    const heads = sparks.heads.geometry.getAttribute('position');
    sparks.emit(0, 0.03, 0, 20, 0.5);
    repeat(8, () => sparks.update(DT, 40, 1));
    const before = heads.array.slice();
    sparks.update(0, 40, 1);
    expect(heads.array).toEqual(before);
    for (let spark = 0; spark < 20; spark++) expect(heads.getY(spark)).toBeGreaterThan(0.019);

    sparks.clear();
    expect([sparks.count, sparks.lines.visible, sparks.heads.visible]).toEqual([0, false, false]);
  });
});

// The pieces are counted after one second, and sleep is checked after 200 further steps. The last
// comparison also fixes the number of the group's children at three.
test('a crash throws pieces by its power, smokes, and then sleeps', () => {
  const debris = new CrashDebris();
  debris.burst(0, 0.8, -1, 12, 1, 0xff0000);
  repeat(60, () => debris.update(DT, 10, camera));
  expect(debris.glass.mesh.count + debris.bits.mesh.count).toBe(84);
  expect(debris.smoke.mesh.count).toBeGreaterThan(0);

  repeat(200, () => debris.update(DT, 10, camera));
  expect([debris.alive, ...debris.group.children.map(({ visible }) => visible)]).toEqual([false, false, false, false]);
});

describe('skid marks', () => {
  let wheel: SkiddingWheel;

  beforeEach(() => {
    wheel = new SkiddingWheel();
  });

  // Each step emits first and then moves the road by `speed` / 60 metres: 1 m at 60, 0.5 m at 30
  // and 0.1 m at 6.
  function slide(skid: SkidMarks, steps: number, speed: number): void {
    repeat(steps, () => {
      skid.emit(wheel, { x: 1, z: 1.4, smoke: 1, mark: 1 }, DT, speed);
      skid.update(DT, speed, camera);
    });
  }

  test('join up from the tyre backwards, and end 40 m behind the car', () => {
    const skid = new SkidMarks();
    const { mesh } = skid.marks;
    slide(skid, 90, 60);
    const centres = Array.from({ length: mesh.count }, (_, mark) => {
      return new Vector3().setFromMatrixPosition(mesh.getMatrixAt(mark, new Matrix4())).z;
    }).sort((a, b) => a - b);
    // 90 m of sliding leave only 39 marks, 1 m apart: the last centre is at 1.9 + 38 = 39.9, and
    // another would lie past 40 m.
    expect(centres).toHaveLength(39);
    for (const [nth, z] of centres.entries()) expect(z).toBeCloseTo(1.9 + nth, 3);
  });

  // The first emission only sets a starting point. At 0.1 m a step, the fourth is 0.3 m from it
  // and the fifth 0.4 m, which passes 35 cm. After the break, one emission is again just a start,
  // so the count stays at 1.
  test('wait for 35 cm of road, and do not bridge a break', () => {
    const skid = new SkidMarks();
    slide(skid, 4, 6);
    expect(skid.marks.mesh.count).toBe(0);
    slide(skid, 1, 6);
    expect(skid.marks.mesh.count).toBe(1);
    skid.breakTrails();
    slide(skid, 1, 60);
    expect(skid.marks.mesh.count).toBe(1);
  });

  // The quality is set after `SkidMarks` is built, so it has to act on an existing object.
  test.each([
    ['full', 22],
    ['low', 10],
    ['off', 0],
  ] as const)('at quality %s, 40 steps make %i puffs', (quality, puffs) => {
    const skid = new SkidMarks();
    setSkidQuality(quality);
    slide(skid, 40, 30);
    expect([skid.smoke.mesh.count, skid.alive]).toEqual([puffs, puffs > 0]);
  });
});

describe('speed streaks', () => {
  // A hidden mesh counts as 0, whatever colours its buffer still holds.
  function brightest(fx: SpeedFx): number {
    return fx.streakMesh.visible ? Math.max(...fx.streakMesh.geometry.getAttribute('color').array) : 0;
  }

  test.each([
    { speed: 27, boost: 0, rain: 0, level: 0 },
    { speed: 70, boost: 0, rain: 0, level: 0.5 },
    { speed: 70, boost: 1, rain: 0, level: 0.9 },
    { speed: 70, boost: 0, rain: 1, level: 0.15 },
  ])('at $speed m/s, boost $boost and rain $rain they reach $level', ({ speed, boost, rain, level }) => {
    const fx = new SpeedFx(200, 10);
    fx.update(DT, speed, boost, rain);
    expect(brightest(fx)).toBeCloseTo(level);
  });

  test('darkness trades the light for smears, drawn with the material that was warmed', () => {
    const fx = new SpeedFx(10, 10);
    const { material } = fx.darkSample();
    const shownAt = (dark: number) => {
      fx.setDark(dark);
      fx.update(DT, 70, 0);
      return [fx.streakMesh.visible, fx.darkMesh?.visible];
    };
    // The three darkness values run in order on one `fx`, so each state follows from the one
    // before; halfway, both meshes show.
    expect([0, 0.5, 1].map(shownAt)).toEqual([
      [true, false],
      [true, true],
      [false, true],
    ]);
    expect(fx.darkMesh?.material).toBe(material);
  });
});

test('no effect allocates while it runs', async () => {
  const [fx, sparks, strikes] = [new SpeedFx(90, 140), new SparkEmitter(160), new StrikeSparks()];
  const [debris, skid] = [new CrashDebris(), new SkidMarks()];
  const wheel = new SkiddingWheel();
  const tyre = { x: 1, z: 1.4, smoke: 1, mark: 1 };
  // Everything is built before the measured step, even the `tyre` record, so that the test itself
  // adds no objects. A burst every 100 steps keeps the debris busy.
  const made = await objectsPerCall((step) => {
    if (step % 100 === 0) debris.burst(0, 0.8, -1, 9, 1, 0xff0000);
    sparks.emit(0, 0.5, 0, 2, 3);
    strikes.emit(0, 0.1, 0, 2, 3);
    skid.emit(wheel, tyre, DT, 50);
    fx.update(DT, 70, 1);
    sparks.update(DT, 50);
    strikes.update(DT, 50, 1);
    debris.update(DT, 50, camera);
    skid.update(DT, 50, camera);
  });
  // Half an object per call means that a single allocation in each step already fails.
  expect(made).toBeLessThan(0.5);
});
