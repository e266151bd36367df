/** The picture's share of a step: the camera, and how the player's car is shown to it. */

import { damp } from '@/base/maths';
import { cineView } from '@/lobby/scenes/sceneSwitch';
import { setCrash, updateRig } from '@/player/camera/CameraRig';
import { setLobbyGlare } from '@/player/carLights';
import { driftCameraFrame } from '@/player/drift/driftCamera';
import { syncDetail } from '@/player/raceCopy';
import { setPhasing } from '@/player/wornModel';
import { warmLites } from '@/traffic/rivals/rivalDetail';
import { CameraSample, cameraCutCheck } from '../cameraCut';
import { updateCameraTargets } from '../car/cameraTargets';
import { updateHeat } from '../effects/heatHaze';
import { stepEffects } from '../effects/RaceEffects';
import type { Game } from '../Game';
import { resultFrame } from '../gameover/resultBackdrop';
import { isDriving } from '../gameQueries';
import { RACE_STATES } from '../gameStates';
import { dimNearSirens } from '../graphics/sirenGlare';
import { stepHeli } from '../race/police/helicopter';
import { warmLiteSample, warmRaceCar } from '../start/carWarmup';

const BOOST_LOOK_RATE = 6;

export class ViewState {
  /** Nitro as the eye sees it, easing between 0 and 1. */
  boostVisual = 0;
  /** The camera looks back into the car's own headlights, which are dimmed for it. */
  backGlare = false;
  readonly lastCamera = new CameraSample();
}

/**
 * The order of the calls carries data. The eased nitro comes first because both the renderer and
 * the rig read it in this step, and the rig moves before the glare and the car's detail are chosen
 * from it.
 */
export function stepView(game: Game): void {
  const { view, player, tick } = game;
  // Eased with `dt`, not `liveDt`, so it goes on settling in a pause while the rig gets a time of
  // 0.
  view.boostVisual = damp(view.boostVisual, player.boosting ? 1 : 0, BOOST_LOOK_RATE, tick.dt);
  // Outside a run the renderer gets a plain 0, whatever the eased value still is: at 0.6 on
  // pausing, the speed effect drops at once.
  game.renderer.speedFx = game.state === 'running' ? view.boostVisual : 0;
  layMenuFloor(game);
  driftCameraFrame(game, isDriving(game), tick.dt);
  stepEffects(game);
  updateCameraTargets(game, tick.liveDt);
  resultFrame(game, tick.dt);
  cineView(game);
  moveCamera(game);
  softenLookBackGlare(game);
  showPhasing(game);
  chooseCarDetail(game);
  updateHeat(game);
  stepHeli(game);
  dimNearSirens(game);
}

function layMenuFloor({ vitrine, graphics, state, player, backdrop }: Game): void {
  vitrine.setWeak(graphics.micro || graphics.weakDev);
  // A backdrop brings the floor in any state, even while a car is building. The menu alone has it
  // only once the slot has finished building.
  vitrine.setMode(backdrop.on || (state === 'menu' && !player.slot.building) ? 'menu' : 'off');
}

function moveCamera({ rig, player, state, view, tick }: Game): void {
  rig.menu = state === 'menu';
  // Cleared before the rig is updated, so that no crash view is carried into the menu.
  if (rig.menu) setCrash(rig, null);
  updateRig(rig, tick.liveDt, player, view.boostVisual);
  cameraCutCheck(view.lastCamera, rig, rig.menu, tick.dt);
}

function softenLookBackGlare({ rig, player, state, view }: Game): void {
  const glare = rig.lookBack && RACE_STATES.has(state);
  // Only a change gets past here. Leaving the race states while still looking back counts as one,
  // and so gives the headlights back.
  if (glare === view.backGlare) return;
  view.backGlare = glare;
  setLobbyGlare(player, glare, false);
}

function showPhasing({ player, powers, state }: Game): void {
  // A pause keeps the look, so that it does not flicker off and on again. Any other state ends it,
  // even with time left in `phaseT`.
  const phasing = powers.phaseT > 0 && (state === 'running' || state === 'paused');
  if (phasing !== player.slot.phasing) setPhasing(player, phasing);
}

/** A race shows a lighter copy of the car; the menu builds and warms it ahead. */
function chooseCarDetail(game: Game): void {
  const inMenu = game.state === 'menu';
  // With a backdrop outside the menu both flags are false: the copy is neither shown nor built
  // ahead.
  syncDetail(game.player, game.rig.camera, !inMenu && !game.backdrop.on, inMenu);
  if (inMenu) {
    warmLiteSample(game);
    warmLites(game.rivals.detail, game.rivals.pool);
  }
  if (inMenu || game.state === 'running') warmRaceCar(game, !inMenu);
}
