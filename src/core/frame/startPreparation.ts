/**
 * The few undrawn frames between a start and its countdown, or its free-roam road. They build a newly chosen car and
 * the road ahead, and finish every shader, so that the race itself never waits for any of them.
 */
import { wearNewLook } from '@/player/model/carModelSlot';
import { prepareBatches } from '@/render/batch/hostedBatches';
import { flushPreparo, stepPreparo } from '@/render/warmup/preparo';
import { flushSliced, flushSlicedStep, parallelShaders, touchPrograms } from '@/render/warmup/shaderWarmup';
import { dropWarm, showSamples } from '@/road/world/templateWarmUp';
import { prebuildWorld, updateWorld } from '@/road/world/WorldStreamer';
import type { Game } from '../Game';
import { isDriving } from '../gameQueries';
import { announceCount } from '../run/countdown';
import { warmLatePaint, warmRaceCarNow } from '../start/carWarmup';

const SLICE_MS = 12;
/**
 * A car that takes longer comes on the road; only a first one is waited for, if the player drives alone or roams. A match
 * waits for nobody, and its road takes a moment too. Whoever only watches or rides along needs none.
 */
const CAR_PATIENCE_S = { alone: 3, endsBeforeGo: 1 } as const;
const MOST_ROAD_FRAMES = 20;

export class StartPreparation {
  /** What is left to do, one frame's worth at a time; null outside a start. */
  stages: Iterator<void> | null = null;
}

export function beginStartPreparation(game: Game): void {
  game.preparation.stages = stagesOfStart(game);
}

/** Does one frame's share and answers whether the frame is spent on it. The last share is a `step` of no time. */
export function prepareStart(game: Game, step: (game: Game, dt: number) => void): boolean {
  const { preparation, state } = game;
  // A pause only puts it off: given up, it would leave the warm-up's samples on the road for the whole race.
  if (state === 'paused') return false;
  if (!isDriving(game)) preparation.stages = null;
  if (!preparation.stages) return false;
  try {
    if (!preparation.stages.next().done) return true;
    preparation.stages = null;
    step(game, 0);
  } catch (error) {
    // What was not prepared is built when it is needed: the race may stutter, but it starts.
    console.warn('[largada]', error);
  }
  return true;
}

function* stagesOfStart(game: Game): Generator<void> {
  yield* dressPlayer(game);
  if (game.state === 'countdown') announceCount(game);
  yield;
  yield* prebuildRoad(game);
  yield;
  yield* finishShaders(game);
  yield;
}

function* dressPlayer({ player, online, run }: Game): Generator<void> {
  const { alone, endsBeforeGo } = CAR_PATIENCE_S;
  const patienceS = online.timed ? run.countdown - endsBeforeGo : alone;
  const startsAt = performance.now() + 1000 * patienceS;
  const mayBeLate = () => online.carless || ((online.timed || player.model !== null) && performance.now() > startsAt);
  while (!wearNewLook(player, endOfSlice()) && !mayBeLate()) yield;
}

const endOfSlice = (): number => performance.now() + SLICE_MS;

function* prebuildRoad({ route, world, worldDistance }: Game): Generator<void> {
  route.ensure(worldDistance);
  for (let frames = 1; !prebuildWorld(world, worldDistance, endOfSlice()); frames++) {
    if (frames >= MOST_ROAD_FRAMES) break;
    yield;
  }
  updateWorld(world, worldDistance, 0);
}

function* finishShaders(game: Game): Generator<void> {
  const { renderer } = game;
  showSamples(game.world);
  prepareBatches(renderer);
  warmRaceCarNow(game);
  warmLatePaint(game);
  if (parallelShaders(renderer)) {
    flushSliced(renderer);
    flushPreparo();
  } else {
    // Each program blocks the page while it compiles, so they come one to a frame.
    do yield;
    while (touchPrograms(renderer, 1) > 0 || !flushSlicedStep(renderer) || !stepPreparo());
  }
  touchPrograms(renderer);
  dropWarm(game.world);
}
