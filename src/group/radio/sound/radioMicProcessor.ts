/** The audio thread's entry: collects what the microphone hears into blocks, until any message stops it. */
import { RADIO_MIC_BLOCK, RADIO_MIC_PROCESSOR } from './radioMicBlock';

declare const AudioWorkletProcessor: new () => { readonly port: MessagePort };
declare function registerProcessor(name: string, processor: typeof RadioMicProcessor): void;

/** What the platform asks for at a time. */
const QUANTUM = 128;

class RadioMicProcessor extends AudioWorkletProcessor {
  private block = new Float32Array(RADIO_MIC_BLOCK);
  private filled = 0;
  private running = true;

  constructor() {
    super();
    this.port.onmessage = () => {
      this.running = false;
    };
  }

  /** A block that has just been made is silent, so a microphone that gives nothing is skipped over. */
  process([input]: Float32Array[][]): boolean {
    const heard = input?.at(0);
    if (heard) this.block.set(heard, this.filled);
    this.filled += heard?.length ?? QUANTUM;
    if (this.filled >= RADIO_MIC_BLOCK) {
      this.port.postMessage(this.block, [this.block.buffer]);
      this.block = new Float32Array(RADIO_MIC_BLOCK);
      this.filled = 0;
    }
    return this.running;
  }
}

registerProcessor(RADIO_MIC_PROCESSOR, RadioMicProcessor);
