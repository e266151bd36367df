/** The two bad ends of a run, at the moment they happen. The state machine plays them out and ends the run. */
import { type Contact, meetingPoint, showCrash } from '@/core/effects/impacts';
import { markCrash } from '@/core/effects/replayMarks';
import type { Game } from '@/core/Game';
import { changeState } from '@/core/stateChange';
import { loseDuel } from '@/group/ghostDuel/ghostInRace';
import { bigPopup, crashFlash } from '@/hud/race/Notices';
import { setRearAlert } from '@/hud/race/RaceWidgets';
import { beginCrashPause } from '@/online/crashSheet/crashPause';
import { mpDone } from '@/online/match/matchEnd';
import { setCrash } from '@/player/camera/CameraRig';
import { addShake } from '@/player/camera/cameraShake';
import { crashCar } from '@/player/carCrash';
import { sideOf } from '@/player/carWalls';
import { CRASH_RUMBLE, rumble } from '@/player/input/pad/GamepadReader';
import { recCrash } from '@/replay/raceRecording';
import { vibrate } from '@/shell/device';
import { tr } from '@/shell/text/texts';
import { playBusted, playCrash } from '@/sound/cues/gameCues';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { arrestPlayer } from '@/traffic/police/PoliceManager';
import { bumpCar } from '@/traffic/TrafficManager';
import { endRecording } from './runRecording';

const CRASH = { shake: 1.3, vibrationMs: [50, 30, 80] } as const;
const ARREST = { shake: 0.5, vibrationMs: [80, 40, 80, 40, 120] } as const;

/** Crashes into a traffic car, or into a wall or barrier at a point. */
export function crash(game: Game, obstacle: TrafficVehicle | Contact): void {
  const { player, rig } = game;
  // Only a traffic car has a kind, so a wall or barrier counts as 'crashed'. The recorders read
  // the player's speed here, and endDriving reads it again for the run, so both go before crashCar
  // handles the car.
  endRecording(game, 'kind' in obstacle ? 'hitCar' : 'crashed');
  endDriving(game, 'crashing');
  // The sideways offset decides the side: an obstacle at x 3 with the player at x 1 gives
  // sideOf(2). Car, effects, marks, replay and camera all get this one value, so they agree on the
  // direction of the hit.
  const side = sideOf(obstacle.x - player.x);
  crashCar(player, side);
  if ('kind' in obstacle) bumpCar(obstacle, side);
  showCrash(game, obstacle, side);
  const point = meetingPoint(game, obstacle);
  markCrash(game, point, side);
  recCrash(game, point, side);

  setCrash(rig, side);
  addShake(rig, CRASH.shake);
  playCrash(game.audio);
  rumble(game.input.pad, CRASH_RUMBLE);
  vibrate(CRASH.vibrationMs);
}

export function busted(game: Game): void {
  const { hud } = game;
  // An arrest has no ending of its own among the recorders: 'crashed' closes both as a crash that
  // was not against a car, at the present speed.
  endRecording(game, 'crashed');
  endDriving(game, 'busted');
  arrestPlayer(game.police);

  setRearAlert(hud, null);
  bigPopup(hud, tr('race.go.busted'), tr('race.cop.caught'), 'police');
  addShake(game.rig, ARREST.shake);
  playBusted(game.audio);
  vibrate(ARREST.vibrationMs);
}

/**
 * What a crash and an arrest share. The new state is set first, so the calls after it already find
 * the run out of 'running'.
 */
function endDriving(game: Game, state: 'crashing' | 'busted'): void {
  changeState(game, state);
  loseDuel(game);
  if (state === 'crashing') game.lenda.inst?.onCrash(game.run.distance);
  mpDone(game, state === 'crashing' ? 'crash' : 'busted');
  beginCrashPause(game);
  // Kept on the run because the summary shows it later, when the player's own speed may have
  // changed.
  game.run.crashSpeed = game.player.speed;
  crashFlash(game.hud);
}
