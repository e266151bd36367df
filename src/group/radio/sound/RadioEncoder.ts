/** Turns what the microphone hears into the radio's chunks, block by block. */
import { lerp } from '@/base/maths';
import { RADIO_RATE, toMuLaw } from './muLaw';

/** Bytes: 120 ms a chunk. What is left at the end is sent only when it is longer than 20 ms. */
const CHUNK = { full: 960, leastRest: 160 } as const;
const LOUDER = 1.4;

export class RadioEncoder {
  private readonly bytes = new Uint8Array(CHUNK.full);
  private filled = 0;
  /** Where the next sample lies in the next block. */
  private position = 0;

  /** `send` gets each chunk that is full; the bytes are good only until it returns. */
  take(block: Float32Array, rate: number, send: (chunk: Uint8Array) => void): void {
    const last = block.length - 1;
    const stride = rate / RADIO_RATE;
    let at = this.position;
    for (; at < block.length; at += stride) {
      const before = Math.floor(at);
      const sample = lerp(block[before], block[Math.min(last, before + 1)], at - before);
      this.bytes[this.filled++] = toMuLaw(LOUDER * sample);
      if (this.filled < CHUNK.full) continue;
      this.filled = 0;
      send(this.bytes);
    }
    this.position = at - block.length;
  }

  finish(send: (chunk: Uint8Array) => void): void {
    if (this.filled > CHUNK.leastRest) send(this.bytes.subarray(0, this.filled));
    this.clear();
  }

  clear(): void {
    this.filled = this.position = 0;
  }
}
