/** The keyboard's vocabulary: every action with its default keys, and the keys that can never be bound. */
import { keysOf } from '@/base/fields';
import { registerTexts, type TextKey, tr, trKnown } from '@/shell/text/texts';

// Derives the keyboard's action names, their type and their default keys from a single table.
// `keyMap.ts` copies the default pairs and reads each row's context and flags to judge a map,
// while `keyBindings.ts` holds the map in force and changes it. `reservedKeyReason` is asked both
// about a key the player picks and about one read from the settings. Labels are found by a row's
// name, so a new row needs its own `ctl.k.` text here.
registerTexts({
  'ctl.k.left': 'Virar à esquerda',
  'ctl.k.right': 'Virar à direita',
  'ctl.k.throttle': 'Acelerar',
  'ctl.k.throttleD': 'Na aceleração manual.',
  'ctl.k.brake': 'Frear',
  'ctl.k.boost': 'Nitro',
  'ctl.k.look': 'Olhar para trás',
  'ctl.k.lights': 'Faróis',
  'ctl.k.lightsD': 'Toque apaga e acende. Segure para piscar. Dois toques trocam a cor.',
  'ctl.k.pause': 'Pausar',
  'ctl.k.pauseD': 'O Esc também pausa, sempre.',
  'ctl.k.chat': 'Chat da sala',
  'ctl.k.chatD': 'No online.',
  'ctl.k.radio': 'Rádio',
  'ctl.k.radioD': 'No online. Segure para falar.',
  'ctl.k.fullscreen': 'Tela cheia',
  'ctl.k.recMode': 'Modo gravação',
  'ctl.k.recModeD': 'Esconde o HUD e os botões para gravar uma tela limpa.',
  'ctl.k.start': 'Iniciar corrida',
  'ctl.k.startD': 'No menu e no fim da corrida.',
  'ctl.k.cockpit': 'Câmera interna',
  'ctl.k.lookLeft': 'Olhar para a esquerda (câmera interna)',
  'ctl.k.lookRight': 'Olhar para a direita (câmera interna)',
  'ctl.k.horn': 'Buzina',
  'ctl.k.hornD': 'Segure para buzinar. No online, quem está perto ouve.',
  'ctl.k.hazard': 'Pisca-alerta',
  'ctl.k.hazardD': 'Toque liga e desliga. No online, os outros veem.',
  'ctl.k.gearUp': 'Subir marcha',
  'ctl.k.gearUpD': 'Câmbio manual.',
  'ctl.k.gearDown': 'Descer marcha',
  'ctl.k.gearDownD': 'Câmbio manual.',
  'ctl.k.gapcam': 'Gapcam',
  'ctl.k.gapcamD': 'Liga e desliga a câmera do bastão (item Gapcam).',
  'ctl.k.handbrake': 'Freio de mão',
  'ctl.k.handbrakeD': 'Com o pneu Drift: solta a traseira para derrapar.',
  'ctl.res.esc': 'O Esc fica sempre para pausar e voltar.',
  'ctl.res.ctrl': 'Ctrl e Alt ficam de fora: junto com outras teclas, o navegador fecha a aba ou abre menus.',
  'ctl.res.win': 'A tecla do Windows fica de fora.',
  'ctl.res.menu': 'A tecla de menu fica de fora.',
  'ctl.res.f5': 'O F5 é do navegador (recarregar) e fica de fora.',
  'ctl.res.f11': 'O F11 é do navegador (tela cheia) e fica de fora.',
  'ctl.res.f12': 'O F12 é do navegador e fica de fora.',
  'ctl.res.lock': 'Teclas de trava (Caps Lock, Num Lock) ficam de fora.',
  'ctl.res.print': 'O Print Screen é do sistema e fica de fora.',
  'ctl.res.tab': 'O Tab fica para andar entre os botões.',
  'ctl.res.bksp': 'O Backspace deixa a tecla vazia.',
  'ctl.res.bad': 'Essa tecla não dá para usar.',
});

/** Physical key codes, so that a binding follows the key's place and not its letter. */
export type KeyPair = [main: string | null, alternative: string | null];

/**
 * Both flags are tested for truth, so a row that leaves one out counts as not required or not
 * optional.
 */
interface KeyActionRow {
  /** Actions of `race` and of `menu` may share a key. */
  context: 'race' | 'menu' | 'any';
  /**
   * Null marks an empty slot. `defaultKeyMap` copies each pair, so `rebindKey` and `clearKey`
   * write to the copy and a reset still finds these defaults.
   */
  keys: Readonly<KeyPair>;
  /** The action always keeps at least one key. */
  required?: boolean;
  /** The action is off until its feature switches it on. */
  optional?: boolean;
}

