/**
 * What the device remembers so that each account gets its own car: the last look of a few accounts, the last one that
 * needed no loan, and the account's as it last knew it.
 */
import { asRecord, isRecord } from '@/base/fields';
import { readJson, readRecord, readText, writeJson, writeText } from '@/base/storage';
import type { CarLook } from '@/cars/look/carLook';
import { LOOKS_BY_MODEL_KEY } from '@/cars/look/lookStore';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookHasLocked, restoreLook } from '@/cars/owned/clampLook';
import { type Borrower, ownedRealOf } from '@/cars/owned/itemLoans';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import type { OwnedList } from '@/cars/owned/ownedItems';
import { rightsOf } from '@/cars/owned/pageLooks';
import type { ProfileCar } from './layCar';

const KEYS = {
  byUser: 'corvena:lookBy',
  lastUser: 'corvena:lookUser',
  ownedOutright: 'corvena:lookReal',
  known: 'corvena.pfcar',
  others: 'corvena:lookOthers',
} as const;

/** Each player on the device has their own of these, and those of the others are put aside. */
const ONE_PLAYERS_KEYS = [LOOKS_BY_MODEL_KEY, KEYS.ownedOutright, KEYS.known];

const LOOK_USERS_MAX = 8;

/** Whoever is signed in. */
export interface LookOwner {
  /** Under what the device keeps their records. */
  readonly playerKey: string;
  readonly vip: boolean;
  readonly owned: OwnedList;
  readonly user: Borrower | null;
}

function lookOrNull(stored: unknown): CarLook | null {
  return isRecord(stored) ? sanitizeLook(stored, lookSwitches()) : null;
}

/** Runs after every save of a look that is the account's own choice. */
export function lookSaveHook({ playerKey, vip, owned, user }: LookOwner, look: CarLook): void {
  if (!lookHasLocked(look, rightsOf(vip, owned))) putAtEnd(KEYS.byUser, playerKey, look);
  if (!lookHasLocked(look, rightsOf(vip, ownedRealOf(user)))) setOwnLook(look);
}

/** Records by player, the newest last. */
function putAtEnd(key: string, owner: string, value: unknown): void {
  const records = new Map(Object.entries(readRecord(key)));
  records.delete(owner);
  records.set(owner, value);
  writeJson(key, Object.fromEntries([...records].slice(-LOOK_USERS_MAX)));
}

/** The account's last look on this device, as far as it is still theirs. */
export function userLookFor({ playerKey, vip, owned }: LookOwner): CarLook | null {
  const look = lookOrNull(new Map(Object.entries(readRecord(KEYS.byUser))).get(playerKey));
  return look && restoreOwnedLook(look, vip, owned);
}

/** By the device's key; empty for a guest. */
export function lastLookUser(): string {
  return readText(KEYS.lastUser) ?? '';
}

/**
 * Whoever plays now finds the cars as they left them, whatever others have done to theirs. A newcomer begins with what is
 * there.
 */
export function setLastLookUser(playerKey: string): void {
  const last = lastLookUser();
  if (last === playerKey) return;
  const kept = new Map(Object.entries(readRecord(KEYS.others))).get(playerKey);
  putAtEnd(KEYS.others, last, Object.fromEntries(ONE_PLAYERS_KEYS.map((key) => [key, readText(key)])));
  for (const [key, text] of Object.entries(asRecord(kept))) if (typeof text === 'string') writeText(key, text);
  writeText(KEYS.lastUser, playerKey);
}

function ownLook(): CarLook | null {
  return lookOrNull(readJson(KEYS.ownedOutright));
}

/** The last look that nothing was lent of. */
export function setOwnLook(look: CarLook): void {
  writeJson(KEYS.ownedOutright, look);
}

/** A copy without what is locked, which gives way to what was there before it. */
export function restoreOwnedLook(look: CarLook, vip: boolean, owned: OwnedList): CarLook {
  return restoreLook(look, ownLook(), rightsOf(vip, owned));
}

export function profileCarOf(look: CarLook): ProfileCar {
  const own = readText(KEYS.ownedOutright) === JSON.stringify(look) ? null : ownLook();
  return { look: { ...look }, ...(own && { own }) };
}

/** Notes what the account's profile holds. */
export function storeKnownCar(playerKey: string, { look, own }: ProfileCar): void {
  writeText(KEYS.known, `${playerKey}|${JSON.stringify({ ...look, own })}`);
}

/** Null when this device has seen no car of that account. */
export function storedKnownCar(playerKey: string): ProfileCar | null {
  const text = readText(KEYS.known) ?? '';
  const bar = text.indexOf('|');
  if (text.slice(0, bar).toLowerCase() !== playerKey) return null;
  try {
    const stored = asRecord(JSON.parse(text.slice(bar + 1)));
    return { look: sanitizeLook(stored, lookSwitches()), own: lookOrNull(stored.own) ?? undefined };
  } catch {
    return null;
  }
}
