/** "Volante e controle": the device that is plugged in, the ways to its two wizards, and how it steers. */
import { elById, onClick } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import {
  type GamepadReader,
  isPadReady,
  setWheelLock,
  wheelLock,
  wheelLockGuessed,
} from '@/player/input/pad/GamepadReader';
import { type PadSettings, savePadSettings, WHEEL_LOCK_ANGLES, WHEEL_RANGES } from '@/player/input/pad/padConfig';
import { clearGearButtons, hasLearnedGear } from '@/player/input/pad/padGears';
import { switchOn } from '@/shell/launch/launchSwitches';
import { registerTexts, type TextKey, tr, trHtml } from '@/shell/text/texts';
import { action, type BlockView, block, type ChoiceRow, type Group, type Option } from '../rows/rowKinds';
import { chooseGearButtons, setUpDevice } from './wizardDialog';

// Builds the settings group for a plugged-in steering device, as rows that read the live pad
// object under `game.input` each time they are asked for a value. The first row is a hand-made
// block with the device's name, its state and the button to the setup wizard; the action rows open
// or undo the choice of gear buttons, and the choice rows write how the device steers. Which rows
// appear depends mostly on `hasWheel` and `hasOwnGears`. One piece of module state, `forgotFor`,
// links the rows: `forgetGears` sets it and the device block clears it when it is shown again.
registerTexts({
  'jogo.pad.title': 'Volante e controle',
  'jogo.pad.none': 'Nenhum conectado',
  'jogo.pad.plug': 'Conecte um volante ou um controle e aperte qualquer botão dele.',
  'jogo.pad.detected': 'Volante detectado. Toque em Configurar e siga os passos: leva meio minuto.',
  'jogo.pad.wheelOk': 'Pronto! Volante, pedais e botões configurados.',
  'jogo.pad.padOk':
    'Pronto! Analógico vira · RT acelera · LT freia · A nitro · B olha para trás · Y faróis · Start pausa.',
  'jogo.pad.config': 'Configurar',
  'jogo.pad.again': 'Configurar de novo',
  'jogo.pad.gear': 'Botões do câmbio',
  'jogo.pad.gearDesc': 'Borboletas, botões ou câmbio H, para trocar de marcha no manual.',
  'jogo.pad.gearPick': 'Escolher botões',
  'jogo.pad.gearForgetLabel': 'Câmbio escolhido por você',
  'jogo.pad.gearForget': 'Esquecer câmbio',
  'jogo.pad.gearForgetDesc': 'Esquecer devolve as marchas aos botões padrão deste controle.',
  'jogo.pad.gearForgotDesc': 'Esquecido. Os botões padrão voltaram a valer.',
  'jogo.pad.gearForgot': '<strong>Câmbio esquecido</strong> · voltou ao padrão do controle',
  'jogo.pad.sens': 'Sensibilidade do analógico',
  'jogo.pad.low': 'Baixa',
  'jogo.pad.medium': 'Média',
  'jogo.pad.high': 'Alta',
  'jogo.pad.lockLabel': 'Giro total do volante',
  'jogo.pad.lock': 'Quanto o seu volante gira de uma ponta à outra.',
  'jogo.pad.lockFound': ' Detectado: {graus}°.',
  'jogo.pad.range': 'Giro usado no jogo',
  'jogo.pad.rangeDesc': 'Quanto girar, de um lado ao outro, para virar tudo. Menos = mais sensível.',
  'jogo.pad.curve': 'Resposta do volante',
  'jogo.pad.curveDesc': 'A suave é mais calma perto do centro.',
  'jogo.pad.linear': 'Direta',
  'jogo.pad.soft': 'Suave',
});

/** The device whose gear buttons were forgotten in this visit: its row stays to say so. */
let forgotFor: string | null = null;

/**
 * Both tests must hold. A wheel for which `isPadReady` is false counts as no wheel here: the wheel
 * rows stay hidden and the analogue sensitivity row shows in their place.
 */
const hasWheel = ({ input: { pad } }: Game): boolean => isPadReady(pad) && pad.state.wheel;
/**
 * False while nothing is connected, whatever was learned for the device before.
 */
const hasOwnGears = ({ input: { pad } }: Game): boolean => pad.state.connected && hasLearnedGear(pad);
/**
 * The button's value is the bare number and its label carries the degree sign: 900 becomes
 * `['900', '900°']`.
 */
const inDegrees = (angles: readonly number[]): Option[] => angles.map((angle) => [String(angle), `${angle}°`]);

/**
 * The order matters: `needsSetup` is asked before `wheel`, so a device that waits for its setup is
 * not reported as done.
 */
function statusOf({ state }: GamepadReader): TextKey {
  if (!state.connected) return 'jogo.pad.plug';
  if (state.needsSetup) return 'jogo.pad.detected';
  return state.wheel ? 'jogo.pad.wheelOk' : 'jogo.pad.padOk';
}

/**
 * The markup holds no texts. `paint` fills them in from the pad's state, so plugging or unplugging
 * a device needs a new paint and not a new mount.
 */
