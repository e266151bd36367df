/*
 * Checks the route generator in two ways. Generated routes from fixed seeds are compared with
 * stored fingerprints and tested for continuity, grid positions, names and signs. The lookups are
 * then tested on short roads laid by hand, where each expected value can be worked out from the
 * segment lengths. The helpers build these two kinds of route, and the tutorial test stands
 * between them because it changes a generated road in place.
 */
import { describe, expect, test } from 'vitest';
import { fnv1a } from '@/base/hashes';
import { seededRandom } from '@/base/seededGenerators';
import type { RouteSegment } from '@/track/routeModel';
import { RouteGenerator, type RouteOptions } from './RouteGenerator';
import { scriptTunnel } from './tutorialHighway';

const FAR_M = 60_000;

/**
 * Asks for the road in steps of the given length. The last call brings each step size to the same
 * final distance, so the results can be compared.
 */
function routeOf(options: RouteOptions, stepM = FAR_M): RouteGenerator {
  const route = new RouteGenerator(options);
  for (let d = 0; d < FAR_M; d += stepM) route.ensure(d);
  route.ensure(FAR_M);
  return route;
}

/**
 * Hashes the JSON text of the listed records, so order and exact number values count. Highways are
 * reduced to name, start and end; a change to their other fields does not show here.
 */
function fingerprint({ segments, highways, blitzes, overpasses, rains, squeezes, curveSigns }: RouteGenerator): number {
  const names = highways.map(({ name, start, end }) => [name, start, end]);
  return fnv1a(JSON.stringify([segments, names, blitzes, overpasses, rains, squeezes, curveSigns]));
}

/** A route of hand-laid segments, each given by its length in metres. */
function laidRoute(...zones: (Partial<RouteSegment> & { length: number })[]): RouteGenerator {
  const route = new RouteGenerator({ seed: 1 });
  // The constructor has already generated road, so its segments are dropped and the cursor is set
  // back. Other records, such as highways and rains, stay as generated, and a test that depends on
  // them must replace them.
  route.segments.length = 0;
  route.cursor = 0;
  for (const { length, ...zone } of zones) {
    const start = route.cursor;
    // The cursor has to end where the last segment does, because the width lookup after a fork
    // compares against it.
    route.cursor += length;
    const flat = { curve: 0, hill: 0, hillPeriod: 700, shoulder: 1.4, label: '', highway: 0 };
    // The zone is spread last, so its fields replace the flat defaults.
    route.segments.push({ type: 'open', start, end: route.cursor, ...flat, ...zone });
  }
  return route;
}

