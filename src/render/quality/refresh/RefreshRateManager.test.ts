/*
 * Plays simulated frames through the manager against a fake display and compares the exact list of
 * rates asked for, where 0 gives the display its own rate back. `phone` sets whether that display
 * obeys and reports. Its clock and manager outlive each `run`, so races and menus can follow one
 * another.
 */
import { expect, test } from 'vitest';
import { RefreshRateManager, refreshStats, screenHz, stepRefreshRate } from './RefreshRateManager';
import { fastHz } from './refreshRates';

function phone(modes: number[], native: number, { obeys = true, reports = true } = {}) {
  const display = { hz: native, asked: [] as number[] };
  const manager = new RefreshRateManager({
    info: async () => ({ hz: reports ? display.hz : 0, modes }),
    async set(hz) {
      display.asked.push(hz);
      if (obeys) display.hz = hz || native;
    },
  });
  let now = 1000;
  const run = async (seconds: number, fpsAt: (hz: number) => number, { race = true, cap = 0 } = {}) => {
    // Awaiting between frames lets the port's promises settle; without it `modes` would stay null
    // and no rate would be asked for.
    for (const end = now + 1000 * seconds; now < end; await null) {
      const iv = 1000 / fpsAt(display.hz);
      now += iv;
      stepRefreshRate(manager, { now, iv, valid: race, race, cap, steady: true, P: 1000 / display.hz });
    }
  };
  return { display, manager, run };
}

test.each([
  [[60, 90, 120], 90],
  [[60, 120, 144], 144],
  [[48, 60, 144, 96, 120], 96],
  [[60, 72], 0],
])('of %j, %i Hz paces a slow game best', (modes, fast) => expect(fastHz(modes)).toBe(fast));

// At 120 Hz, 58 fps is above the 57 from which 60 Hz is tried, while 50 fps stays put.
test.each([
  ['keeps up with 120 Hz', 120, 0, () => 120, []],
  ['is capped at 60', 120, 60, () => 20, [60]],
  ['nearly makes 60', 120, 0, (hz: number) => (hz === 60 ? 60 : 58), [60]],
  ['makes 50', 120, 0, () => 50, []],
  ['stutters at 60 Hz', 60, 0, (hz: number) => (hz === 60 ? 35 : 45), [90]],
  ['is slow at any rate', 60, 0, () => 20, [90, 0]],
])('a game that %s', async (_what, native, cap, fpsAt, asked) => {
  const { display, run } = phone([60, 90, 120], native);
  await run(60, fpsAt, { cap });
  expect(display.asked).toEqual(asked);
});

test('the menu gives the display back, and the next race takes the mode that held at once', async () => {
  const { display, manager, run } = phone([60, 120], 120);
  await run(40, () => 59);
  await run(4, () => 60, { race: false });
  // About six frames, too few for a judging window of 1000 ms, so this request can come only from
  // the remembered rate.
  await run(0.1, () => 59);
  expect(display.asked).toEqual([60, 0, 60]);
  expect([screenHz(manager), refreshStats(manager).motivo]).toEqual([60, 'best']);
});

test.each([
  ['ignores a request is not asked again', { obeys: false }, [60, 0]],
  ['never tells its rate is not asked at all', { reports: false }, []],
])('a system that %s', async (_what, system, asked) => {
  const { display, manager, run } = phone([60, 120], 120, system);
  for (const race of [true, false, true]) await run(10, () => 60, { race, cap: 60 });
  // Without reports, 120 is learnt from the measured frame period.
  expect([display.asked, screenHz(manager)]).toEqual([asked, 120]);
});
