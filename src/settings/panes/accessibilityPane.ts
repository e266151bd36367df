/**
 * The accessibility tab gathers every such option: its own are set here, and those of other tabs get a shortcut.
 * Five of its rows stand in the tabs where a player would look for them.
 */
import { html, setHtml } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import { showToast } from '@/hud/race/Notices';
import { a11yState, resetA11y, setA11y } from '@/shell/a11y/a11yState';
import type { A11ySettings } from '@/shell/settings/preferences';
import { tr } from '@/shell/text/texts';
import {
  action,
  type BlockView,
  type ButtonValue,
  block,
  type ChoiceRow,
  fromButtonValue,
  type KeysOf,
  type Row,
  type SliderRow,
  type Tab,
  toButtonValue,
} from '../rows/rowKinds';
import { settingsJumpButton } from '../settingsJump';
import './accessibilityTexts';

/** Pairs that colour-blind players confuse, to judge a correction by. */
const TEST_COLOURS = {
  red: '#e3262f',
  orange: '#ff8a1c',
  green: '#2fbf4a',
  blue: '#3a74ff',
  purple: '#8b3dff',
  yellow: '#ffd23f',
} as const;

/** `words` names each value's button; `text` the row's label and description, where that is not the field's name. */
function option<Key extends KeysOf<A11ySettings, string | boolean>>(
  key: Key,
  words: Record<ButtonValue<A11ySettings[Key]>, string>,
  text: string = key,
): ChoiceRow {
  // Everything follows from the key: `motion` gets the id `a11y-motion-row` and the texts
  // `acc11y.motion` and `acc11y.motionD`. Shortcuts here and in the graphics tab look rows up by
  // such ids, so a change to the pattern must be made in their targets as well. With `text` given,
  // as for `nitroToggle`, only the label and description move to another name. The buttons stand
  // in the order in which `words` lists them.
  return {
    kind: 'choice',
    id: `a11y-${key}-row`,
    store: 'a11y',
    key,
    radio: true,
    label: `acc11y.${text}`,
    desc: `acc11y.${text}D`,
    options: Object.entries(words).map(([value, word]) => [value, `acc11y.${word}`]),
    get: () => toButtonValue(a11yState[key]),
    // The current value goes along with the pressed one, because a button's value is a string even
    // where the field is a boolean.
    set: (_, value) => setA11y(key, fromButtonValue<A11ySettings[Key]>(value, a11yState[key])),
  };
}

/**
 * The texts are derived from the first two arguments: `glare` with `graficos` gives
 * `acc11y.glare`, `acc11y.glareD` and the button `acc11y.open.graficos`. `target` is a selector
 * for the row to jump to. `desc` is passed where the usual description does not fit: the shortcut
 * to `bigHud` shares its label with the real row, yet says something else below it.
 */
function shortcut(text: string, tab: string, target: string, desc = `${text}D`): Row {
  return action(
    { label: `acc11y.${text}`, desc: `acc11y.${desc}` },
    settingsJumpButton(`acc11y.open.${tab}`, tab, target),
  );
}

/**
 * The keys are the buttons' values and must stay `on` and `off`; the right-hand sides are only
 * names of texts.
 */
const ON_OFF = { on: 'on', off: 'off' };
/**
 * The same two values under other words, for labels that need another form of them.
 */
const ON_OFF_PLURAL = { on: 'onF', off: 'offF' };

/** For the other tabs. */
export const A11Y_ROWS = {
  speedLines: option('speedLines', ON_OFF_PLURAL),
  simpleHud: option('simpleHud', { off: 'show', on: 'hide' }),
  bigHud: option('bigHud', { off: 'normal', on: 'bigger' }),
  nitroToggle: option('nitroToggle', { off: 'hold', on: 'tap' }, 'nitro'),
  vibration: option('vibration', { off: 'offF1', normal: 'normal', alerts: 'withAlerts' }),
  calmNote: action(
    { id: 'cam-calm-note', desc: 'acc11y.calm', shown: () => a11yState.reduceMotion },
    settingsJumpButton('acc11y.calmGo', 'acess', '#a11y-motion-row'),
  ),
} as const;

/**
 * The slider works in whole percent while the setting holds a fraction, so 70 on the slider is
 * stored as 0.7.
 */
