// A race tip, a lobby bubble, the two guides, and the summary's way into them.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';
import drive from './drive';

/**
 * Call this before the step that should raise a tip, as each walk here does.
 */
const tipsOn = ({ page }: Player) => page.evaluate(() => window.game.commands.applySetting('tips', true));

async function playGuide({ page, press }: Player): Promise<void> {
  await press('#btn-start', '#modes [data-play-guide]');
  await page.waitForSelector('#play-guide');
}

export default {
  async race(player) {
    await tipsOn(player);
    await player.press('#btn-start', '#mode-chase');
    await player.page.waitForSelector('#tip');
  },
  async bubble(player) {
    await tipsOn(player);
    // Reports a menu visit directly, with 1 as its argument, so the bubble doesn't depend on
    // earlier visits.
    await player.page.evaluate(() => window.game.tips.menuVisit(1));
    await player.page.waitForSelector('#tip-bubble');
  },
  playGuide,
  async escapeGuide(player) {
    await playGuide(player);
    await player.press('#pg-police');
  },
  async offer(player) {
    await tipsOn(player);
    // Both values are put in place before the run, so they are already there when its summary is
    // built. `localStorage` holds only strings, hence '2', while `races` is a number.
    await player.page.evaluate(() => {
      window.game.onb.data.races = 4;
      localStorage.setItem('corvena.quickCrashes', '2');
    });
    await drive.summary(player);
  },
} satisfies Walks;
