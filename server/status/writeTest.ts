// Whether the database can still be written. A full disk shows here before a player loses something to it.
import type { Handler } from 'hono';
import type { BackEnd } from '../BackEnd';
import { answer } from '../http/answers';
import { commonReason, refuse } from '../http/reasons';
import { explained } from '../store/fileFaults';
import { storeValue } from '../store/storedValues';

/** Only the first failure is logged, and the end of it. */
export function testWriting(backEnd: BackEnd): void {
  const { store, clock, settings, canWrite } = backEnd;
  try {
    storeValue(store, 'writeTest', clock.now());
    backEnd.canWrite = true;
    if (!canWrite) console.log('The database can be written again.');
  } catch (error) {
    backEnd.canWrite = false;
    if (canWrite) console.error(explained(error, settings.database).message);
  }
}

/** Players measure their latency by it, so it only tells what the last test found. */
export function ping(backEnd: BackEnd): Handler {
  return (c) => answer(c, backEnd.canWrite ? {} : refuse(commonReason('http.fault'), { status: 503 }));
}
