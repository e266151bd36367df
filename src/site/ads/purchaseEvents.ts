/** Tells the attribution plugin of a purchase in an app store, once, after our server has verified it. */
import { fromBase64Url } from '@/base/base64Url';
import { asRecord, isFiniteNumber, textOr } from '@/base/fields';
import { roundTo } from '@/base/maths';
import { readIdList, writeIdList } from '@/base/storage';
import { isPlayBuild } from '@/shell/appShell';
import { type AttributionEvent, hasAttribution, trackEvent } from './installAttribution';

/**
 * Ids already told, kept in storage so that they outlast a restart. App Store ids are stored bare,
 * those of Google Play with the prefix "play_".
 */
const TOLD_KEY = 'corvena.ttTx';
const LONGEST = { payload: 16_384, productId: 128, token: 40 } as const;
const MOST_PIECES = 10;
/** Whatever costs more is a mistake. */
const TOO_DEAR = 100_000;
/**
 * Google Play prices come in millionths of the currency's unit: 4,990,000 becomes 4.99.
 */
const MICROS = 1_000_000;

const CURRENCY = /^[A-Z]{3}$/;
const TRANSACTION_ID = /^[a-z\d-]{1,64}$/i;
const ORDER_ID = /^[\w.:-]{4,64}$/;

export interface AppStorePurchase {
  transactionId: string;
  productId: string;
  environment: string;
  value: number;
  currency: string;
  quantity: number;
}

export interface PlaySale {
  /** Empty for a purchase that has none. */
  orderId: string;
  token: string;
  productId: string;
  priceMicros: number;
  currency: string;
  /** A tester has bought. */
  test: boolean;
}

const isProduct = (id: string): boolean => id !== '' && id.length <= LONGEST.productId;

/**
 * Takes the middle one of the parts between dots, which in a signed token is the payload, and
 * decodes it without looking at the signature. A part that is missing, too long, badly encoded or
 * not JSON gives null instead of an exception.
 */
function payloadOf(signed: string): unknown {
  const payload = signed.split('.')[1] ?? '';
  if (!payload || payload.length > LONGEST.payload) return null;
  try {
    return JSON.parse(new TextDecoder().decode(fromBase64Url(payload)));
  } catch {
    return null;
  }
}

/** Null for what is no valid purchase of something that is used up. The server has checked the signature. */
export function parseAppStorePurchase(signed: string): AppStorePurchase | null {
  // The default of 1 stands in only for a quantity that is absent; a null is kept and fails the
  // integer test below.
  const { price, quantity = 1, type, revocationDate, ...fields } = asRecord(payloadOf(signed));
  const [transactionId, productId, environment, currency] = [
    fields.transactionId,
    fields.productId,
    fields.environment,
    fields.currency,
  ].map((field) => textOr(field, LONGEST.payload, ''));
  // A revocation date of whatever value means the purchase was taken back, so it is not reported
  // as a sale.
  const isSold = type === 'Consumable' && revocationDate === undefined && isFiniteNumber(price) && price > 0;
  const isCounted = Number.isInteger(quantity) && Number(quantity) >= 1 && Number(quantity) <= MOST_PIECES;
  const isNamed = TRANSACTION_ID.test(transactionId) && isProduct(productId) && CURRENCY.test(currency.toUpperCase());
  if (!isSold || !isCounted || !isNamed) return null;
  const pieces = Number(quantity);
  // The price is for one piece, in thousandths of the currency's unit: 4990 with a quantity of 2
  // gives 4.99 * 2 = 9.98.
  const value = roundTo((price / 1000) * pieces, 2);
  return { transactionId, productId, environment, value, currency: currency.toUpperCase(), quantity: pieces };
}

/**
 * Notes the id before the event goes out and waits for no result. A purchase is therefore told at
 * most once: if the plugin call fails, it is not tried again.
 */
function tellOnce(id: string, event: AttributionEvent): void {
  const told = readIdList(TOLD_KEY);
  if (told.includes(id)) return;
  writeIdList(TOLD_KEY, [...told, id]);
  trackEvent(event);
}

export function trackAppStorePurchase(signed: string): void {
  // Gives false without the plugin, which also saves the parsing, and null for an invalid
  // purchase; both end here.
  const purchase = hasAttribution() && parseAppStorePurchase(signed);
  if (!purchase) return;
  const { transactionId, productId, environment, value, currency, quantity } = purchase;
  tellOnce(transactionId, {
    name: 'purchase',
    eventId: `apple_${transactionId}`,
    value,
    currency,
    contentId: productId,
    quantity,
    production: environment === 'Production',
  });
}

export function trackPlayPurchase({ orderId, token, productId, priceMicros, currency, test }: PlaySale): void {
  if (!isPlayBuild() || !hasAttribution()) return;
  // A purchase without a usable order id is known by its token, stripped to word characters and
  // hyphens and cut to 40. The same sale has to arrive with the same fields each time, or it would
  // count as another.
  const id = ORDER_ID.test(orderId) ? orderId : token.replace(/[^\w-]/g, '').slice(0, LONGEST.token);
  const value = roundTo(priceMicros / MICROS, 2);
  const money = currency.toUpperCase();
  // The range is tested in the negative so that NaN, which fails every comparison, is refused too.
  // The length check matters for ids made from a token, since an order id that matched already has
  // four characters.
  if (id.length < 4 || !isProduct(productId) || !CURRENCY.test(money) || !(value > 0 && value < TOO_DEAR)) return;
  const eventId = `play_${id}`;
  tellOnce(eventId, {
    name: 'purchase',
    eventId,
    value,
    currency: money,
    contentId: productId,
    quantity: 1,
    production: !test,
  });
}
