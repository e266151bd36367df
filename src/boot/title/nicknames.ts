/** A guest's nickname on the title screen: what the dice suggests, and what is said about one that will not do. */
import { madeUpName } from '@/account/guestName';
import { type NameFault, nameFault } from '@/account/nameCheck';
import { tidyNickname } from '@/account/nickname';
import { type TextKey, tr } from '@/shell/text/texts';
import './titleTexts';

export const NICK_MAX = 16;

// biome-ignore format: a list of words reads better in rows
const NICK_WORDS = [
  'Vulto', 'Turbo', 'Nitro', 'Lobo', 'Faisca', 'Trovao', 'Coruja', 'Neon', 'Asfalto', 'Sombra', 'Raio', 'Piloto',
  'Corsa', 'Falcao', 'Pantera', 'Escape', 'Giro', 'Rasante', 'Fumaca', 'Cometa', 'Zangao', 'Ciclone', 'Jaguar', 'Tufao',
];
// biome-ignore format: a list of words reads better in rows
const NICK_SUFFIXES = [
  'RJ', 'SP', 'BH', 'ZL', 'ZN', 'BR', 'Sul', 'Norte', 'DaNoite', 'Veloz', 'Rei', 'Zero', 'X', 'GT', 'Preto', 'Roxo',
  'Brabo', 'Liso', 'Doido',
];
/** A throw below the first gives "LoboRJ", below the second "Lobo_47", and any other "LoboRJ4". */
const DICE = { suffixBelow: 0.45, numberBelow: 0.75, tries: 40 } as const;

const FAULT_TEXTS: Readonly<Record<NameFault, TextKey>> = {
  short: 'boot.nick316',
  chars: 'boot.nickChars',
  reserved: 'boot.nickReserved',
  blocked: 'boot.nickBlocked',
};

/** Some keyboards type an accent as a character of its own. */
export function cleanNick(typed: string): string {
  return tidyNickname(typed.normalize('NFC')).slice(0, NICK_MAX);
}

/** Null for a name that may be taken. */
export function nickError(name: string): string | null {
  const fault = nameFault(name.normalize('NFC'));
  return fault && tr(FAULT_TEXTS[fault]);
}

export function suggestNick(): string {
  const below = (count: number): number => Math.floor(Math.random() * count);
  const anyOf = (words: readonly string[]): string => words[below(words.length)];
  const ending = (): string => {
    const throwValue = Math.random();
    const digits = String(10 + below(90));
    if (throwValue < DICE.suffixBelow) return anyOf(NICK_SUFFIXES);
    return throwValue < DICE.numberBelow ? `_${digits}` : anyOf(NICK_SUFFIXES) + digits[0];
  };
  for (let tries = 0; tries < DICE.tries; tries++) {
    const name = anyOf(NICK_WORDS) + ending();
    if (!nickError(name)) return name;
  }
  return madeUpName();
}
