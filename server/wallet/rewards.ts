// A prize of any make-up, and the one way in which it reaches an account.
import type { LookSet } from '@/cars/cosmetics/lookSets';
import { addVipDays } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { completeCollections } from '../shop/showcases/collections';
import { giveItem } from './items';
import { CURRENCIES, earn, type Wallet, type Why } from './ledger';

export interface Reward extends Partial<Wallet> {
  vipDays?: number;
  item?: string;
  items?: readonly string[];
  /** A name tag's id; it is owned as the item "tag:<id>". */
  tag?: string;
}

/** Answers the collections that its items have completed. */
export function grant(backEnd: BackEnd, accountId: number, reward: Reward, why: Why): LookSet[] {
  const { vipDays, item, items = [], tag } = reward;
  return backEnd.store.transaction(() => {
    for (const currency of CURRENCIES) earn(backEnd, accountId, currency, reward[currency] ?? 0, why);
    for (const each of [item, ...items, tag && `tag:${tag}`]) if (each) giveItem(backEnd, accountId, each, why);
    if (vipDays) addVipDays(backEnd, accountId, vipDays);
    return item || items.length > 0 ? completeCollections(backEnd, accountId) : [];
  });
}
