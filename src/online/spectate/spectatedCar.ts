/**
 * Whom the player watches once out of a match, and until when. The player's own car is hidden and taken along with the
 * watched one, so that the road, the traffic and the sky go on around it.
 */
import { leaveIfLost } from '@/base/loading/lazyUi';
import { damp } from '@/base/maths';
import { followCrew } from '@/cockpit/crew/crewNow';
import { showOwnCar } from '@/core/effects/RaceEffects';
import type { Game } from '@/core/Game';
import { changeState } from '@/core/stateChange';
import { pinFor, watchShot } from '@/group/meet/meetVenues';
import { showScreen } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { setPhase } from '@/hud/race/RaceWidgets';
import { snapRig } from '@/player/camera/CameraRig';
import { placeCar } from '@/player/carBody';
import { resetCar } from '@/player/carPhysics';
import { registerTexts, trHtml } from '@/shell/text/texts';
import { resetPolice } from '@/traffic/police/PoliceManager';
import { animateTraffic, updateTraffic } from '@/traffic/TrafficManager';
import type { RemoteCar } from '../cars/RemoteCar';
import { findRemote } from '../cars/remoteStates';
import type { OnlineMatch } from '../match/OnlineMatch';
import { rolledM } from '../startGrid';
import { endInside } from './insideView';
import type { SpecCamera } from './SpectateState';
import { releaseSpecCamera } from './spectateCamera';

registerTexts({ 'race.spec.switch': '<strong>{from}</strong> bateu · assistindo <strong>{name}</strong>' });

/** How long a car that is out stays in view, and one that has left free roam is waited for. */
const KEPT_MS = { out: 1500, gone: 5000 } as const;
/** The smoothed distance closes its gap at this rate a second, or jumps when it is wider than that. */
const FOLLOW = { rate: 1.5, jumpM: 250, sideRate: 12 } as const;

function isAlive({ mpStandings }: OnlineMatch, { id, st }: RemoteCar): boolean {
  return st === 'run' && !mpStandings.some((entry) => entry.id === id && entry.out);
}

/** The cars that still run, the farthest first. */
export function aliveRemotes({ remotes, online }: Game): RemoteCar[] {
  return remotes.cars.filter((car) => isAlive(online, car)).sort((a, b) => b.showD - a.showD);
}

/** Watches the wanted car, if that still runs, or the leader. Answers whether there was one to watch. */
export function startSpectate(game: Game, wanted: RemoteCar | null = null): boolean {
  const alive = aliveRemotes(game);
  if (alive.length === 0) return false;
  const camera = game.online.watchOnly && game.online.match?.qn ? 'pit' : 'tras';
  beginSpectating(game, alive.find((car) => car === wanted) ?? alive[0], camera);
  return true;
}

export function beginSpectating(game: Game, car: RemoteCar, camera: SpecCamera): void {
  changeState(game, 'spectating');
  game.spectate.specCam = camera;
  resetPolice(game.police);
  setPhase(game.hud, null);
  resetCar(game.player);
  setDriving(game, false);
  showScreen(game.hud, 'race');
  watch(game, car);
  void leaveIfLost(game.screens.spectateBar, () => stopWatching(game));
}

/** Shows the own car and its touch controls, or neither. The bar of whoever watches may still be on its way. */
function setDriving(game: Game, driving: boolean): void {
  const { hud } = game;
  showOwnCar(game, driving);
  for (const layer of [hud.root, hud.controls]) layer.classList.toggle('spectating', !driving);
}

export function watch(game: Game, { id, name }: RemoteCar): void {
  const { remotes, spectate, rig, player, screens, online } = game;
  remotes.watchId = id;
  spectate.specName = name;
  spectate.specGoneAt = 0;
  screens.spectateBar.ui.show(name, !online.riding && aliveRemotes(game).length > 1);
  snapRig(rig, player);
  followCrew(game);
}

/** To the next car in the order of the race, or the one before, and round again. */
export function spectateStep(game: Game, step: 1 | -1): void {
  const alive = aliveRemotes(game);
  if (game.state !== 'spectating' || alive.length === 0) return;
  const index = alive.findIndex(({ id }) => id === game.remotes.watchId);
  watch(game, alive[(index + step + alive.length) % alive.length]);
}

/** Back onto the free-roam road, on to the results, or for whoever came to watch to the menu. */
export function stopWatching({ state, commands, online }: Game): void {
  if (state !== 'spectating') return;
  if (online.carless) commands.toMenu();
  else commands.finishRace('crash');
}

/** Lets go of the watched car, whatever comes next. Does nothing when none is watched. */
export function endSpectate(game: Game): void {
  const { remotes, spectate, screens } = game;
  if (remotes.watchId === null) return;
  remotes.watchId = null;
  spectate.specName = '';
  spectate.specD = -1;
  spectate.specLostAt = 0;
  endInside(game);
  releaseSpecCamera(game);
  setDriving(game, true);
  screens.spectateBar.ui.hide();
  followCrew(game);
}

