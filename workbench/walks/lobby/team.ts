// What is coming, the form for bugs and ideas, and the player's achievements. All but `guestForm` want `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

const REPORT = 'O som do motor some quando bato no caminhão e só volta no menu.';

/**
 * Fills and sends a form that is already open, so the caller has to press `#btn-bug` first. It
 * returns once `#fb-done` has lost its `hidden` class, which lets the caller press the button in
 * that note.
 */
async function send({ page, press }: Player): Promise<void> {
  await page.waitForSelector('.fb-thumb');
  await page.fill('#fb-text', REPORT);
  await press('#fb-submit');
  await page.waitForSelector('#fb-done:not(.hidden)');
}

export default {
  async board({ page, press }) {
    await press('#btn-roadmap');
    await page.waitForSelector('.rm-item');
  },
  async form({ page, press }) {
    await press('#btn-bug');
    await page.waitForSelector('.fb-thumb');
  },
  async guestForm({ page, press }) {
    await press('#btn-bug');
    await page.waitForSelector('#fb-guest:not(.hidden)');
  },
  /** A report whose writer has been rewarded. */
  async answered(player, { backEnd }) {
    await player.press('#btn-bug');
    await send(player);
    await player.press('#fb-done-ok');
    // The command names the report by a fixed `1`, so the walk counts on the report it has just
    // sent being that one. The board is opened after the reward, as the state awaited below comes
    // from it.
    await backEnd.admin('feedback', '1', 'reward', '300');
    await player.press('#btn-roadmap');
    await player.page.waitForSelector('.rm-st-ajudou');
  },
  async achievements({ page }) {
    await page.evaluate(() => window.game.screens.achievements.ui.open());
    await page.waitForSelector('.ach-card');
  },
} satisfies Walks;
