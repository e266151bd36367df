/** One frame of a saved replay: the time first, then the road under the followed car, then everybody on it. */
import { clearEffects, showOwnCar } from '@/core/effects/RaceEffects';
import type { Game } from '@/core/Game';
import { updateZone } from '@/core/race/zone/zoneUpdate';
import { updateRemotes } from '@/online/cars/remoteFrame';
import { findRemote } from '@/online/cars/remoteStates';
import { replaySet } from '@/online/cars/replayedCar';
import { setTagname } from '@/online/tags/TagLayout';
import { applyPose } from '@/player/CarPose';
import { mpLiteOn } from '@/render/quality/gfxOptions';
import { forgetForkSide } from '@/road/forks/ForkRuntime';
import { restartTouge } from '@/road/touge/TougeDirector';
import { setSync, syncUpdate } from '@/traffic/schedule/syncedCars';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { OWN_FLAG } from './file/replayFields';
import { moveCamera } from './playerCameras';
import { advance, OWN_CAR, type ReplayPlayer, sample, takeEvents, yieldsBetween } from './ReplayPlayer';
import { clampReplayCam } from './replayCamera';
import type { SavedViewing } from './savedReplay';

/** Long enough for the sky, the weather and the tunnel to have settled after a jump. */
const SETTLING_S = 3;

export function savedFrame(game: Game, viewing: SavedViewing): void {
  const { sr } = viewing;
  const { dt } = game.tick;
  const before = sr.t;
  const step = advance(sr, dt);
  sample(sr);
  const followed = followedCar(sr);
  const jumped = sr.jumped || followed !== viewing.followed;
  viewing.followed = followed;

  if (jumped) startAfresh(game, viewing);
  yieldsBetween(sr, jumped ? Number.NEGATIVE_INFINITY : before, sr.t, viewing.onYield);
  const focus = followed === OWN_CAR ? sr.me : sr.rp[followed];
  game.run.distance = focus.d;
  game.worldDistance = focus.d + sr.data.header.wdo;
  moveOwnCar(game, viewing, step, focus.d);
  updateZone(game, jumped ? SETTLING_S : step);
  syncUpdate(game.traffic, sr.t, focus.d);
  showOthers(game, viewing, step, jumped);
  if (!jumped) takeEvents(sr, viewing.onCrash);
  aimCamera(game, viewing, dt, step);
  sr.jumped = false;
  game.screens.replayControls.inst?.sync();
}

/** Whoever watched the others in the race is followed to one who still drives. */
function followedCar({ me, rp, cams, oppIdx, hasOpp }: ReplayPlayer): number {
  const watching = (me.flags & OWN_FLAG.spectating) !== 0;
  if (!hasOpp || (cams.cam !== 'opp' && !watching)) return OWN_CAR;
  const drives = (index: number) => rp[index].on && rp[index].st === 'run';
  if (cams.cam !== 'opp' && !drives(oppIdx)) {
    const running = rp.findIndex((_, index) => drives(index));
    if (running >= 0) return running;
  }
  return rp[oppIdx].on ? oppIdx : OWN_CAR;
}

/** The road as if it had been driven up to here: no car, no fork taken and no debris of another time. */
function startAfresh(game: Game, { sch }: SavedViewing): void {
  clearTraffic(game.traffic);
  setSync(game.traffic, sch);
  clearEffects(game);
  forgetForkSide(game.specials.forks);
  restartTouge(game.specials.touge);
}

function moveOwnCar(game: Game, viewing: SavedViewing, step: number, followedD: number): void {
  const { player, replay, audio } = game;
  const { sr, pose, followed } = viewing;
  const { me } = sr;
  pose.x = me.x;
  pose.y = me.y;
  pose.yaw = me.yaw;
  pose.roll = me.roll;
  pose.pitch = me.pitch;
  pose.speed = me.v;
  pose.braking = (me.flags & OWN_FLAG.braking) !== 0;
  pose.boosting = (me.flags & OWN_FLAG.nitro) !== 0;
  applyPose(player, pose, step);
  player.root.position.z = followedD - me.d;
  const hidden = (me.flags & OWN_FLAG.spectating) !== 0;
  if (hidden !== viewing.hidden) showOwnCar(game, !hidden);
  viewing.hidden = hidden;
  // Forks, rain and sparks lie around the player, who is now whoever is followed.
  if (followed !== OWN_CAR) {
    player.x = sr.rp[followed].x;
    player.speed = sr.rp[followed].v;
  }

  replay.rplSound.on = step > 0;
  replay.rplSound.boosting = followed === OWN_CAR ? pose.boosting : sr.rp[followed].boosting;
  replay.rplSound.braking = followed === OWN_CAR && pose.braking;
  // The police are not recorded, and an instant replay may have left its own.
  replay.rplSound.siren = 0;
  audio.timeWarp = sr.speed;
}

function showOthers(game: Game, { sr, followed }: SavedViewing, step: number, jumped: boolean): void {
  const { remotes, player, settings, mp } = game;
  for (let i = 0; i < sr.rp.length; i++) {
    const car = findRemote(remotes, sr.data.remotes[i].id);
    if (car) replaySet(car, sr.rp[i], remotes.rc.t, jumped);
  }
  remotes.watchId = followed === OWN_CAR ? null : sr.data.remotes[followed].id;
  remotes.myX = player.x;
  remotes.fadeLevel = 1;
  remotes.lite = mpLiteOn();
  setTagname(remotes.tags, settings);
  updateRemotes(remotes, step, game.run.distance, mp.stream.stepAt);
}

function aimCamera(game: Game, { sr, focus, followed }: SavedViewing, dt: number, step: number): void {
  const { player, replay, rig, worldDistance } = game;
  focus.x = player.x;
  focus.v = player.speed;
  focus.yaw = followed === OWN_CAR ? sr.me.yaw : 0;
  const { pos, look, fov } = moveCamera(sr.cams, dt, step, sr.t, focus);
  const view = replay.savedCam;
  view.pos.copy(pos);
  view.look.copy(look);
  view.fov = fov;
  clampReplayCam(view.pos, view.look, worldDistance, replay.camEnv);
  rig.override = view;
}
