// Work that falls due by the clock and must happen exactly once: a day's prizes, a season's end, a bonus after a wait.
// What ended while the server was off is closed at the next look.
import type { BackEnd } from '../BackEnd';
import { DAY_MS, MINUTE_MS, SECOND_MS } from './calendar';

/** What is done for thousands of players is done in parts, with so long for the games between them. */
export const MORE = 'more';
const BETWEEN_PARTS_MS = SECOND_MS / 4;

export interface Closing {
  /** Its name in the store: "day", "season". */
  what: string;
  /** The periods that are over, oldest first. Those already closed may be listed again: they are skipped. */
  due(backEnd: BackEnd, now: number): readonly string[];
  /**
   * Runs in one transaction with the mark that the period is closed. After a part it answers `MORE`: the period stays
   * open, and whatever is listed after it waits, until the last part is done.
   */
  close(backEnd: BackEnd, period: string): unknown;
}

export function isClosed({ store }: BackEnd, what: string, period: string): boolean {
  return store.count`SELECT COUNT(*) FROM closings WHERE what = ${what} AND period = ${period}` > 0;
}

/** Looks once in each minute of the clock. A closing that fails is tried again then, and holds up no other. */
export function closeWhatIsDue(backEnd: BackEnd, closings: readonly Closing[]): void {
  const now = backEnd.clock.now();
  const minute = Math.floor(now / MINUTE_MS);
  if (minute === backEnd.closingsMinute) return;
  backEnd.closingsMinute = minute;

  for (const closing of closings) {
    try {
      for (const period of closing.due(backEnd, now)) {
        if (isClosed(backEnd, closing.what, period) || !closeOnce(backEnd, closing, period, now)) continue;
        goOnSoon(backEnd, closings);
        return;
      }
    } catch (error) {
      console.error(`The closing "${closing.what}" failed.`, error);
    }
  }
}

/** Answers whether there is more to do. */
function closeOnce(backEnd: BackEnd, { what, close }: Closing, period: string, now: number): boolean {
  const { store } = backEnd;
  return store.transaction(() => {
    const isFirst = store.run`INSERT OR IGNORE INTO closings VALUES (${what}, ${period}, ${now})` > 0;
    const isPart = isFirst && close(backEnd, period) === MORE;
    if (isPart) store.run`DELETE FROM closings WHERE what = ${what} AND period = ${period}`;
    return isPart;
  });
}

function goOnSoon(backEnd: BackEnd, closings: readonly Closing[]): void {
  clearTimeout(backEnd.closingsTimer);
  backEnd.closingsTimer = setTimeout(() => {
    backEnd.closingsMinute = Number.NaN;
    closeWhatIsDue(backEnd, closings);
  }, BETWEEN_PARTS_MS).unref();
}

/** The marks of what is listed only until it is closed, such as a gift. */
export function forgetMarks({ store, clock }: BackEnd, closings: readonly Closing[]): void {
  const before = clock.now() - DAY_MS;
  for (const { what } of closings) store.run`DELETE FROM closings WHERE what = ${what} AND at < ${before}`;
}
