// Work that falls due by the clock and must happen exactly once: a day's prizes, a season's end, a bonus after a wait.
// What ended while the server was off is closed at the next look.
import type { BackEnd } from '../BackEnd';
import { SetupFault } from '../SetupFault';
import { logFault } from '../status/logFault';
import { explained } from '../store/fileFaults';
import { DAY_MS, MINUTE_MS } from './calendar';

/** However much is due at once, races go on: it is worked off for so long, and after a pause again. */
const WORK = { forMs: 5, pauseMs: 50 } as const;
/** Of one closing, in one look. Where so many fail, the others would too, and what is listed after it would starve. */
const MOST_FAILURES = 5000;

interface Due {
  /** Its name in the store: "day", "season". */
  what: string;
  /** The periods that are over, oldest first. Those already closed may be listed again: they are skipped. */
  due(backEnd: BackEnd, now: number): readonly string[];
}

interface WholeClosing extends Due {
  /** Runs in one transaction with the mark that the period is closed. It has a few milliseconds. */
  close(backEnd: BackEnd, period: string): void;
}

/** For what is done to thousands of players or rows. What is listed after it waits until the last part is done. */
interface LongClosing extends Due {
  /**
   * Does one part, and answers how far it has come, from where the next one goes on. The first is given 0. With "later"
   * it goes on from the same place at the next look.
   */
  closePart(backEnd: BackEnd, period: string, reached: number): number | 'later' | 'done';
}

export type Closing = WholeClosing | LongClosing;

export function isClosed({ store }: BackEnd, what: string, period: string): boolean {
  return store.count`SELECT COUNT(*) FROM closings WHERE what = ${what} AND period = ${period} AND reached IS NULL` > 0;
}

/**
 * Does all of the work or, when it throws, none of it, and says so in the log: so one reward that cannot be paid holds up
 * no other. A fault of the file would meet every other too, so it is thrown.
 */
export function attempt<Result>(backEnd: BackEnd, failure: string, work: () => Result): Result | undefined {
  try {
    return backEnd.store.transaction(work);
  } catch (error) {
    if (explained(error, backEnd.settings.database) instanceof SetupFault) throw error;
    logFault(backEnd, failure, error);
    return undefined;
  }
}

/** Looks once in each minute of the clock. What fails is tried again then, and holds up nothing else. */
export function closeWhatIsDue(backEnd: BackEnd, closings: readonly Closing[]): void {
  const minute = Math.floor(backEnd.clock.now() / MINUTE_MS);
  if (minute === backEnd.closingsMinute) return;
  backEnd.closingsMinute = minute;
  workOff(backEnd, closeAll(backEnd, closings));
}

function workOff(backEnd: BackEnd, work: Iterator<void>): void {
  clearTimeout(backEnd.closingsTimer);
  const until = backEnd.clock.now() + WORK.forMs;
  while (!work.next().done) {
    if (backEnd.clock.now() < until) continue;
    backEnd.closingsTimer = setTimeout(workOff, WORK.pauseMs, backEnd, work).unref();
    return;
  }
}

/** It may have to wait at every step. */
function* closeAll(backEnd: BackEnd, closings: readonly Closing[]): Generator<void> {
  const now = backEnd.clock.now();
  for (const closing of closings) {
    let failures = 0;
    try {
      for (const period of closing.due(backEnd, now)) {
        let isMore: boolean | undefined;
        do {
          yield;
          isMore = !isClosed(backEnd, closing.what, period) && closeSome(backEnd, closing, period);
        } while (isMore);
        if (isMore === undefined && ++failures === MOST_FAILURES) break;
      }
    } catch (error) {
      logFault(backEnd, `The closing "${closing.what}" failed.`, error);
    }
  }
}

/** Answers whether there is more to do, and nothing when it has failed. */
function closeSome(backEnd: BackEnd, closing: Closing, period: string): boolean | undefined {
  const { store, clock } = backEnd;
  const { what } = closing;
  return attempt(backEnd, `The closing "${what}" of ${period} failed.`, () => {
    const mark = store.get<{ reached: number | null }>`
      SELECT reached FROM closings WHERE what = ${what} AND period = ${period}`;
    // Another process may have come first.
    if (mark?.reached === null) return false;
    const reached =
      'close' in closing ? closing.close(backEnd, period) : closing.closePart(backEnd, period, mark?.reached ?? 0);
    if (reached === 'later') return false;
    const isPart = typeof reached === 'number';
    store.run`INSERT OR REPLACE INTO closings VALUES (${what}, ${period}, ${clock.now()}, ${isPart ? reached : null})`;
    return isPart;
  });
}

/** The marks of what is listed only until it is closed, such as a gift. */
export function forgetMarks({ store, clock }: BackEnd, closings: readonly Closing[]): boolean {
  const names = closings.map(({ what }) => what);
  return store.deleteSome`
    DELETE FROM closings WHERE what IN (SELECT value FROM json_each(${names})) AND at < ${clock.now() - DAY_MS}`;
}
