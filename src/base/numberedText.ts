/** Texts of data tables that tell numbers of their own rows, whichever those are. */
import { writeNumber } from './writeNumber';

/** "1.300" and "4,5", but neither the 1 of "S1" nor the year 2026. */
const WRITTEN_NUMBER = /\b\d{1,3}(?:\.\d{3})*(?:,\d+)?\b/g;
const numberName = (index: number): string => (index === 0 ? 'n' : `n${index + 1}`);

/**
 * A text of a data table that tells numbers of its row: `numbered('de {n} a {n2} diamantes', 50, 149)`. All numbers in
 * it are placeholders, and one translation serves whatever they are.
 */
export function numbered(phrase: string, ...numbers: readonly number[]): string {
  const write = (text: string, number: number, index: number) =>
    text.replace(`{${numberName(index)}}`, writeNumber(number, 'pt-BR'));
  return numbers.reduce(write, phrase);
}

/** The phrase that such a text was made of, and the numbers in it. */
export function takeNumbers(text: string): { phrase: string; numbers: Readonly<Record<string, number>> } {
  const numbers: Record<string, number> = {};
  const phrase = text.replace(WRITTEN_NUMBER, (written) => {
    const name = numberName(Object.keys(numbers).length);
    numbers[name] = Number(written.replaceAll('.', '').replace(',', '.'));
    return `{${name}}`;
  });
  return { phrase, numbers };
}
