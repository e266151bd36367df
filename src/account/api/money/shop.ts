/** The shop's catalogue and showcases, and buying with gold or gems. */
import type { AccountClient } from '@/account/AccountClient';
import type { ReplyOf } from '@/account/accountUser';
import { REPLY_FEATURES } from '@/account/client/serverCall';
import { request } from '@/account/client/session';
import { withNonce } from '@/account/client/withNonce';
import { setServerClock } from '@/base/serverClock';
import type { Currency } from '@/economy/currency';
import { registerTexts, tr } from '@/shell/text/texts';
import type { RainbowSale, VitrineState } from '@/shop/catalogue/shopEntry';

registerTexts({ 'conta.shopOff': 'Loja indisponível.' });

/** The vitrine stands in a corner of other screens, which do not wait for it long. */
const VITRINE_TIMEOUT_MS = 8000;

export type ShopView = Omit<ReplyOf<'GET /api/shop'>, 'user'>;

/** All that the shop shows, or the text to show in its place. */
export async function shop(account: AccountClient): Promise<ShopView | string> {
  const reply = await request(account, 'GET /api/shop');
  if (!reply.ok || !Array.isArray(reply.catalog)) return (!reply.ok && reply.error) || tr('conta.shopOff');
  takeRainbow(account, reply.rainbow);
  const catalog = reply.catalog.map((entry) => (entry.descCars ? { ...entry, desc: entry.descCars } : entry));
  return { ...reply, catalog, oferta: reply.oferta?.od ? reply.oferta : null };
}

function takeRainbow(account: AccountClient, sale: RainbowSale | null | undefined): RainbowSale | null {
  if (!sale) return null;
  setServerClock(sale.now);
  account.rainbowState = sale;
  return sale;
}

/**
 * The server sets the price, and refuses where the player was shown another one. A refusal for too little money tells
 * `need` and `currency`; `colBonus` names the collections that this purchase completed.
 */
export function buyWithCoins(account: AccountClient, item: string, currency: Currency = 'gems', price?: number) {
  return withNonce(account, `buy ${item} ${currency}`, (nonce) =>
    request(account, 'POST /api/shop/buy', { item, currency, price, nonce, ft: REPLY_FEATURES }),
  );
}

/** An account from before the basic parts were items keeps those that its car was wearing. */
export function basicKeep(account: AccountClient, items: string[]) {
  return request(account, 'POST /api/shop/basicKeep', { items });
}

/** Buys what a collection still lacks. `gems` is the price that was shown: another one is refused. */
export function persoPack(account: AccountClient, col: string, gems: number, nonce: string) {
  return request(account, 'POST /api/perso/pacote', { col, gems, nonce, currency: 'gems' });
}

export function oferta(account: AccountClient) {
  return request(account, 'GET /api/oferta');
}

export async function rainbow(account: AccountClient): Promise<RainbowSale | null> {
  const reply = await request(account, 'GET /api/rainbow');
  return reply.ok ? takeRainbow(account, reply.rainbow) : null;
}

/** A refusal may carry `rainbow` too: the sale as it stands. */
export async function rainbowBuy(account: AccountClient, id: string, nonce: string) {
  const reply = await request(account, 'POST /api/rainbow', { id, nonce, currency: 'gems' });
  takeRainbow(account, reply.rainbow);
  return reply;
}

export async function vitrineView(account: AccountClient): Promise<VitrineState | null> {
  const reply = await request(account, 'GET /api/vitrine', undefined, { timeoutMs: VITRINE_TIMEOUT_MS });
  return reply.ok && Array.isArray(reply.vitrine?.offers) ? reply.vitrine : null;
}

/** With `pick`, the car is taken as a gift that the player may still choose. */
export function vitrineBuy(account: AccountClient, id: string, pick = false, currency: Currency = 'gems') {
  return withNonce(account, `vitrine ${id} ${pick} ${currency}`, (nonce) =>
    request(account, 'POST /api/vitrine', { id, pick, currency, nonce }),
  );
}
