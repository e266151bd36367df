/**
 * Keeps the player's car and the one on the account's profile the same, on whichever device it was changed. What differs
 * from the car that this page last knew, the player has changed here, and it is laid over what the profile has by now.
 */
import { saveProfileCar } from '@/account/api/company/social';
import { changedFields } from '@/base/layChanges';
import type { CarLook } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { carOwned } from '@/cars/owned/carOwnership';
import { clampLook, restoreLook } from '@/cars/owned/clampLook';
import { rightsOf } from '@/cars/owned/pageLooks';
import { setCarFaixas, unsentFaixas } from '@/cars/sync/faixasStore';
import { layCar, layLook, type ProfileCar, sameCar } from '@/cars/sync/layCar';
import { profileCarOf, setOwnLook, storeKnownCar } from '@/cars/sync/lookSync';
import type { Game } from '@/core/Game';
import { saveUsableLook, takeLook } from './applyLook';
import { keepChoice } from './editLook';
import { isLeftOver, mayFollow, shownLook } from './shownLook';

/** A quick row of changes is sent as its last. */
const SEND_AFTER_MS = 1500;

/** The profile's car as it came, if the player may drive it. */
export function drivableCar({ account }: Game, { look, own }: { look?: unknown; own?: CarLook }): ProfileCar | null {
  if (!look) return null;
  const rights = rightsOf(account.vip, account.owned);
  const card = sanitizeLook(look, rights.switches);
  return carOwned(card.model, rights) ? { look: clampLook(card, rights), own } : null;
}

function noteKnown({ account, accountCar }: Game, car: ProfileCar): void {
  Object.assign(accountCar, { known: car, unanswered: null });
  storeKnownCar(account.playerKey, car);
}

/** Notes what the profile holds, maybe from another device. */
export function learnProfileCar(game: Game, car: ProfileCar): void {
  noteKnown(game, car);
  if (car.own) setOwnLook(car.own);
}

/** The profile's car takes the place of the player's, but for what they have changed here. */
export function followProfileCar(game: Game, car: ProfileCar): void {
  const { account, accountCar, garage, look } = game;
  const { model } = car.look;
  const mine = shownLook(game);
  const known = wasBefore(game, { look: mine });
  learnProfileCar(game, car);
  // What the loss of an item has changed is not the player's doing.
  const was = known && restoreLook(known.look, known.own ?? null, rightsOf(account.vip, account.owned));
  const lay = (changed: CarLook) => (was ? layLook(car.look, was, changed) : changed);
  const laid = lay(mine);

  // Another model may be on the lift: this one is to come back as it is by now.
  const earlier = garage.garageLooks.swap(look, model, accountCar.carOf);
  const built = mine.model === model ? mine : was?.model === model && earlier;
  const asItIs = built ? lay(built) : car.look;
  garage.garageLooks.swap(asItIs, look.model, accountCar.carOf);
  if (!unsentFaixas().includes(model)) setCarFaixas(model, asItIs);

  if (mine !== look) {
    garage.usableLook = laid;
    saveUsableLook(game);
    return;
  }
  if (changedFields(look, laid).length > 0) takeLook(game, laid);
  keepChoice(game, car.look);
}

/** Null when all of the car is the player's choice. What has had no answer may have arrived, and counts as changed. */
function wasBefore({ accountCar: { known, unanswered } }: Game, car: ProfileCar): ProfileCar | null {
  return known && unanswered ? layCar(known, car, unanswered) : known;
}

/** Whole, it would overwrite a car that this page has not seen yet. */
function maySend(game: Game): boolean {
  const { carState, known } = game.accountCar;
  return !isLeftOver(game) && (known !== null || carState === 'done');
}

export function syncCar(game: Game, shown: CarLook): void {
  const { account, accountCar } = game;
  const { playerKey } = account;
  clearTimeout(accountCar.sendTimer);
  if (!playerKey || !maySend(game)) return;
  const car = profileCarOf(shown);
  if (!accountCar.unanswered && accountCar.known && sameCar(accountCar.known, car)) return;
  accountCar.sendTimer = setTimeout(() => {
    if (account.playerKey === playerKey && maySend(game)) void send(game, car);
  }, SEND_AFTER_MS);
}

async function send(game: Game, car: ProfileCar): Promise<void> {
  const { account, accountCar } = game;
  const { playerKey } = account;
  const was = wasBefore(game, car) ?? undefined;
  // The answer is newer than one that may still be on its way.
  Object.assign(accountCar, { unanswered: car, carState: 'done' });
  const reply = await saveProfileCar(account, { ...car, was });
  // What the device notes is the signed-in player's alone, and a later car may be on its way.
  if (!reply || account.playerKey !== playerKey || accountCar.unanswered !== car) return;
  noteKnown(game, car);
  const held = drivableCar(game, reply);
  if (!held || sameCar(held, car)) return;
  if (mayFollow(game)) followProfileCar(game, held);
  else accountCar.carState = 'idle';
}
