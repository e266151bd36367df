/**
 * Buying from the sheet with gold or gems. An answer may come late: it is painted only while its own entry is still on
 * the sheet, and for the player who asked.
 */
import { buyWithCoins, rainbowBuy, vitrineBuy } from '@/account/api/money/shop';
import { refresh } from '@/account/client/session';
import { withNonce } from '@/account/client/withNonce';
import { type HtmlValue, html } from '@/base/dom/html';
import { type Currency, missingText, walletAmount } from '@/economy/currency';
import { howGemsText } from '@/economy/earnHelp';
import { isStoreBuild } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { tr } from '@/shell/text/texts';
import type { ShopEntry } from '../catalogue/shopEntry';
import { collectionBonusName, reloadPerso } from '../list/collections';
import { gemPacks } from '../list/gemsPane';
import type { ShopUi } from '../ShopUi';
import { renderBuy } from './buyArea';
import { exclusiveCarOf, isFreePick } from './carBuyAreas';
import { celebrate } from './celebration';
import { openSheet } from './itemSheet';

interface Answer {
  ok: boolean;
  error?: string;
  net?: boolean;
}

/** The pressed button is busy until the answer comes. Answers it, and whether the player is still looking. */
async function ask<Reply extends Answer>(
  shop: ShopUi,
  entry: ShopEntry,
  currency: Currency,
  send: () => Promise<Reply>,
  label = tr('loja.buying'),
): Promise<{ reply: Reply; isShown: boolean }> {
  const { account } = shop;
  const { playerKey } = account;
  const buying = { id: entry.id, currency, label };
  shop.buying = buying;
  renderBuy(shop);
  const reply = await send();
  if (shop.buying === buying) shop.buying = null;
  // A refusal means that the wallet or the prices on show were out of date.
  if (!reply.ok && !reply.net) void refresh(account);
  return { reply, isShown: shop.selected?.id === entry.id && account.playerKey === playerKey };
}

/** After the shop's records have taken what came with the answer. */
function showOutcome(shop: ShopUi, entry: ShopEntry, { reply, isShown }: { reply: Answer; isShown: boolean }): void {
  shop.refresh();
  if (!isShown) return;
  if (reply.ok) celebrate(shop, entry);
  else renderBuy(shop, () => html`<span class="bad">${reply.error || tr('loja.buyFail')}</span>`);
}

export async function buyFromSheet(shop: ShopUi, entry: ShopEntry, currency: Currency): Promise<void> {
  const price = walletAmount(entry, currency);
  const outcome = await ask(shop, entry, currency, () => buyWithCoins(shop.account, entry.id, currency, price));
  const { reply } = outcome;
  const completed = reply.ok && reply.colBonus[0];
  if (completed) {
    const text = tr('perso.col.done', { bonus: collectionBonusName(completed) });
    shop.collection.note = { id: completed, text, bad: false };
  }
  showOutcome(shop, entry, outcome);
  const isOutdated = reply.ok ? shop.stock.perso !== null : !reply.net;
  if (isOutdated && (await reloadPerso(shop))) shop.refresh();
}

/** @param pick takes the car as the gift of a pack */
export async function buyExcl(shop: ShopUi, entry: ShopEntry, pick: boolean, currency: Currency = 'gems') {
  const send = () => vitrineBuy(shop.account, exclusiveCarOf(entry), pick, currency);
  const outcome = await ask(shop, entry, currency, send, tr(pick ? 'loja.picking' : 'loja.buying'));
  const { reply } = outcome;
  // A refusal carries the window as it stands.
  if (reply.vitrine) shop.stock.vitrine = reply.vitrine;
  showOutcome(shop, entry, outcome);
}

export async function buyRainbow(shop: ShopUi, entry: ShopEntry): Promise<void> {
  const { account } = shop;
  const car = entry.id.slice('car:'.length);
  const send = () => withNonce(account, `rainbow ${car}`, (nonce) => rainbowBuy(account, car, nonce));
  const outcome = await ask(shop, entry, 'gems', send);
  if (account.rainbowState) shop.stock.rainbow = account.rainbowState;
  showOutcome(shop, entry, outcome);
}

function missingFor({ account }: ShopUi, entry: ShopEntry, currency: Currency): number {
  return walletAmount(entry, currency) - walletAmount(account.user, currency);
}

/** How to come by what is missing, where it cannot be bought on the spot. */
function shortNote(shop: ShopUi, entry: ShopEntry, currency: Currency): HtmlValue {
  const missing = missingFor(shop, entry, currency);
  if (missing <= 0) return null;
  const lack = html`<span class="bad">${missingText(currency, missing)}.</span>`;
  if (currency === 'gold') return [lack, ' ', tr('loja.how.gold')];
  const help =
    entry.kind === 'rainbow' &&
    html` <button type="button" class="cv-sec" data-earn-help>${tr('loja.how.gemsBtn')}</button>`;
  return [lack, ' ', switchOn('semDiamanteGratis') ? howGemsText() : tr('loja.how.gems'), help];
}

function sayShort(shop: ShopUi, entry: ShopEntry, currency: Currency): void {
  renderBuy(shop, () => shortNote(shop, entry, currency));
}

/** The smallest pack that covers what is missing, or else the largest. The player is led back to the item from there. */
function openGemPack(shop: ShopUi, entry: ShopEntry, missing: number): void {
  if (isStoreBuild()) {
    shop.wanted = entry;
    void shop.openCoins({ fromShop: true });
    return;
  }
  const packs = gemPacks(shop);
  const pack = packs.find(({ amount = 0 }) => amount >= missing) ?? packs.at(-1);
  if (!pack) return;
  shop.wanted = entry;
  openSheet(shop, pack);
}

/** The gold button, or the one for gems. */
export function coinsClick(shop: ShopUi, currency: Currency): void {
  const entry = shop.selected;
  if (!entry) return;
  if (currency === 'gems' && isFreePick(shop, entry)) return void buyExcl(shop, entry, true);

  const missing = missingFor(shop, entry, currency);
  if (missing > 0) {
    if (currency === 'gems' && !shop.noGemSales) openGemPack(shop, entry, missing);
    else sayShort(shop, entry, currency);
  } else if (entry.kind === 'excl') void buyExcl(shop, entry, false, currency);
  else if (entry.kind === 'rainbow') void buyRainbow(shop, entry);
  else void buyFromSheet(shop, entry, currency);
}
