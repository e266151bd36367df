/** A build of the market in the showroom, in the place of the player's own car. */
import type { CarLook } from '@/cars/look/carLook';
import type { Game } from '@/core/Game';
import { setGarageFocus } from '@/player/camera/showroomOrbit';
import { setLook } from '@/player/model/carModelSlot';
import { setStudio } from '../showroom/showroom';

/** Null ends it. Answers whether the build stands there: after a run there is no showroom. */
export function showMarketLook(game: Game, look: CarLook | null): boolean {
  const { garage, player, rig } = game;
  if (look ? game.state !== 'menu' : !garage.preview.marketLook) return false;
  garage.preview.marketLook = look;
  setLook(player, look ?? game.look);
  if (rig.showroom.on !== (look !== null)) setStudio(game, look !== null);
  setGarageFocus(rig, null);
  return look !== null;
}
