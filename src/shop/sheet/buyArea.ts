/** The open sheet's price, the buttons that pay it, and what is said about them. Only `renderBuy` writes to the page. */
import { TESTER_OFF } from '@/account/tester/testerRules';
import { elById, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setHtml } from '@/base/dom/html';
import { loanLeftFor, loanLeftText } from '@/cars/owned/itemLoans';
import { amountHtml, type Currency, fmtAmount, GEM_ICON_HTML, noGoldPrice, walletAmount } from '@/economy/currency';
import { giftable } from '@/economy/gifts/giftKinds';
import { isStoreBuild } from '@/shell/appShell';
import { speak } from '@/shell/page/spokenMessages';
import { tr, trHtml } from '@/shell/text/texts';
import { packSavings, priceNoteText } from '../catalogue/packFacts';
import type { ShopEntry } from '../catalogue/shopEntry';
import { reaisHtml } from '../list/catalogueCards';
import { paintCountdowns } from '../list/countdowns';
import { paintMoneyWays } from '../pay/moneyWays';
import type { ShopUi } from '../ShopUi';
import { entryOf } from '../shopOpening';
import { owned } from '../shopOwnership';
import { storeTitle } from '../store/storePlugins';
import { iapOfferPrice } from '../store/storePrices';
import { renderExclBuy, renderRainbowBuy } from './carBuyAreas';
import { type BuyArea, type CoinButton, joinNotes, paintCurrencyButtons } from './coinButtons';
import { paintPart } from './paintPart';
import '../texts/sheetTexts';

/**
 * The ids do not follow one pattern: the button for gems is the one that ends in "coins".
 */
const COIN_BUTTONS: Readonly<Record<Currency, string>> = { gold: 'sheet-buy-gold', gems: 'sheet-buy-coins' };

/** An app store takes its payments itself. */
export function takesPix({ stock }: Pick<ShopUi, 'stock'>): boolean {
  return stock.pix && !isStoreBuild();
}

/** How much less a pack costs than its pieces, or a year than its months. */
function paintSave(entry: ShopEntry, { stock }: ShopUi): HtmlValue {
  // The savings come in two shapes, a percentage or an amount of gems with the sum of the pieces.
  // Zero or less shows nothing.
  const savings = packSavings(entry, stock.catalog);
  if (!savings) return null;
  if ('pct' in savings) return savings.pct > 0 && trHtml('loja.save.pct', savings);
  const { save, sum } = savings;
  return save > 0 && trHtml('loja.save.gems', { icon: GEM_ICON_HTML, save: fmtAmount(save), sum: fmtAmount(sum) });
}

/**
 * An entry without a price in reais counts as 0 and is thus not sold for money.
 */
function isSoldInReais(shop: ShopUi, { price = 0 }: ShopEntry): boolean {
  return price > 0 && takesPix(shop);
}

/**
 * Picks the ending of the `loja.safe.` text from two questions, whether gold pays the entry and
 * whether Pix does: a kit for gems and Pix gives `gemsPix`, a car for gold and gems gives `both`.
 */
function safeLineOf(shop: ShopUi, entry: ShopEntry): BuyArea['safe'] {
  if (noGoldPrice(entry)) return isSoldInReais(shop, entry) ? 'gemsPix' : 'gems';
  return isSoldInReais(shop, entry) ? 'all' : 'both';
}

/** Gems and bundles are sold for real money only. */
function moneyBuyArea(shop: ShopUi, entry: ShopEntry): BuyArea {
  // Payment by card changes the texts, not the button: a bundle then ends in `bundleCard` instead
  // of `bundle`.
  const byCard = shop.card.takes(entry);
  const goods = entry.kind === 'bundle' ? 'bundle' : 'coins';
  const safe: BuyArea['safe'] = byCard ? `${goods}Card` : goods;
  const area = { price: reaisHtml(entry), safe };
  // Without Pix the price is still shown, but there is no main button to press.
  if (!takesPix(shop)) return { ...area, note: tr('loja.note.soon') };
  const main = tr(shop.account.loggedIn ? 'loja.buyPix' : 'loja.loginToBuy');
  if (entry.kind === 'bundle') return { ...area, main, note: tr(entry.od ? 'loja.note.od' : 'loja.note.once') };
  return { ...area, main, note: priceNoteText(entry, shop.stock.catalog, byCard) };
}

