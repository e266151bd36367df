/*
 * Pins down the arithmetic and fallbacks behind the meet: which roadside a venue claims, what road
 * a seed gives, when a lap closes, and what the card prints without rules. The road tests measure
 * a real RouteGenerator, so a change in road generation can fail them too.
 */
import { expect, test } from 'vitest';
import { qnRouteSpec, qnStraightSeed } from '@/road/route/meetRoads';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { CIRCUITS } from '@/track/circuits';
import { qnVenueZones, qnZoneFlags } from './meetPlaces';
import { closeLap } from './meetRace';
import type { MeetCard } from './meetRecords';
import { cardHtml } from './screen/meetCard';

// The sides are bits: 1 and 2 are one side each, 3 is both, 0 leaves the chunk unclaimed. The last
// two rows test the edge of the station: the chunk from 960 ends at 1008 and stays free of it,
// though the finish at 1000 lies inside, and the next chunk is claimed.
test.each([
  ['the yard and the stand across from it', 'circuito', -50, 10, 3],
  ['only the stand', 'circuito', -74, 4, 2],
  ['the same a lap later', 'circuito', 2880 - 50, 10, 3],
  ['half a lap away', 'circuito', 1440, 48, 0],
  ['the last chunk before the station', 'posto', 960, 48, 0],
  ['the station', 'posto', 1008, 48, 1],
] as const)('the roadside is kept free: %s', (_, kind, from, length, sides) => {
  // A lap of 0 means a road that does not repeat, the same value that setZones stores for a trial
  // without a circuit.
  const lap = kind === 'circuito' ? CIRCUITS.kart.lap : 0;
  expect(qnZoneFlags(qnVenueZones(kind, 1000), from, length, lap)).toBe(sides);
});

test('a sprint runs straight past its finish, where the country is open', () => {
  for (const base of [1, 123_456, 2 ** 31 - 2, 4_000_000_000]) {
    const { seed, circuit, key } = qnRouteSpec('postinho', base, 1000);
    const route = new RouteGenerator({ seed });
    const distances = Array.from({ length: 130 }, (_, index) => index * 10);
    expect(circuit).toBeNull();
    // The samples reach 1290 m, so the road must also stay nearly straight (radius above 1100 m)
    // for 290 m after the finish.
    expect(Math.max(...distances.map((d) => Math.abs(route.curvatureAt(d))))).toBeLessThan(1 / 1100);
    expect(['open', 'autobahn']).toContain(route.segmentAt(1100).type);
    // The pit asks with the seed that the search has found, and must get the same road.
    expect(key).toBe(`r|${qnStraightSeed(seed, 1000)}`);
  }
});

test('a circuit comes round to where it began, lap after lap, with nothing else on it', () => {
  const route = new RouteGenerator({
    seed: 5,
    circuit: CIRCUITS.kart,
    biomes: true,
    touge: true,
    neve: true,
    b3: true,
  });
  const { lap } = CIRCUITS.kart;
  route.ensure(4 * lap);
  // Curve times length is the change of heading, so one lap must add up to a full turn.
  const turn = route.segments.filter(({ end }) => end <= lap).reduce((sum, s) => sum + s.curve * (s.end - s.start), 0);
  expect(turn).toBeCloseTo(2 * Math.PI);
  expect(route.curvatureAt(700)).toBe(route.curvatureAt(700 + 2 * lap));
  expect([route.highways.length, route.highwayAt(3 * lap).name, route.upcoming(100)]).toEqual([1, 'Kartódromo', null]);
  expect([route.overpasses, route.blitzes, route.rains, route.touge, route.neve, route.b3]).toEqual(
    [[], [], [], false, false, false], // nothing of the open road
  );
});

test('a lap ends when the car crossed the line, not when the step ended', () => {
  const count = { lapK: 0, lapT0: 0, lapTimes: [] as number[] };
  // 10 m past the line at 50 m/s is 0.2 s, so the crossing was at 19.8. The next lap counts from
  // there: 39.8 − 19.8 = 20.
  expect(closeLap(count, 1000, 1010, 50, 20)).toBeCloseTo(19.8);
  // Two lines in one step, and a car that has all but stopped on the third.
  expect(closeLap(count, 1000, 2010, 50, 40)).toBeCloseTo(20);
  // Here 0.4 m at 0.5 m/s would date the crossing 0.8 s back; at such a crawl the step's own time,
  // 70, is expected instead.
  expect(closeLap(count, 1000, 3000.4, 0.5, 70)).toBeCloseTo(70 - 39.8);
  expect(count.lapTimes).toHaveLength(3);
});

test('a card that brings no rules goes by the usual ones', () => {
  const card = { rot: [], selo: 0, elig: false } as unknown as MeetCard;
  const page = String(cardHtml({ card, msg: '', isJoining: false, now: 0 }));
  expect(page).toContain('precisa de 3 dias e 20 corridas');
  expect(page).toContain('500 / 350 / 200');
});
