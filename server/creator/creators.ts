// The players who have a creator code. A partner is one whom the staff chose: only partners can be supported.
import { BUYER_BONUS_PCT } from '@/account/creator/creatorCode';
import type { BackEnd } from '../BackEnd';

export const CREATOR_RULES = {
  /** Per cent more gems for whoever tops up with a code, and per cent of the top-up for the creator. */
  buyerBonus: BUYER_BONUS_PCT,
  bonusPct: 5,
  pendingHours: 72,
  /** How long a player stays with a creator. */
  linkDays: 60,
  dailyCap: 500,
  /** Gold for friends who came by the link and finished their first runs. */
  milestones: [
    { n: 5, gold: 1000 },
    { n: 15, gold: 3000 },
    { n: 50, gold: 10_000 },
  ],
} as const;

export interface Creator {
  accountId: number;
  /** In capitals. */
  code: string;
  /** The one change has been made. */
  changed: boolean;
  /** Switched off by the staff. */
  off: boolean;
  /** The items that a partner's supporters choose from; null for a creator who is no partner. */
  gifts: string[] | null;
  uses: number;
  buyers: number;
  /** With those that still wait. */
  gemsEarned: number;
  /** The item of the car that a partner has signed. */
  car: string | null;
}

export function creatorOf({ store }: BackEnd, accountId: number): Creator | undefined {
  return store.get<Creator>`SELECT * FROM creators WHERE account_id = ${accountId}`;
}

/** By the present code or the one before it, in any case. */
export function creatorByCode({ store }: BackEnd, code: string): Creator | undefined {
  return store.get<Creator>`
    SELECT creators.* FROM creator_codes JOIN creators USING (account_id)
    WHERE creator_codes.code = ${code.toUpperCase()}`;
}

export function isPartner(creator: Creator | undefined): creator is Creator & { gifts: string[] } {
  return creator !== undefined && creator.gifts !== null && !creator.off;
}

/** The first code makes the creator; a second one is the change. */
export function saveCode({ store }: BackEnd, accountId: number, code: string): void {
  store.run`
    INSERT INTO creators (account_id, code) VALUES (${accountId}, ${code})
    ON CONFLICT DO UPDATE SET code = excluded.code, changed = 1`;
  store.run`INSERT INTO creator_codes VALUES (${code}, ${accountId})`;
}

export function setStanding(
  { store }: BackEnd,
  accountId: number,
  { gifts, off, car }: Pick<Creator, 'gifts' | 'off' | 'car'>,
): void {
  store.run`UPDATE creators SET gifts = ${gifts}, off = ${off}, car = ${car} WHERE account_id = ${accountId}`;
}

export function countTopUp({ store }: BackEnd, accountId: number, gems: number, isNewBuyer: boolean): void {
  store.run`
    UPDATE creators SET uses = uses + 1, buyers = buyers + ${isNewBuyer}, gems_earned = gems_earned + ${gems}
    WHERE account_id = ${accountId}`;
}

export function unearnGems({ store }: BackEnd, accountId: number, gems: number): void {
  store.run`UPDATE creators SET gems_earned = gems_earned - ${gems} WHERE account_id = ${accountId}`;
}
