// Work that falls due by the clock and must happen exactly once: a day's prizes, a season's end, a bonus after a wait.
// What ended while the server was off is closed at the next look.
import type { BackEnd } from '../BackEnd';
import { MINUTE_MS } from './calendar';

export interface Closing {
  /** Its name in the store: "day", "season". */
  what: string;
  /** The periods that are over, oldest first. Those already closed may be listed again: they are skipped. */
  due(backEnd: BackEnd, now: number): readonly string[];
  /** Runs in one transaction with the mark that the period is closed. */
  close(backEnd: BackEnd, period: string): void;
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
        if (!isClosed(backEnd, closing.what, period)) closeOnce(backEnd, closing, period, now);
      }
    } catch (error) {
      console.error(`The closing "${closing.what}" failed.`, error);
    }
  }
}

function closeOnce(backEnd: BackEnd, closing: Closing, period: string, now: number): void {
  const { store } = backEnd;
  store.transaction(() => {
    const isFirst = store.run`INSERT OR IGNORE INTO closings VALUES (${closing.what}, ${period}, ${now})` > 0;
    if (isFirst) closing.close(backEnd, period);
  });
}
