/** A sound that repeats exactly is rendered once: its loop is one node for the audio thread, and live it is a dozen. */
import { monoBuffer, runningLoop } from './nodes';

/** Filters have settled by then, so that the loop's end meets its start. */
const WARM_UP_SECONDS = 0.1;

/** Plays into `out` what `build` connects to it, which repeats after `seconds`. Where none can be rendered, it is live. */
export async function playRendered(out: AudioNode, seconds: number, build: (out: AudioNode) => unknown): Promise<void> {
  const { context } = out;
  const { sampleRate } = context;
  try {
    const offline = new OfflineAudioContext(1, Math.ceil((WARM_UP_SECONDS + seconds) * sampleRate), sampleRate);
    build(offline.destination);
    const samples = (await offline.startRendering()).getChannelData(0);
    runningLoop(context, monoBuffer(context, samples.subarray(-Math.round(seconds * sampleRate)))).connect(out);
  } catch {
    build(out);
  }
}
