/** The door for what the relay says about the ghost car. */
import { oneOf, type RawRecord } from '@/base/fields';
import { numberOf } from '@/online/relay/frameFields';
import type { GhostMsg } from './ghostRecords';

/**
 * Turns a raw relay record into a typed message, chosen by `a` and carrying only that kind's
 * fields. An unknown kind gives null, and 'lose' is the fallback for a result.
 */
export function readGhostMsg(raw: RawRecord): GhostMsg | null {
  const { a } = raw;
  if (a === 'approach') return { a, ms: numberOf(raw.ms) };
  if (a === 'start') return { a, crash: Boolean(raw.crash) };
  if (a === 'gone') return { a };
  if (a === 'result') return { a, result: oneOf(raw.result, ['win'], 'lose'), granted: Boolean(raw.granted) };
  if (a === 'ghost') return { a, d: numberOf(raw.d), x: numberOf(raw.x) };
  return null;
}
