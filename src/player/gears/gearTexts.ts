/** The manual gearbox's words, and how to shift on whatever the player is driving with. */
import { registerTexts, type TextKey, tr } from '@/shell/text/texts';
import { bindingsOf } from '../input/keyBindings';
import { keyName } from '../input/keyNames';
import type { CambioHud } from './CambioHud';

// Runs on import, so the words are there before the functions below ask for them. The names in
// braces must match the arguments given to `tr`. Texts with tags need `trHtml` where they are put
// into markup, as the tutorial card does.
registerTexts({
  'ctl.g.aria': 'Câmbio',
  'ctl.g.perfect': 'Perfeita',
  'ctl.g.high': 'Giro alto',
  'ctl.g.stuck': '<strong>Câmbio manual</strong> · {how} para subir a marcha',
  'ctl.g.upWheel': 'use a borboleta da direita',
  'ctl.g.upPad': 'aperte RB ou o direcional para cima',
  'ctl.g.upTouch': 'toque ▲',
  'ctl.g.upKeys': 'aperte {keys}',
  'ctl.g.upNone': 'aperte a tecla de subir marcha',
  'ctl.g.upKeyNone': 'a tecla de subir marcha',
  'ctl.g.downKeyNone': 'a tecla de descer',
  'ctl.g.tutWheel': 'Borboleta da direita sobe, a da esquerda desce.',
  'ctl.g.tutPad': 'RB ou direcional para cima sobe; LB ou para baixo desce.',
  'ctl.g.tutTouch': 'Use os botões ▲ e ▼ ao lado dos pedais.',
  'ctl.g.tutKeys': '{up} sobe; {down} desce.',
  'ctl.g.manual': 'Câmbio manual',
  'ctl.g.green': '<b>Verde:</b> troque. Anda igual ao automático.',
  'ctl.g.red': '<b>Vermelho:</b> o motor corta e para de ganhar velocidade.',
  'ctl.g.yellow': '<b>Amarelo:</b> desça a marcha para retomar.',
  'ctl.g.foot': 'Prefere o automático? Ajustes, Controles, Câmbio.',
  'ctl.g.ok': 'Entendi',
});

/**
 * `as const` keeps the exact keys; without it they would widen to `string`.
 */
const INSTRUCTIONS = {
  wheel: { up: 'ctl.g.upWheel', both: 'ctl.g.tutWheel' },
  pad: { up: 'ctl.g.upPad', both: 'ctl.g.tutPad' },
  touch: { up: 'ctl.g.upTouch', both: 'ctl.g.tutTouch' },
} as const;

/** Null for the keyboard, whose instructions name the player's own keys. */
function fixedInstructions({ on, touch }: CambioHud): { up: TextKey; both: TextKey } | null {
  const { connected, wheel } = on.pad();
  // A connected pad goes before touch, so a phone with a pad gets the pad's words.
  if (connected) return wheel ? INSTRUCTIONS.wheel : INSTRUCTIONS.pad;
  return touch ? INSTRUCTIONS.touch : null;
}

/**
 * Empty binding slots are skipped, so no stray separator appears. With nothing bound the result is
 * an empty string, which both callers treat as missing.
 */
function keysFor(action: 'gearUp' | 'gearDown'): string {
  return bindingsOf(action)
    .flatMap((code) => (code ? [keyName(code)] : []))
    .join(tr('tut.or'));
}

export function upshiftInstruction(cambio: CambioHud): string {
  const fixed = fixedInstructions(cambio);
  if (fixed) return tr(fixed.up);
  const keys = keysFor('gearUp');
  return keys ? tr('ctl.g.upKeys', { keys }) : tr('ctl.g.upNone');
}

export function shiftInstructions(cambio: CambioHud): string {
  const fixed = fixedInstructions(cambio);
  if (fixed) return tr(fixed.both);
  // Each direction falls back by itself: with only `gearUp` bound, the sentence names that key and
  // then says "a tecla de descer". It has to be `||`, because `??` would let the empty string
  // through.
  const up = keysFor('gearUp') || tr('ctl.g.upKeyNone');
  return tr('ctl.g.tutKeys', { up, down: keysFor('gearDown') || tr('ctl.g.downKeyNone') });
}
