/** Where every change of the player's look ends: on the car, in its sound, and on the device. */
import { type CarLook, replaceLook } from '@/cars/look/carLook';
import { saveLook } from '@/cars/look/lookStore';
import type { Game } from '@/core/Game';
import { setLook } from '@/player/carModelSlot';
import { applyEngineSound, applyNitroStyle } from './engineKits';

/** Puts the look on the car and saves nothing. */
export function wearLook(game: Game): void {
  setLook(game.player, game.look);
  applyNitroStyle(game);
  applyEngineSound(game);
}

export function applyLook(game: Game): void {
  wearLook(game);
  saveLook(game.look);
}

/** Another look, whole, takes the place of the current one. */
export function takeLook(game: Game, look: CarLook): void {
  replaceLook(game.look, look);
  applyLook(game);
}
