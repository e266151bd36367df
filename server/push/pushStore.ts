// The browsers that take an account's notifications, and what the account wants to be told.
import type { PushTopic } from '@/account/push/pushTopics';
import type { BackEnd } from '../BackEnd';

/** An account's oldest subscriptions go beyond this many. */
const MOST_BROWSERS = 10;

export interface Subscription {
  endpoint: string;
  keys: { p256dh: string; auth: string };
  lang: string;
}

export interface Wishes {
  /** A topic is on unless it stands here as false. */
  prefs: Partial<Record<PushTopic, boolean>>;
  /** When the bonus for turning push on is due; null until push was first turned on. */
  bonusAt: number | null;
  bonusSent: boolean;
}

const NO_WISHES: Wishes = { prefs: {}, bonusAt: null, bonusSent: false };

export function saveSubscription(
  { store, clock }: BackEnd,
  accountId: number,
  { endpoint, keys, lang }: Subscription,
): void {
  store.run`INSERT OR REPLACE INTO push_subscriptions VALUES (${endpoint}, ${accountId}, ${keys}, ${lang}, ${clock.now()})`;
  store.keepNewest(MOST_BROWSERS)`DELETE FROM push_subscriptions WHERE account_id = ${accountId}`;
}

export function removeSubscription({ store }: BackEnd, accountId: number, endpoint: string): void {
  store.run`DELETE FROM push_subscriptions WHERE endpoint = ${endpoint} AND account_id = ${accountId}`;
}

export function removeSubscriptions({ store }: BackEnd, accountId: number): void {
  store.run`DELETE FROM push_subscriptions WHERE account_id = ${accountId}`;
}

export function subscriptionsOf({ store }: BackEnd, accountId: number): Subscription[] {
  return store.all`SELECT endpoint, keys, lang FROM push_subscriptions WHERE account_id = ${accountId}`;
}

/** Of a walk over all subscribers, in the order of their ids: 0 after the last one. */
export function nextSubscriber({ store }: BackEnd, lastId: number): number {
  return store.count`SELECT MIN(account_id) FROM push_subscriptions WHERE account_id > ${lastId}`;
}

export function subscribers({ store }: BackEnd): number[] {
  return store.column`SELECT DISTINCT account_id FROM push_subscriptions`;
}

export function wishesOf({ store }: BackEnd, accountId: number): Wishes {
  return store.get<Wishes>`SELECT * FROM notice_wishes WHERE account_id = ${accountId}` ?? NO_WISHES;
}

export function saveWishes(backEnd: BackEnd, accountId: number, changes: Partial<Wishes>): void {
  const { prefs, bonusAt, bonusSent } = { ...wishesOf(backEnd, accountId), ...changes };
  backEnd.store.run`
    INSERT OR REPLACE INTO notice_wishes VALUES (${accountId}, ${prefs}, ${bonusAt}, ${bonusSent})`;
}

export function bonusesDue({ store }: BackEnd, now: number): number[] {
  return store.column`SELECT account_id FROM notice_wishes WHERE NOT bonus_sent AND bonus_at <= ${now}`;
}

/** The field of the user record: the bonus is on its way or has come, so it is no longer promised. */
export function pushFields(backEnd: BackEnd, accountId: number) {
  return { pushBonus: wishesOf(backEnd, accountId).bonusAt !== null };
}
