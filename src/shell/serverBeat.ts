/**
 * The beat on which an open page asks the server what is new. A phone's modem stays awake for many seconds after each
 * question, so all that is asked now and then is asked together, and the modem sleeps in between.
 */
const BEAT_MS = 30_000;

/** The beat next to that moment. Both are on the page's clock. */
export function nearestBeat(at: number): number {
  return Math.round(at / BEAT_MS) * BEAT_MS;
}

/** The first beat after that moment. */
export function nextBeat(at: number): number {
  return (Math.floor(at / BEAT_MS) + 1) * BEAT_MS;
}

/** Like `setInterval`, in whole beats. */
export function everyBeats(ms: number, ask: () => void): void {
  const now = performance.now();
  setTimeout(
    () => {
      everyBeats(ms, ask);
      ask();
    },
    nearestBeat(now + ms) - now,
  );
}
