/** Tells the player which keys drive: the line in the menu's footer, and the short one for a toast. */
import { onLangChange, registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { bindingsOf, onKeymapChange } from './keyBindings';
import { keyGlyph, loadKeyboardLayout } from './keyNames';
import type { KeyAction } from './keys/keyActions';

registerTexts({
  'ctl.hKeyboard': 'Teclado: {list}',
  'ctl.hSteer': '{k} para virar',
  'ctl.hGas': '{k} acelera',
  'ctl.hBrake': '{k} freio',
  'ctl.hBoost': '{k} nitro',
  'ctl.hLook': '{k} olha para trás',
  'ctl.hLights': '{k} faróis',
  'ctl.hFull': '{k} tela cheia',
  'ctl.hDrive': '{left} {right} viram · {throttle} acelera · {brake} freia · {boost} nitro',
});

const FOOTER_HINT = '.menu-foot .hint.desktop-only';

function glyphsOf(action: KeyAction): string[] {
  return bindingsOf(action).flatMap((code) => (code ? [keyGlyph(code)] : []));
}

/** Steering always has its main keys; the alternatives are named only as a pair. */
function steeringKeys(): string {
  const [left, right] = [glyphsOf('left'), glyphsOf('right')];
  const pairs = left.slice(0, right.length).map((glyph, slot) => `${glyph} ${right[slot]}`);
  return pairs.join(tr('tut.or'));
}

function footerHint(): string {
  const items: [text: TextKey, keys: string | undefined][] = [
    ['ctl.hSteer', steeringKeys()],
    ['ctl.hGas', glyphsOf('throttle').join('/')],
    ['ctl.hBrake', glyphsOf('brake').join('/')],
    ['ctl.hBoost', glyphsOf('boost')[0]],
    ['ctl.hLook', glyphsOf('look')[0]],
    ['ctl.hLights', glyphsOf('lights')[0]],
    ['ctl.hFull', glyphsOf('fullscreen')[0]],
  ];
  // A line never breaks between a key and what it does, nor before a dot.
  const list = items.flatMap(([text, k]) => (k ? [tr(text, { k }).replaceAll(' ', '\u00a0')] : []));
  return tr('ctl.hKeyboard', { list: list.join('\u00a0· ') });
}

/** The driving keys in one short line, as plain text. */
export function keyboardHint(): string {
  const key = (action: KeyAction) => keyGlyph(bindingsOf(action)[0] ?? '?');
  const [left, right, throttle, brake, boost] = (['left', 'right', 'throttle', 'brake', 'boost'] as const).map(key);
  return tr('ctl.hDrive', { left, right, throttle, brake, boost });
}

/** Keeps the menu's footer true to the bindings, the language and the player's keyboard. */
export function installKeyboardHint(): void {
  const paint = () => {
    const hint = document.querySelector(FOOTER_HINT);
    if (hint) hint.textContent = footerHint();
  };
  paint();
  onKeymapChange(paint);
  onLangChange(paint);
  void loadKeyboardLayout().then(paint);
}
