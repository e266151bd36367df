/** What a new run and the return to the menu have in common: nothing of the run before stays on the road or the HUD. */
import { clearCount, clearPopups } from '@/hud/race/Notices';
import { setCrash } from '@/player/camera/CameraRig';
import { setFlash } from '@/player/carLights';
import { resetCar } from '@/player/carPhysics';
import { clearInput, resetBoost } from '@/player/input/InputHub';
import { stopChaser } from '@/traffic/police/PoliceChaser';
import { resetPolice } from '@/traffic/police/PoliceManager';
import { resetRivals } from '@/traffic/rivals/StreetRivals';
import { setSync } from '@/traffic/schedule/syncedCars';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { clearEffects } from '../effects/RaceEffects';
import type { Game } from '../Game';
import { endImmunity } from '../race/immunity';
import { hidePursuit } from '../race/police/pursuit';
import { resetDraft } from '../race/slipstream';
import { resetPhantom, setFurtivo } from '../race/specialPowers';

/**
 * Clears things in place and lays no road: toMenu calls resetRoute after it for a new route and a
 * world distance of 0, and sets the state to 'menu' only then. A caller that needs something from
 * the old run must take it first.
 */
export function clearRoad(game: Game): void {
  stopChaser(game.chase);
  resetPolice(game.police);
  resetRivals(game.rivals);
  clearTraffic(game.traffic);
  setSync(game.traffic, null);
  resetDriver(game);
  clearEffects(game);
  setCrash(game.rig, null);
  hidePursuit(game);
  game.rankGoal.stop();
  clearPopups(game.hud);
  clearCount(game.hud);
}

/**
 * The car and the input objects outlive a run, unlike RunState, so whatever a run left in them has
 * to be undone here by hand.
 */
function resetDriver(game: Game): void {
  const { player, input } = game;
  resetCar(player);
  game.backfire.reset();
  resetDraft(game);
  endImmunity(game);
  // isRanked asks phantomActive, so whether the old run counts as a record has to be settled
  // before this reset.
  resetPhantom(game);
  setFurtivo(game, false);
  setFlash(player, false);
  resetBoost(input);
  clearInput(input);
}
