/**
 * One car follows its account from device to device, and never wears what is not its player's. The car that stands at a
 * sign-in is nobody's choice: the account's own takes its place as soon as no run and no showroom has it. Nothing is
 * judged while a stored session still waits for the server, so a slow sign-in strips no look.
 */
import { profile } from '@/account/api/company/social';
import { changedFields, withFields } from '@/base/layChanges';
import { type CarLook, replaceLook } from '@/cars/look/carLook';
import { onLookSaved, saveLook } from '@/cars/look/lookStore';
import { lookHasLocked } from '@/cars/owned/clampLook';
import { clampLookFree, lookUsesPaid, rightsOf } from '@/cars/owned/pageLooks';
import { setCarFaixas } from '@/cars/sync/faixasStore';
import type { ProfileCar } from '@/cars/sync/layCar';
import {
  lastLookUser,
  lookSaveHook,
  restoreOwnedLook,
  setLastLookUser,
  storedKnownCar,
  userLookFor,
} from '@/cars/sync/lookSync';
import type { Game } from '@/core/Game';
import { applyLook, saveUsableLook, takeLook, wearLook } from './applyLook';
import { keepChoice } from './editLook';
import { lookOnModel } from './modelSwitch';
import { drivableCar, followProfileCar, learnProfileCar, syncCar } from './profileCar';
import { canUseLook, isHeld, isLeftOver, mayFollow, signInPending } from './shownLook';

const ASK_AGAIN_MS = 60_000;

export class AccountCarState {
  /** The account whose car is being settled, as the device names it; empty for a guest. */
  carFor = '';
  /** Whose choice the car is that stands: see `isLeftOver`. */
  carOf = '';
  /** Whether the account's profile has been asked for its car. */
  carState: 'idle' | 'asking' | 'done' = 'idle';
  /** On the monotonic clock. */
  carRetryAt = 0;
  /**
   * What differs from it by now, the player has changed. It is the profile's car as this page last knew it, for other tabs
   * may know a newer one; after a sign-in, the car that stood. Null when all of the car is the player's choice.
   */
  known: ProfileCar | null = null;
  /** The last car that was sent there, until there is an answer. */
  unanswered: ProfileCar | null = null;
  sendTimer: ReturnType<typeof setTimeout> | undefined;
}

/** Once, at the start. A guest's look is held to what is free; the stored one stays as it is. */
export function bindAccountCar(game: Game): void {
  const { account, look } = game;
  onLookSaved((saved) => account.user && !isLeftOver(game) && lookSaveHook(account, saved));
  if (account.hasSession) {
    const player = lastLookUser();
    startSettling(game, player, player, storedKnownCar(player));
    return;
  }
  setLastLookUser('');
  if (!lookUsesPaid(look)) return;
  replaceLook(look, clampLookFree(look));
  wearLook(game);
}

function startSettling(game: Game, carFor: string, carOf: string, known: ProfileCar | null): void {
  Object.assign(game.accountCar, { carFor, carOf, known: known ?? { look: { ...game.look } }, unanswered: null });
  askAgain(game);
}

function askAgain({ accountCar }: Game): void {
  Object.assign(accountCar, { carState: 'idle', carRetryAt: 0 });
}

/** Another device may have changed the car since this page last asked. */
export function renewCar(game: Game): void {
  if (game.accountCar.carState !== 'asking') askAgain(game);
  void checkAccountCar(game);
}

/** After every change of the user record. */
export function followAccountCar(game: Game): void {
  const { account, accountCar } = game;
  const { user, playerKey } = account;
  if (accountCar.carFor !== playerKey) {
    setLastLookUser(playerKey);
    startSettling(game, playerKey, '', null);
    // The page may be closed before the car can be changed: the next start is to find the account's own.
    const own = user && userLookFor(account);
    if (own) saveLook(own);
  }
  settleCar(game);
}

/** Whenever a run or the showroom gives the car back, too. */
export function settleCar(game: Game): void {
  const { account, accountCar, look } = game;
  const { user } = account;
  if (isHeld(game) || signInPending(game)) return;
  const own = user && isLeftOver(game) && userLookFor(account);
  if (own) {
    bringCar(game, own);
    accountCar.known = storedKnownCar(account.playerKey) ?? { look: own };
  }
  repairLook(game);
  void checkAccountCar(game);
  syncCar(game, look);
}

/** The account's car takes the place of the one that stood. What the player has changed since, they want on this one. */
function bringCar(game: Game, own: CarLook): void {
  const { accountCar, look } = game;
  const now = { ...look };
  const changed = changedFields(accountCar.known?.look ?? null, now);
  accountCar.carOf = accountCar.carFor;
  replaceLook(look, own);
  // They are the model's: a look at another car and back would lose them until the account's own list has come.
  setCarFaixas(own.model, own);
  if (changed.includes('model')) replaceLook(look, lookOnModel(game, now.model));
  replaceLook(look, withFields(look, now, changed));
  if (!canUseLook(game)) replaceLook(look, own);
  applyLook(game);
  keepChoice(game, own);
}

/** Takes off what has become locked, by the end of a loan or a change of account. */
function repairLook(game: Game): void {
  const { account, accountCar, look } = game;
  const { user, vip, owned } = account;
  if (!lookHasLocked(look, rightsOf(vip, owned))) return;
  const restored = (worn: CarLook) => (user ? restoreOwnedLook(worn, vip, owned) : clampLookFree(worn));
  const isCarLost = !canUseLook(game);
  // A locked car may have been chosen before the account had answered. It leaves nothing of itself on the own one.
  const own = user && isCarLost ? userLookFor(account) : null;
  takeLook(game, own ?? restored(look));
  // What is taken off here is not the player's doing.
  if (isLeftOver(game) && accountCar.known) accountCar.known = { look: restored(accountCar.known.look) };
  // The own one may have been changed on another device meanwhile.
  if (isCarLost) askAgain(game);
}

/** Asks for the car on the account's profile. A check that is put off is made again with the next user record. */
async function checkAccountCar(game: Game): Promise<void> {
  const { account, accountCar } = game;
  const { user, playerKey } = account;
  if (!user || accountCar.carState !== 'idle' || performance.now() < accountCar.carRetryAt) return;
  accountCar.carState = 'asking';
  const { known, unanswered } = accountCar;
  const reply = await profile(account, user.name);
  if (account.playerKey !== playerKey || accountCar.carState !== 'asking') return;
  // A car that was saved meanwhile is newer than this answer.
  if (accountCar.known !== known || accountCar.unanswered !== unanswered) {
    askAgain(game);
    return checkAccountCar(game);
  }

  const isRenamed = account.user?.name !== user.name;
  if (!reply.ok || !mayFollow(game) || isRenamed) {
    accountCar.carState = 'idle';
    accountCar.carRetryAt = reply.ok ? 0 : performance.now() + ASK_AGAIN_MS;
    return;
  }
  accountCar.carState = 'done';
  const car = drivableCar(game, { look: reply.profile.look, own: reply.own });
  if (car && !isLeftOver(game)) followProfileCar(game, car);
  else if (car) {
    bringCar(game, car.look);
    learnProfileCar(game, car);
  } else {
    Object.assign(accountCar, { known: null, carOf: accountCar.carFor });
    keepChoice(game, game.look);
  }
  saveUsableLook(game);
  // In the garage the player may only be looking at this one.
  if (!isHeld(game)) syncCar(game, game.look);
}
