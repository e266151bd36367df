/**
 * One tick of the whole game. The order is the design: the road is read before the car drives on it, the car moves
 * before the camera looks at it, and sound and HUD report last what the rest has done.
 */
import { lerp } from '@/base/maths';
import { setNeonFxTime } from '@/cars/effects/neonFx';
import { updateRgb } from '@/cars/paint/paintClock';
import { stepTips } from '@/coach/tips/raceTips';
import { stepCabinMode } from '@/cockpit/cabinMode';
import { stepSound } from '@/core/audio/stepSound';
import { updateEnfeites } from '@/core/car/EnfeitesControls';
import { stepCambio } from '@/core/car/manualGears';
import type { Game } from '@/core/Game';
import { isDriving } from '@/core/gameQueries';
import { ENDING_STATES, type GameState, RACE_STATES, RUN_TIMING } from '@/core/gameStates';
import { updateDetector } from '@/core/race/police/radarDetector';
import { rkCruise } from '@/core/race/rankedRoad';
import { updateSharedTraffic } from '@/core/race/sharedTraffic';
import { updateZone } from '@/core/race/zone/zoneUpdate';
import { stepHalloweenDraft } from '@/live/wither/halloweenDraft';
import { hideIdleCursor } from '@/player/input/idleCursor';
import { recordMoment } from '@/replay/instant/instantReplayFlow';
import { playedTime } from '@/replay/playedTime';
import { recFrame } from '@/replay/raceRecording';
import { distanceRamp, PLAYER_CAR_TUNING } from '@/track/tuning';
import { padStep } from './padStep';
import { paintHud } from './paintHud';
import { runState } from './stateMachine';
import { shareYields, stepOnline } from './stepOnline';
import { stepView } from './stepView';
import { stepWorld } from './stepWorld';

const SLOW_MOTION = { impact: 0.3, aftermath: 0.8 } as const;
const ZONE_RESTS: ReadonlySet<GameState> = new Set(['paused', 'gameover', 'replay']);

/** `dt` is at most a twentieth of a second. 0 is allowed: everything runs once and nothing moves. */
export function step(game: Game, dt: number): void {
  stepTips(game, dt);
  padStep(game);
  beginTick(game, dt);
  if (!ZONE_RESTS.has(game.state)) updateZone(game, dt);
  recordMoment(game);
  updateSharedTraffic(game);
  shareYields(game);
  hideIdleCursor(isDriving(game));
  game.menuIdle.frame();
  runState(game);
  game.screens.radio.inst?.gameState(game.state);
  stepCareer(game);
  updateEnfeites(game.enfeites, game.tick.liveDt);
  stepCabinMode(game);
  stepOnline(game);
  recFrame(game);
  stepHalloweenDraft(game);
  advanceClocks(game);
  if (game.state !== 'menu') game.live.inst?.update(game.tick.sceneDt);
  game.streamer.rt?.frame(game.state, game.tick.liveDt);
  stepWorld(game);
  updateDetector(game, dt);
  stepView(game);
  stepCambio(game);
  stepSound(game);
  // Also at the results, where the players of the match still talk.
  game.voice.room.inst?.update();
  if (RACE_STATES.has(game.state)) paintHud(game);
}

function beginTick(game: Game, dt: number): void {
  const { tick, state, run } = game;
  if (ENDING_STATES.has(state) && !run.revive.open) run.crashTimer += dt;
  tick.dt = dt;
  tick.liveDt = state === 'paused' ? 0 : dt;
  tick.sceneDt = sceneTime(game, dt);
  tick.ramp = distanceRamp(run.distance);
  tick.cruise = rkCruise(game) ?? lerp(PLAYER_CAR_TUNING.cruiseStart, PLAYER_CAR_TUNING.cruiseEnd, tick.ramp);
  tick.rpmOverride = null;
}

function sceneTime({ state, run, replay }: Game, dt: number): number {
  if (state === 'paused' || state === 'gameover') return 0;
  if (state === 'replay') return playedTime(replay.saved?.sr ?? replay.instant, dt);
  if (state !== 'crashing') return dt;
  return dt * (run.crashTimer < RUN_TIMING.crashSlowMotionUntil ? SLOW_MOTION.impact : SLOW_MOTION.aftermath);
}

/** The rivals of a career fase race on what this step has made of the road, and the traffic's next one minds them. */
function stepCareer({ careerRun: { crStart }, state, tick, traffic }: Game): void {
  if (!crStart) return;
  crStart.run.frame(tick.sceneDt, state);
  if (state === 'running') traffic.external = crStart.run.pushObstacles();
}

function advanceClocks(game: Game): void {
  game.time += game.tick.sceneDt;
  const seconds = game.state === 'menu' ? game.time + performance.now() / 1000 : game.time;
  updateRgb(seconds);
  setNeonFxTime(seconds);
}
