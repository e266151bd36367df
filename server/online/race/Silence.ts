// What a race may conclude when it hears nothing of a driver. A line can be away for a moment while the car drives on,
// so the place is kept for a while. And when nobody at all is heard, no driver has left: the fault was ours.
import { SECOND_MS } from '../../time/calendar';
import type { Race } from './Race';
import type { Racer } from './Racer';

const GONE_AFTER_MS = { cutOff: 5 * SECOND_MS, silent: 30 * SECOND_MS } as const;
/** After so long between two looks at a race the server stood still, and so long it reads what was said meanwhile. */
const STANDSTILL_MS = { from: 2 * SECOND_MS, readsFor: 2 * SECOND_MS } as const;

export class Silence {
  /** The last ones on the road, if they fell silent together while none of the others was there either. */
  fallen: readonly Racer[] = [];
  private readsUntil = 0;

  constructor(
    private readonly race: Race,
    private lookedAt: number,
  ) {}

  /** The driver is heard, or will be from the go on. */
  endFor(racer: Racer, now: number): void {
    racer.dueAt = Math.max(now, this.race.goAt) + GONE_AFTER_MS.silent;
  }

  /**
   * The driver is cut off, and may come back, but gets no more time for a line that was dead long before it was closed.
   * Nobody loses their place on the grid before the start.
   */
  beginFor(racer: Racer, now: number): void {
    const { goAt, contest } = this.race;
    racer.isCutOff = true;
    racer.dueAt = Math.max(goAt, Math.min(racer.dueAt, now + (contest?.keepsPlaceMs ?? GONE_AFTER_MS.cutOff)));
  }

  /** False after a standstill of the server's own: then nobody is judged yet. */
  listens(now: number): boolean {
    if (now - this.lookedAt >= STANDSTILL_MS.from) this.readsUntil = now + STANDSTILL_MS.readsFor;
    this.lookedAt = now;
    return now >= this.readsUntil;
  }

  /** Ends the runs of those who were silent for too long. */
  endRuns(now: number, seconds: number): void {
    const { racers } = this.race;
    const racing = racers.filter(({ reason }) => reason === null);
    const due = racing.filter(({ dueAt }) => now >= dueAt);
    const isAnyThere = racing.some(({ isAway }) => !isAway);
    // One by one, the last of them would win.
    if (!isAnyThere && due.length < racing.length) return;
    for (const racer of due) racer.giveUp(seconds);
    if (!isAnyThere && due.length > 1 && !racers.some(({ player }) => player?.isThere)) this.fallen = due;
  }
}
