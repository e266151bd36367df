/** The open sheet's price, the buttons that pay it, and what is said about them. Only `renderBuy` writes to the page. */
import { elById, setShown } from '@/base/dom/elements';
import { type HtmlValue, html, type Markup, setHtml } from '@/base/dom/html';
import { loanLeftFor, loanLeftText } from '@/cars/owned/itemLoans';
import {
  type Currency,
  fmtAmount,
  fmtBRL,
  GEM_ICON_HTML,
  gemsHtml,
  goldHtml,
  noGoldPrice,
  walletAmount,
} from '@/economy/currency';
import { isStoreBuild } from '@/shell/appShell';
import { tr, trHtml } from '@/shell/text/texts';
import { packSavings, priceNoteText } from '../catalogue/packFacts';
import type { ShopEntry } from '../catalogue/shopEntry';
import { paintCountdowns } from '../list/countdowns';
import type { ShopUi } from '../ShopUi';
import { owned } from '../shopOwnership';
import { renderExclBuy, renderRainbowBuy } from './carBuyAreas';
import { type BuyArea, type CoinButton, joinNotes, paintCurrencyButtons } from './coinButtons';

const DEFAULT_TESTER_DISCOUNT = 10;
const COIN_BUTTONS: Readonly<Record<Currency, string>> = { gold: 'sheet-buy-gold', gems: 'sheet-buy-coins' };

/** An app store takes its payments itself. */
export function takesPix({ stock }: Pick<ShopUi, 'stock'>): boolean {
  return stock.pix && !isStoreBuild();
}

/** A tester's price takes the place of a higher one. */
function reaisHtml({ price = 0, tprice }: ShopEntry): Markup {
  return tprice && tprice < price ? html`<s>${fmtBRL(price)}</s> ${fmtBRL(tprice)}` : html`${fmtBRL(price)}`;
}

/** The first way to pay stands large, and the others follow an "ou". */
function priceHtml(entry: ShopEntry, inReais: boolean): HtmlValue {
  const [gems, gold] = [walletAmount(entry, 'gems'), walletAmount(entry, 'gold')];
  const ways = [inReais && reaisHtml(entry), gems > 0 && gemsHtml(gems), gold > 0 && goldHtml(gold)];
  const [main, ...others] = ways.filter((way) => way !== false);
  const amt = others.map((way, nth) => [nth > 0 && html` <i>${tr('loja.or')}</i> `, way]);
  return [main, others.length > 0 && html` <small class="or">${trHtml('loja.orAmt', { amt })}</small>`];
}

/** How much less a pack costs than its pieces, or a year than its months. */
function paintSave(entry: ShopEntry, { stock }: ShopUi): HtmlValue {
  const savings = packSavings(entry, stock.catalog);
  if (!savings) return null;
  if ('pct' in savings) return savings.pct > 0 && trHtml('loja.save.pct', savings);
  const { save, sum } = savings;
  return save > 0 && trHtml('loja.save.gems', { icon: GEM_ICON_HTML, save: fmtAmount(save), sum: fmtAmount(sum) });
}

function safeLineOf(shop: ShopUi, entry: ShopEntry): string {
  if (noGoldPrice(entry)) return takesPix(shop) ? 'gemsPix' : 'gems';
  return takesPix(shop) ? 'all' : 'both';
}

/** Gems and bundles are sold for real money only. */
function moneyBuyArea(shop: ShopUi, entry: ShopEntry): BuyArea {
  const area = { price: reaisHtml(entry), safe: entry.kind };
  if (!takesPix(shop)) return { ...area, note: tr('loja.note.soon') };
  const main = tr(shop.account.loggedIn ? 'loja.buyPix' : 'loja.loginToBuy');
  return { ...area, main, note: priceNoteText(entry, shop.stock.catalog) };
}

/** Beside the balance. */
function remarks({ account: { user }, stock }: ShopUi, { id, price = 0, tprice }: ShopEntry): HtmlValue[] {
  const loan = loanLeftFor(id);
  return [
    !stock.pix && !isStoreBuild() && tr('loja.note.pixSoon'),
    loan > 0 && trHtml('loja.note.loan', { left: loanLeftText(loan) }),
    tprice !== undefined &&
      tprice < price &&
      tr('loja.note.tester', { pct: user?.testerDisc || DEFAULT_TESTER_DISCOUNT }),
  ];
}

function itemBuyArea(shop: ShopUi, entry: ShopEntry): BuyArea {
  const { loggedIn, vip } = shop.account;
  const inReais = (entry.price ?? 0) > 0 && takesPix(shop);
  const area = { price: priceHtml(entry, inReais), save: paintSave(entry, shop), safe: safeLineOf(shop, entry) };
  if (!loggedIn) return { ...area, main: tr('loja.loginToBuy'), note: tr('loja.note.freeAcc') };
  const { gold, gems, note } = paintCurrencyButtons(shop, entry);
  const buy = entry.kind === 'vip' && vip ? 'loja.renewPix' : 'loja.buyPix';
  return { ...area, gold, gems, main: inReais ? tr(buy) : undefined, note: joinNotes(note, ...remarks(shop, entry)) };
}

export function buyAreaOf(shop: ShopUi, entry: ShopEntry): BuyArea {
  if (entry.kind === 'rainbow') return renderRainbowBuy(shop, entry);
  if (owned(shop, entry)) return { price: tr('loja.owned'), safe: safeLineOf(shop, entry) };
  if (entry.kind === 'excl') return renderExclBuy(shop, entry);
  return entry.kind === 'coins' || entry.kind === 'bundle' ? moneyBuyArea(shop, entry) : itemBuyArea(shop, entry);
}

function paintPart(id: string, content: HtmlValue): HTMLElement {
  const element = elById(id);
  setHtml(element, html`${content}`);
  setShown(element, Boolean(content));
  return element;
}

/** The one that was pressed says so until the server has answered. */
function paintCoinButton({ selected, buying }: ShopUi, currency: Currency, button: CoinButton | undefined): void {
  const busyLabel = buying?.id === selected?.id && buying?.currency === currency && buying.label;
  const element = paintPart(COIN_BUTTONS[currency], busyLabel || button?.label) as HTMLButtonElement;
  element.classList.toggle('short', !busyLabel && button?.short === true);
  element.disabled = Boolean(busyLabel || button?.disabled);
}

/** @param said takes the place of the note: why the last press bought nothing */
export function renderBuy(shop: ShopUi, said?: HtmlValue): void {
  if (!shop.selected) return;
  const area = buyAreaOf(shop, shop.selected);
  paintPart('sheet-price', area.price);
  paintPart('sheet-save', area.save);
  paintPart('sheet-price-note', said ?? area.note);
  paintPart('sheet-buy', area.main);
  paintCoinButton(shop, 'gold', area.gold);
  paintCoinButton(shop, 'gems', area.gems);
  setHtml(elById('sheet-safe-text'), html`${tr(`loja.safe.${area.safe}`)}`);
  paintCountdowns(elById('sheet-info'));
}
