// What a creator's code brings: more gems for whoever tops up with it, and a share for the creator after a wait.
import { BUYERS_FOR_THE_TAG } from '@/account/creator/creatorCode';
import { type Account, accountById } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { DAY_MS, dayStart, HOUR_MS } from '../time/calendar';
import { giveItem } from '../wallet/items';
import type { Why } from '../wallet/ledger';
import { promiseGems, waitingGems, withdrawPromise } from '../wallet/waitingGems';
import { CREATOR_RULES, type Creator, countTopUp, creatorByCode, creatorOf, unearnGems } from './creators';
import { beginSupport, supportOf } from './supports';

/** Local pages all come from here, so it says nothing about who they are. */
const LOOPBACK = /^(?:::1|(?:::ffff:)?127\.|$)/;
/** How long a creator's network is remembered. */
const NETWORK_KEPT_MS = 2 * DAY_MS;

const networkKey = (accountId: number, address: string) => `creator-network ${accountId} ${address}`;

/** A creator's own top-ups on another account bring nothing. It is remembered in memory only. */
export function noteCreatorNetwork({ tally }: BackEnd, accountId: number, address: string): void {
  if (LOOPBACK.test(address)) return;
  tally.forget(networkKey(accountId, address));
  tally.add(networkKey(accountId, address), NETWORK_KEPT_MS);
}

export interface Caller {
  account: Account;
  dev: string;
  address: string;
}

function isOwn(backEnd: BackEnd, creator: Creator, { account, dev, address }: Caller): boolean {
  const devices = [dev, account.dev].filter(Boolean);
  return (
    creator.accountId === account.id ||
    devices.includes(accountById(backEnd, creator.accountId).dev) ||
    backEnd.tally.recent(networkKey(creator.accountId, address), NETWORK_KEPT_MS).length > 0
  );
}

/** Whose code counts for a top-up: the creator whom the player is tied to, or the one of the typed code. */
export function creatorForTopUp(backEnd: BackEnd, caller: Caller, code: string): Creator | undefined {
  const support = supportOf(backEnd, caller.account.id);
  const creator = support ? creatorOf(backEnd, support.creatorId) : creatorByCode(backEnd, code);
  return creator && !creator.off && !isOwn(backEnd, creator, caller) ? creator : undefined;
}

export const buyerBonus = (gems: number) => Math.round((gems * CREATOR_RULES.buyerBonus) / 100);

interface TopUp {
  creatorId: number;
  buyerId: number;
  gems: number;
  /** The buyer's first one with this creator. */
  isNewBuyer: boolean;
  why: Why;
}

/** Ties the buyer to the creator and promises the share, as far as the day's cap allows. */
export function shareWithCreator(backEnd: BackEnd, { creatorId, buyerId, gems, isNewBuyer, why }: TopUp): void {
  if (!supportOf(backEnd, buyerId)) beginSupport(backEnd, buyerId, creatorId, 'manual');

  const today = dayStart(backEnd.clock.now());
  const room = Math.max(0, CREATOR_RULES.dailyCap - waitingGems(backEnd, creatorId, 'pay', today));
  const amount = Math.min(room, Math.round((gems * CREATOR_RULES.bonusPct) / 100));
  if (amount > 0) {
    promiseGems(backEnd, { accountId: creatorId, amount, why }, CREATOR_RULES.pendingHours * HOUR_MS);
  }
  countTopUp(backEnd, creatorId, amount, isNewBuyer);
  const buyers = creatorOf(backEnd, creatorId)?.buyers ?? 0;
  if (buyers >= BUYERS_FOR_THE_TAG) giveItem(backEnd, creatorId, 'tag:influencer', 'creator:buyers');
}

/** Only a share that still waits can be taken back. */
export function withdrawShare(backEnd: BackEnd, creatorId: number, why: Why): void {
  unearnGems(backEnd, creatorId, withdrawPromise(backEnd, creatorId, why));
}
