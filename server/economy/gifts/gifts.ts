// The table of gifts, and the end of each: opened, or the gems go back. A gift is settled once, whoever comes first.
import type { GiftEntry, GiftState } from '@/economy/gifts/giftRecords';
import { accountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { catalogueEntry } from '../../shop/catalogue';
import type { Closing } from '../../time/closings';
import { earn } from '../../wallet/ledger';
import { settleLetter } from '../letters';

export interface Gift {
  id: number;
  /** The sender. */
  accountId: number;
  toId: number;
  item: string;
  price: number;
  msg: string;
  at: number;
  ends: number;
  state: GiftState;
}

export const whyOfGift = (id: number) => `gift:${id}` as const;

export function addGift({ store, clock }: BackEnd, gift: Omit<Gift, 'id' | 'at' | 'state'>): number {
  return store.insert('gifts', { ...gift, at: clock.now() });
}

export function giftById({ store }: BackEnd, id: number): Gift | undefined {
  return store.get<Gift>`SELECT * FROM gifts WHERE id = ${id}`;
}

/** Received and sent, the newest first. */
export function giftsOf({ store }: BackEnd, accountId: number, most: number): { received: Gift[]; sent: Gift[] } {
  return {
    received: store.all<Gift>`SELECT * FROM gifts WHERE to_id = ${accountId} ORDER BY id DESC LIMIT ${most}`,
    sent: store.all<Gift>`SELECT * FROM gifts WHERE account_id = ${accountId} ORDER BY id DESC LIMIT ${most}`,
  };
}

export function sentSince({ store }: BackEnd, accountId: number, since: number): number {
  return store.count`SELECT COUNT(*) FROM gifts WHERE account_id = ${accountId} AND at >= ${since}`;
}

export function giftView(backEnd: BackEnd, { id, accountId, toId, item, price, msg, at, state }: Gift): GiftEntry {
  return {
    id: String(id),
    state,
    item,
    itemName: catalogueEntry(item)?.name ?? item,
    to: accountById(backEnd, toId).name,
    from: accountById(backEnd, accountId).name,
    at,
    price,
    ...(msg && { msg }),
  };
}

/** The letter of a gift that was not opened goes, and its gems go back. Answers the gift as it is now. */
export function settleGift(backEnd: BackEnd, gift: Gift, state: Exclude<GiftState, 'pending'>): Gift {
  const { id, accountId, toId, price } = gift;
  const why = whyOfGift(id);
  backEnd.store.update('gifts', id, { state });
  settleLetter(backEnd, toId, why, state === 'accepted');
  if (state !== 'accepted') earn(backEnd, accountId, 'gems', price, why);
  return { ...gift, state };
}

/** Its periods are gifts. */
export const giftEnds: Closing = {
  what: 'gift',
  due: ({ store }, now) =>
    store.column<number>`SELECT id FROM gifts WHERE state = 'pending' AND ends <= ${now} ORDER BY id`.map(String),
  close(backEnd, id) {
    const gift = giftById(backEnd, Number(id));
    if (gift?.state === 'pending') settleGift(backEnd, gift, 'expired');
  },
};

/** What the account has sent, and nobody has opened yet. */
export function recallGifts(backEnd: BackEnd, accountId: number): void {
  const sent = backEnd.store.all<Gift>`SELECT * FROM gifts WHERE state = 'pending' AND account_id = ${accountId}`;
  for (const gift of sent) settleGift(backEnd, gift, 'cancelled');
}

/** Before an account is deleted: nobody is left to open, or to get back, what is on its way. */
export function settleGiftsOf(backEnd: BackEnd, accountId: number): void {
  recallGifts(backEnd, accountId);
  const received = backEnd.store.all<Gift>`SELECT * FROM gifts WHERE state = 'pending' AND to_id = ${accountId}`;
  for (const gift of received) settleGift(backEnd, gift, 'cancelled');
}
