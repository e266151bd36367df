/*
 * Grows routes from fixed seeds and checks the finished road, from its exact repeatability to the
 * distances its features keep from each other. Tests on full-length roads go through roadOf, which
 * advances the route and the fork and bump planners together, and fingerprint reduces its result
 * to one number to compare with stored values. Tests of the first highway read a newly constructed
 * route, mostly without asking for more of it. The radar test needs no road at all.
 */
import { describe, expect, test } from 'vitest';
import { fnv1a } from '@/base/hashes';
import { ForkPlanner } from '@/road/forks/ForkPlanner';
import { BumpPlanner } from '@/road/hazards/BumpPlanner';
import { radarCrossed, radarPlan } from '@/road/signs/radarPlan';
import { SIDES } from '@/track/routeModel';
import { BIOMES } from './biomeTable';
import { HIGHWAY_THEMES } from './highwayThemes';
import { tougeRuleOf } from './mountainPass';
import { RouteGenerator, type RouteOptions } from './RouteGenerator';

const FAR_M = 400_000;
const EVERYTHING = { biomes: true, touge: tougeRuleOf(1), neve: true, velmirReal: true, b3: true } as const;

/** Grows a route with its forks and bumps, in steps of the given length. */
function roadOf(options: RouteOptions, stepM = FAR_M) {
  const route = new RouteGenerator(options);
  const forks = new ForkPlanner(route, { straight: false, pct: 25, radar: true });
  const bumps = new BumpPlanner(route);
  // The bound lies one step past FAR_M so that the last round asks for exactly FAR_M. In steps of
  // 7001 m the last d is 406058, which the clamp brings back to 400000; a loop that stopped at
  // FAR_M would end at 399057, and the length would vary with the step.
  for (let d = 0; d < FAR_M + stepM; d += stepM) {
    route.ensure(Math.min(d, FAR_M));
    route.segmentAt(d / 2);
    forks.update();
    bumps.update();
  }
  return { route, forks: forks.list, bumps: bumps.list };
}

function fingerprint({ route, forks, bumps }: ReturnType<typeof roadOf>): number {
  const { segments, blitzes, overpasses, rains, drizzles, neves, squeezes, ilhas, touges, b3Blocks } = route;
  // The order of the lists and the names of their fields go into the hash, so reordering them
  // changes the golden numbers even when the road is the same. A field that is undefined drops out
  // of the JSON and has no effect.
  const lists = [
    segments,
    blitzes,
    overpasses,
    rains,
    drizzles,
    neves,
    squeezes,
    ilhas,
    touges,
    b3Blocks,
    forks,
    bumps,
  ];
  // Rounded, because engines may differ in the last digit of a logarithm.
  return fnv1a(JSON.stringify(lists, (_, value) => (typeof value === 'number' ? value.toPrecision(10) : value)));
}

// Players in one race build the road apart. If one of these changes, old and new clients drive different roads.
test.each<[RouteOptions, number]>([
  [{ seed: 1, biomes: true }, 958569080],
  [{ seed: 2, biomes: true, touge: 2, neve: true }, 1551331838],
  [{ seed: 3, touge: 1, b3: true }, 3547399534],
  [{ seed: 20261226, solo: true, ...EVERYTHING }, 4136238800],
])('%o is always the same road, in whatever steps it is asked for', (options, golden) => {
  for (const stepM of [FAR_M, 7001, 333]) expect(fingerprint(roadOf(options, stepM))).toBe(golden);
});

test('inserts leave the plain road as it is without them, with what stands on it', () => {
  // Inserts push later segments back, so positions are dropped and overpasses are measured from
  // their segment's start: one at 1200 in a segment from 1000 counts as 200 wherever the segment
  // ends up. The closing road of an insert is marked biomeGap and left out. Inserts also use up
  // distance, so the comparison stops at a highway that both roads reach.
  const plainParts = ({ segments, overpasses }: RouteGenerator) =>
    segments
      .filter(({ biome, biomeGap, highway }) => !biome && !biomeGap && highway < 25)
      .map(({ start, end, ...rest }) => [
        rest,
        end - start,
        overpasses.filter((d) => d > start && d < end).map((d) => d - start),
      ]);
  expect(plainParts(roadOf({ seed: 5, ...EVERYTHING }).route)).toEqual(plainParts(roadOf({ seed: 5 }).route));
});

