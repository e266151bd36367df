/**
 * Runs RNNoise over a stream of samples. The suppressor takes 10 ms at a time and the audio thread brings less, so the
 * cleaned sound comes that much later.
 */

const FRAME = 480;
/** The suppressor counts in whole numbers of 16 bits. */
const SCALE = 32_768;
const FLOAT_BYTES = 4;

/** As its package shortens the names; the version is pinned, and a test runs it. */
interface Rnnoise {
  c: WebAssembly.Memory;
  /** The start of the module, a new suppressor with the built-in model, and a place in its memory. */
  d(): void;
  f(model: number): number;
  g(bytes: number): number;
  /** One frame. */
  j(suppressor: number, output: number, input: number): number;
}

export class VoiceCleaner {
  private readonly rnnoise: Rnnoise;
  private readonly suppressor: number;
  private readonly input: Float32Array;
  private readonly output: Float32Array;
  /** How much of the next frame has come. */
  private filled = 0;
  /** The cleaned sound that waits to be played, in a ring. Both ends only count up. */
  private readonly queue = new Float32Array(2 * FRAME);
  private queued = 0;
  private played = 0;

  /** Compiles at once, which only a thread without a page may do. */
  constructor(wasm: BufferSource) {
    const { exports } = new WebAssembly.Instance(new WebAssembly.Module(wasm), {
      a: {
        /** A suppressor is small: its memory never grows. */
        a: () => 0,
        b: (to: number, from: number, bytes: number) => {
          new Uint8Array(this.rnnoise.c.buffer).copyWithin(to, from, from + bytes);
        },
      },
    });
    this.rnnoise = exports as unknown as Rnnoise;
    this.rnnoise.d();
    this.suppressor = this.rnnoise.f(0);
    this.input = this.frame();
    this.output = this.frame();
  }

  /** Both are one block of the audio thread. */
  process(noisy: Float32Array, cleaned: Float32Array): void {
    for (const sample of noisy) {
      this.input[this.filled++] = sample * SCALE;
      if (this.filled === FRAME) this.cleanFrame();
    }
    for (let n = 0; n < cleaned.length; n++) {
      cleaned[n] = this.played < this.queued ? this.queue[this.played++ % this.queue.length] : 0;
    }
  }

  private cleanFrame(): void {
    this.rnnoise.j(this.suppressor, this.output.byteOffset, this.input.byteOffset);
    for (const sample of this.output) {
      this.queue[this.queued++ % this.queue.length] = Math.max(-1, Math.min(1, sample / SCALE));
    }
    this.filled = 0;
  }

  private frame(): Float32Array {
    return new Float32Array(this.rnnoise.c.buffer, this.rnnoise.g(FRAME * FLOAT_BYTES), FRAME);
  }
}
