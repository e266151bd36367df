/** How the two currencies are written wherever a price, a reward or a wallet shows: gold, and gems. */
import { type HtmlValue, html, type Markup, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { fmtNumber } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { MARKET_RULES } from './market/marketRecords';

registerTexts({
  'loja.cur.gold': '{qty} de ouro',
  'loja.cur.gem1': '{qty} diamante',
  'loja.cur.gems': '{qty} diamantes',
  'loja.cur.miss1': 'Falta {what}',
  'loja.cur.miss': 'Faltam {what}',
  'loja.cur.or': 'ou',
  'loja.cur.pend': '+{qty} a liberar',
});
registerTexts(
  {
    'loja.cur.pendTitle': 'Diamantes de vendas no Mercado: liberam em {hours} h',
    'loja.cur.pendTitle2': 'Diamantes de vendas no Mercado: entram no saldo {hours} h depois da venda',
  },
  { hours: MARKET_RULES.pendingHours },
);

export type Currency = 'gold' | 'gems';

/** A wallet, a user record or a price. Older records call the gems `coins`; a sale's gems are pending for a day. */
type Amounts = { gold?: number; gems?: number; coins?: number; gemsPending?: number } | null | undefined;

export const COIN_ICON_HTML = html`<i class="coin" aria-hidden="true"></i>`;
export const GEM_ICON_HTML = html`<i class="gem" aria-hidden="true"></i>`;

export function fmtAmount(amount?: number): string {
  return fmtNumber(Math.max(0, Math.floor(amount || 0)));
}

/** A price in real money. */
export function fmtBRL(reais: number): string {
  return fmtNumber(reais, { style: 'currency', currency: 'BRL', currencyDisplay: 'narrowSymbol' });
}

/** "1.500 de ouro", "1 diamante". */
export function amountLabel(currency: Currency, amount: number): string {
  const params = { qty: fmtAmount(amount) };
  if (currency === 'gold') return tr('loja.cur.gold', params);
  return amount === 1 ? tr('loja.cur.gem1', params) : tr('loja.cur.gems', params);
}

/** "Faltam 3 diamantes". */
export function missingText(currency: Currency, amount: number): string {
  const params = { what: amountLabel(currency, amount) };
  return amount === 1 ? tr('loja.cur.miss1', params) : tr('loja.cur.miss', params);
}

/** The icon and the number. */
export function amountHtml(currency: Currency, amount: number, extraClass = ''): Markup {
  const classes = `amt amt-${currency} ${extraClass}`.trim();
  const icon = currency === 'gold' ? COIN_ICON_HTML : GEM_ICON_HTML;
  return html`<span class="${classes}" role="img" aria-label="${amountLabel(currency, amount)}">${icon}${fmtAmount(amount)}</span>`;
}

export const goldHtml = (amount: number, extraClass?: string) => amountHtml('gold', amount, extraClass);
export const gemsHtml = (amount: number, extraClass?: string) => amountHtml('gems', amount, extraClass);

/** What a wallet holds, or a price asks, of one currency. */
export function walletAmount(amounts: Amounts, currency: Currency): number {
  return (currency === 'gold' ? amounts?.gold : (amounts?.gems ?? amounts?.coins)) ?? 0;
}

export function noGoldPrice(price: Amounts): boolean {
  return !(walletAmount(price, 'gold') > 0);
}

/** "300 ou 15": either currency pays. An old price stands struck through before the one that took its place. */
export function dualPriceHtml(price: Amounts, oldPrice?: Amounts): Markup {
  const part = (currency: Currency): HtmlValue => {
    const amount = walletAmount(price, currency);
    const old = walletAmount(oldPrice, currency);
    const struck = old !== 0 && old !== amount && html`<s>${fmtAmount(old)}</s>`;
    return amount !== 0 && [struck, amountHtml(currency, amount)];
  };
  const pair = (...content: HtmlValue[]) => html`<span class="cur-pair">${content}</span>`;
  const [gold, gems] = [part('gold'), part('gems')];
  const or = html`<small class="or">${tr('loja.cur.or')}</small>`;
  return html`<span class="dual-cur">${gold && gems ? [pair(gold), pair(or, gems)] : pair(gold || gems)}</span>`;
}

/** What stands inside a `wallet-chip`. */
export function walletChipHtml(wallet: Amounts): Markup {
  const counter = (currency: Currency, icon: Markup, note?: HtmlValue) =>
    html`<span class="w-cur w-${currency}">${icon}<b>${fmtAmount(walletAmount(wallet, currency))}</b>${note}</span>`;
  const pending = pendingHtml(wallet, tr('loja.cur.pendTitle'));
  return html`${counter('gold', COIN_ICON_HTML)}${counter('gems', GEM_ICON_HTML, pending)}`;
}

function pendingHtml(wallet: Amounts, title: string): Markup | null {
  const qty = fmtAmount(wallet?.gemsPending);
  return wallet?.gemsPending
    ? html`<small class="w-pend" title="${title}">${tr('loja.cur.pend', { qty })}</small>`
    : null;
}

/** Keeps a note of the pending gems at the end of the element, for as long as there are any. */
export function setPendingNote(element: Element | null | undefined, wallet: Amounts): void {
  const note = pendingHtml(wallet, tr('loja.cur.pendTitle2'));
  element?.querySelector(':scope > .w-pend')?.remove();
  if (element && note) mountMarkup(note, element);
}

/** Rewrites the two numbers in place; an empty chip is filled. */
export function updateWalletChip(chip: Element | null, wallet: Amounts): void {
  if (chip && !chip.firstElementChild) setHtml(chip, walletChipHtml(wallet));
  for (const currency of ['gold', 'gems'] as const) {
    const counter = chip?.querySelector(`.w-${currency} b`);
    if (counter) counter.textContent = fmtAmount(walletAmount(wallet, currency));
  }
  setPendingNote(chip?.querySelector('.w-gems'), wallet);
}
