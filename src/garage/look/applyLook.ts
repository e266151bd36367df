/** Where every change of the player's look ends: on the car, in its sound, in the garage's panel and on the device. */
import { type CarLook, replaceLook } from '@/cars/look/carLook';
import { saveLook } from '@/cars/look/lookStore';
import type { Game } from '@/core/Game';
import { setLook } from '@/player/model/carModelSlot';
import { applyEngineSound, applyNitroStyle } from './engineKits';
import { canUseLook, isLeftOver, signInPending, wornLook } from './shownLook';

/** Puts the look on the car, unless another stands in for it, and saves nothing. */
export function wearLook(game: Game): void {
  setLook(game.player, wornLook(game));
  applyNitroStyle(game);
  applyEngineSound(game);
}

export function applyLook(game: Game): void {
  game.garage.tryOnState = null;
  wearLook(game);
  refreshGarage(game);
  saveUsableLook(game);
}

/** Another look, whole, takes the place of the current one. */
export function takeLook(game: Game, look: CarLook): void {
  replaceLook(game.look, look);
  applyLook(game);
}

/** A locked car may stand in the garage, but a reload must not find it. */
export function saveUsableLook(game: Game): void {
  const { garage, look } = game;
  // A reload must find the account's own car, which is still to come.
  if (isLeftOver(game)) return;
  // Until the account has answered, the car that the player came in is taken on trust.
  const trusted = signInPending(game) && look.model === garage.usableLook?.model;
  if (garage.garageOpen && (trusted || canUseLook(game))) garage.usableLook = { ...look };
  const stored = garage.garageOpen ? garage.usableLook : look;
  if (stored) saveLook(stored);
}

/** For whatever changes something that the panel shows. It costs nothing while the garage is closed. */
export function refreshGarage({ garage, screens }: Game): void {
  if (garage.garageOpen) screens.garage.inst?.renderGarage();
}