const STRENGTH_ROW: SliderRow = {
  kind: 'slider',
  id: 'a11y-strength',
  label: 'acc11y.strength',
  desc: 'acc11y.strengthD',
  range: [0, 100, 10],
  // With no correction chosen there is nothing to strengthen. The stored strength is left as it
  // is.
  disabled: () => a11yState.cvd === 'off',
  // Rounded because a fraction times 100 need not be whole in floating point: 0.29 * 100 gives
  // 28.999999999999996.
  get: () => Math.round(a11yState.cvdStrength * 100),
  set: (_, percent) => setA11y('cvdStrength', percent / 100),
};

/**
 * Returns a `show` and no `paint`, since the samples depend on no setting. They are written anew
 * at each show, with the texts as `tr` gives them then.
 */
function mountSwatches(root: HTMLElement): BlockView {
  // The colour's name is also the name of its text, so a new entry in `TEST_COLOURS` needs an
  // `acc11y` text of the same name.
  const swatch = (name: keyof typeof TEST_COLOURS) =>
    html`<li style="--c:${TEST_COLOURS[name]}">${tr(`acc11y.${name}`)}</li>`;
  const show = (): void =>
    setHtml(
      root,
      html`<ul aria-label="${tr('acc11y.swatches')}">${keysOf(TEST_COLOURS).map(swatch)}</ul>
        <small>${tr('acc11y.colorNote')}</small>`,
    );
  return { show };
}

/**
 * Sets three options at once, in two stores: throttle and steering are ordinary settings and go
 * through the commands, the nitro option belongs to the accessibility state. The former values are
 * not kept here, so pressing the button again does not bring them back.
 */
function playOneHanded({ commands, hud }: Game): void {
  commands.applySetting('accel', 'auto');
  commands.applySetting('steer', 'drag');
  // The same as the "tap" button of the `nitroToggle` row, whose value is `on`.
  setA11y('nitroToggle', true);
  showToast(hud, tr('acc11y.oneHandDone'));
}

/**
 * The rows in `A11Y_ROWS` edit the same state although they stand in other tabs, so a reset
 * concerns more than what this tab shows.
 */
function resetTab({ hud }: Game): void {
  resetA11y();
  showToast(hud, tr('acc11y.resetDone'));
}

// biome-ignore format: one row to a line
export const A11Y_TAB: Tab = {
  id: 'acess',
  label: 'acc11y.tab',
  left: [
    { rows: [action({ desc: 'acc11y.intro' })] },
    { title: 'acc11y.lights', rows: [
      option('photo', ON_OFF),
      shortcut('glare', 'graficos', '[data-setting="lightFx"]'),
    ] },
    { title: 'acc11y.colors', rows: [
      option('cvd', { off: 'off', protan: 'protan', deutan: 'deutan', tritan: 'tritan' }),
      STRENGTH_ROW,
      block('a11y-swatches', mountSwatches),
    ] },
    { title: 'acc11y.motionT', rows: [
      option('motion', { auto: 'auto', on: 'on', off: 'off' }),
      shortcut('calmCam', 'camera', '#cam-speedfx'),
    ] },
  ],
  right: [
    { title: 'acc11y.vision', rows: [
      option('textSize', { normal: 'normal', large: 'large', xlarge: 'xlarge' }),
      option('contrast', ON_OFF),
      shortcut('bigHud', 'hud', '#a11y-bigHud-row', 'bigHudL'),
      shortcut('clean', 'hud', '#hud-profile'),
    ] },
    { title: 'acc11y.hearing', rows: [
      option('captions', ON_OFF_PLURAL),
      option('mono', ON_OFF),
      shortcut('vibAlerts', 'controles', '#a11y-vibration-row'),
      shortcut('detector', 'hud', '[data-setting="detector"]'),
    ] },
    { title: 'acc11y.controls', rows: [
      action({ desc: 'acc11y.oneHandNote' }, { id: 'a11y-onehand', label: 'acc11y.oneHand', press: playOneHanded }),
      shortcut('assist', 'controles', '[data-setting="accel"]', 'inDriving'),
      shortcut('btnSize', 'controles', '[data-setting="hudSize"]'),
      shortcut('steer', 'controles', '#steer-feel'),
    ] },
    { rows: [action({ desc: 'acc11y.resetNote' }, { id: 'a11y-reset', label: 'acc11y.reset', press: resetTab })] },
  ],
};
