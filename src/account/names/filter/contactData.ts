/** Finds ways to reach somebody outside the game: phone and document numbers, e-mail addresses, handles and links. */
import { bareText } from './wordKeys';

/** The page has the setting from its build, the server from its environment. */
const OWN_DOMAINS: string = import.meta.env?.VITE_OWN_DOMAINS ?? globalThis.process?.env.VITE_OWN_DOMAINS ?? '';
/** The only ones that a player may write. */
const ALLOWED_LINK_DOMAINS = OWN_DOMAINS.toLowerCase().split(/[\s,]+/);

const NUMBER_WORDS = new Set('zero um uma dois duas tres quatro cinco seis meia sete oito nove'.split(' '));
/** How many digits make a number: anywhere in the text, and in a row when some are spelled out. */
const DIGITS = { inAll: 10, spelledInARow: 6 } as const;
const EIGHT_DIGITS_IN_A_ROW = /(?:\d[\s.\-()/_*,+]*){8}/;

const TOP_LEVELS =
  'com|net|org|br|gg|io|me|ly|xyz|app|site|online|link|tk|info|tv|co|live|shop|store|club|top|vip|bet|fun|game|games|pro|dev|page|cc|ws|to|in|us|uk|pt';
/** After a dot with blanks, which ends most sentences, only those that are hardly words. */
const SPACED_TOP_LEVELS = 'com|net|org|br|ly|xyz|tk';
/** Not `\b`, which takes the "ã" of "bolão" for the end of a word. */
const ENDS = String.raw`(?![\p{L}\p{N}])`;
const LINK_PATTERN = new RegExp(
  [
    'https?:',
    String.raw`www\s*\.`,
    String.raw`[\p{L}\p{N}-]{2,}(?:\.|[(\[]\s*(?:dot|ponto)\s*[)\]])(?:${TOP_LEVELS})${ENDS}`,
    String.raw`[\p{L}\p{N}-]{2,}(?:\s+\.\s*|\.\s+|\s+(?:dot|ponto)\s+)(?:${SPACED_TOP_LEVELS})${ENDS}`,
  ].join('|'),
  'iu',
);
/** A whole host name with its path, so that a foreign one cannot pass by beginning or ending like ours. */
const ADDRESS = /(?:https?:\/\/)?(?:www\.)?([\w-]+(?:\.[\w-]+)+)(?:\/[\w./?=&#%-]*)?/gi;
const EMAIL_PATTERN = /[a-z0-9._%+-]\s*(?:@|[([]at[)\]]|\barroba\b)\s*[a-z0-9.-]/i;
const MAIL_PROVIDERS = new RegExp(
  String.raw`(?<![\p{L}\p{N}])(?:gmail|hotmail|outlook|yahoo|icloud|bol|uol|proton|protonmail|mail\.ru)${ENDS}`,
  'iu',
);
const HANDLE_PATTERN = /(?:^|[\s(])@[\p{L}\p{N}_.]{2,}/u;

function hasContactNumber(text: string): boolean {
  const zeroed = text.replace(/o(?=\d)/gi, '0').replace(/(\d)o/gi, '$10');
  if (EIGHT_DIGITS_IN_A_ROW.test(zeroed) || zeroed.replace(/\D/g, '').length >= DIGITS.inAll) return true;

  let inARow = 0;
  for (const token of bareText(zeroed).match(/[a-z0-9]+/g) ?? []) {
    if (/^\d+$/.test(token)) inARow += token.length;
    else inARow = NUMBER_WORDS.has(token) ? inARow + 1 : 0;
    if (inARow >= DIGITS.spelledInARow) return true;
  }
  return false;
}

function hasOutsideLink(text: string): boolean {
  const unlessOurs = (address: string, host: string) =>
    ALLOWED_LINK_DOMAINS.includes(host.toLowerCase()) ? ' ' : address;
  return LINK_PATTERN.test(text) && LINK_PATTERN.test(text.replace(ADDRESS, unlessOurs));
}

export function hasContact(text: string): boolean {
  return (
    hasContactNumber(text) ||
    [EMAIL_PATTERN, MAIL_PROVIDERS, HANDLE_PATTERN].some((pattern) => pattern.test(text)) ||
    hasOutsideLink(text)
  );
}
