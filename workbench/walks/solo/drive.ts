// From the menu into a solo run, and to its end.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

async function race({ page, press }: Player): Promise<void> {
  await press('#btn-start', '#mode-classic');
  await page.waitForFunction(() => window.game.run.distance > 30);
}

export default {
  menu: async () => {},
  modes: ({ press }) => press('#btn-start'),
  race,
  async pause(player) {
    await race(player);
    await player.press('#btn-pause');
  },
  async summary(player) {
    await race(player);
    await player.page.evaluate(() => window.game.commands.crash({ x: window.game.player.x + 1, z: -3 }));
    await player.page.waitForSelector('#btn-menu');
    await player.page.evaluate(() => window.game.hud.skipSummary?.());
  },
} satisfies Walks;
