// The weekly warehouse: with merit open and the same for all, without it sealed for each player.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { nameOf } from '../../people/company';

/**
 * Shows the weekly warehouse on a day when it is open and on one when it is closed, each with
 * `merito` on or off. `open` sets the server's clock and switches before it visits the page, then
 * goes through the shop to the warehouse. The walks differ in the time and switch they pass, and
 * in what they press afterwards.
 */
const FRIDAY = '2026-10-16 12:00';
const TUESDAY = '2026-10-20 12:00';

async function open(player: Player, { backEnd }: Studio, time: string, merito: boolean): Promise<void> {
  backEnd.setTime(time);
  backEnd.setSwitch('merito', merito);
  // The box that announces a new week would lie over it.
  backEnd.setSwitch('chegou', false);
  const name = await nameOf(player);
  // The walks also work without an account; then there is simply nobody to give anything to.
  if (name) backEnd.give(name, { gold: 20_000, gems: 900 });
  await player.visit();
  await player.press('#btn-shop', '#shop [data-open-galpao]');
  // Either form of the screen ends the wait: content other than a note, or a heading.
  await player.page.waitForSelector('#galpao .gp-body > :not(.gp-note), #galpao h3');
}

/** Everything that still has to open, to roll or to be drawn. */
const settled = ({ page }: Player) => page.waitForTimeout(2500);

export default {
  offers: (player, studio) => open(player, studio, FRIDAY, true),
  async sealed(player, studio) {
    await open(player, studio, FRIDAY, false);
    await settled(player);
  },
  // Opens all the sealed boxes at once.
  async revealed(player, studio) {
    await open(player, studio, FRIDAY, false);
    await player.press('[data-a="all"]');
    // An element without content may have no size, and Playwright would then not count it as
    // visible. So it is enough that it is attached.
    await player.page.waitForSelector('.gp-acts:empty', { state: 'attached' });
    await settled(player);
  },
  closed: (player, studio) => open(player, studio, TUESDAY, true),
  closedCubes: (player, studio) => open(player, studio, TUESDAY, false),
  async sheet(player, studio) {
    await open(player, studio, FRIDAY, true);
    await player.press('.gp-card:nth-child(2) [data-a="pick"]');
    await settled(player);
  },
  // Closing the warehouse leads back to the shop behind it, where the strip is.
  async strip(player, studio) {
    await open(player, studio, FRIDAY, false);
    await player.press('#gp-close');
    await player.page.locator('.gps').scrollIntoViewIfNeeded();
    await settled(player);
  },
  // The same strip with `merito` on; here no further pause is made.
  async stripOffers(player, studio) {
    await open(player, studio, FRIDAY, true);
    await player.press('#gp-close');
    await player.page.locator('.gps').scrollIntoViewIfNeeded();
  },
} satisfies Walks;
