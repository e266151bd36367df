// The editor of the player's doll. It wants `account=Ana`.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';

/**
 * Opens the doll's editor from the account screen. The switch is set on the back end before the
 * page is visited anew, so the game starts with it on; `special` continues from the open editor,
 * while `entry` stops at the button that leads there.
 */
async function editor({ page, press, visit }: Player, { backEnd }: Studio): Promise<void> {
  backEnd.setSwitch('passageiros', true);
  await visit();
  await press('#btn-account', '#acc-avatar');
  await page.waitForSelector('#av-body .chip');
  await page.waitForTimeout(400);
}

export default {
  editor,
  async special(player, studio) {
    await editor(player, studio);
    // Both choices need the body's chips, which `editor` has waited for.
    await player.press('#av-body [data-field="xt"][data-place="7"]', '#av-body [data-field="mk"][data-place="5"]');
  },
  /** The button in the account screen. */
  async entry({ page, press, visit }, { backEnd }) {
    backEnd.setSwitch('passageiros', true);
    await visit();
    await press('#btn-account');
    await page.locator('#acc-avatar').scrollIntoViewIfNeeded();
  },
} satisfies Walks;
