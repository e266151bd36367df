// The server's one source of chance, over the bytes that it was handed: the platform's secure ones, or a test's.

const FRACTION_BYTES = 6;

/** For codes that people type: without what is easily misread. */
export const LEGIBLE = '23456789ABCDEFGHJKMNPQRSTVWXYZ';

export class Random {
  constructor(readonly bytes: (count: number) => Buffer) {}

  hex(digits: number): string {
    return this.bytes(digits).toString('hex').slice(0, digits);
  }

  /** From 0 up to, but never, 1. */
  fraction(): number {
    return this.bytes(FRACTION_BYTES).readUIntBE(0, FRACTION_BYTES) / 256 ** FRACTION_BYTES;
  }

  /** A whole number from 0 to `count` − 1. */
  below(count: number): number {
    return Math.floor(this.fraction() * count);
  }

  pick<Choice>(choices: readonly Choice[]): Choice {
    return choices[this.below(choices.length)];
  }

  /** A code of that many characters of the alphabet. */
  code(alphabet: string, length: number): string {
    return Array.from({ length }, () => alphabet[this.below(alphabet.length)]).join('');
  }
}
