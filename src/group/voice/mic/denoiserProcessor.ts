/** The audio thread's entry of the noise suppressor. It says once whether it works, and plays silence if not. */
import { DENOISER } from './denoiserFormat';
import { VoiceCleaner } from './VoiceCleaner';

declare const AudioWorkletProcessor: new () => { readonly port: MessagePort };
declare function registerProcessor(name: string, processor: typeof DenoiserProcessor): void;

class DenoiserProcessor extends AudioWorkletProcessor {
  private cleaner: VoiceCleaner | null = null;

  constructor({ processorOptions }: { processorOptions: { wasm: ArrayBuffer } }) {
    super();
    try {
      this.cleaner = new VoiceCleaner(processorOptions.wasm);
      this.port.postMessage({ ready: true });
    } catch (error) {
      this.port.postMessage({ error: String(error) });
    }
  }

  process([input]: Float32Array[][], [output]: Float32Array[][]): boolean {
    if (this.cleaner && input.length > 0 && output.length > 0) this.cleaner.process(input[0], output[0]);
    return true;
  }
}

registerProcessor(DENOISER, DenoiserProcessor);
