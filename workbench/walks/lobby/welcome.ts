// A new player's first moment with an account: the gift, and the lobby with a name and a wallet.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

async function gift({ page }: Player): Promise<void> {
  await page.evaluate(`import('/src/account/api/signIn.ts').then(({ register }) =>
    register(game.account, 'Nova ' + Date.now().toString(36), 'senha-de-teste', true))`);
  await page.waitForSelector('#wg-go');
}

export default {
  gift,
  async lobby(player) {
    await gift(player);
    await player.press('#wg-go');
    await player.page.waitForSelector('#wg-go', { state: 'detached' });
  },
} satisfies Walks;
