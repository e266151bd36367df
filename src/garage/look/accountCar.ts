/**
 * One car follows its account from device to device, and never wears what is not its player's. The car that stands at a
 * sign-in is nobody's choice: the account's own takes its place as soon as no run and no showroom has it. Nothing is
 * judged while a stored session still waits for the server, so a slow sign-in strips no look.
 */
import { profile } from '@/account/api/company/social';
import { keysOf } from '@/base/fields';
import { type CarLook, replaceLook } from '@/cars/look/carLook';
import { onLookSaved, saveLook } from '@/cars/look/lookStore';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { carOwned } from '@/cars/owned/carOwnership';
import { clampLook, lookHasLocked } from '@/cars/owned/clampLook';
import { clampLookFree, lookUsesPaid, rightsOf } from '@/cars/owned/pageLooks';
import { setCarFaixas } from '@/cars/sync/faixasStore';
import {
  accountCarDecision,
  lastLookUser,
  lookSaveHook,
  type ProfileCar,
  restoreOwnedLook,
  sentProfileLook,
  setLastLookUser,
  setOwnLook,
  userLookFor,
} from '@/cars/sync/lookSync';
import type { Game } from '@/core/Game';
import { RUN_STATES } from '@/core/gameStates';
import { applyLook, saveUsableLook, takeLook, wearLook } from './applyLook';
import { keepChoice } from './editLook';
import { lookOnModel } from './modelSwitch';
import { markProfileCar, syncCar } from './profileCar';
import { canUseLook, isLeftOver, signInPending } from './shownLook';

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
  /** The car as it stood when its settling began: what differs by now, the player has changed. Null when all of it is. */
  stood: CarLook | null = null;
  /** What the profile is known to hold. */
  sentLook = '';
  sendTimer: ReturnType<typeof setTimeout> | undefined;
  isSending = false;

  /** Somebody has signed in, and whose car stands is still open. */
  get accountCarPending(): boolean {
    return this.carFor !== '' && this.carState !== 'done';
  }
}

/** Once, at the start. A guest's look is held to what is free; the stored one stays as it is. */
export function bindAccountCar(game: Game): void {
  const { account, look } = game;
  onLookSaved((saved) => account.user && !isLeftOver(game) && lookSaveHook(account, saved));
  if (account.hasSession) {
    startSettling(game, lastLookUser(), lastLookUser());
    return;
  }
  setLastLookUser('');
  if (!lookUsesPaid(look)) return;
  replaceLook(look, clampLookFree(look));
  wearLook(game);
}

function startSettling({ accountCar, look }: Game, carFor: string, carOf: string): void {
  Object.assign(accountCar, { carFor, carOf, carState: 'idle', carRetryAt: 0, stood: { ...look } });
}

/** After every change of the user record. */
export function followAccountCar(game: Game): void {
  const { account, accountCar } = game;
  const { user, playerKey } = account;
  if (accountCar.carFor !== playerKey) {
    startSettling(game, playerKey, '');
    setLastLookUser(playerKey);
    // The page may be closed before the car can be changed: the next start is to find the account's own.
    const own = user && userLookFor(account);
    if (own) saveLook(own);
  }
  settleCar(game);
}

/** Neither a driven car nor one that is worked on changes under its player. */
function isHeld({ state, rig }: Game): boolean {
  return RUN_STATES.has(state) || rig.showroom.on;
}

/** Whenever a run or the showroom gives the car back, too. */
export function settleCar(game: Game): void {
  const { account, look } = game;
  const { user } = account;
  if (isHeld(game) || signInPending(game)) return;
  const own = user && isLeftOver(game) && userLookFor(account);
  if (own) bringCar(game, own);
  repairLook(game);
  void checkAccountCar(game);
  syncCar(game, look);
}

function changedFields(now: CarLook, before: CarLook | null): (keyof CarLook)[] {
  return keysOf({ ...before, ...now }).filter((field) => now[field] !== before?.[field]);
}

/** The account's car takes the place of the one that stood. What the player has changed since, they want on this one. */
function bringCar(game: Game, own: CarLook): void {
  const { accountCar, look } = game;
  const { stood } = accountCar;
  const now = { ...look };
  const changed = changedFields(now, stood);
  Object.assign(accountCar, { carOf: accountCar.carFor, stood: own });
  replaceLook(look, own);
  // They are the model's: a look at another car and back would lose them until the account's own list has come.
  setCarFaixas(own.model, own);
  if (changed.includes('model')) replaceLook(look, lookOnModel(game, now.model));
  for (const field of changed) {
    if (now[field] === undefined) Reflect.deleteProperty(look, field);
    else Object.assign(look, { [field]: now[field] });
  }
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
  if (accountCar.stood) accountCar.stood = restored(accountCar.stood);
  // The own one may have been changed on another device meanwhile.
  if (isCarLost) startSettling(game, accountCar.carFor, accountCar.carOf);
}

/** Asks for the car on the account's profile. A check that is put off is made again with the next user record. */
async function checkAccountCar(game: Game): Promise<void> {
  const { account, accountCar } = game;
  const { user, playerKey } = account;
  if (!user || accountCar.carState !== 'idle' || performance.now() < accountCar.carRetryAt) return;
  accountCar.carState = 'asking';
  const reply = await profile(account, user.name);
  if (account.playerKey !== playerKey || accountCar.carState !== 'asking') return;

  const isRenamed = account.user?.name !== user.name;
  if (reply.net || isHeld(game) || isRenamed) {
    accountCar.carState = 'idle';
    accountCar.carRetryAt = reply.net ? performance.now() + ASK_AGAIN_MS : 0;
    return;
  }
  accountCar.carState = 'done';
  const card = reply.ok ? drivableCard(game, reply.profile.look) : null;
  if (card && isCardNewer(game, card)) adoptCard(game, { look: card, own: reply.own });
  accountCar.carOf = accountCar.carFor;
  saveUsableLook(game);
  keepChoice(game, game.look);
  syncCar(game, game.look);
}

function drivableCard({ account }: Game, sent: unknown): CarLook | null {
  if (!sent) return null;
  const rights = rightsOf(account.vip, account.owned);
  const card = sanitizeLook(sent, rights.switches);
  return carOwned(card.model, rights) ? clampLook(card, rights) : null;
}

function isCardNewer(game: Game, card: CarLook): boolean {
  const local = isLeftOver(game) ? null : game.accountCar.stood;
  const sent = sentProfileLook(game.account);
  // Also when another device has put on no more than a sticker.
  const isUnchanged = !local || !sent || changedFields(local, sent).length === 0;
  return isUnchanged || accountCarDecision({ card, local, sent }) === 'adopt';
}

function adoptCard(game: Game, car: ProfileCar): void {
  // Unmarked, it would pass for a change made here, and overwrite the next one from another device.
  markProfileCar(game, car);
  if (car.own) setOwnLook(car.own);
  bringCar(game, car.look);
}
