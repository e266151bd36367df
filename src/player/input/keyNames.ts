/** What to call a key on screen: the character printed on it where the browser tells us, else a name for its code. */
import { registerTexts, trKnown } from '@/shell/text/texts';

registerTexts({
  'tut.or': ' ou ',
  'key.ArrowLeft': 'Seta esquerda',
  'key.ArrowRight': 'Seta direita',
  'key.ArrowUp': 'Seta para cima',
  'key.ArrowDown': 'Seta para baixo',
  'key.Space': 'Espaço',
  'key.ShiftLeft': 'Shift esquerdo',
  'key.ShiftRight': 'Shift direito',
  'key.NumpadEnter': 'Enter do numérico',
});

const PRINTABLE =
  /^(Key[A-Z]|Digit\d|Minus|Equal|Bracket(Left|Right)|Backslash|Semicolon|Quote|Backquote|Comma|Period|Slash|Intl\w+)$/;

/** Codes that do not read as their own name. */
const KEY_NAMES: ReadonlyMap<string, string> = new Map(
  Object.entries({
    PageUp: 'Page Up',
    PageDown: 'Page Down',
    NumpadAdd: 'Num +',
    NumpadSubtract: 'Num -',
    NumpadMultiply: 'Num *',
    NumpadDivide: 'Num /',
    NumpadDecimal: 'Num ,',
    NumpadComma: 'Num ,',
    NumpadEqual: 'Num =',
    Minus: '-',
    Equal: '=',
    BracketLeft: '[',
    BracketRight: ']',
    Backslash: '\\',
    IntlBackslash: '\\',
    Semicolon: ';',
    Quote: "'",
    Backquote: '`',
    Comma: ',',
    Period: '.',
    Slash: '/',
    IntlRo: '/',
  }),
);

const ARROWS: ReadonlyMap<string, string> = new Map(
  Object.entries({ ArrowLeft: '←', ArrowRight: '→', ArrowUp: '↑', ArrowDown: '↓' }),
);

type KeyboardLayout = Pick<ReadonlyMap<string, string>, 'get'>;
type LayoutNavigator = Navigator & { keyboard?: { getLayoutMap(): Promise<KeyboardLayout> } };

let layout: KeyboardLayout | null = null;
let layoutRequest: Promise<boolean> | null = null;

export function keyName(code: string): string {
  const printed = PRINTABLE.test(code) ? layout?.get(code)?.trim() : '';
  if (printed) return printed.toLocaleUpperCase('pt-BR');
  const plain = KEY_NAMES.get(code) ?? code.replace(/^(?:Key|Digit)(\w)$/, '$1').replace(/^Numpad(\d)$/, 'Num $1');
  return trKnown(`key.${code}`, plain);
}

/** The short form, for hints. */
export function keyGlyph(code: string): string {
  return ARROWS.get(code) ?? keyName(code);
}

/** Asks the browser once; answers whether key names now follow the player's keyboard. */
export function loadKeyboardLayout(): Promise<boolean> {
  layoutRequest ??= askForLayout();
  return layoutRequest;
}

async function askForLayout(): Promise<boolean> {
  const browser: LayoutNavigator = navigator;
  layout = (await browser.keyboard?.getLayoutMap().catch(() => null)) ?? null;
  return layout !== null;
}
