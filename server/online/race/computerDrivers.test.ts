import { describe, expect, test } from 'vitest';
import { seededRandom } from '@/base/seededGenerators';
import { clampLook } from '@/cars/owned/clampLook';
import { lookSwitchesOf } from '../../garage/lookRights';
import { TestServer } from '../../testing/TestServer';
import { computerCards } from '../computerCards';
import { type MatchRoad, RaceRoad } from './RaceRoad';
import { SelfDrivingCar } from './SelfDrivingCar';

const LINE = 3000;
const matchOf = (fields: Partial<MatchRoad>): MatchRoad => ({
  mode: 'survival',
  seed: 1,
  fx: { biomes: true, perf: true },
  tk: 1,
  bm: 3,
  ...fields,
});

function drive(match: MatchRoad, boldness: number, { from = 0, to = LINE, each = (_: SelfDrivingCar) => {} } = {}) {
  const temper = { boldness, random: seededRandom(match.seed) };
  const car = new SelfDrivingCar(new RaceRoad(match), { d: from, x: 0, seconds: 0 }, temper);
  const goesOn = () => {
    each(car);
    return car.bot.d < to && car.bot.st === 'run';
  };
  while (goesOn()) car.driveTo(car.seconds + 0.1, goesOn);
  return car;
}

/** The seconds to the line of those who reached it, quickest first. */
function times(mode: MatchRoad['mode'], boldness: number): number[] {
  const cars = Array.from({ length: 60 }, (_, index) => drive(matchOf({ mode, seed: 1 + 977 * index }), boldness));
  return cars.flatMap(({ bot, seconds }) => (bot.st === 'run' ? [seconds] : [])).sort((a, b) => a - b);
}

// A player needs 58 s without nitro. One who uses it well needs about 50 through the traffic, and 42 on the empty road.
test.each([
  ['finish', 49, 58],
  ['racha', 42, 50],
] as const)(
  'in %s the boldest can just be beaten, and the calmest by anybody who uses the nitro',
  (mode, best, slow) => {
    const bold = times(mode, 1);
    const calm = times(mode, 0);
    expect(bold[0]).toBeGreaterThan(best);
    expect(bold[Math.floor(bold.length / 2)]).toBeLessThan(best + 4);
    expect(Math.abs(calm[Math.floor(calm.length / 2)] - slow)).toBeLessThan(4);
    // Some crash on the way, as players do.
    expect(bold.length + calm.length).toBeGreaterThan(70);
  },
);

describe('they keep to the road that the players see', () => {
  test.each([
    [
      'narrow in a mountain pass',
      { seed: 72, bm: 1 },
      { from: 2000, to: 5184, at: 2976 },
      (x: number) => Math.abs(x) <= 3.8,
    ],
    ['split by a fork', { seed: 28 }, { from: 18_500, to: 19_536, at: 19_296 }, (x: number) => Math.abs(x) >= 1.4],
  ])('%s', (_, match, { from, to, at }, isOnRoad) => {
    const seen = { steps: 0, off: 0 };
    for (let attempt = 0; attempt < 20; attempt++) {
      drive(matchOf(match), attempt / 20, {
        from: from + attempt,
        to,
        each({ bot }) {
          if (bot.d < at) return;
          seen.steps++;
          if (!isOnRoad(bot.x)) seen.off++;
        },
      });
    }
    expect(seen.steps).toBeGreaterThan(500);
    expect(seen.off).toBe(0);
  });
});

test('each has a name and a car of its own, which every game shows as it is', () => {
  const { backEnd } = new TestServer();
  const cards = computerCards(backEnd.random, 15);
  const rights = { switches: lookSwitchesOf(backEnd), vip: false, owned: [] };
  for (const { look } of cards) expect(clampLook(look, rights)).toEqual(look);
  expect(new Set(cards.flatMap(({ name, look }) => [name, look.model])).size).toBe(30);
});
