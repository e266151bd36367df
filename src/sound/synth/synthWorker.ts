/** The worker that renders samples. It answers every job, with null for one that fails. */
import { renderJob, type SynthAnswer, type SynthJob } from './renderJob';

self.onmessage = ({ data: { id, job } }: MessageEvent<SynthJob>) => {
  try {
    const d = renderJob(job);
    self.postMessage({ id, d } satisfies SynthAnswer, { transfer: [d.buffer] });
  } catch {
    self.postMessage({ id, d: null } satisfies SynthAnswer);
  }
};