/** Where an app store takes the money, at its own price. */
function storeBuyArea(shop: ShopUi, entry: ShopEntry): BuyArea {
  const isOwned = owned(shop, entry);
  const price = isOwned ? tr('loja.owned') : iapOfferPrice(shop, entry);
  const buy = tr(shop.account.loggedIn ? 'loja.buy' : 'loja.loginToBuy');
  // No button without a price: the store may not have named one, and an owned offer cannot be
  // bought again.
  const main = isOwned || !price ? undefined : buy;
  return { price, main, note: tr(entry.od ? 'loja.note.od' : 'loja.note.once'), safe: 'store' };
}

/** Beside the balance. */
function remarks(shop: ShopUi, entry: ShopEntry): HtmlValue[] {
  // Entries that do not apply are false, and are left for `joinNotes` to deal with. `tprice` falls
  // back to `price`, so the tester's remark needs a price that is really lower.
  const { stock, account } = shop;
  const { id, price = 0, tprice = price } = entry;
  const loan = loanLeftFor(id);
  return [
    !stock.pix && !isStoreBuild() && tr('loja.note.pixSoon'),
    loan > 0 && trHtml('loja.note.loan', { left: loanLeftText(loan) }),
    tprice < price &&
      isSoldInReais(shop, entry) &&
      tr('loja.note.tester', { pct: account.user?.testerDisc || TESTER_OFF }),
  ];
}

/** The first currency that the item is sold in, and smaller what else pays it. */
function itemPriceHtml(entry: ShopEntry, inReais: boolean): Markup {
  const amount = (currency: Currency) => {
    const price = walletAmount(entry, currency);
    return price > 0 && amountHtml(currency, price);
  };
  // The order decides what is large: reais, then gems, then gold. An item for 49 gems and 980 gold
  // without a price in reais shows 49 large and 980 small behind it. Amounts of zero drop out
  // beforehand.
  const [main, ...others] = [inReais && reaisHtml(entry), amount('gems'), amount('gold')].filter(Boolean);
  if (others.length === 0) return html`${main}`;
  const amt = html`${others.map((other, nth) => [nth > 0 && html` <i>${tr('loja.or')}</i> `, other])}`;
  return html`${main} <small class="or">${trHtml('loja.orAmt', { amt })}</small>`;
}

function itemBuyArea(shop: ShopUi, entry: ShopEntry): BuyArea {
  const { loggedIn, vip } = shop.account;
  const inReais = isSoldInReais(shop, entry);
  const area = {
    price: itemPriceHtml(entry, inReais),
    save: paintSave(entry, shop),
    safe: safeLineOf(shop, entry),
  };
  // A guest gets the one button that leads to signing in; the currency buttons would need a
  // wallet.
  if (!loggedIn) return { ...area, main: tr('loja.loginToBuy'), note: tr('loja.note.freeAcc') };
  const { gold, gems, note } = paintCurrencyButtons(shop, entry);
  const buy = entry.kind === 'vip' && vip ? 'loja.renewPix' : 'loja.buyPix';
  // The main button is the one for Pix. Where reais are not taken it stays undefined, and gold and
  // gems are what is left.
  return { ...area, gold, gems, main: inReais ? tr(buy) : undefined, note: joinNotes(note, ...remarks(shop, entry)) };
}

/** What was on sale for a day may still stand on a sheet that was open at midnight. */
function endedBuyArea(shop: ShopUi, entry: ShopEntry): BuyArea {
  // The one button left is disabled, so an offer that has ended cannot be paid from a sheet still
  // open.
  const note = entry.od && tr('loja.od.changed');
  return { price: null, note, gems: { label: tr('loja.excl.off'), disabled: true }, safe: safeLineOf(shop, entry) };
}

/**
 * The order of the questions matters. Rainbow and exclusive cars go first, as they have sale rules
 * of their own and may be absent from what `entryOf` finds. What is owned is exempt from the check
 * for ended offers, so it still reads as owned after it has left the shop. Bundles in a store
 * build come before the general answer for owned things, because `storeBuyArea` answers that
 * itself.
 */
