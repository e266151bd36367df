import { expect, test } from 'vitest';
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { type BotHuman, RaceBot, updateBot } from './RaceBot';

const DT = 1 / 30;
const EMPTY_ROAD = { lim: (_d: number, x: number) => x, hidden: () => true };

function run(
  bot: RaceBot,
  seconds: number,
  humanAt: (clock: number) => BotHuman[],
  eachStep?: (clock: number) => void,
) {
  for (let clock = DT; clock <= seconds; clock += DT) {
    updateBot(bot, DT, clock, humanAt(clock));
    eachStep?.(clock);
  }
}

test.each([false, true])(
  'ten minutes beside a human (slow trucks: %s): it races, errs now and then, and comes back',
  (slow) => {
    withRandom(seededRandom(3), () => {
      const bot = new RaceBot(11, 0, 0, 0, slow);
      const seen = { near: 0, boosting: 0, crashes: 0, offRoad: 0 };
      run(
        bot,
        600,
        (clock) => [{ d: 45 * clock, v: 45 }],
        (clock) => {
          const { d, x, v, b, st } = bot.state;
          if (Math.abs(d - 45 * clock) < 200) seen.near += DT;
          if (b) seen.boosting += DT;
          // `crashT` is zero only in the step of the impact, so each crash counts once.
          if (st === 'crash' && bot.crashT === 0) seen.crashes++;
          // Negated as a whole so that NaN counts too.
          if (!(Math.abs(x) < 6 && v >= 0)) seen.offRoad++;
        },
      );
      expect(seen.offRoad).toBe(0);
      expect(seen.near).toBeGreaterThan(550);
      expect(seen.boosting).toBeGreaterThan(10);
      expect(seen.crashes).toBeGreaterThan(0);
      expect(seen.crashes).toBeLessThan(25);
    });
  },
);

// At 70 m the surplus over 60 is 10, half of which comes off: 40 - 5 = 35. At 200 m the cut stops
// at 14, and the floor `SYNC_SPEED` lifts 26 to 27.
test.each([
  ['70 m ahead', 70, 35],
  ['200 m ahead', 200, 27],
])('%s of a human at 40 m/s it eases off', (_, lead, speed) => {
  const bot = Object.assign(new RaceBot(1, 1000, 0, 40, false), { road: EMPTY_ROAD });
  run(bot, 15, () => [{ d: bot.d - lead, v: 40 }]);
  expect(bot.v).toBeCloseTo(speed);
});

test.each([
  ['far behind, after a moment', 200, 1.6],
  ['out of touch, at once', -700, DT],
])('it reappears behind the human when %s', (_, humanAhead, seconds) => {
  const bot = Object.assign(new RaceBot(1, 1000, 0, 30, false), { road: EMPTY_ROAD, ghost: 0 });
  run(bot, seconds, () => [{ d: 1000 + humanAhead, v: 20 }]);
  // It is put back 45 to 65 m behind, then may drive a few steps.
  expect(Math.abs(1000 + humanAhead - bot.d - 53)).toBeLessThan(13);
  expect(bot.v).toBeGreaterThanOrEqual(35);
  expect(bot.ghost).toBeGreaterThan(2.8);
});
