/**
 * What the device remembers so that each account gets its own car: the last look of a few accounts, the last look that
 * needed no loan, and the look that the server last took. And the rule that says whose car wins.
 */
import { isRecord, keysOf } from '@/base/fields';
import { readJson, readRecord, readText, writeJson, writeText } from '@/base/storage';
import type { CarLook } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { clampLook, lookHasLocked } from '@/cars/owned/clampLook';
import { ownedRealOf } from '@/cars/owned/itemLoans';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import type { OwnedList } from '@/cars/owned/ownedItems';
import { rightsOf } from '@/cars/owned/pageLooks';
import { lookKey } from './lookKey';

const KEYS = {
  byUser: 'corvena:lookBy',
  lastUser: 'corvena:lookUser',
  ownedOutright: 'corvena:lookReal',
  sent: 'corvena.pfcar',
} as const;

const LOOK_USERS_MAX = 8;

interface LookOwner {
  name: string;
  vip: boolean;
  owned: OwnedList;
  ownedReal?: OwnedList;
}

function lookOrNull(stored: unknown): CarLook | null {
  return isRecord(stored) ? sanitizeLook(stored, lookSwitches()) : null;
}

/** Runs after every save of the look. */
export function lookSaveHook(user: LookOwner | null, look: CarLook): void {
  if (!user) return;
  rememberUserLook(user, look);
  if (!lookHasLocked(look, rightsOf(user.vip, ownedRealOf(user)))) writeJson(KEYS.ownedOutright, look);
}

/** By lower-case name, the newest last. */
function readUserLooks(): Map<string, unknown> {
  return new Map(Object.entries(readRecord(KEYS.byUser)));
}

function rememberUserLook({ name, vip, owned }: LookOwner, look: CarLook): void {
  if (lookHasLocked(look, rightsOf(vip, owned))) return;
  const looks = readUserLooks();
  looks.delete(name.toLowerCase());
  looks.set(name.toLowerCase(), look);
  writeJson(KEYS.byUser, Object.fromEntries([...looks].slice(-LOOK_USERS_MAX)));
}

/** The account's last look on this device, unless something of it is no longer theirs. */
export function userLookFor(name: string, vip: boolean, owned: OwnedList): CarLook | null {
  const look = lookOrNull(readUserLooks().get(name.toLowerCase()));
  return look && !lookHasLocked(look, rightsOf(vip, owned)) ? look : null;
}

/** In lower case; empty when nobody has signed in here. */
export function lastLookUser(): string {
  return readText(KEYS.lastUser) ?? '';
}

export function setLastLookUser(name: string): void {
  writeText(KEYS.lastUser, name.toLowerCase());
}

/** A copy without what is locked. Each such choice goes back to the last one that was owned outright, if it still is. */
export function restoreOwnedLook(look: CarLook, vip: boolean, owned: OwnedList): CarLook {
  const rights = rightsOf(vip, owned);
  const earlier = lookOrNull(readJson(KEYS.ownedOutright));
  let restored = clampLook(look, rights);
  for (const field of keysOf(restored)) {
    if (restored[field] === look[field] || earlier?.[field] === undefined) continue;
    const candidate = { ...restored, [field]: earlier[field] };
    if (!lookHasLocked(candidate, rights)) restored = candidate;
  }
  return restored;
}

/** One account's look as one text, which is how the device notes what the server has. */
export function profileCarText(name: string, look: CarLook): string {
  return `${name}|${JSON.stringify(look)}`;
}

export function sentProfileText(): string {
  return readText(KEYS.sent) ?? '';
}

export function setSentProfileText(text: string): void {
  writeText(KEYS.sent, text);
}

/** The look that this device last gave to that account's profile. */
export function sentProfileLook(name: string): CarLook | null {
  const text = sentProfileText();
  const bar = text.indexOf('|');
  if (text.slice(0, bar).toLowerCase() !== name.toLowerCase()) return null;
  try {
    return lookOrNull(JSON.parse(text.slice(bar + 1)));
  } catch {
    return null;
  }
}

interface CarsAtSignIn {
  /** On the account's profile. */
  card: CarLook | null;
  local: CarLook;
  /** The device's last account was this one. */
  known: boolean;
  sent: CarLook | null;
}

/** The profile's car wins, unless the player has changed the one on this device since it was last sent. */
export function accountCarDecision({ card, local, known, sent }: CarsAtSignIn): 'adopt' | 'keep' {
  if (!card || lookKey(card) === lookKey(local)) return 'keep';
  return !known || (sent && lookKey(sent) === lookKey(local)) ? 'adopt' : 'keep';
}
