/** Feeds the replay recorder during an online race, and offers the player to keep the race once its results show. */
import { setShown } from '@/base/dom/elements';
import type { Contact } from '@/core/effects/impacts';
import type { Game } from '@/core/Game';
import type { GameState } from '@/core/gameStates';
import type { MatchRecord } from '@/online/relay/relayRecords';
import { blankPose, poseInto } from '@/player/CarPose';
import { GAME_VERSION } from '@/shell/buildSettings';
import { OWN_FLAG, SCALE } from './file/replayFields';
import { quantize } from './file/replayTracks';
import type { ReplayMode } from './file/replayTypes';
import {
  beginRecorder,
  clearRecorder,
  doneOthers,
  dueMe,
  dueOthers,
  noteEvent,
  ReplayRecorder,
  sampleMe,
  sampleOther,
} from './ReplayRecorder';

const RECORDED_STATES: ReadonlySet<GameState> = new Set(['running', 'crashing', 'busted', 'finished', 'spectating']);
/** A shorter race is not worth keeping. */
const SHORTEST_S = 2;

export class RaceRecording {
  readonly rec = new ReplayRecorder();
  /** This race in the store, once it is there. */
  recSavedId: string | null = null;
  recSaving = false;
  /** Counts the races, so that a save that ends late changes nothing of the next one. */
  recGen = 0;
  /** The player's car as it last was on the road. It is off it while its player watches the others. */
  readonly last = Object.assign(blankPose(), { d: 0, flags: 0 });
}

/**
 * Who only watches has nothing of their own to record, and a free road has neither start nor end. Of a tournament's phase
 * the player has seen only the nearest cars, and a heat is too short.
 */
function recScope({ mode, wt, ride, tn, qn, rk }: MatchRecord): ReplayMode | null {
  if (mode === 'free' || wt || ride !== undefined || tn || qn) return null;
  return rk ? 'ranked' : mode;
}

export function recReset({ replay: { race } }: Game): void {
  clearRecorder(race.rec);
  race.recGen++;
  race.recSavedId = null;
  race.recSaving = false;
  const button = document.getElementById('mpr-replay');
  if (button) setShown(button, false);
}

/** At the start signal. */
export function recBegin(game: Game): void {
  const { online, run, replay } = game;
  const { match } = online;
  recReset(game);
  const mode = match && recScope(match);
  if (!mode) return;
  beginRecorder(replay.race.rec, {
    game: GAME_VERSION,
    at: Date.now(),
    mode,
    ...(match.cl ? { cl: 1 } : null),
    seed: match.seed >>> 0,
    biomes: match.fx.biomes,
    tk: match.tk ?? 0,
    bm: match.bm ?? 0,
    rf: match.rk?.rf ?? 0,
    rr: match.rr ?? 0,
    goal: match.goal,
    wdo: run.wdOffset,
    me: match.id,
    players: match.players.map(({ id, name, look, slot, vip, owned }) => ({
      id,
      name,
      look,
      slot,
      ...(vip ? { vip: true } : null),
      ...(owned.length > 0 ? { owned } : null),
    })),
  });
  replay.race.last.d = run.distance;
  noteEvent(replay.race.rec, run.raceClock, 'start');
}

/** Every step, once all cars have moved. */
export function recFrame(game: Game): void {
  const { replay, state, run, remotes } = game;
  const { rec } = replay.race;
  if (!rec.active || !RECORDED_STATES.has(state)) return;
  const t = run.raceClock;
  if (dueMe(rec, t)) recordOwnCar(game, t);
  if (!dueOthers(rec, t)) return;
  for (let i = 0; i < remotes.cars.length; i++) sampleOther(rec, t, remotes.cars[i]);
  doneOthers(rec, t);
}

function recordOwnCar({ replay, state, run, player }: Game, t: number): void {
  const { rec, last } = replay.race;
  const onRoad = state !== 'spectating';
  if (onRoad) {
    poseInto(player, last);
    last.d = run.distance;
  } else {
    last.speed = 0;
  }
  last.flags =
    (last.braking ? OWN_FLAG.braking : 0) +
    (onRoad && last.boosting ? OWN_FLAG.nitro : 0) +
    (onRoad && player.lights.flashing ? OWN_FLAG.flash : 0) +
    (state === 'running' || state === 'finished' ? 0 : OWN_FLAG.out) +
    (onRoad ? 0 : OWN_FLAG.spectating);
  sampleMe(rec, t, last);
}

/** `point` is where the two met, from the player's car. */
export function recCrash({ replay, run }: Game, { x, z }: Contact, side: number): void {
  noteEvent(replay.race.rec, run.raceClock, 'crash', quantize(x, SCALE.place), quantize(z, SCALE.place), side);
}

/** A car of the shared traffic has begun to make way, for this player or another. */
export function recYield({ replay, run, traffic }: Game, car: number): void {
  const yielded = traffic.sync.yields.get(car);
  if (yielded) noteEvent(replay.race.rec, run.raceClock, 'yield', car, yielded.dir, quantize(yielded.t0, SCALE.time));
}

export function recFinish({ replay, run }: Game): void {
  noteEvent(replay.race.rec, run.raceClock, 'finish');
}

/** The results are on screen. */
export async function recEnd(game: Game): Promise<void> {
  const { race } = game.replay;
  if (!race.rec.head || race.recSavedId || race.recSaving) return;
  race.rec.stopped = true;
  if (race.rec.lastT < SHORTEST_S) return;
  const { recGen } = race;
  const saving = await import('./raceSaving').catch(() => null);
  if (race.recGen === recGen) await saving?.offerToSave(game);
}

/** All places are certain, also for whoever had kept the race before. */
export async function recDecided(game: Game): Promise<void> {
  if (game.replay.race.recSavedId) await (await import('./raceSaving')).addResult(game);
}
