// From the menu into a solo run, and to its end.
import type { Player } from '../../../scripts/browser/player';
import type { Walks } from '../../../scripts/browser/walks';

async function race({ page, press }: Player): Promise<void> {
  await press('#btn-start', '#mode-classic');
  await page.waitForFunction(() => window.game.run.distance > 30);
}

/** Into the car ahead, and on to the summary that has this button. */
export async function crash({ page }: Player, button: string): Promise<void> {
  await page.evaluate(() => window.game.commands.crash({ x: window.game.player.x + 1, z: -3 }));
  await page.waitForSelector(button);
  await page.evaluate(() => window.game.hud.skipSummary?.());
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
    await crash(player, '#btn-menu');
  },
} satisfies Walks;
