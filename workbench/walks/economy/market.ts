// The players' market, with some builds for sale. All of these need an account.
import type { Player } from '../../../scripts/browser/player';
import type { Studio } from '../../../scripts/browser/studio';
import type { Walks } from '../../../scripts/browser/walks';
import { nameOf, sessionOf } from '../../people/company';

/**
 * Stocks the players' market with four builds of one seller and walks a player with an account
 * through buying and selling. `market` is the common path: it fills the market if need be, gives
 * the player gems and parts, loads the page, waits for a listing and then presses. `sell` serves
 * both the seller's builds and the player's own one. Whatever a walk gives or sells beforehand has
 * to happen before `market` visits the page.
 */
const SELLER = 'Bia do Drift';
/**
 * The seller gets all of these. A visiting player gets the first two, which are the paint and the
 * neon of the first build.
 */
const PARTS = ['paint:chameleon', 'neon:rgb', 'paint:chrome', 'rim:star5', 'cars:jdm'];
const CARS = ['car:kaze', 'car:falke8'];
const BUILDS = [
  ['Noite em Santos', { model: 'kaze', paint: 'chameleon', neon: 'rgb' }],
  ['Drift roxo', { model: 'kitsune7', paint: 'purple', rim: 'star5' }],
  ['Cromado', { model: 'falke8', paint: 'chrome' }],
  ['Só o básico', { model: 'aero', paint: 'red' }],
] as const;

/** Once for each back end. */
async function fillMarket({ backEnd }: Studio): Promise<void> {
  // Its news would lie over everything.
  backEnd.setSwitch('mercado', false);
  // The seller's profile is the mark that the market is filled. It is asked of the back end, so it
  // holds for whichever back end is in use.
  const taken = await backEnd.guest.call('GET /api/profile', { name: SELLER });
  if (taken.ok) return;
  const seller = await backEnd.signUp(SELLER, { dev: 'anotherphone' });
  // The goods come before the sales, so that the seller owns what the builds are made of.
  backEnd.give(SELLER, { gems: 500, items: [...PARTS, ...CARS] });
  for (const build of BUILDS) await sell(seller, build);
}

/**
 * Asks for a quote on the look and offers it at exactly that price. An answer without a price
 * counts as 0.
 */
async function sell(seller: Awaited<ReturnType<typeof sessionOf>>, [name, look]: (typeof BUILDS)[number]) {
  const { price = 0 } = await seller.ok('POST /api/market', { act: 'quote', look });
  await seller.ok('POST /api/market', { act: 'sell', look, name, price });
}

const market =
  (...presses: string[]) =>
  async (player: Player, studio: Studio) => {
    await fillMarket(studio);
    studio.backEnd.give(await nameOf(player), { gems: 900, items: PARTS.slice(0, 2) });
    await player.visit();
    await player.press('#btn-market');
    await player.page.waitForSelector('[data-listing]');
    await player.press(...presses);
  };

/**
 * Found by its name, so the walks do not depend on the order of the listings.
 */
const LISTING = '[data-listing]:has-text("Drift roxo")';

export default {
  async lobby(player, { backEnd }) {
    backEnd.give(await nameOf(player), { tickets: 3 });
    await player.visit();
  },
  buy: market(),
  listing: market(LISTING),
  async bought(player, studio) {
    await market(LISTING, '[data-act="buy"]')(player, studio);
    await player.page.waitForSelector('[data-act="use"]');
  },
  sell: market('[data-mtab="sell"]'),
  quote: market('[data-mtab="sell"]', '[data-build="0"]'),
  // Gives the player the parts and cars first, then sells the first build in the player's own
  // session, so that the tab has a listing to show.
  async mine(player, studio) {
    studio.backEnd.give(await nameOf(player), { gems: 50, items: [...PARTS, ...CARS] });
    await sell(await sessionOf(player, studio), BUILDS[0]);
    await market('[data-mtab="mine"]')(player, studio);
  },
  async profile(player, studio) {
    await market('[data-profile]')(player, studio);
    await player.page.waitForSelector('[data-pf="market"]');
  },
  // Goes into the market and back out, so the shop is seen with listings already on offer.
  async shop(player, studio) {
    await market('#market-back', '#btn-shop', '[data-cat="carros"]')(player, studio);
    await player.page.locator('#shop-list [data-market]').scrollIntoViewIfNeeded();
  },
} satisfies Walks;
