// How callers share the one thread on which every race runs. Each request and each frame is done at once while there is
// time. Under a flood they wait for their callers' turns, and the thread looks again and again for what has come from
// others: so nobody's flood, from however many sockets, holds up a race.

// Imported, since a test that stops the clock would otherwise stop the turns too.
import { setImmediate } from 'node:timers';
import { commonReason, refuse } from '../http/reasons';
import { FairLine } from './FairLine';

/** For so long the thread works before it looks again. Few requests take longer. */
const SLICE_MS = 5;
/** Of one caller, who may be a phone network of a thousand guests. */
const MOST_REQUESTS = 2000;

type Work = () => void;

export class ThreadTurns {
  private readonly line = new FairLine<Work>();
  private workedMs = 0;
  private isPlanned = false;

  /** @param caller an account's id, or an address */
  run(caller: string | number, work: Work): void {
    if (this.workedMs >= SLICE_MS || this.line.lengthOf(caller) > 0) {
      this.runLater(caller, work);
      return;
    }
    this.work(work);
    this.plan();
  }

  runLater(caller: string | number, work: Work): void {
    this.line.add(caller, work);
    this.plan();
  }

  /** For a request. Throws the refusal when too many of the caller's wait. */
  answer<Answer>(caller: string | number, work: () => Answer): Promise<Answer> {
    return new Promise((resolve, reject) => {
      if (this.line.lengthOf(caller) >= MOST_REQUESTS) throw refuse(commonReason('http.tooMany'), { status: 429 });
      this.run(caller, () => {
        try {
          resolve(work());
        } catch (error) {
          reject(error);
        }
      });
    });
  }

  private work(work: Work): void {
    const start = performance.now();
    work();
    this.workedMs += performance.now() - start;
  }

  private plan(): void {
    if (this.isPlanned) return;
    this.isPlanned = true;
    setImmediate(() => this.goOn());
  }

  private goOn(): void {
    this.isPlanned = false;
    this.workedMs = 0;
    while (this.workedMs < SLICE_MS) {
      const next = this.line.next();
      if (!next) return;
      this.work(next);
    }
    this.plan();
  }
}
