// The coach's sign, and a training from its card to its summary.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';
import { crash } from './drive';

/**
 * The lesson is raised by its event on the window rather than through the menu, so it can start
 * from whatever screen is open. Returning only once `#coach` appears lets `controls` press a
 * button straight after.
 */
async function lesson({ page }: Player): Promise<void> {
  await page.evaluate(() => dispatchEvent(new Event('corvena:tutorial')));
  await page.waitForSelector('#coach');
}

async function options({ press, page }: Player): Promise<void> {
  await press('#btn-start', '#mode-treino');
  await page.waitForSelector('#treino-go');
}

export default {
  lesson,
  async controls(player) {
    await lesson(player);
    await player.press('#coach-keys-btn');
  },
  options,
  async trainingSummary(player) {
    await options(player);
    await player.press('#treino-go');
    // The crash waits until the run has passed a distance of 30, so the summary has a real run
    // behind it.
    await player.page.waitForFunction(() => window.game.run.distance > 30);
    await crash(player, '#treino-change');
  },
} satisfies Walks;
