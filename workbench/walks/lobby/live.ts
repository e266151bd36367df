// A live show over the lobby: its banner, the splash at its start, and the card at its end.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { drive } from '../../../server/testing/testRuns';
import { sessionOf } from '../../people/company';

const LEARN = `import('/src/live/liveClient.ts').then(({ refreshLive }) => refreshLive(true))`;
/** Their entrance is also their exit, so a picture of its end would be empty. */
const STANDING = '#lvs-layer > * { animation: none !important }';

/** Moves the server's clock, which the page then learns of. */
async function at({ page }: Player, { backEnd }: Studio, time: string, seconds = 0): Promise<void> {
  await page.addStyleTag({ content: STANDING });
  backEnd.setTime(time);
  backEnd.advance(seconds * 1000);
  await page.evaluate(LEARN);
}

export default {
  async coming(player, studio) {
    await at(player, studio, '2026-10-16 19:20');
    await player.page.waitForSelector('#lvs-banner');
  },
  async count(player, studio) {
    await at(player, studio, '2026-10-16 19:59', 53);
    await player.page.waitForSelector('#lvs-layer > .lvs-count');
  },
  async begins(player, studio) {
    await at(player, studio, '2026-10-16 20:00', 2);
    await player.page.waitForSelector('#lvs-layer > .lvs-splash');
  },
  /** For a player with an account. */
  async over(player, studio) {
    const { backEnd } = studio;
    backEnd.setTime('2026-10-16 20:20');
    const driver = await sessionOf(player, studio);
    await driver.ok('POST /api/progress/run', await drive(backEnd, driver, 6000));
    await at(player, studio, '2026-10-16 21:00', 1);
    await player.page.waitForSelector('#lvs-layer > .lvs-end');
  },
} satisfies Walks;
