// Counts what a piece of the frame path leaves for the garbage collector.
import { Session } from 'node:inspector/promises';

/** The engine boxes a fraction in this many bytes until it has optimised the code; any real object is larger. */
const BOXED_NUMBER_BYTES = 16;
const WARM_UP_CALLS = 3000;
const COUNTED_CALLS = 1000;
/** On a busy machine the optimiser's thread may be late. What the code itself makes shows in every round. */
const ROUNDS = { most: 6, cleanBelow: 0.25 } as const;

/** Objects, lists, closures and strings made by each call, on average. */
export async function objectsPerCall(work: (index: number) => void): Promise<number> {
  let least = Infinity;
  for (let round = 0; round < ROUNDS.most && least >= ROUNDS.cleanBelow; round++) {
    least = Math.min(least, await countRound(work));
  }
  return least;
}

async function countRound(work: (index: number) => void): Promise<number> {
  for (let index = 0; index < WARM_UP_CALLS; index++) work(index);
  const session = new Session();
  session.connect();
  const everything = {
    samplingInterval: 1,
    includeObjectsCollectedByMinorGC: true,
    includeObjectsCollectedByMajorGC: true,
  };
  await session.post('HeapProfiler.startSampling', everything);
  for (let index = 0; index < COUNTED_CALLS; index++) work(index);
  const { profile } = await session.post('HeapProfiler.stopSampling');
  session.disconnect();
  const { samples } = profile as unknown as { samples: { size: number }[] };
  return samples.filter(({ size }) => size > BOXED_NUMBER_BYTES).length / COUNTED_CALLS;
}