function mountDeviceRow(root: HTMLElement, game: Game): BlockView {
  const { pad } = game.input;
  setHtml(
    root,
    html`<div class="setting">
      <span class="setting-label" id="pad-name" translate="no"></span>
      <div class="acts"><button type="button" class="btn" id="pad-config"></button></div>
      <small id="pad-desc"></small>
    </div>`,
  );
  // Bound after `setHtml`, because the button does not exist before it.
  onClick('pad-config', () => void setUpDevice(game));
  return {
    show() {
      // Ends the "forgotten" message of the last visit. The forget row then shows only if the
      // device has learned gears.
      forgotFor = null;
    },
    paint() {
      // `||` also covers an empty name, which would leave the row without a label.
      setText(elById('pad-name'), pad.state.name || tr('jogo.pad.none'));
      elById('pad-name').classList.toggle('live', isPadReady(pad));
      setText(elById('pad-desc'), tr(statusOf(pad)));
      setText(elById('pad-config'), tr(hasWheel(game) ? 'jogo.pad.again' : 'jogo.pad.config'));
      elById('pad-config').toggleAttribute('disabled', !pad.state.connected);
    },
  };
}

/**
 * The pressed button is shown only while `hasOwnGears` holds, so it can vanish once the gears are
 * cleared. The focus therefore moves to the neighbouring button, without scrolling the list. The
 * id is kept so that the row itself can stay and say what happened.
 */
function forgetGears({ input: { pad }, hud }: Game): void {
  clearGearButtons(pad);
  forgotFor = pad.state.id;
  elById('pad-gear-config').focus({ preventScroll: true });
  showToast(hud, trHtml('jogo.pad.gearForgot'));
}

/** `parse` turns a button's value into the field's. */
function feelRow<Field extends Exclude<keyof PadSettings, 'wheelLocks'>>(
  key: Field,
  parse: (value: string) => PadSettings[Field],
  face: Pick<ChoiceRow, 'id' | 'label' | 'desc' | 'options' | 'shown'>,
): ChoiceRow {
  // `face` is spread last and brings what differs between the rows. The field's name serves both
  // as the row's key and as the place of the value in the pad's settings.
  return {
    kind: 'choice',
    store: 'pad',
    key,
    get: ({ input }) => String(input.pad.settings[key]),
    // The settings object is changed in place, so whoever holds it sees the new value at once;
    // then the whole object is saved.
    set({ input }, value) {
      input.pad.settings[key] = parse(value);
      savePadSettings(input.pad.settings);
    },
    ...face,
  };
}

/**
 * Unlike the rows of `feelRow`, this one reads and writes by the device's id, so two wheels can
 * each have a lock of their own.
 */
const LOCK_ROW: ChoiceRow = {
  kind: 'choice',
  id: 'pad-lock',
  store: 'pad',
  key: 'lock',
  label: 'jogo.pad.lockLabel',
  // Returns finished text. The second part starts with a space of its own, so the two can simply
  // be joined: with a guessed lock of 900 the description ends in " Detectado: 900°."
  desc({ input: { pad } }) {
    const found = tr('jogo.pad.lockFound', { graus: pad.guessedLock });
    return tr('jogo.pad.lock') + (wheelLockGuessed(pad, pad.state.id) ? found : '');
  },
  options: inDegrees(WHEEL_LOCK_ANGLES),
  shown: hasWheel,
  get: ({ input: { pad } }) => String(wheelLock(pad, pad.state.id)),
  set: ({ input: { pad } }, degrees) => setWheelLock(pad, pad.state.id, Number(degrees)),
};

// biome-ignore format: a row reads better with its options on one line
export const PAD_GROUP: Group = {
  id: 'pad-group',
  title: 'jogo.pad.title',
  rows: [
    block('pad-device', mountDeviceRow),
    action(
      { id: 'pad-gear-row', label: 'jogo.pad.gear', desc: 'jogo.pad.gearDesc', shown: () => switchOn('cambio') },
      { id: 'pad-gear-config', label: 'jogo.pad.gearPick', press: (game) => void chooseGearButtons(game) }),
    action(
      { id: 'pad-gear-forget-row', label: 'jogo.pad.gearForgetLabel',
        // After forgetting, `hasOwnGears` is false but `forgotFor` still equals the device's id,
        // so the row stays with the "Esquecido" text and without its button. With another device
        // plugged in the ids differ, and the row goes unless that one has learned gears.
        desc: (game) => (hasOwnGears(game) ? 'jogo.pad.gearForgetDesc' : 'jogo.pad.gearForgotDesc'),
        shown: (game) => switchOn('cambio') && (hasOwnGears(game) || forgotFor === game.input.pad.state.id) },
      { id: 'pad-gear-forget', label: 'jogo.pad.gearForget', shown: hasOwnGears, press: forgetGears }),
    feelRow('sensitivity', Number, {
      id: 'pad-sens', label: 'jogo.pad.sens', shown: (game) => !hasWheel(game),
      options: [['0.7', 'jogo.pad.low'], ['1', 'jogo.pad.medium'], ['1.5', 'jogo.pad.high']] }),
    LOCK_ROW,
    feelRow('wheelRange', (value) => Number(value) as PadSettings['wheelRange'], {
      id: 'pad-range', label: 'jogo.pad.range', desc: 'jogo.pad.rangeDesc', shown: hasWheel,
      options: inDegrees(WHEEL_RANGES) }),
    feelRow('wheelCurve', (value) => (value === 'soft' ? 'soft' : 'linear'), {
      id: 'pad-curve', label: 'jogo.pad.curve', desc: 'jogo.pad.curveDesc', shown: hasWheel,
      options: [['linear', 'jogo.pad.linear'], ['soft', 'jogo.pad.soft']] }),
  ],
};