test('with only the snow switched on, a route gets one snow stretch', () => {
  // Without biomes or b3, insertBiome returns before the line that would clear lastBiome. Once
  // snow has been chosen the flag stays set there, and later highways no longer draw for it.
  expect(roadOf({ seed: 4, neve: true }).route.neves).toHaveLength(1);
});

describe.each([11, 12])('seed %i with every switch on', (seed) => {
  // Built once per seed and shared by the tests below, which must therefore leave it unchanged.
  const { route, forks, bumps } = roadOf({ seed, solo: true, ...EVERYTHING });
  const { segments } = route;

  test('has no gap, no step in a biome’s edge, and no biomes on two highways in a row', () => {
    // The slice starts at the second segment, so segments[i] is the one before seg.
    segments.slice(1).forEach((seg, i) => {
      expect(seg.start).toBe(segments[i].end);
      if (!seg.prof && !segments[i].prof) return;
      for (const side of SIDES)
        expect(route.shoulderAt(seg.start, side)).toBeCloseTo(route.shoulderAt(seg.start - 1e-4, side), 3);
    });
    // Passes are laid by pushBiome too and carry a biome, but also a tg, which keeps them out of
    // this rule.
    const withBiome = new Set(
      segments.filter(({ biome, tg }) => biome && tg === undefined).map(({ highway }) => highway),
    );
    expect([...withBiome].filter((index) => withBiome.has(index + 1))).toEqual([]);
    // A mark sits at the start of a chunk, so the width there is compared with the width one chunk
    // of 48 m further on.
    for (const { d, side } of route.squeezes.filter(({ old }) => !old)) {
      expect(route.shoulderAt(d, side) - route.shoulderAt(d + 48, side)).toBeGreaterThan(0.74);
    }
  });

  test('keeps islands, snow and grades on their own pieces, and rain away from snow', () => {
    // Turns the island's distance back into the chunk number that placeIsland used to set the
    // role.
    for (const { a } of route.ilhas)
      expect(route.segmentAt(a).roles?.[Math.floor((a - route.segmentAt(a).start) / 48)]).toBe('ilha');
    for (const [start, end] of route.neves) {
      expect([start - 1, start, end - 1, end].map((d) => route.segmentAt(d).biome)).toEqual([
        undefined,
        'neve',
        'neve',
        undefined,
      ]);
      expect(route.rains.filter(([from, to]) => to > start - 400 && from < end + 400)).toEqual([]);
    }
    expect(route.b3Blocks.length).toBeGreaterThan(0);
    for (const { id, a, b } of route.b3Blocks) {
      // The end of a block already belongs to the plain road that closes it, hence the metre taken
      // off.
      expect([route.segmentAt(a).biome, route.segmentAt(b - 1).biome]).toEqual([id, id]);
      expect(route.altAt(b) < -100).toBe(id === 'descida');
      expect(route.mistAt(a)).toBe(id === 'descida' ? 1 : 0);
      // The grade must be the slope of the altitude, taken here between two points 0.02 m apart.
      // Steps of 37 m fall at varying places within the 48 m chunks.
      for (let d = a + 1; d < b; d += 37)
        expect(route.gradeAt(d)).toBeCloseTo((route.altAt(d + 0.01) - route.altAt(d - 0.01)) / 0.02, 5);
    }
  });

  test('spaces its passes, and keeps roadblocks away from passes, forks and bumps', () => {
    const roadblocksBetween = (from: number, to: number) => route.blitzes.filter((d) => d > from && d < to);
    // Without this, an empty list would let the loops below pass with nothing checked.
    expect(Math.min(route.touges.length, forks.length, bumps.length)).toBeGreaterThan(0);
    route.touges.forEach(({ a, end, narrowFrom, narrowTo, cars }, i) => {
      expect(a - (route.touges[i - 1]?.a ?? Number.NEGATIVE_INFINITY)).toBeGreaterThanOrEqual(12_000);
      expect([route.shoulderAt(narrowFrom, 1), route.shoulderAt(narrowTo, -1)]).toEqual([-2, -2]);
      expect(cars.every(({ d }) => d > narrowFrom && d < narrowTo)).toBe(true);
      expect(roadblocksBetween(a - 900, end + 1500)).toEqual([]);
    });
    for (const { a, b } of forks) {
      expect(roadblocksBetween(a - 720, b + 300)).toEqual([]);
      for (let d = a - 144; d <= b; d += 48) expect(['open', 'autobahn']).toContain(route.segmentAt(d).type);
    }
    for (const d of bumps) {
      // A bump stays within 16 m of a chunk's middle: a remainder of 10 is 14 m off and passes,
      // one of 4 is 20 m off and fails.
      expect([route.segmentAt(d).biome, route.inFork(d), Math.abs((d % 48) - 24) <= 16]).toEqual([
        'velmir',
        false,
        true,
      ]);
      expect(roadblocksBetween(d - 320, d + 320)).toEqual([]);
    }
  });
});

