// An hour at top speed on each of several roads with every switch on: what streaming costs, and what it keeps.
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { FORK_TUNING, ForkPlanner } from '@/road/forks/ForkPlanner';
import { BumpPlanner } from '@/road/hazards/BumpPlanner';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { prebuildWorld, resetWorld, updateWorld, WorldStreamer } from '@/road/world/WorldStreamer';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { loadBiomeModelsFromDisk } from '../../../../tests/support/biomeModels';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { type Measure, percentile } from '../../figure';

/**
 * One streamer drives three roads in turn, an hour of game time each, as fast as Node can compute
 * the frames. Every frame's streaming time goes into one shared array, from which the percentiles
 * are taken; missing chunks and memory growth are told per road, then summed or reduced to the
 * worst.
 */
const SEEDS = [1, 2, 3];
const SPEED = 95;
const FRAMES_A_MINUTE = 3600;
const DT = 60 / FRAMES_A_MINUTE;
const MINUTES = { early: 10, all: 60 } as const;
const EVERY_SWITCH = { solo: true, biomes: true, touge: 1, neve: true, velmirReal: true, b3: true } as const;

setFlagsFromString('--expose-gc');
/**
 * The flag is set after the main context was made, so only a context created from now on has `gc`
 * as a global.
 */
const collectGarbage: () => void = runInNewContext('gc');

function megabytesHeld(): number {
  // The first collection only schedules the release of typed arrays' storage.
  collectGarbage();
  collectGarbage();
  const { heapUsed, arrayBuffers } = process.memoryUsage();
  return (heapUsed + arrayBuffers) / 2 ** 20;
}

/**
 * Planners hold on to the route they are given, so each seed needs new ones, in place before the
 * world is reset and prebuilt.
 */
function startRoad(world: WorldStreamer, seed: number): void {
  const route = new RouteGenerator({ seed, ...EVERY_SWITCH });
  world.forks = new ForkPlanner(route, { straight: false, pct: FORK_TUNING.pct, radar: true });
  world.bumps = new BumpPlanner(route);
  resetWorld(world, route);
  prebuildWorld(world, 0, Number.POSITIVE_INFINITY);
}

function driveAnHour(world: WorldStreamer, frameMs: Float64Array) {
  let missing = 0;
  let earlyMb = 0;
  for (let frame = 0; frame < frameMs.length; frame++) {
    const distance = frame * DT * SPEED;
    const entering = Math.floor((distance + world.ahead) / CHUNK_LENGTH);
    // Looked up before the update, which might still fetch the chunk. Frames are counted, not
    // chunks: one that stays away for three frames adds 3.
    if (!world.chunks.has(entering) && !world.ready.has(entering)) missing++;
    const began = performance.now();
    world.route.ensure(distance);
    updateWorld(world, distance, DT);
    frameMs[frame] = performance.now() - began;
    // Taken at frame 36,000, outside the timed stretch, so the forced collections don't show in
    // the frame's time.
    if (frame === MINUTES.early * FRAMES_A_MINUTE) earlyMb = megabytesHeld();
  }
  return { missing, grownMb: megabytesHeld() - earlyMb };
}

export default (async () => {
  installCanvas();
  await loadBiomeModelsFromDisk();
  const world = new WorldStreamer(new RouteGenerator(), false, 1);
  const frames = MINUTES.all * FRAMES_A_MINUTE;
  const frameMs = new Float64Array(SEEDS.length * frames);
  const hours = SEEDS.map((seed, n) => {
    startRoad(world, seed);
    // A subarray is a view on the same storage: the second road writes frames 216,000 to 431,999
    // of the whole.
    return driveAnHour(world, frameMs.subarray(n * frames, (n + 1) * frames));
  });
  return [
    {
      name: 'chunks missing when they come into view',
      value: hours.reduce((sum, hour) => sum + hour.missing, 0),
      unit: '',
      budget: 0,
    },
    { name: 'streaming, 99 %', value: percentile(frameMs, 0.99), unit: 'ms/frame', budget: 4 },
    { name: 'streaming, 99.9 %', value: percentile(frameMs, 0.999), unit: 'ms/frame' },
    {
      name: 'memory after an hour, over that after ten minutes',
      value: Math.max(...hours.map((hour) => hour.grownMb)),
      unit: 'MB',
      budget: 10,
    },
  ];
}) satisfies Measure;
