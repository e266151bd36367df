/** The making of one picture, as the queue steers it: its car is built quickly, slowly or not at all. */
import { runSliced, type SlicedJob, type Steps } from '@/base/loading/slicedJobs';

export const SLICE_MS = { seen: 24, whileTouched: 4 } as const;
const WATCH_MS = 400;

/**
 * Why a job gave no picture. `later`: it gave way, and is due again. `unavailable`: a download or the encoder failed,
 * and it waits until a screen asks again. `unbuildable`: this car will never come out.
 */
export type NoPicture = 'later' | 'unavailable' | 'unbuildable';

export class ThumbJob {
  private stopped = false;
  private building: SlicedJob | null = null;
  private onStop = () => {};

  constructor(
    readonly key: string,
    readonly allowed: () => boolean,
    /** Null for a picture that is made ahead. */
    readonly el: HTMLElement | null = null,
    /** The player is looking at its empty place. */
    public seen = false,
  ) {}

  /** Runs the steps in slices. A job that nobody sees stops when it is no longer allowed. */
  async build<Car extends object>(steps: Steps<Car>): Promise<Car | NoPicture> {
    if (this.stopped) return 'later';
    const watch = setInterval(() => this.seen || this.allowed() || this.stop(), WATCH_MS);
    const result = await new Promise<Car | NoPicture>((end) => {
      this.onStop = () => end('later');
      const onError = () => end('unbuildable');
      this.building = runSliced(steps, end, { priority: this.seen, slice: SLICE_MS.seen, onError });
    });
    clearInterval(watch);
    return result;
  }

  /** A car that is built already is pictured all the same. */
  stop(): void {
    this.stopped = true;
    this.building?.cancel();
    this.onStop();
  }

  slice(ms: number): void {
    this.building?.setSlice(ms);
  }

  hurry(): void {
    this.seen = true;
    this.slice(SLICE_MS.seen);
    this.building?.promote();
  }
}
