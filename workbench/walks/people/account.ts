// The account screen and its dialogs.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

async function form({ page, press }: Player): Promise<void> {
  await press('#btn-account');
  await page.waitForSelector('#acc-google button');
}

/** Every picture of a sheet is taken on the same back end, so each needs a player of its own. */
async function profile(player: Player): Promise<void> {
  const { page, press } = player;
  await form(player);
  await page.fill('#acc-name', `Ana ${String(Date.now()).slice(-3)}`);
  for (const field of ['#acc-pass', '#acc-pass2']) await page.fill(field, 'segredo');
  await press('#acc-terms-ok', '#acc-submit', '#wg-go');
  await page.waitForSelector('#wg-go', { state: 'hidden' });
}

export default {
  form,
  profile,
  async reset(player) {
    await form(player);
    await player.press('#acc-mode [data-mode="login"]', '#acc-forgot');
  },
  async rename(player) {
    await profile(player);
    await player.press('#acc-rename');
    await player.page.waitForSelector('#rename-price b');
  },
  async terms({ page }) {
    await page.evaluate(`import('/src/account/terms/termsGate.ts').then((gate) => void gate.askTerms(game.account))`);
    await page.waitForSelector('#tg-ok');
  },
} satisfies Walks;
