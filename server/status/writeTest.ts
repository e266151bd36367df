// Whether the database can still be written. A full disk shows here before a player loses something to it.
import type { Handler } from 'hono';
import type { BackEnd } from '../BackEnd';
import { answer } from '../http/answers';
import { commonReason, refuse } from '../http/reasons';
import { storeValue } from '../store/storedValues';
import { logFault } from './logFault';

export function testWriting(backEnd: BackEnd): void {
  const { store, clock, canWrite } = backEnd;
  try {
    storeValue(store, 'writeTest', clock.now());
    backEnd.canWrite = true;
    if (!canWrite) console.log('The database can be written again.');
  } catch (error) {
    logFault(backEnd, 'The test of writing failed.', error);
    backEnd.canWrite = false;
  }
}

/** Players measure their latency by it, so it only tells what the last test found. */
export function ping(backEnd: BackEnd): Handler {
  return (c) => answer(c, backEnd.canWrite ? {} : refuse(commonReason('http.fault'), { status: 503 }));
}
