// Tells whoever reads the log what went wrong. A fault may come with every request: it must not bury the others.
import type { BackEnd } from '../BackEnd';
import { SetupFault } from '../SetupFault';
import { explained } from '../store/fileFaults';
import { MINUTE_MS } from '../time/calendar';

/** Of one kind, from one place in the code. */
const WRITTEN = { max: 1, perMs: MINUTE_MS } as const;

/** The message of an error, and whom it concerns, may differ each time. */
function placeOf(error: unknown): string {
  const { stack = '' } = error instanceof Error ? error : {};
  return stack.slice(stack.indexOf('\n    at '));
}

/** @param error is written with its stack, so it may hold nothing private */
export function logFault(backEnd: BackEnd, what: string, error?: unknown): void {
  const cause = explained(error, backEnd.settings.database);
  if (cause instanceof SetupFault) {
    // A full disk fails whatever is done. One line says so, until the test of writing finds that it is over.
    if (backEnd.canWrite) console.error(cause.message);
    backEnd.canWrite = false;
  } else if (backEnd.tally.take(`log ${placeOf(error) || what}`, WRITTEN)) {
    console.error(...[what, error].filter(Boolean));
  }
}
