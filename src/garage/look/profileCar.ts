/** Keeps the car on the account's profile in step with the one that the player drives. */
import { saveProfileCar } from '@/account/api/company/social';
import type { CarLook } from '@/cars/look/carLook';
import {
  type ProfileCar,
  profileCarOf,
  profileCarText,
  sentProfileText,
  setSentProfileText,
} from '@/cars/sync/lookSync';
import type { Game } from '@/core/Game';

/** A quick row of changes is sent as its last. */
const SEND_AFTER_MS = 1500;

/** Notes that the server has this car, so that it is not sent again. */
export function markProfileCar({ account, accountCar }: Game, car: ProfileCar): void {
  accountCar.sentLook = profileCarText(account.playerKey, car);
  setSentProfileText(accountCar.sentLook);
}

/** Nothing is sent before the account's own car has been asked for: this device's would overwrite it. */
export function syncCar(game: Game, shown: CarLook): void {
  const { account, accountCar } = game;
  const { playerKey } = account;
  if (!playerKey || accountCar.accountCarPending) return;
  const car = profileCarOf(shown);
  clearTimeout(accountCar.sendTimer);
  // What is on its way may be about to take the place of what the profile holds.
  if (!accountCar.isSending && [accountCar.sentLook, sentProfileText()].includes(profileCarText(playerKey, car)))
    return;
  // What the device notes is the signed-in player's alone.
  const isCurrent = () => account.playerKey === playerKey;
  accountCar.sendTimer = setTimeout(async () => {
    if (!isCurrent() || accountCar.accountCarPending) return;
    accountCar.isSending = true;
    if ((await saveProfileCar(account, car)) && isCurrent()) markProfileCar(game, car);
    accountCar.isSending = false;
  }, SEND_AFTER_MS);
}