describe('a seeded route', () => {
  // Players in one race build the road apart. If one of these changes, old and new clients drive different roads.
  test.each([
    [{ seed: 1 }, 3320815159],
    [{ seed: 0 }, 3158825459],
    [{ seed: 20261226, solo: true }, 1135992043],
    [{ seed: 2147483646 }, 1285978554],
  ])('%o is always the same road, in whatever steps it is asked for', (options, golden) => {
    for (const stepM of [FAR_M, 7001, 37]) expect(fingerprint(routeOf(options, stepM))).toBe(golden);
  });

  test('opens with the draws for hill period, side, curve, hill and shoulder, in that order', () => {
    // Six numbers from a fresh generator with the same seed stand for the route's first six draws.
    // An extra draw or a changed order in the generator breaks the expectations below.
    const [period, side, straight, curve, hill, wide] = Array.from({ length: 6 }, seededRandom(1));
    const opening = new RouteGenerator({ seed: 1 }).segments[0];
    expect(straight).toBeGreaterThan(0.35);
    expect(opening).toMatchObject({ type: 'open', start: 0, end: 480, shoulder: wide < 0.35 ? 3.2 : 1.4 });
    expect(opening.hillPeriod).toBeCloseTo(500 + 400 * period, 9);
    // Curve is one over the radius, so the draw runs from a 900 m bend to a 330 m one. A side draw
    // below 0.5 makes it negative.
    expect(opening.curve).toBeCloseTo((side < 0.5 ? -1 : 1) * (1 / 900 + curve * (1 / 330 - 1 / 900)), 12);
    expect(opening.hill).toBeCloseTo(0.00008 + 0.00014 * hill, 12);
  });

  test.each([1, 2, 3, 99])('seed %i has no gap, no kink and nothing off its grid', (seed) => {
    const route = routeOf({ seed });
    route.segments.slice(1).forEach((seg, i) => {
      // The slice starts at the second segment, so index i in the full list is the one before it.
      const before = route.segments[i];
      expect([seg.start, seg.end % 48]).toEqual([before.end, 0]);
      // At its start a segment still has the curvature of the one before; the blend then takes 180
      // m, after which the next line expects the full curve.
      expect(route.curvatureAt(seg.start)).toBeCloseTo(route.curvatureAt(seg.start - 0.001), 7);
      expect(route.curvatureAt(seg.start + 180)).toBeCloseTo(seg.curve, 12);
      // The end is sampled 1 mm early because the end itself belongs to the next segment. The fade
      // there is about 7.5e-11, which makes a hill of 0.0002 far smaller than the limit.
      expect(Math.abs(route.hillAt(seg.start)) + Math.abs(route.hillAt(seg.end - 0.001))).toBeLessThan(1e-12);
    });
    // A remainder of 24 is the middle of a 48 m chunk.
    for (const d of [...route.blitzes, ...route.overpasses]) expect(d % 48).toBe(24);
    for (const d of route.blitzes) expect(['open', 'city', 'beach']).toContain(route.segmentAt(d).type);
    expect(route.blitzes[0]).toBeGreaterThan(2500);
  });

  test('ends each highway in an interchange to the next, whose name counts the laps of its theme', () => {
    const route = routeOf({ seed: 5 });
    const { end } = route.highways[0];
    // The interchange fills the last 576 m, or 12 chunks. The 480 m before it carry the announcing
    // label.
    expect(route.segmentAt(end - 1)).toMatchObject({ start: end - 576, label: 'Retorno · Via Litorânea' });
    expect(route.segmentAt(end - 577)).toMatchObject({ start: end - 1056, label: 'Retorno para Via Litorânea' });
    expect(route.highwayAt(end).index).toBe(1);
    expect(route.highways[6].name).toBe('Expressa Central II');
    const solo = routeOf({ seed: 5, solo: true }).highways.map(({ name }) => name);
    // The numeral counts earlier uses of the same theme, not rounds of the list. In the solo order
    // one theme comes round more often, so it reaches III while others are at II.
    expect(solo.slice(4, 9)).toEqual([
      'Rodovia Aurora II',
      'Via Litorânea II',
      'Rodovia da Serra II',
      'Expressa Central II',
      'Rodovia da Serra III',
    ]);
  });

  test('has curve and shoulder signs only with biomes on, on the outside of the curve', () => {
    expect(routeOf({ seed: 1 })).toMatchObject({ curveSigns: [], squeezes: [] });
    const route = routeOf({ seed: 1, biomes: true });
    // The product is above zero only if both lists have entries. Without this the loops below
    // could pass without checking anything.
    expect(route.curveSigns.length * route.squeezes.length).toBeGreaterThan(0);
    for (const { d, side } of route.curveSigns) expect(side).toBe(-Math.sign(route.segmentAt(d).curve));
    for (const { d, side } of route.squeezes) {
      // Samples just short of the end of the chunk, since at 48 m the lookup would move on to the
      // next one.
      expect(route.shoulderAt(d + 47.99, side)).toBeLessThan(route.shoulderAt(d, side));
    }
  });
});

test('only the tutorial’s first highway can be given a tunnel, wherever it is still open', () => {
  // A seed overrides the tutorial option, so this route refuses the tunnel.
  expect(scriptTunnel(new RouteGenerator({ seed: 1, tutorial: true }), 0)).toBe(-1);
  const route = new RouteGenerator({ tutorial: true });
  // The calls run in order and each one changes the route. The first tunnel takes 2160 to 2880, so
  // the request at 2100 is moved to 2880, and 40,000 is past the first highway.
  expect([scriptTunnel(route, 2000), scriptTunnel(route, 2100), scriptTunnel(route, 40_000)]).toEqual([2160, 2880, -1]);
  expect(route.segmentAt(2879)).toMatchObject({ type: 'tunnel', start: 2160, end: 2880, label: 'Túnel da Fuga' });
});

