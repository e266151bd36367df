// The prizes for merit, and the wheel. All of these need an account.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { logRun } from '../../../server/runs/runLog';
import { nameOf } from '../../people/company';

/**
 * Gives an account a past of runs and some tickets, then opens the spin button's screen in one of
 * two forms. The switch `merito` decides: with it on, `merit` waits for things to trade for; with
 * it off, the wheel appears. The other walks build on these two and go one step further.
 */
const RUNS = 40;
const RUN = { mode: 'classic', model: 'aero', distance: 4000, seconds: 60, nearMisses: 0, escapes: 0 } as const;

async function open(player: Player, { backEnd }: Studio, merito: boolean): Promise<void> {
  const name = await nameOf(player);
  const accountId = backEnd.idOf(name);
  const startedAt = backEnd.backEnd.clock.now();
  // Forty runs of 4000 each give the account a distance of 160,000. They go straight into the log,
  // all with the same start time.
  for (let n = 0; n < RUNS; n++)
    logRun(backEnd.backEnd, { ...RUN, accountId, startedAt, boostTime: 0, bestCombo: 0 }, 0);
  backEnd.setSwitch('merito', merito);
  // Fourteen tickets are enough for the ten spins that `spins` chooses, if each takes one.
  backEnd.give(name, { tickets: 14, gold: 1200 });
  await player.visit();
  await player.press('#btn-spin');
}

async function merit(player: Player, studio: Studio): Promise<void> {
  await open(player, studio, true);
  await player.page.waitForSelector('[data-go]');
}

/**
 * Returns as soon as the wheel is set going. `spinning` is taken at that moment, while `haul`
 * waits for the result to appear.
 */
async function spins(player: Player, studio: Studio): Promise<void> {
  await open(player, studio, false);
  await player.press('[data-n="10"]', '#spin-go');
}

export default {
  merit,
  async traded(player, studio) {
    await merit(player, studio);
    await player.press('[data-go="carro"]');
    await player.page.waitForSelector('#merit-use:not(.hidden)');
  },
  wheel: (player, studio) => open(player, studio, false),
  spinning: spins,
  async haul(player, studio) {
    await spins(player, studio);
    await player.page.waitForSelector('#spin-haul:not(.hidden)');
  },
  // The list of odds may lie below the visible part, so it is scrolled into view.
  async odds(player, studio) {
    await open(player, studio, false);
    await player.press('#spin-odds');
    await player.page.locator('#spin-odds-list').scrollIntoViewIfNeeded();
  },
} satisfies Walks;
