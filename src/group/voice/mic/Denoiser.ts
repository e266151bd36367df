/** Takes the noise out of one microphone, on the audio thread. Where that cannot be, the plain microphone is sent. */
import { monoProcessor, processorLoader } from '@/base/audioProcessors';
import { DENOISER } from './denoiserFormat';

/** The suppressor knows no other rate. */
const SAMPLE_RATE = 48_000;
const PATIENCE_MS = 2000;

const loadProcessor = processorLoader(() => import('./denoiserProcessor?worker&url'));
let suppressor: Promise<ArrayBuffer> | undefined;

/** The suppressor's own code. A failed download is tried again for the next microphone. */
function loadSuppressor(): Promise<ArrayBuffer> {
  suppressor ??= import('@jitsi/rnnoise-wasm/dist/rnnoise.wasm?url')
    .then(({ default: url }) => fetch(url))
    .then((response) => response.arrayBuffer())
    .catch((error) => {
      suppressor = undefined;
      throw error;
    });
  return suppressor;
}

export class Denoiser {
  private readonly source: MediaStreamAudioSourceNode;
  private readonly node: AudioWorkletNode;
  private readonly output: MediaStreamAudioDestinationNode;

  /** Null when this device or this context cannot do it. */
  static async create(ctx: AudioContext, track: MediaStreamTrack): Promise<Denoiser | null> {
    if (ctx.sampleRate !== SAMPLE_RATE || !(await loadProcessor(ctx))) return null;
    try {
      const denoiser = new Denoiser(ctx, track, await loadSuppressor());
      if (await denoiser.starts()) return denoiser;
      denoiser.stop();
    } catch (error) {
      console.warn('[voz] sem a redução de ruído', error);
    }
    return null;
  }

  private constructor(ctx: AudioContext, track: MediaStreamTrack, wasm: ArrayBuffer) {
    this.source = ctx.createMediaStreamSource(new MediaStream([track]));
    this.node = monoProcessor(ctx, DENOISER, { processorOptions: { wasm } });
    this.output = ctx.createMediaStreamDestination();
  }

  get track(): MediaStreamTrack {
    return this.output.stream.getAudioTracks()[0];
  }

  stop(): void {
    this.source.disconnect();
    this.node.disconnect();
    this.node.port.onmessage = null;
  }

  /** Its processor says once whether it can work. */
  private async starts(): Promise<boolean> {
    const isReady = await new Promise<boolean>((resolve) => {
      this.node.port.onmessage = ({ data }) => resolve(data.ready === true);
      this.node.onprocessorerror = () => resolve(false);
      setTimeout(resolve, PATIENCE_MS, false);
    });
    if (isReady) this.source.connect(this.node).connect(this.output);
    return isReady;
  }
}
