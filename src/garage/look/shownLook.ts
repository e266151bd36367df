/** The garage lets the player work on cars that are not theirs, so "the look" has several answers. */
import { withFields } from '@/base/layChanges';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { ORIGINAL_PAINT } from '@/cars/cosmetics/paints';
import type { CarLook } from '@/cars/look/carLook';
import { carOwned } from '@/cars/owned/carOwnership';
import { rightsOf } from '@/cars/owned/pageLooks';
import type { Game } from '@/core/Game';
import { RUN_STATES } from '@/core/gameStates';

/** Only the model decides. */
export function canUseLook({ account, look }: Game): boolean {
  return carOwned(look.model, rightsOf(account.vip, account.owned));
}

/** A stored session waits for the server: what the player owns is not known, and nothing may be judged. */
export function signInPending({ account }: Game): boolean {
  return account.hasSession && !account.user;
}

/** The car is there from before the sign-in, and says nothing of what the account's player wants. */
export function isLeftOver({ account: { user, playerKey }, accountCar }: Game): boolean {
  return user !== null && playerKey !== accountCar.carOf;
}

/** A run or a showroom has the car, and it does not change under its player. */
export function isHeld({ state, rig }: Game): boolean {
  return RUN_STATES.has(state) || rig.showroom.on;
}

/** In the garage too, the car may still become what another device has made of it, until an editor has it in hand. */
export function mayFollow(game: Game): boolean {
  const { garage, screens } = game;
  if (!garage.garageOpen) return !isHeld(game);
  return !isLeftOver(game) && !garage.tryOnState && !screens.garage.inst?.isEditing;
}

/** The player's car, as others may see it: never the locked one that stands in the garage. */
export function shownLook(game: Game): CarLook {
  const { garageOpen, usableLook } = game.garage;
  return garageOpen && usableLook && !canUseLook(game) ? usableLook : game.look;
}

/** What the car wears now: in a saved replay, the look of whoever recorded it. */
export function wornLook({ replay, starter, look }: Game): CarLook {
  return replay.saved?.look ?? starter.standIn ?? look;
}

/** What the showroom and the panel show: the look with whatever is being tried on. */
export function panelLook({ garage: { tryOnState }, look }: Game): CarLook {
  return tryOnState ? withPatch(look, tryOnState.patch, tryOnState.keys) : look;
}

/** A copy in which the listed fields are the patch's, or absent. */
export function withPatch(look: CarLook, patch: Partial<CarLook>, keys: readonly (keyof CarLook)[]): CarLook {
  const patched = withFields(look, patch, keys);
  if (keys.includes('paint') && CAR_SPECS[look.model].fixedPaint) {
    const original = patch.paint === ORIGINAL_PAINT;
    patched.repaint = original ? '' : look.model;
    if (original) patched.paint = look.paint;
  }
  return patched;
}