test('every biome comes by itself', () => {
  const segments = [5, 11].flatMap((seed) => roadOf({ seed, solo: true, ...EVERYTHING }).route.segments);
  const seen = new Set(segments.map(({ biome }) => biome));
  expect(Object.values(BIOMES).filter(({ id }) => !seen.has(id))).toEqual([]);
});

test('every biome can be shown first, and the real avenue opens with its motorway exit', () => {
  for (const { id } of Object.values(BIOMES)) {
    // The first segment of a highway is no insertion slot, so the earliest insert lands at index
    // 1. A forced biome takes that slot without drawing for its chance.
    expect(new RouteGenerator({ seed: 1, biomes: true, showFirst: id }).segments[1].biome).toBe(id);
  }
  const exit = new RouteGenerator({ seed: 1, biomes: true, velmirReal: true, showFirst: 'velmir' }).segments[1];
  // The first two empty roles are the seam chunks that layPieces puts in front; the third is the
  // piece's own.
  expect(exit.roles).toEqual(['', '', '', 'gore0', 'gore', 'gore', 'gore', 'gore9', 'juncao', 'acel', 'acel']);
  expect(exit.warn?.some(Boolean)).toBe(false);
});

test('a race has one radar in its middle or two apart, and each is crossed once', () => {
  for (let seed = 0; seed < 50; seed++) {
    const radars = radarPlan(seed);
    const spans =
      radars.length === 1
        ? [[900, 1350]]
        : [
            [675, 900],
            [1800, 2025],
          ];
    expect(radars.map((d, i) => d >= spans[i][0] && d <= spans[i][1])).toEqual(spans.map(() => true));
    // A stretch includes its end but not its start, so a step that stops exactly on a radar counts
    // it and the next one does not.
    expect([radarCrossed(radars, radars[0] - 1, radars[0]), radarCrossed(radars, radars[0], radars[0] + 1)]).toEqual([
      0, -1,
    ]);
  }
});

describe('a planned first highway', () => {
  const planned = (plan: NonNullable<RouteOptions['plan']>, seed = 5) =>
    new RouteGenerator({ seed, biomes: true, touge: plan.touge, neve: plan.bioma === 'neve', plan });
  const biomesOn = ({ segments }: RouteGenerator, highway: number) =>
    new Set(segments.filter((part) => part.highway === highway && part.biome).map(({ biome }) => biome));

  test.each(['velmir', 'marginal', 'orla', 'monumental', 'serra', 'neve'] as const)('has its %s at once', (bioma) => {
    const route = planned({ rodovia: 2, bioma });
    expect(biomesOn(route, 0)).toEqual(new Set([bioma]));
    expect(route.segments.find(({ biome }) => biome)?.start).toBeLessThan(1500);
    expect(route.neveAt(1500) > 0).toBe(bioma === 'neve');
  });

  test('has its pass at the start, no stretch without limit, and the others follow in their order', () => {
    const route = planned({ rodovia: 3, touge: true });
    route.ensure(30_000);
    expect(route.touges[0].a).toBeGreaterThanOrEqual(300);
    expect(route.touges[0].a).toBeLessThan(1500);
    expect(route.segments.some(({ type }) => type === 'autobahn')).toBe(false);
    // The planned theme comes first and the rest keep their table order.
    expect(
      route.highways.slice(0, 4).map(({ name }) => HIGHWAY_THEMES.findIndex((theme) => theme.name === name)),
    ).toEqual([3, 0, 1, 2]);
  });

  test('may wear the sky of another one, under its own name', () => {
    const { theme, name } = planned({ rodovia: 2, visual: 3 }).highways[0];
    const [own, worn] = [HIGHWAY_THEMES[2], HIGHWAY_THEMES[3]];
    expect([name, theme.features, theme.fog, theme.serra]).toEqual([own.name, own.features, worn.fog, true]);
  });
});
