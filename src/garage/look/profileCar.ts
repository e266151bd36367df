/** Keeps the car on the account's profile in step with the one that the player drives. */
import { saveProfileCar } from '@/account/api/company/social';
import type { CarLook } from '@/cars/look/carLook';
import { profileCarText, sentProfileText, setSentProfileText } from '@/cars/sync/lookSync';
import type { Game } from '@/core/Game';

/** A quick row of changes is sent as its last. */
const SEND_AFTER_MS = 1500;

/** Notes that the server has this look, so that it is not sent again. */
export function markProfileCar({ accountCar }: Game, name: string, look: CarLook): void {
  accountCar.sentLook = profileCarText(name, look);
  setSentProfileText(accountCar.sentLook);
}

/** Nothing is sent before the account's own car has been asked for: this device's would overwrite it. */
export function syncCar(game: Game, shown: CarLook): void {
  const { account, accountCar } = game;
  if (!account.user || accountCar.accountCarPending) return;
  const { name } = account.user;
  const look = { ...shown };
  clearTimeout(accountCar.sendTimer);
  // What is on its way may be about to take the place of what the profile holds.
  if (!accountCar.isSending && [accountCar.sentLook, sentProfileText()].includes(profileCarText(name, look))) return;
  accountCar.sendTimer = setTimeout(async () => {
    if (account.user?.name !== name || accountCar.accountCarPending) return;
    accountCar.isSending = true;
    if (await saveProfileCar(account, look)) markProfileCar(game, name, look);
    accountCar.isSending = false;
  }, SEND_AFTER_MS);
}
