/** The door for what the relay says about the glitch zones of a room. */
import { isFiniteNumber, type RawRecord } from '@/base/fields';
import { numberOf, wordOf } from '@/online/relay/frameFields';
import type { GlitchNews } from './legendRecords';

/**
 * Key and name are cut to these lengths, whereas a zone of 20,000 m or more is refused.
 */
const LONGEST = { key: 40, name: 24, metres: 20_000 } as const;

export function readGlitchNews(raw: RawRecord): GlitchNews | null {
  const { a, signs, start, end } = raw;
  const k = wordOf(raw.k).slice(0, LONGEST.key);
  if (!k) return null;
  // A new object is built, so further fields of the frame are dropped.
  if (a === 'off') return { a, k };
  if (a === 'win') {
    // Whole and never negative: 2.9 becomes 2 and -3 becomes 0.
    const gems = Math.max(0, Math.trunc(numberOf(raw.gems)));
    return { a, k, name: nameOf(raw.name), gems, me: Boolean(raw.me), tag: Boolean(raw.tag) };
  }
  if (a !== 'on' || !isFiniteNumber(signs) || !isFiniteNumber(start) || !isFiniteNumber(end)) return null;
  // From 31,500 to 34,700 is 3,200 m and passes. Equal places fail, since signs, start and end
  // have to follow one another.
  const isSound = signs < start && start < end && end - start < LONGEST.metres;
  return isSound ? { a, k, signs, start, end, by: nameOf(raw.by) } : null;
}

const nameOf = (value: unknown): string => wordOf(value).slice(0, LONGEST.name);