describe('lookups', () => {
  test('a wide shoulder tapers over its last two chunks, except between walls', () => {
    const route = laidRoute(
      { length: 480, shoulder: 3.2 },
      { length: 480, type: 'city', shoulder: 1 },
      { length: 480, shoulder: 0.6 },
    );
    // The taper covers the 96 m before 480, so 432 is halfway between 3.2 and 1, which is 2.1. The
    // city segment keeps its width up to the end although a narrower one follows.
    expect([384, 432, 480, 959].map((d) => route.shoulderAt(d, 1))).toEqual([3.2, 2.1, 1, 1]);
    // The taper starts at 384 and counts 2 m early: 383 is in it, 380 is not.
    expect([380, 383, 950].map((d) => route.inTaper(d))).toEqual([false, true, false]);
    expect(route.taperChunk(route.segments[0], 336)).toBeNull();
    expect(route.taperChunk(route.segments[0], 432)).toEqual([expect.closeTo(2.1), expect.closeTo(1)]);
  });

  test('a fork holds its width, then gives it back; a profile is followed side by side', () => {
    const route = laidRoute({ length: 960 }, { length: 96, type: 'biome', prof: [1, 2, 3, 2, 3, 0] });
    route.forkHolds.push({ from: 96, to: 288, sh: 3.4 });
    // The hold of 3.4 lasts until 288 and is given back over 96 m, so 336 is halfway to 1.4, at
    // 2.4.
    expect([95, 96, 336, 384].map((d) => route.shoulderAt(d, 1))).toEqual([1.4, 3.4, 2.4, 1.4]);
    expect([487, 488].map((d) => route.inFork(d))).toEqual([true, false]);
    // The profile lists left and right widths at each chunk boundary. At 984, halfway through the
    // first chunk, the left goes from 1 to 3 and gives 2; at 1032 the right goes from 2 to 0 and
    // gives 1.
    expect([route.shoulderAt(984, -1), route.shoulderAt(1032, 1)]).toEqual([2, 1]);
  });

  test('announces the next zone within 1,400 m, but not the pass that the car is in', () => {
    const route = laidRoute(
      { length: 1440 },
      { length: 96, type: 'biome', tg: 0, label: 'Serra' },
      { length: 96, type: 'biome', tg: 0, label: 'Serra' },
      { length: 96, type: 'city', label: 'Centro' },
    );
    expect(route.upcoming(0)).toBeNull();
    // Exactly 1,400 m still counts, while the 1,440 m from the start do not.
    expect(route.upcoming(40)).toEqual({ label: 'Serra', distance: 1400, kind: 'biome' });
    // The car is in the first piece of the pass; the second has the same pass number and is
    // skipped.
    expect(route.upcoming(1450)?.label).toBe('Centro');
  });

  test('weather fades in and out and is never negative', () => {
    const route = laidRoute({ length: 9600, type: 'biome', biome: 'neve', piece: 'curva', sign: 1 });
    // Replaces all generated rain, so that only the stretch given here can answer.
    route.rains.splice(0, Number.POSITIVE_INFINITY, [1000, 2000]);
    route.drizzles.push([3000, 4000]);
    route.neves.push([5000, 6000]);
    // Rain reaches full strength 200 m inside a stretch, so 1100 gives 0.5. The middle of the
    // drizzle gives its full share, 0.32.
    expect([999.5, 1100, 1500, 2500, 3500].map((d) => route.rainAt(d))).toEqual([0, 0.5, 1, 0, 0.32]);
    // Snow begins 300 m ahead of its stretch and takes 450 m to build up, so 4925 is halfway.
    expect([4700, 4925, 5150].map((d) => route.neveAt(d))).toEqual([0, 0.5, 1]);
    // The wall is 8.5 m on the side that matches the piece's sign and 6 m on the other. At 5110 it
    // is 110 m into a 220 m fade, which halves 6 to 3.
    expect([route.snowWallAt(5500, 1), route.snowWallAt(5110, -1), route.snowWallAt(4990, 1)]).toEqual([8.5, 3, 0]);
  });
});
