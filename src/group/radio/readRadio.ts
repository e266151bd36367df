/** The door for what the relay says about the radio. */
import { isFiniteNumber, oneOf, type RawRecord, textOr } from '@/base/fields';
import { flagOf, sentenceOf } from '@/online/relay/frameFields';
import type { RadioMsg } from './radioRecords';

/** Of the base64 of one chunk, with room to spare: the relay passes on a third of it at most. */
const LONGEST_SOUND = 5336;

export function readRadioMsg(raw: RawRecord): RadioMsg | null {
  const { a, id } = raw;
  if (a === 'ok') return { a };
  if (a === 'deny') {
    return { a, why: oneOf(raw.why, ['guest', 'terms', 'muted', 'long'], undefined), text: sentenceOf(raw.text) };
  }
  if (!isFiniteNumber(id) || !Number.isInteger(id)) return null;
  if (a === 'on') return { a, id, q: flagOf(raw.q) };
  if (a === 'au') return { a, id, d: textOr(raw.d, LONGEST_SOUND, '') };
  return a === 'off' ? { a, id, cut: flagOf(raw.cut) } : null;
}
