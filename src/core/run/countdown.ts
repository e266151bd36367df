/** The three seconds before a run: the car rolls up to the start, steerable but on the limiter, and traffic is live. */
import { randRange } from '@/base/maths';
import { clearCount, showCount } from '@/hud/race/Notices';
import { updateCar } from '@/player/carPhysics';
import type { DriveInput } from '@/player/input/DriveInput';
import { readInput } from '@/player/input/InputHub';
import { tr } from '@/shell/text/texts';
import { playCountdown } from '@/sound/cues/gameCues';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { animateTraffic, updateTraffic } from '@/traffic/TrafficManager';
import { endWarm, warmStep } from '@/traffic/trafficSpawning';
import { updateLaunchBangs } from '../audio/engineEvents';
import type { Game } from '../Game';
import { RUN_TIMING } from '../gameStates';
import { changeState } from '../stateChange';

/** The revs bounce between these on the launch limiter. */
const LIMITER_RPM = { low: 0.84, high: 1 } as const;

const steeringOnly: DriveInput = { steer: 0, throttle: true, brake: false, boost: false };

/** `secondsLeft` is the countdown after this step. */
export function updateCountdown(game: Game, secondsLeft: number): void {
  const { run, player, traffic } = game;
  const { dt, ramp } = game.tick;
  run.countdown = secondsLeft;
  announceCount(game);
  rollToStart(game);

  animateTraffic(traffic, game.time, dt);
  warmStep(traffic);
  const { crashWith } = updateTraffic(traffic, dt, player, ramp, false);
  if (crashWith && run.ghost <= 0) {
    game.commands.crash(crashWith);
    // A learner's is forgiven, and the count goes on.
    if (game.state !== 'countdown') clearCount(game.hud);
  } else if (run.countdown <= 0) {
    go(game);
  }
}

/** Shows and beeps each digit once. */
export function announceCount({ run, hud, audio }: Game): void {
  const digit = Math.ceil(run.countdown);
  if (digit <= 0 || digit === run.lastCount) return;
  run.lastCount = digit;
  showCount(hud, String(digit));
  playCountdown(audio, false);
}

function rollToStart(game: Game): void {
  const { player, settings, tick } = game;
  player.body.launching = settings.threeStep;
  const { steer, direct } = readInput(game.input);
  steeringOnly.steer = steer;
  steeringOnly.direct = direct;
  updateCar(player, tick.dt, steeringOnly, PLAYER_CAR_TUNING.rollingStart, true);
  if (game.online.timed) rollToGrid(game);
  else game.worldDistance += player.speed * tick.dt;
  game.run.wdOffset = game.worldDistance - game.run.distance;
  updateLaunchBangs(game, tick.dt);
  if (settings.threeStep) tick.rpmOverride = randRange(LIMITER_RPM.low, LIMITER_RPM.high);
}

/**
 * In a match the road passes by the clock, not by the frames: however long this device took to start, at "Vai!" every
 * player is on the same road at the same place.
 */
export function rollToGrid(game: Game): void {
  const { run } = game;
  const { startOffset } = run;
  run.leastCountdown = Math.min(run.leastCountdown, run.countdown);
  const rolled = PLAYER_CAR_TUNING.rollingStart * (RUN_TIMING.countdown - run.leastCountdown);
  // The line of a circuit stays where it is, and so do the cars behind it.
  game.worldDistance = startOffset + (game.route.circuit ? 0 : rolled);
}

function go(game: Game): void {
  endWarm(game.traffic);
  game.player.body.launching = false;
  changeState(game, 'running');
  if (game.film.cinema) return;
  showCount(game.hud, tr('race.go'), true);
  playCountdown(game.audio, true);
}
