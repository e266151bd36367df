// The account's levels, the journey of the first races and a beginner's goals.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { nameOf } from '../../people/company';

/**
 * Brings the account to a level through the admin command, or shows the boxes for levels and new
 * cars directly. `trail` and `levelUp` need an account for this; the other two only use the page.
 */
async function earnXp(player: Player, { backEnd }: Studio, xp: number): Promise<void> {
  await backEnd.admin('xp', await nameOf(player), String(xp));
}

/**
 * The XP given to the account, in full and not as a difference between levels.
 */
const XP_OF_LEVEL_12 = 2640;

export default {
  lobby: async ({ page }) => {
    await page.waitForSelector('#menu-level');
  },
  async trail(player, studio) {
    await earnXp(player, studio, XP_OF_LEVEL_12);
    await player.press('#menu-level');
    await player.page.waitForSelector('#nvl-you');
  },
  async levelUp(player, studio) {
    await earnXp(player, studio, XP_OF_LEVEL_12);
    // The box shows the numbers passed here, from 9 to 12, whatever level the account had before.
    await player.page.evaluate(() => window.game.screens.levels.ui.showLevelUp({ from: 9, to: 12, credited: 0 }));
  },
  async newCar({ page }) {
    await page.evaluate(() => window.game.screens.levels.ui.showNewCars(['quadrado', 'duna']));
  },
} satisfies Walks;
