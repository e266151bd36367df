// The online screen and what belongs to it. Views that need other players are filled by hand.
import type { Player } from '../../scripts/browser/player';
import type { Walks } from '../../scripts/browser/walks';

const form = async ({ page, press }: Player) => {
  await press('#btn-multiplayer');
  await page.waitForSelector('#mp-queue');
};

export default {
  form,
  async race(player) {
    await form(player);
    await player.press('[data-mode="finish"]', '[data-size="4"]');
  },
} satisfies Walks;
