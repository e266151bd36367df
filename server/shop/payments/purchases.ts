// The table of payments with real money: what was ordered, by whom, and what became of it.
import type { OrderState } from '@/shop/catalogue/paymentRecords';
import type { Campaign } from '@/site/funnelTable';
import type { BackEnd } from '../../BackEnd';
import { DAY_MS } from '../../time/calendar';
import type { Goods } from '../goods';

const UNPAID_KEPT_MS = 30 * DAY_MS;

export type PurchaseKind = 'pix' | 'card' | 'apple' | 'play' | 'sub';

/** What a paid purchase gave besides items, which are found by their reason. */
export interface Given extends Omit<Goods, 'items'> {
  clubDays: number;
}

export interface Purchase {
  id: number;
  /** Null once the account is gone. */
  accountId: number | null;
  /** The account's number, which stays. */
  payer: number;
  kind: PurchaseKind;
  providerId: string;
  /** Of the page's attempt to pay: a repeat finds the order that it made. */
  nonce: string | null;
  item: string;
  cents: number;
  /** Whose code counts for it. */
  creatorId: number | null;
  /** The campaign that brought the player, as the page remembers it. */
  tracking: Campaign | null;
  state: OrderState;
  at: number;
  paidAt: number | null;
  given: Given | null;
  /** The order was paid and could not be delivered: the money goes back. */
  refund: boolean;
  reminded: boolean;
}

type NewPurchase = Pick<Purchase, 'accountId' | 'kind' | 'providerId' | 'item' | 'cents'> &
  Partial<Pick<Purchase, 'nonce' | 'creatorId' | 'tracking'>>;

export function addPurchase(backEnd: BackEnd, purchase: NewPurchase): Purchase {
  const row = { ...purchase, payer: purchase.accountId, at: backEnd.clock.now() };
  return purchaseById(backEnd, backEnd.store.insert('purchases', row));
}

export function purchaseById({ store }: BackEnd, id: number): Purchase {
  const purchase = store.get<Purchase>`SELECT * FROM purchases WHERE id = ${id}`;
  if (!purchase) throw new Error(`There is no purchase ${id}.`);
  return purchase;
}

export function findPurchase({ store }: BackEnd, kind: PurchaseKind, providerId: string): Purchase | undefined {
  return store.get<Purchase>`SELECT * FROM purchases WHERE kind = ${kind} AND provider_id = ${providerId}`;
}

export function purchaseByNonce({ store }: BackEnd, accountId: number, nonce: string): Purchase | undefined {
  return store.get<Purchase>`SELECT * FROM purchases WHERE account_id = ${accountId} AND nonce = ${nonce}`;
}

/** Newest first. */
export function recentPurchases({ store }: BackEnd, count: number, accountId?: number): Purchase[] {
  return store.all<Purchase>`
    SELECT * FROM purchases WHERE ${accountId} IS NULL OR account_id = ${accountId} ORDER BY id DESC LIMIT ${count}`;
}

/** Whose id begins like that. */
export function purchasesByProviderId({ store }: BackEnd, beginning: string): Purchase[] {
  return store.all<Purchase>`
    SELECT * FROM purchases WHERE ${beginning} <> '' AND substr(provider_id, 1, ${beginning.length}) = ${beginning}`;
}

/** The account's latest Pix charge of that time which nobody has paid, unless the player was reminded of it. */
export function forgottenPix({ store }: BackEnd, accountId: number, from: number, to: number): Purchase | undefined {
  return store.get<Purchase>`
    SELECT * FROM purchases
    WHERE account_id = ${accountId} AND kind = 'pix' AND state = 'pending' AND NOT reminded AND at > ${from} AND at <= ${to}
    ORDER BY at DESC, id DESC LIMIT 1`;
}

/** The same has been ordered again, since the player wanted another charge or never saw this one. */
export function isOrderedAgain({ store }: BackEnd, { id, accountId, item }: Purchase): boolean {
  const later = store.count`
    SELECT COUNT(*) FROM purchases
    WHERE account_id = ${accountId} AND item = ${item} AND id > ${id} AND state <> 'refused'`;
  return later > 0;
}

/** Of everybody's Pix charges of that time, the ids of those that nobody has paid. */
export function unpaidPix({ store }: BackEnd, from: number, to: number): string[] {
  return store.column`
    SELECT provider_id FROM purchases WHERE kind = 'pix' AND state = 'pending' AND at > ${from} AND at <= ${to}`;
}

/** A code ends after an hour, and the bank may be late by days. */
export function forgetUnpaidPix({ store, clock }: BackEnd): boolean {
  return store.deleteSome`
    DELETE FROM purchases WHERE kind = 'pix' AND state = 'pending' AND at < ${clock.now() - UNPAID_KEPT_MS}`;
}

export function updatePurchase(
  backEnd: BackEnd,
  { id }: Purchase,
  changes: Partial<Pick<Purchase, 'state' | 'paidAt' | 'given' | 'refund' | 'reminded'>>,
): Purchase {
  backEnd.store.update('purchases', id, changes);
  return purchaseById(backEnd, id);
}

/** What all players have paid since then, in reais. */
export function paidSince({ store }: BackEnd, since: number): number {
  const cents = store.count`
    SELECT SUM(cents) FROM purchases INDEXED BY purchases_by_payment WHERE state = 'paid' AND paid_at >= ${since}`;
  return cents / 100;
}

export interface CampaignSales {
  source: string;
  campaign: string;
  cents: number;
}

/** What each campaign's players have paid since then. */
export function salesByCampaign({ store }: BackEnd, since: number): CampaignSales[] {
  return store.all<CampaignSales>`
    SELECT tracking ->> 'utm_source' AS source, COALESCE(tracking ->> 'utm_campaign', '') AS campaign, SUM(cents) AS cents
    FROM purchases WHERE state = 'paid' AND paid_at >= ${since} AND tracking ->> 'utm_source' NOT NULL
    GROUP BY 1, 2 ORDER BY 3 DESC`;
}

export function hasToppedUpFor({ store }: BackEnd, creatorId: number, accountId: number): boolean {
  return (
    store.count`
    SELECT COUNT(*) FROM purchases
    WHERE creator_id = ${creatorId} AND account_id = ${accountId} AND paid_at NOT NULL` > 0
  );
}
