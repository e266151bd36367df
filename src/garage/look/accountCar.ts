/**
 * One car follows its account from device to device, and never wears what is not its player's. Nothing is judged while
 * a stored session still waits for the server, so a slow sign-in strips no look.
 */
import type { AccountUser } from '@/account/accountUser';
import { profile } from '@/account/api/company/social';
import { type CarLook, replaceLook } from '@/cars/look/carLook';
import { onLookSaved } from '@/cars/look/lookStore';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { carOwned } from '@/cars/owned/carOwnership';
import { clampLook, lookHasLocked } from '@/cars/owned/clampLook';
import { clampLookFree, lookFrom, lookUsesPaid, rightsOf } from '@/cars/owned/pageLooks';
import {
  accountCarDecision,
  lastLookUser,
  lookSaveHook,
  restoreOwnedLook,
  sentProfileLook,
  setLastLookUser,
  userLookFor,
} from '@/cars/sync/lookSync';
import type { Game } from '@/core/Game';
import { isRacePhase } from '@/core/gameStates';
import { takeLook, wearLook } from './applyLook';
import { markProfileCar, syncCar } from './profileCar';
import { canUseLook } from './shownLook';

const ASK_AGAIN_MS = 60_000;
const REPAIR_AGAIN_MS = 4000;

type Timer = ReturnType<typeof setTimeout> | undefined;

export class AccountCarState {
  /** The account whose car is being settled, in lower case; empty for a guest. */
  carFor = '';
  /** The device's last account was this one. */
  carKnown = false;
  carState: 'idle' | 'asking' | 'done' = 'idle';
  /** On the monotonic clock. */
  carRetryAt = 0;
  /** What the profile is known to hold. */
  sentLook = '';
  sendTimer: Timer;
  isSending = false;
  repairTimer: Timer;

  /** Somebody has signed in, and whose car stands is still open. */
  get accountCarPending(): boolean {
    return this.carFor !== '' && this.carState !== 'done';
  }
}

/** Once, at the start. A guest's look is held to what is free; the stored one stays as it is. */
export function bindAccountCar(game: Game): void {
  const { account, look } = game;
  onLookSaved((saved) => lookSaveHook(account.user, saved));
  if (account.hasSession || !lookUsesPaid(look)) return;
  replaceLook(look, clampLookFree(look));
  wearLook(game);
}

export function carSettled({ account: { user }, accountCar }: Game): boolean {
  return !user || (accountCar.carFor === user.name.toLowerCase() && accountCar.carState === 'done');
}

/** The player's own choice stands, whatever the profile holds. */
export function settleCar({ account: { user }, accountCar }: Game): void {
  if (!user) return;
  accountCar.carFor = user.name.toLowerCase();
  accountCar.carState = 'done';
}

/** After every change of the user record. */
export function followAccountCar(game: Game): void {
  const { user } = game.account;
  if (user) {
    meetAccount(game, user);
    void checkAccountCar(game);
  } else {
    game.accountCar.carFor = '';
    game.accountCar.carState = 'idle';
  }
  repairLook(game);
}

/** An account that has just signed in gets its last look on this device at once, before the server has answered. */
function meetAccount(game: Game, user: AccountUser): void {
  const { accountCar } = game;
  const name = user.name.toLowerCase();
  const previous = lastLookUser();
  setLastLookUser(name);
  if (accountCar.carFor === name) return;
  accountCar.carFor = name;
  accountCar.carKnown = previous === name;
  accountCar.carState = 'idle';
  accountCar.carRetryAt = 0;

  const inUse = isRacePhase(game.state) || game.garage.garageOpen;
  const remembered = previous && !inUse ? userLookFor(name, user.vip, user.owned) : null;
  if (remembered && (previous !== name || strippedBySignOut(game.look, remembered))) takeLook(game, remembered);
}

/** Such a look is no choice of the player's, and must not win over the car that they had. */
function strippedBySignOut(look: CarLook, before: CarLook): boolean {
  const stripped = restoreOwnedLook(before, false, []);
  return lookUsesPaid(before) && JSON.stringify(lookFrom(stripped)) === JSON.stringify(lookFrom(look));
}

/** Asks for the car on the account's profile. A check that is put off is made again with the next user record. */
async function checkAccountCar(game: Game): Promise<void> {
  const { account, accountCar } = game;
  const name = account.user?.name;
  if (!name || accountCar.carState !== 'idle' || performance.now() < accountCar.carRetryAt) return;
  accountCar.carState = 'asking';
  const reply = await profile(account, name);
  if (account.user?.name !== name || accountCar.carState !== 'asking') return;

  if (reply.net || isRacePhase(game.state) || game.rig.showroom.on) {
    accountCar.carState = 'idle';
    accountCar.carRetryAt = reply.net ? performance.now() + ASK_AGAIN_MS : 0;
    return;
  }
  settleCar(game);
  chooseCar(game, name, reply.ok ? drivableCard(game, reply.profile.look) : null);
}

function drivableCard({ account }: Game, sent: unknown): CarLook | null {
  if (!sent) return null;
  const rights = rightsOf(account.vip, account.owned);
  const card = sanitizeLook(sent, rights.switches);
  return carOwned(card.model, rights) ? clampLook(card, rights) : null;
}

function chooseCar(game: Game, name: string, card: CarLook | null): void {
  const cars = { card, local: game.look, known: game.accountCar.carKnown, sent: sentProfileLook(name) };
  if (card && accountCarDecision(cars) === 'adopt') {
    takeLook(game, card);
    // Unmarked, it would pass for a change made here, and overwrite the next one from another device.
    markProfileCar(game, name, card);
  } else syncCar(game, game.look);
}

/** A locked car that was chosen before the account had answered leaves nothing of itself on the player's own. */
function lookBefore(game: Game): CarLook | null {
  const { user, vip, owned } = game.account;
  return user && !canUseLook(game) ? userLookFor(user.name, vip, owned) : null;
}

/**
 * Takes off what has become locked, by the end of a loan or a change of account. A run is driven to its end first, and
 * an open garage is left first.
 */
export function repairLook(game: Game): void {
  const { account, accountCar, look } = game;
  clearTimeout(accountCar.repairTimer);
  if (game.garage.garageOpen) return;
  if (lookHasLocked(look, rightsOf(account.vip, account.owned))) {
    if (isRacePhase(game.state)) accountCar.repairTimer = setTimeout(() => repairLook(game), REPAIR_AGAIN_MS);
    else takeLook(game, lookBefore(game) ?? restoreOwnedLook(look, account.vip, account.owned));
  }
  if (carSettled(game)) syncCar(game, look);
}
