/** Paying with real money: the app stores, the club, Pix and cards. The server alone decides what was paid. */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf, ServerResult } from '@/account/accountUser';
import { deviceId } from '@/account/client/deviceId';
import { request } from '@/account/client/session';
import { isOneOf } from '@/base/fields';
import type { CardInfoReply, OrderState, PixState } from '@/shop/catalogue/paymentRecords';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { campaignParams } from '@/site/visitOrigin';

const ORDER_STATES = ['pending', 'review', 'paid', 'refused', 'reversed'] as const satisfies readonly OrderState[];
const ORDER_ID_PREFIX = 'ORDE_';

export const iapConfig = (account: AccountClient) => request(account, 'GET /api/iap/apple');

/** `att` is the device's answer to the question whether it may be tracked. */
export function iapVerify(account: AccountClient, jws: string, att = '') {
  return request(account, 'POST /api/iap/apple', { jws, ...(att && { att }) });
}

export const playConfig = (account: AccountClient) => request(account, 'GET /api/iap/play');

export function playVerify(account: AccountClient, purchaseToken: string, productId: string) {
  return request(account, 'POST /api/iap/play', { purchaseToken, productId });
}

export const playSubConfig = (account: AccountClient) => request(account, 'GET /api/iap/play/sub');

export function playSubVerify(account: AccountClient, purchaseToken: string, productId: string) {
  return request(account, 'POST /api/iap/play/sub', { purchaseToken, productId });
}

export const clubeState = (account: AccountClient) => request(account, 'GET /api/clube');
export const clubeClaim = (account: AccountClient) => request(account, 'POST /api/clube/resgatar');

/** The device, and the campaign that brought its player. */
const payerOrigin = () => ({ dev: deviceId(), tracking: campaignParams() });

/** `code` is a creator's. */
export function createPix(account: AccountClient, item: string, cpf: string, fullName: string, code = '') {
  return request(account, 'POST /api/shop/pix', { item, cpf, fullName, code, ...payerOrigin() });
}

/** `paid` is null when there is no telling, which ends no charge. */
export async function checkPix(
  account: AccountClient,
  paymentId: string,
): Promise<Pick<PixState, 'entry'> & { paid: boolean | null }> {
  const reply = await request(account, 'POST /api/shop/check', { paymentId });
  return reply.ok ? reply : { paid: reply.net ? null : false };
}

const NO_CARDS: CardInfoReply = { on: false, sandbox: false, script: '', externalId: '', email: '' };

export async function cardInfo(account: AccountClient): Promise<CardInfoReply> {
  const reply = await request(account, 'GET /api/card');
  return reply.ok ? reply : NO_CARDS;
}

/** What the card sheet sends; the card itself is a token, or encrypted for the provider. */
export type CardPayment = Omit<BodyOf<'POST /api/card/pay'>, 'dev' | 'tracking'>;

export interface CardResult {
  ok: boolean;
  /** 0 when there is no order. */
  order: string | number;
  state: OrderState;
  /** What it pays for. */
  entry?: ShopEntry;
  reason?: string;
  error?: string;
  net?: boolean;
}

export async function cardPay(account: AccountClient, payment: CardPayment): Promise<CardResult> {
  return cardResult(await request(account, 'POST /api/card/pay', { ...payment, ...payerOrigin() }));
}

export async function cardCheck(account: AccountClient, order: string | number): Promise<CardResult> {
  return cardResult(await request(account, 'POST /api/card/check', { order }));
}

function cardResult(reply: ServerResult<'POST /api/card/pay'>): CardResult {
  const { ok, order, state, reason, error, net } = reply as Partial<Record<keyof CardResult, unknown>>;
  const { entry } = reply;
  const isId = typeof order === 'string' && order.startsWith(ORDER_ID_PREFIX);
  return {
    ok: ok === true,
    order: isId ? order : Number(order) || 0,
    state: isOneOf(state, ORDER_STATES) ? state : 'pending',
    entry,
    ...(typeof reason === 'string' && { reason }),
    ...(typeof error === 'string' && { error }),
    ...(net === true && { net }),
  };
}
