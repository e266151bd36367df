/** The pit behind the menu, while the player waits there for a heat. It stands on the very road of the race. */
import { Vector3 } from 'three';
import { showOwnCar } from '@/core/effects/RaceEffects';
import type { Game } from '@/core/Game';
import { resetRoute } from '@/core/run/routeReset';
import { stopFilm } from '@/lobby/scenes/attractRun';
import { cercoTier, exitCerco } from '@/lobby/scenes/SiegeBackdrop';
import { qnSend } from '@/online/relay/roomLinks';
import { snapRig } from '@/player/camera/CameraRig';
import { resetCar } from '@/player/carPhysics';
import type { SkyEnvironment } from '@/scenery/sky/SkyEnvironment';
import { setLobbyLight } from '@/scenery/sky/skyLights';
import type { PitSubject, PitView } from '@/scenery/venues/pit/PitCams';
import type { VenueSet } from '@/scenery/venues/VenueSet';
import { isRich, type VenueTier } from '@/scenery/venueTier';
import { a11yState } from '@/shell/a11y/a11yState';
import { resetPolice } from '@/traffic/police/PoliceManager';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { openSky, setZones, useVenue } from './meetVenues';

const LIGHT = { plain: { hemi: 2.6, moon: 2.2 }, rich: { hemi: 2, moon: 1.7 } } as const;
const LOOK_EVERY_S = 1.5;
/** The picture gives way to the panel, in shares of the screen; `left` in pixels of the panel's half. */
const SHIFT = { most: 0.2, leftPx: 175, narrowestPx: 320, bottom: 0.17 } as const;

const view: PitView = { aspect: 1, reducedMotion: false, shiftX: 0, shiftY: 0 };
const target = new Vector3();

/** Every step of the menu. Answers whether the pit is what the player sees. */
export function qnPitFrame(game: Game, dt: number): boolean {
  const { qnGlue: glue, rig, player, run, mp } = game;
  const { backdrop, trial } = glue;
  if (!glue.sala || !trial || !mp.qn || rig.showroom.on || player.slot.building) {
    exitQnPit(game);
    return false;
  }
  if (!backdrop.on) enterPit(game);
  layRoad(game);
  tellLook(game, dt);
  const venue = useVenue(game, trial);
  if (!venue) return true;
  run.distance = game.worldDistance = venue.yardD(glue.road?.circuit?.lap ?? 0);
  player.speed = 0;
  backdrop.shot = rig.override = lobbyShot(game, venue, dt);
  return true;
}

function enterPit(game: Game): void {
  const { qnGlue, player, env } = game;
  exitCerco(game);
  stopFilm(game);
  qnGlue.backdrop.on = true;
  qnGlue.backdrop.key = '';
  qnGlue.cams?.cut();
  clearTraffic(game.traffic);
  resetPolice(game.police);
  resetCar(player);
  showOwnCar(game, false);
  document.body.classList.add('qn-pit');
  lightPit(env, cercoTier(game));
}

/** Weak devices have no reflections to make up for the dark. */
export function lightPit(env: SkyEnvironment, tier: VenueTier): void {
  const { hemi, moon } = isRich(tier) ? LIGHT.rich : LIGHT.plain;
  setLobbyLight(env, hemi, moon);
}

/** Leaving the room, or on the way into a heat. */
export function exitQnPit(game: Game): void {
  const { qnGlue, player, env, rig, state } = game;
  const { backdrop } = qnGlue;
  if (!backdrop.on) return;
  backdrop.on = false;
  document.body.classList.remove('qn-pit');
  setLobbyLight(env, 1, 1);
  if (rig.override === backdrop.shot) rig.override = null;
  backdrop.shot = backdrop.route = null;
  showOwnCar(game, true);
  if (state !== 'menu') return;
  resetRoute(game);
  snapRig(rig, player);
}

function layRoad(game: Game): void {
  const { qnGlue: glue } = game;
  const { backdrop, road, trial } = glue;
  if (!road || !trial || (backdrop.key === road.key && backdrop.route === game.route)) return;
  glue.off = 0;
  setZones(glue, trial);
  resetRoute(game, { seed: road.seed, circuit: road.circuit }, false);
  openSky(game.route, trial, glue.off);
  backdrop.key = road.key;
  backdrop.route = game.route;
}

/** The others see the car that the player has now. The first look came with the request to enter. */
function tellLook({ qnGlue: { backdrop }, mp, look }: Game, dt: number): void {
  backdrop.lookIn -= dt;
  if (backdrop.lookIn > 0) return;
  backdrop.lookIn = LOOK_EVERY_S;
  const now = JSON.stringify(look);
  if (backdrop.lookSent && now !== backdrop.lookSent) qnSend(mp, 'look', { look });
  backdrop.lookSent = now;
}

function lobbyShot(game: Game, venue: VenueSet, dt: number) {
  const { qnGlue: glue, rig, worldDistance, screens } = game;
  const { cams, crowd, near, sala } = glue;
  if (!cams) return null;
  // The shot is taken before the step places the venue.
  venue.frame(worldDistance);
  const isOwn = near && crowd !== null && crowd.carPos(sala?.me.id ?? 0, target) !== null;
  if (!isOwn) venue.yard.localToWorld(target.copy(venue.yardCenter));
  const subject: PitSubject = isOwn ? 'car' : venue.kind === 'posto' ? 'station' : 'yard';
  const panel = screens.meet.inst?.panelSide ?? '';
  view.aspect = rig.camera.aspect;
  view.reducedMotion = a11yState.reduceMotion;
  view.shiftX = panel === 'left' ? -Math.min(SHIFT.most, SHIFT.leftPx / Math.max(SHIFT.narrowestPx, innerWidth)) : 0;
  view.shiftY = panel === 'bottom' ? SHIFT.bottom : 0;
  return cams.lobby(dt, subject, target, view);
}
