/** The picture's share of a step: the camera, and how the player's car is shown to it. */
import { damp } from '@/base/maths';
import { filmFrame } from '@/coach/film/filmDirection';
import { canFisheye } from '@/cockpit/gapcam/gapcamLoader';
import { cameraCutCheck } from '@/core/cameraCut';
import { updateCameraTargets } from '@/core/car/cameraTargets';
import { driftCameraFrame } from '@/core/car/driftCamera';
import { updateHeat } from '@/core/effects/heatHaze';
import { stepEffects } from '@/core/effects/RaceEffects';
import type { Game } from '@/core/Game';
import { resultFrame } from '@/core/gameover/resultBackdrop';
import { isDriving } from '@/core/gameQueries';
import { RACE_STATES } from '@/core/gameStates';
import { dimNearSirens } from '@/core/graphics/sirenGlare';
import { stepHeli } from '@/core/race/police/helicopter';
import { warmLiteSample, warmRaceCar } from '@/core/start/carWarmup';
import { lampFacing } from '@/garage/showroom/showroom';
import { cineView } from '@/lobby/scenes/sceneSwitch';
import { specView } from '@/online/spectate/spectateCamera';
import { setCrash, updateRig } from '@/player/camera/CameraRig';
import { setLampFacing, setLobbyGlare } from '@/player/carLights';
import { syncDetail } from '@/player/model/raceCopy';
import { setPhasing } from '@/player/model/wornModel';
import { warmLites } from '@/traffic/rivals/rivalDetail';
import { towFrame } from '../car/carAccessories';
import { gapFrame, wearGapcam } from '../car/ownGapcam';

const BOOST_LOOK_RATE = 6;

export function stepView(game: Game): void {
  const { view, player, tick } = game;
  view.boostVisual = damp(view.boostVisual, player.boosting ? 1 : 0, BOOST_LOOK_RATE, tick.dt);
  game.renderer.speedFx = game.state === 'running' ? view.boostVisual : 0;
  layMenuFloor(game);
  driftCameraFrame(game, isDriving(game), tick.dt);
  stepEffects(game);
  updateCameraTargets(game, tick.liveDt);
  resultFrame(game, tick.dt);
  cineView(game);
  specView(game);
  filmFrame(game);
  game.screens.entrada.inst?.frame();
  gapFrame(game, tick.liveDt);
  game.cockpit?.beforeCamera(game.state, tick.liveDt);
  moveCamera(game);
  bendLens(game);
  softenLookBackGlare(game);
  setLampFacing(player, lampFacing(game));
  showPhasing(game);
  chooseCarDetail(game);
  // After the car's detail is chosen, or a change of model would show one frame without the pole and the strap.
  wearGapcam(game);
  towFrame(game, tick.liveDt);
  // The cabin makes room for itself in the very model that is now worn.
  game.cockpit?.afterCamera(tick.liveDt);
  updateHeat(game);
  stepHeli(game);
  dimNearSirens(game);
}

function layMenuFloor({ vitrine, graphics, state, player, backdrop, rig, siege, qnGlue, screens }: Game): void {
  const inMenu = state === 'menu' && !siege.cercoOn && !qnGlue.backdrop.on;
  const floor = rig.showroom.on && !screens.trunk.inst?.isOpen ? 'studio' : 'menu';
  vitrine.setWeak(graphics.micro || graphics.weakDev);
  vitrine.setMode(backdrop.on || (inMenu && !player.slot.building) ? floor : 'off');
}

function moveCamera({ rig, player, state, view, tick, online }: Game): void {
  rig.menu = state === 'menu' && !online.match;
  if (rig.menu) setCrash(rig, null);
  updateRig(rig, tick.liveDt, player, view.boostVisual);
  cameraCutCheck(view.lastCamera, rig, rig.menu, tick.dt);
}

/** The pole's camera has a lens of its own, on whichever car it is. */
function bendLens(game: Game): void {
  const { renderer, rig, spectate } = game;
  renderer.fisheye = (rig.inGap || (spectate.specGapNow && !rig.lookBack)) && canFisheye(game) ? 1 : 0;
}

function softenLookBackGlare({ rig, player, state, view, film }: Game): void {
  const looksIntoLamps = rig.lookBack && !rig.inCockpit && !rig.inGap && RACE_STATES.has(state);
  const glare = looksIntoLamps || film.facesHeadlights;
  if (glare === view.backGlare) return;
  view.backGlare = glare;
  setLobbyGlare(player, glare, false);
}

function showPhasing({ player, powers, state }: Game): void {
  const phasing = powers.phaseT > 0 && (state === 'running' || state === 'paused');
  if (phasing !== player.slot.phasing) setPhasing(player, phasing);
}

/** A race shows a lighter copy of the car; the menu builds and warms it ahead. */
function chooseCarDetail(game: Game): void {
  const inMenu = game.state === 'menu';
  // In the showroom every tap would throw the copy away again.
  const inLobby = inMenu && !game.rig.showroom.on;
  syncDetail(game.player, game.rig.camera, !inMenu && !game.backdrop.on, inLobby);
  if (inLobby) {
    warmLiteSample(game);
    warmLites(game.rivals.detail, game.rivals.pool);
  }
  if (inLobby || game.state === 'running') warmRaceCar(game, !inMenu);
}
