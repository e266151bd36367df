/** What a new run and the return to the menu have in common: nothing of the run before stays on the road or the HUD. */
import { clearCount, clearPopups } from '@/hud/race/Notices';
import { setCrash } from '@/player/camera/CameraRig';
import { setFlash } from '@/player/carLights';
import { resetCar } from '@/player/carPhysics';
import { clearInput, resetBoost } from '@/player/input/InputHub';
import { resetPolice } from '@/traffic/police/PoliceManager';
import { clearTraffic } from '@/traffic/trafficSpawning';
import type { Game } from '../Game';
import { hidePursuit } from '../race/pursuit';
import { resetPhantom, setFurtivo } from '../race/specialPowers';

export function clearRoad(game: Game): void {
  resetPolice(game.police);
  clearTraffic(game.traffic);
  resetDriver(game);
  setCrash(game.rig, null);
  hidePursuit(game);
  clearPopups(game.hud);
  clearCount(game.hud);
}

function resetDriver(game: Game): void {
  const { player, input } = game;
  resetCar(player);
  game.backfire.reset();
  resetPhantom(game);
  setFurtivo(game, false);
  setFlash(player, false);
  resetBoost(input);
  clearInput(input);
}
