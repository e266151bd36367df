/** Buying an exclusive car from its window, and a RAINBOW car in the days of its sale. */
import { exclusiveTier } from '@/cars/catalogue/exclusiveCars';
import { rainbowState, rainbowWindow } from '@/cars/owned/rainbowSale';
import { dualPriceHtml, gemsHtml, goldHtml, noGoldPrice, walletAmount } from '@/economy/currency';
import { tr, trHtml } from '@/shell/text/texts';
import { priceNoteText } from '../catalogue/packFacts';
import type { ShopEntry, VitrineTier } from '../catalogue/shopEntry';
import { TIER_TEXTS } from '../catalogue/shopTables';
import { countdownHtml } from '../list/countdowns';
import type { ShopUi } from '../ShopUi';
import { owned } from '../shopOwnership';
import { type BuyArea, joinNotes, paintCurrencyButtons } from './coinButtons';

/** The model of an entry of the window, "x:<model>". */
export const exclusiveCarOf = ({ id }: ShopEntry): string => id.slice('x:'.length);

/** A pack has given the player the choice of one of these. */
export function isFreePick({ stock: { vitrine } }: Pick<ShopUi, 'stock'>, entry: ShopEntry): boolean {
  // Without a window the chain yields undefined, which the comparison turns into false.
  return entry.kind === 'excl' && vitrine?.pickable.includes(exclusiveCarOf(entry)) === true;
}

/**
 * `a` of `b` cars of the tier are owned, and `b` above 1 picks the wording for several. The gold
 * part is left out when `maxGold` is 0 or absent.
 */
function tierProgress({ owned: a, total: b, maxCost, maxGold }: VitrineTier, tier: string): BuyArea['note'] {
  const max = gemsHtml(maxCost);
  const inGold = maxGold && trHtml('loja.orAmt', { amt: goldHtml(maxGold) });
  return [trHtml(b > 1 ? 'loja.excl.progAll' : 'loja.excl.prog', { tier, a, b, max }), inGold && [' ', inGold]];
}

/**
 * The states are asked in a fixed order: owned, guest, free choice, on offer, locked, and not on
 * offer. Everything after the guest's line can count on an account.
 */
export function renderExclBuy(shop: ShopUi, entry: ShopEntry): BuyArea {
  const car = exclusiveCarOf(entry);
  const { vitrine } = shop.stock;
  // A car without a known tier is treated as red, so that the lookup of its name does not fail.
  const tier = exclusiveTier(car) ?? 'red';
  const tierName = tr(TIER_TEXTS[tier].nameKey);
  const record = vitrine?.tiers.find((each) => each.tier === tier);
  const safe: BuyArea['safe'] = noGoldPrice(entry) ? 'exclGems' : 'exclBoth';
  if (owned(shop, entry)) return { price: tr('loja.owned'), safe };
  const area = { price: dualPriceHtml(entry), note: record && tierProgress(record, tierName), safe };
  if (!shop.account.loggedIn) return { ...area, main: tr('loja.loginToBuy') };
  // Asked before the offers, so a car that is both on offer and free to choose costs nothing. Its
  // button is neither short nor disabled, which also lets `markLead` pick it out.
  if (isFreePick(shop, entry)) {
    const note = tr('loja.excl.pickNote', { tier: tierName });
    return { ...area, price: trHtml('loja.excl.free'), note, gems: { label: tr('loja.excl.pick') } };
  }
  if (vitrine?.offers.some(({ id }) => id === car)) {
    // Spread last, so that a note from the currency buttons takes the place of the tier's
    // progress.
    return { ...area, ...paintCurrencyButtons(shop, entry) };
  }
  // Both remaining cases end in a disabled button; they differ in whether the car can still be
  // unlocked or is just not in the window now.
  const isLocked = vitrine?.locked.some(({ id }) => id === car);
  return {
    ...area,
    note: tr(isLocked ? 'loja.excl.lockedNote' : 'loja.excl.offNote'),
    gems: { label: tr(isLocked ? 'loja.vit.unlock' : 'loja.excl.off'), disabled: true },
  };
}

export function renderRainbowBuy(shop: ShopUi, entry: ShopEntry): BuyArea {
  const safe: BuyArea['safe'] = 'rainbow';
  if (owned(shop, entry)) return { price: tr('loja.owned'), note: tr('loja.rb.ownedNote'), safe };

  const area = { price: gemsHtml(walletAmount(entry, 'gems')), safe };
  const sale = rainbowWindow(entry.id);
  const state = rainbowState(entry.id);
  // The window itself is needed as well as the state, because the countdown runs to its start.
  if (sale && state === 'soon') {
    const label = trHtml('loja.rb.arrivesBtn', { left: countdownHtml('rb', sale.start) });
    return { ...area, note: tr('loja.rb.soonNote'), gems: { label, disabled: true } };
  }
  // A car without a sale window counts as sold out, like one whose days are over. Below this line
  // `sale` is certain to be there.
  if (!sale || state !== 'sale') {
    return { ...area, note: tr('loja.rb.goneNote'), gems: { label: tr('loja.rb.soldOut'), disabled: true } };
  }
  const leaves = trHtml('loja.rb.leavesShop', { left: countdownHtml('rb', sale.end) });
  // Asked after the dates, so that a guest too sees the countdown or the sold-out button, and is
  // invited to sign in only while the car can be bought.
  if (!shop.account.loggedIn) {
    return { ...area, main: tr('loja.loginToBuy'), note: joinNotes(priceNoteText(entry, shop.stock.catalog), leaves) };
  }
  // Any gold button is left out on purpose of the price above, which is in gems alone.
  const { gems, note } = paintCurrencyButtons(shop, entry);
  return { ...area, gems, note: joinNotes(note, leaves) };
}
