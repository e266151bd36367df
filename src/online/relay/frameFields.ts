/** Readers for the fields of a relay frame: each gives its default for what is missing or wrong, and caps the rest. */
import { asRecord, isFiniteNumber, isRecord, numberIn, type RawRecord, textOr } from '@/base/fields';

const MOST = { records: 64, word: 64, sentence: 400 } as const;

/** Whoever arrives without a name. */
export const NAMELESS = 'Piloto';

/**
 * NaN, infinities and non-numbers all become 0, so a caller that must tell a missing value from a
 * real 0 needs `optionalNumber`.
 */
export const numberOf = (value: unknown): number => (isFiniteNumber(value) ? value : 0);
export const optionalNumber = (value: unknown): number | undefined => (isFiniteNumber(value) ? value : undefined);
export const wholeUpTo = (value: unknown, max: number): number => Math.floor(numberIn(value, 0, max, 0));
/**
 * The fallback comes after `||`, not through `textOr`, so that an empty string gets it too.
 */
export const wordOf = (value: unknown, fallback = ''): string => textOr(value, MOST.word, '') || fallback;
export const sentenceOf = (value: unknown, fallback = ''): string => textOr(value, MOST.sentence, '') || fallback;
/**
 * Goes by truthiness alone: 0 and '' give undefined, but the string '0' gives 1.
 */
export const flagOf = (value: unknown): 1 | undefined => (value ? 1 : undefined);

export const listOf = (value: unknown, most: number): unknown[] => (Array.isArray(value) ? value.slice(0, most) : []);
/**
 * An empty word turns into [], which `flatMap` drops. The cut comes first, so with `most` 2, ['',
 * 'a', 'b'] gives just ['a'], and positions may shift.
 */
export const wordsOf = (value: unknown, most: number): string[] =>
  listOf(value, most).flatMap((word) => wordOf(word) || []);
export const numbersOf = (value: unknown, most: number): number[] => listOf(value, most).filter(isFiniteNumber);

/**
 * Entries that are no records still count toward `most`, since they are dropped after the cut.
 */
export function recordsOf(value: unknown, most: number = MOST.records): RawRecord[] {
  return listOf(value, most).filter(isRecord).map(asRecord);
}

export function optionalRecord<Read>(value: unknown, read: (raw: RawRecord) => Read): Read | undefined {
  return isRecord(value) ? read(asRecord(value)) : undefined;
}
