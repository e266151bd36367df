/*
 * Runs a fixed list of synthesis jobs twice, in a fresh worker and on the main thread, and reports
 * for each kind whether the samples agree. The jobs carry fixed seeds, so both sides start from
 * the same input.
 */
import { ENGINE_SOUNDS } from '@/cars/catalogue/engineSounds';
import { type RenderJob, renderJob, type SynthAnswer } from '@/sound/synth/renderJob';
import { shiftTraits } from '@/sound/synth/shiftBursts';
import SynthWorker from '@/sound/synth/synthWorker?worker';
import type { Scene } from '../../scene';

const ENGINE = ENGINE_SOUNDS.stallion;
/**
 * The report is keyed by k, so a second job of the same kind would overwrite the first one's
 * result.
 */
const JOBS: readonly RenderJob[] = [
  { k: 'ecu', sr: 48000, seed: 1, code: 'f' },
  { k: 'chat', sr: 48000, seed: 2 },
  { k: 'rel', sr: 44100, seed: 3, def: { kind: 'bov', hi: 3400, mid: 900, dur: 0.5 }, long: true },
  { k: 'shift', sr: 44100, seed: 4, st: shiftTraits(ENGINE, false), kind: 'up' },
];

/**
 * Good for one answer per worker: the worker is terminated after a reply or an error. The handlers
 * are set before the message is posted.
 */
function ask<Answer>(worker: Worker, message: unknown): Promise<Answer> {
  return new Promise<Answer>((resolve, reject) => {
    worker.onmessage = ({ data }) => resolve(data);
    worker.onerror = reject;
    worker.postMessage(message);
  }).finally(() => worker.terminate());
}

/**
 * The lengths are compared first, since every walks our samples alone and would accept a longer
 * array. A null answer has no length and gives false, and so does a NaN on either side.
 */
function same(theirs: Float32Array | null, ours: Float32Array): boolean {
  return theirs?.length === ours.length && ours.every((sample, n) => sample === theirs[n]);
}

export default {
  about: 'Whether the sound worker computes, bit for bit, what the main thread computes',
  async show() {
    const report: Record<string, boolean> = {};
    for (const job of JOBS) {
      report[job.k] = same((await ask<SynthAnswer>(new SynthWorker(), { id: 1, job })).d, renderJob(job));
    }
    return report;
  },
} satisfies Scene;
