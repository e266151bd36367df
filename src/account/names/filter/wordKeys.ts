/** Takes the disguises off a text, so that every way to spell a word comes to the same key. */

/** Letters of other scripts, each above the Latin letter that it passes for. */
const LOOKALIKE_ROWS = [
  ['авеёкмнорстухіїјѕԁһӏ', 'abeekmhopctyxiijsdhl'],
  ['ɡոս', 'gnu'],
  ['αβεηικμνορτυχω', 'abenikuvoptuxw'],
  ['ᴀʙᴄᴅᴇɢʜɪᴊᴋʟᴍɴᴏᴘʀꜱᴛᴜᴠᴡʏᴢ', 'abcdeghijklmnoprstuvwyz'],
] as const;

type LetterMap = ReadonlyMap<string, string>;

const pairUp = (from: string, to: string) => [...from].map((letter, index) => [letter, to[index]] as const);

const LOOKALIKE_LETTERS: LetterMap = new Map(LOOKALIKE_ROWS.flatMap(([from, to]) => pairUp(from, to)));
const DIGIT_LEET: LetterMap = new Map(pairUp('0134578@$', 'oieastbas'));
/** Also what sounds alike in Portuguese, where an h is silent. */
const LEET_MAP: LetterMap = new Map([...DIGIT_LEET, ...pairUp('!|€£kywz', 'iielcius'), ['h', '']]);

const INVISIBLE_CHARS =
  // biome-ignore lint/suspicious/noControlCharactersInRegex: they are what is looked for
  // biome-ignore lint/suspicious/noMisleadingCharacterClass: each is removed on its own
  /[\u0000-\u0008\u000B-\u001F\u007F-\u009F\u00AD\u034F\u061C\u115F\u1160\u17B4\u17B5\u180E\u200B-\u200F\u202A-\u202E\u2060-\u206F\u3164\uFE00-\uFE0F\uFEFF\uFFA0]/g;
const MARK = String.raw`[\u0300-\u036F\u0483-\u0489\u1AB0-\u1AFF\u1DC0-\u1DFF\u20D0-\u20FF\uFE20-\uFE2F]`;
const STACKED_MARKS = new RegExp(`(${MARK})${MARK}+`, 'g');

function replaceLetters(text: string, map: LetterMap): string {
  return Array.from(text, (letter) => map.get(letter) ?? letter).join('');
}

/** In lower case, without accents. */
export function bareText(text: string): string {
  return text
    .normalize('NFKD')
    .replace(/[\u0300-\u036F]/g, '')
    .toLowerCase();
}

/** The text as it reads: without what is invisible, stacked or drawn out. */
export function cleanChatText(text: string): string {
  const visible = text.normalize('NFKC').replace(INVISIBLE_CHARS, '');
  const unstacked = visible.normalize('NFD').replace(STACKED_MARKS, '$1').normalize('NFC');
  return replaceLetters(unstacked, LOOKALIKE_LETTERS)
    .replace(/(.)\1{6,}/gsu, '$1$1$1$1$1$1')
    .replace(/\s+/g, ' ')
    .trim();
}

/** The word as it sounds: "Whatsapp" is "uatsap", "Y0U" is "iou". */
export function wordKey(word: string): string {
  const spelled = replaceLetters(bareText(word), LOOKALIKE_LETTERS)
    .replace(/^[!|$€£.,?]+|[!|€£.,?]+$/g, '')
    .replaceAll('ch', 'x')
    .replaceAll('ph', 'f');
  return replaceLetters(spelled, LEET_MAP)
    .replace(/[^a-z]/g, '')
    .replace(/(.)\1+/g, '$1');
}

/** The word as it is spelled, with only its digits read as letters: "b0l4" is "bola". */
export function strictKey(token: string): string {
  return replaceLetters(replaceLetters(bareText(token), LOOKALIKE_LETTERS), DIGIT_LEET).replace(/[^a-z]/g, '');
}
