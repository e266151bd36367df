/** What can be rendered, and the one way in to the renderers, the same for the worker and for the main thread. */
import { type BlowOff, type EcuCode, renderBlowOff, renderChatter, renderEcu } from './partSamples';
import type { Samples } from './sampleTools';
import { renderShift, type ShiftKind, type ShiftTraits } from './shiftBursts';

/** `sr` is the sample rate of the context that will play the result. */
export type RenderJob = { readonly sr: number; readonly seed: number } & (
  | { readonly k: 'ecu'; readonly code: EcuCode }
  | { readonly k: 'chat' }
  | { readonly k: 'rel'; readonly def: BlowOff; readonly long: boolean }
  | { readonly k: 'shift'; readonly st: ShiftTraits; readonly kind: ShiftKind }
);

/** The message to the worker. */
export interface SynthJob {
  readonly id: number;
  readonly job: RenderJob;
}

/** What the worker answers. */
export interface SynthAnswer {
  readonly id: number;
  /** The samples, or null when rendering failed. */
  readonly d: Samples | null;
}

export function renderJob(job: RenderJob): Samples {
  switch (job.k) {
    case 'ecu':
      return renderEcu(job.sr, job.code, job.seed);
    case 'chat':
      return renderChatter(job.sr, job.seed);
    case 'rel':
      return renderBlowOff(job.sr, job.def, job.seed, job.long);
    case 'shift':
      return renderShift(job.sr, job.st, job.seed, job.kind);
  }
}
