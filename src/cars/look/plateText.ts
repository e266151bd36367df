/** The texts that a player writes on a car, where everybody reads them: how they are cleaned, and which are refused. */

export const PLATE_STYLES = [
  { id: 'mercosul', name: 'Mercosul' },
  { id: 'preta', name: 'Preta' },
  { id: 'antiga', name: 'Cinza antiga' },
  { id: 'jdm', name: 'JDM' },
  { id: 'eua', name: 'EUA' },
  { id: 'neon', name: 'Neon' },
] as const;

export const PLATE_LENGTH = 7;
export const LABEL_LENGTH = 16;

/** Refused wherever they stand in a text. */
// biome-ignore format: rows read better than one word a line
const BLOCKED_STEMS = [
  'PORRA', 'CARALH', 'BUCET', 'PUTA', 'PUTO', 'MERDA', 'CUZA', 'FODA', 'FODE', 'FODI', 'VIAD', 'PIROC', 'XOTA',
  'XERE', 'BOSTA', 'NAZI', 'HITLER', 'CORNO', 'OTARI', 'ARROMB', 'VAGABUN', 'PUNHET', 'SIRIRIC', 'BICHA', 'TRAVEC',
  'MACAC', 'CRIOUL', 'RETARD', 'ESTUPR', 'PEDOF', 'SEXO', 'PENIS', 'VAGINA', 'ANUS', 'FUCK', 'SHIT', 'BITCH', 'NIGG',
  'CUNT', 'DICK', 'PUSSY', 'WHORE', 'SLUT', 'RAPE', 'KKK', 'FDP', 'VTNC', 'VSF', 'TNC', 'PQP', 'CRL', 'PNC',
];

/** Refused only as whole words: they are part of too many harmless ones. */
const BLOCKED_WORDS = ['CU', 'PAU', 'ROLA', 'PINTO', 'TETA', 'RABO', 'GAY', 'SS'];

const DIGITS_AS_LETTERS: Readonly<Record<string, string>> = { 0: 'O', 1: 'I', 3: 'E', 4: 'A', 5: 'S', 7: 'T', 8: 'B' };

export function normalizePlate(value: unknown): string {
  // Decomposing splits an accent from its letter, so that the letter survives the filter.
  return String(value ?? '')
    .toUpperCase()
    .normalize('NFD')
    .replace(/[^A-Z0-9 -]/g, '')
    .replace(/[ -]{2,}/g, ' ')
    .trim()
    .slice(0, PLATE_LENGTH);
}

function spellsBlockedWord(text: string): boolean {
  const words = text.split(/[ -]/);
  const joined = words.join('');
  return (
    BLOCKED_STEMS.some((stem) => joined.includes(stem)) ||
    BLOCKED_WORDS.some((word) => word === joined || words.includes(word))
  );
}

export function plateBlocked(text: string): boolean {
  const upper = text.toUpperCase();
  const lettersOnly = upper.replace(/\d/g, (digit) => DIGITS_AS_LETTERS[digit] ?? digit);
  return spellsBlockedWord(upper) || spellsBlockedWord(lettersOnly);
}

export function cleanPlateText(value: unknown): string {
  const text = normalizePlate(value);
  return plateBlocked(text) ? '' : text;
}

/** The text of a decal or a banner. Unlike a plate it keeps its case, its accents and any script. */
export function cleanLabelText(value: unknown): string {
  if (typeof value !== 'string') return '';
  const text = value
    .normalize('NFC')
    .replace(/[^\p{L}\p{N} ._!?-]/gu, '')
    .replace(/ +/g, ' ')
    .trim()
    .slice(0, LABEL_LENGTH)
    // The cut may have gone through a letter of two code units.
    .replace(/\p{Surrogate}$/u, '')
    .trim();
  return /[\p{L}\p{N}]/u.test(text) ? text : '';
}

/** A label as other players may see it: cleaned, and empty when it is refused. */
export function publicLabelText(value: unknown): string {
  const text = cleanLabelText(value);
  return plateBlocked(text) ? '' : text;
}
