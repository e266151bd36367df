// The workbench's own clock. It stands in for the page's clock, timers and display, so that the real game can be run
// for any number of seconds as fast as the machine computes them, and the same way every time.

const FRAME_MS = 1000 / 60;
/** Work that runs until a deadline must see time pass, so every look at the clock costs a little. */
const GLANCE_MS = 0.004;
const IDLE_MS = 8;

/** The page's real clock, for measuring. */
export const realNow = performance.now.bind(performance);

interface Timer {
  dueAt: number;
  everyMs?: number;
  run(): void;
}

/** Lets promises, module loads and answers from the network through. */
export function yieldToPage(): Promise<unknown> {
  return new Promise((resolve) => {
    if (typeof setImmediate === 'function') return void setImmediate(resolve);
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = resolve;
    port2.postMessage(null);
  });
}

export class BenchClock {
  /** For measuring: time passes inside a frame as it really does, so that work in slices stops when it would. */
  realWithinFrame = false;
  /** For measuring: how many timers have run. */
  timersRun = 0;

  private realFrameAt = 0;
  private frameAt = 1000;
  private now = this.frameAt;
  private lastId = 1_000_000;
  private readonly timers = new Map<number, Timer>();
  private readonly frameRequests = new Map<number, FrameRequestCallback>();

  constructor() {
    const cancel = (id: number) => this.timers.delete(id) || this.frameRequests.delete(id);
    const idle = { didTimeout: false, timeRemaining: () => IDLE_MS };
    performance.now = () => {
      const realMs = this.realWithinFrame ? realNow() - this.realFrameAt : 0;
      this.now = Math.max(this.now + GLANCE_MS, this.frameAt + realMs);
      return this.now;
    };
    Object.assign(window, {
      setTimeout: (run: (...args: unknown[]) => void, ms = 0, ...args: unknown[]) => this.after(ms, () => run(...args)),
      setInterval: (run: () => void, ms: number) => this.after(ms, run, ms),
      requestIdleCallback: (run: IdleRequestCallback) => this.after(1, () => run(idle)),
      requestAnimationFrame: (run: FrameRequestCallback) => {
        this.frameRequests.set(++this.lastId, run);
        return this.lastId;
      },
      clearTimeout: cancel,
      clearInterval: cancel,
      cancelIdleCallback: cancel,
      cancelAnimationFrame: cancel,
    });
  }

  /** One refresh of the display. Answers the real milliseconds that its callbacks took. */
  async frame(): Promise<number> {
    // Work that took longer than a refresh of the display has cost it some.
    do this.frameAt += FRAME_MS;
    while (this.realWithinFrame && this.frameAt < this.now);
    this.now = Math.max(this.now, this.frameAt);
    const requests = [...this.frameRequests.values()];
    this.frameRequests.clear();
    this.realFrameAt = realNow();
    for (const run of requests) guarded(() => run(this.frameAt));
    const tookMs = realNow() - this.realFrameAt;
    this.runDueTimers();
    await yieldToPage();
    return tookMs;
  }

  /** Runs frames until the work is done. */
  async runUntil<Result>(work: Promise<Result>): Promise<Result> {
    let settled = false;
    const settle = () => {
      settled = true;
    };
    work.then(settle, settle);
    while (!settled) await this.frame();
    return work;
  }

  private after(ms: number, run: () => void, everyMs?: number): number {
    this.timers.set(++this.lastId, { dueAt: this.frameAt + ms, everyMs, run });
    return this.lastId;
  }

  private runDueTimers(): void {
    for (const [id, timer] of [...this.timers]) {
      if (timer.dueAt > this.frameAt || !this.timers.has(id)) continue;
      if (timer.everyMs === undefined) this.timers.delete(id);
      else timer.dueAt += timer.everyMs;
      this.timersRun++;
      guarded(timer.run);
    }
  }
}

/** As in a browser, a callback that throws is reported and stops no other. */
function guarded(run: () => void): void {
  try {
    run();
  } catch (error) {
    reportError(error);
  }
}