/**
 * The defaults must not clash among themselves, since `keyMapFromStored` falls back to them
 * without a further check. `chat` and `start` can both hold `Enter` because `race` and `menu` do
 * not overlap. `Shift` is not a physical code: `keyMatches` lets it stand for `ShiftLeft` and
 * `ShiftRight`. Saved keys are looked up by row name, so a renamed row no longer finds the
 * player's choice.
 */
const ROWS = {
  left: { context: 'race', keys: ['ArrowLeft', 'KeyA'], required: true },
  right: { context: 'race', keys: ['ArrowRight', 'KeyD'], required: true },
  throttle: { context: 'race', keys: ['ArrowUp', 'KeyW'], required: true },
  brake: { context: 'race', keys: ['ArrowDown', 'KeyS'] },
  boost: { context: 'race', keys: ['Space', 'Shift'] },
  look: { context: 'race', keys: ['KeyC', 'KeyQ'] },
  lights: { context: 'race', keys: ['KeyL', null] },
  pause: { context: 'any', keys: ['KeyP', null] },
  chat: { context: 'race', keys: ['Enter', 'KeyT'] },
  radio: { context: 'race', keys: ['KeyV', null] },
  fullscreen: { context: 'any', keys: ['KeyF', null] },
  recMode: { context: 'any', keys: ['KeyG', null] },
  start: { context: 'menu', keys: ['Enter', null] },
  cockpit: { context: 'any', keys: ['KeyI', null], optional: true },
  lookLeft: { context: 'race', keys: ['KeyZ', null], optional: true },
  lookRight: { context: 'race', keys: ['KeyX', null], optional: true },
  horn: { context: 'race', keys: ['KeyH', null], optional: true },
  hazard: { context: 'race', keys: ['KeyJ', null], optional: true },
  gearUp: { context: 'race', keys: ['KeyR', 'PageUp'], optional: true },
  gearDown: { context: 'race', keys: ['KeyB', 'PageDown'], optional: true },
  gapcam: { context: 'race', keys: ['KeyO', null], optional: true },
  handbrake: { context: 'race', keys: ['KeyE', 'Numpad0'], optional: true },
} as const satisfies Record<string, KeyActionRow>;

export type KeyAction = keyof typeof ROWS;

/**
 * The same object under a wider type, so that `required` and `optional` can be asked of a row that
 * does not write them.
 */
export const KEY_ACTIONS: Readonly<Record<KeyAction, KeyActionRow>> = ROWS;
export const KEY_ACTION_IDS = keysOf(ROWS);

/** Cmd on a Mac, the Windows key elsewhere; some browsers use the older names. */
export const COMMAND_KEYS = ['MetaLeft', 'MetaRight', 'OSLeft', 'OSRight'];

/**
 * A code added here also drops out of saved bindings, because `keyMapFromStored` turns it into
 * null. A stored `['F5', null]` leaves `boost` without a key, but `throttle` is required and keeps
 * its defaults.
 */
const RESERVED_KEYS: readonly [reason: TextKey, codes: string[]][] = [
  ['ctl.res.esc', ['Escape']],
  ['ctl.res.ctrl', ['ControlLeft', 'ControlRight', 'AltLeft', 'AltRight']],
  ['ctl.res.win', COMMAND_KEYS],
  ['ctl.res.menu', ['ContextMenu']],
  ['ctl.res.f5', ['F5']],
  ['ctl.res.f11', ['F11']],
  ['ctl.res.f12', ['F12']],
  ['ctl.res.lock', ['CapsLock', 'NumLock', 'ScrollLock']],
  ['ctl.res.print', ['PrintScreen']],
  ['ctl.res.tab', ['Tab']],
  ['ctl.res.bksp', ['Backspace']],
  ['ctl.res.bad', ['', 'Unidentified']],
];

export function actionLabel(action: KeyAction): string {
  return tr(`ctl.k.${action}`);
}

export function actionDescription(action: KeyAction): string {
  // `lights` finds `ctl.k.lightsD`, while `boost` has no such text and relies on the second
  // argument.
  return trKnown(`ctl.k.${action}D`, '');
}

/** Why this key cannot be bound, or null when it can. */
export function reservedKeyReason(code: string): string | null {
  const reserved = RESERVED_KEYS.find(([, codes]) => codes.includes(code));
  // Null means the key may be bound; `rebindKey` hands any text back as its `why`.
  return reserved ? tr(reserved[0]) : null;
}