export function buyAreaOf(shop: ShopUi, entry: ShopEntry): BuyArea {
  if (entry.kind === 'rainbow') return renderRainbowBuy(shop, entry);
  if (entry.kind === 'excl') return renderExclBuy(shop, entry);
  if (!owned(shop, entry) && !entryOf(shop, entry.id)) return endedBuyArea(shop, entry);
  if (entry.kind === 'bundle' && isStoreBuild()) return storeBuyArea(shop, entry);
  if (owned(shop, entry)) return { price: tr('loja.owned'), safe: safeLineOf(shop, entry) };
  return entry.kind === 'coins' || entry.kind === 'bundle' ? moneyBuyArea(shop, entry) : itemBuyArea(shop, entry);
}

/** One action of the sheet shines: the first that the player can afford. */
function markLead({ gold, gems, main }: BuyArea): void {
  const payable = (button: CoinButton | undefined) => button && !button.short && !button.disabled;
  // Gold goes before gems, and gems before the main button. With 6,000 gold and no gems, a car for
  // 6,000 gold or 300 gems lights up the gold button. If neither currency suffices, the main
  // button leads, provided it has a label; otherwise none does.
  const lead = payable(gold) ? COIN_BUTTONS.gold : payable(gems) ? COIN_BUTTONS.gems : main && 'sheet-buy';
  // All three are set at every painting, so the mark of an earlier state does not stay behind.
  for (const id of [...Object.values(COIN_BUTTONS), 'sheet-buy']) {
    elById(id).classList.toggle('primary', id === lead);
    elById(id).classList.toggle('btn', id !== lead);
  }
}

/** The one that was pressed says so until the server has answered. */
function paintCoinButton({ selected, buying }: ShopUi, currency: Currency, button: CoinButton | undefined): void {
  // Both the entry and the currency have to match: the other currency's button keeps its own
  // label, and so does the sheet of another item opened meanwhile.
  const busyLabel = buying?.id === selected?.id && buying?.currency === currency && buying.label;
  const element = paintPart(COIN_BUTTONS[currency], busyLabel || button?.label) as HTMLButtonElement;
  element.classList.toggle('short', !busyLabel && button?.short === true);
  // Disabled while the purchase runs, which keeps a second press from paying twice. A button that
  // is merely short stays pressable, since it leads on to the gem packs.
  element.disabled = Boolean(busyLabel || button?.disabled);
}

/** @param whyNot takes the place of the note: why the last press bought nothing */
export function renderBuy(shop: ShopUi, whyNot: ShopUi['whyNot'] = () => null): void {
  // Kept on the shop as a function, so that later repaints show the reason too and work out its
  // text anew. A call without an argument clears it.
  shop.whyNot = whyNot;
  repaintBuy(shop);
  // Spoken after painting, because the words are taken from the element. An ordinary note is not
  // read out.
  if (whyNot()) speak(elById('sheet-price-note'));
}

/** The wallet, or what is owned, may have changed without a press here. */
export function repaintBuy(shop: ShopUi): void {
  // Account changes call this at any time, also with no sheet open.
  if (!shop.selected) return;
  const area = buyAreaOf(shop, shop.selected);
  paintPart('sheet-price', area.price);
  paintPart('sheet-save', area.save);
  // With `??` a reason that is false or an empty string would blank the note; the reason has to be
  // null for the ordinary note to show.
  paintPart('sheet-price-note', shop.whyNot() ?? area.note);
  paintPart('sheet-buy', area.main);
  paintCoinButton(shop, 'gold', area.gold);
  paintCoinButton(shop, 'gems', area.gems);
  setShown(elById('sheet-gift'), shop.account.loggedIn && giftable(shop.selected));
  markLead(area);
  setHtml(elById('sheet-safe-text'), html`${tr(`loja.safe.${area.safe}`, { store: storeTitle() })}`);
  paintMoneyWays(shop, shop.selected, takesPix(shop));
  // Comes after the parts, since notes and labels may have brought new countdowns, such as those
  // of the rainbow cars.
  paintCountdowns(elById('sheet-info'));
}