/** The state `spectating` in one step. */
export function updateSpectate(game: Game): void {
  const car = keepTarget(game);
  if (!car) return;
  const pinnedAt = game.spectate.specCam === 'pit' ? pinFor(game, car.showD) : -1;
  rideAlong(game, car, pinnedAt);
  const { traffic, player, tick } = game;
  animateTraffic(traffic, game.time, tick.dt);
  updateTraffic(traffic, tick.dt, player, tick.ramp, false);
  if (pinnedAt >= 0) watchFromPit(game, car);
  else unpin(game);
}

/** The camera stays in the meet's pit while the car drives past. */
function watchFromPit(game: Game, { group }: RemoteCar): void {
  const { qnGlue, spectate, rig } = game;
  const shot = watchShot(game, group.position, rig.camera.aspect);
  if (!shot) return;
  qnGlue.pinned = true;
  spectate.specCamOn = false;
  rig.override = shot;
}

function unpin({ qnGlue }: Game): void {
  if (qnGlue.pinned) qnGlue.cams?.cut();
  qnGlue.pinned = false;
}

/** The car to follow in this step; none while one that has left is waited for, or when watching has ended. */
function keepTarget(game: Game): RemoteCar | null {
  const { spectate, remotes, online } = game;
  const car = findRemote(remotes, remotes.watchId);
  // A rider stays with their driver, and waits for one who was cut off.
  if (online.riding) return car;
  if (online.mode === 'free') {
    // A crash there is only the end of a life.
    if (car) spectate.specGoneAt = 0;
    if (car || specKeep(game)) return car ?? findRemote(remotes, remotes.watchId);
  } else if (car && isAlive(online, car)) {
    spectate.specLostAt = 0;
    return car;
  } else if (car) {
    spectate.specLostAt ||= performance.now();
    if (performance.now() - spectate.specLostAt < KEPT_MS.out) return car;
  }
  return replaceTarget(game);
}

/**
 * Whether a car that is missing from free roam is worth waiting for. Whoever reconnects comes back under a new id, and
 * while the player's own line is lost nobody is seen.
 */
function specKeep(game: Game): boolean {
  const { spectate, remotes, mp } = game;
  if (mp.reconnecting) spectate.specGoneAt = 0;
  const back = remotes.cars.find(({ name }) => name === spectate.specName);
  if (back) {
    watch(game, back);
    return true;
  }
  spectate.specGoneAt ||= performance.now();
  return performance.now() - spectate.specGoneAt < KEPT_MS.gone;
}

function replaceTarget(game: Game): RemoteCar | null {
  const { spectate, hud } = game;
  const [next] = aliveRemotes(game);
  if (!next) {
    game.commands.finishRace('crash');
    return null;
  }
  const from = spectate.specName;
  spectate.specLostAt = 0;
  watch(game, next);
  showToast(hud, trHtml('race.spec.switch', { from, name: next.name }));
  return next;
}

/** The hidden car goes where the watched one is, or stands where the camera is pinned. */
function rideAlong(game: Game, car: RemoteCar, pinnedAt: number): void {
  const { spectate, player, run, tick, online } = game;
  const gap = car.showD - spectate.specD;
  // From a seat in the car, any lag behind it would show as a road that sways.
  const jumps = spectate.specInsideNow || spectate.specD < 0 || Math.abs(gap) > FOLLOW.jumpM;
  if (jumps) spectate.specD = car.showD;
  else {
    spectate.specD += car.showV * tick.dt;
    spectate.specD += (car.showD - spectate.specD) * Math.min(1, FOLLOW.rate * tick.dt);
  }
  if (online.watchOnly) run.wdOffset = rolledM(run.raceClock, game.route.circuit !== null);
  run.distance = pinnedAt < 0 ? spectate.specD : pinnedAt;
  game.worldDistance = run.distance + run.wdOffset;
  player.x = damp(player.x, car.showX, FOLLOW.sideRate, tick.dt);
  player.speed = car.showV;
  player.boosting = car.boosting;
  player.throttle = true;
  placeCar(player);
}

/** How far the player's car or the watched one has come. The camera may stand elsewhere, in the pit. */
export function distanceOnScreen({ spectate, run }: Game): number {
  return spectate.specD < 0 ? run.distance : spectate.specD;
}

/** Whether the others on the road are all computer drivers, and a friend could still come. */
function isAloneInPublic({ online: { match } }: Game): boolean {
  return Boolean(match?.room && !match.priv) && !match?.players.some(({ id, bot }) => id !== match.id && !bot);
}

/** The buttons of a crash in free roam. */
export function showFreeSpec(game: Game): void {
  if (game.online.mode !== 'free') return;
  game.screens.spectateBar.ui.offer(aliveRemotes(game).length > 0, isAloneInPublic(game));
}

export function hideFreeSpec({ online, screens }: Game): void {
  if (online.mode === 'free') screens.spectateBar.ui.offer(false, false);
}

/** Answers whether the player now watches the others, instead of waiting for the next life. */
export function startFreeSpectate(game: Game): boolean {
  const isOut = game.state === 'crashing' || game.state === 'busted';
  if (game.online.mode !== 'free' || !isOut) return false;
  hideFreeSpec(game);
  return startSpectate(game);
}
