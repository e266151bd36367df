/** A locked choice on the player's own car. The look itself is not touched until the choice is bought. */
import type { CarLook } from '@/cars/look/carLook';
import type { Game } from '@/core/Game';
import { setLook } from '@/player/model/carModelSlot';
import { refreshGarage } from '../look/applyLook';
import { panelLook } from '../look/shownLook';

/** Answers whether it began: there is no trying on outside the garage. */
export function startTryOn(game: Game, key: keyof CarLook, value: string, item: string): boolean {
  return startTryOnPatch(game, { [key]: value }, [key], item, '');
}

export function startTryOnPatch(
  game: Game,
  patch: Partial<CarLook>,
  keys: readonly (keyof CarLook)[],
  item: string,
  name: string,
): boolean {
  if (!game.garage.garageOpen || !item) return false;
  game.garage.tryOnState = { patch, keys, item, name };
  showTried(game);
  return true;
}

export function dropTryOn(game: Game): void {
  if (!game.garage.tryOnState) return;
  game.garage.tryOnState = null;
  showTried(game);
}

function showTried(game: Game): void {
  setLook(game.player, panelLook(game));
  refreshGarage(game);
}
