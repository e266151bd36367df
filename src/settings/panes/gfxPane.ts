/** The graphics tab: the five tiers, and every option that a tier sets, each with what it costs. */
import { isOneOf } from '@/base/fields';
import type { Game } from '@/core/Game';
import {
  batterySaver,
  gfxAutoAdj,
  gfxMicro,
  gfxNow,
  gfxOverridden,
  gfxTier,
  gfxUltra,
  lobbyFps,
  microMode,
  mpLiteMode,
  mpLiteOn,
  ritmoOn,
  setAutoAdj,
  setBatterySaver,
  setGfxOption,
  setGfxUltra,
  setLobbyFps,
  setMicro,
  setMpLite,
  setRitmo,
  ultraAllowed,
} from '@/render/quality/gfxOptions';
import { type GfxKey, gfxPreset, isGfxValueAllowed, ULTRA_LEVELS } from '@/render/quality/gfxPresets';
import { QUALITY_TIERS } from '@/shell/gpuTier';
import { eventVisualsShown, setEventVisualsShown } from '@/shell/launch/currentEvent';
import { action, type ChoiceRow, fold, type Group, type Option, toButtonValue } from '../rows/rowKinds';
import { settingsJumpButton } from '../settingsJump';
import './gfxTexts';

/**
 * Turns the graphics state into rows, through a few builders that fill in the shared parts:
 * `preference` for a plain switch, `byDevice` for one with an automatic mode, `option` for a value
 * that a tier sets. `Place` says which list of `GFX_OPTION_ROWS` a row is in; the main and detail
 * lists go into `PERFORMANCE_GROUP`, the camera list is only exported. The rows keep no values
 * themselves: they ask the quality module each time, so a new tier shows in all of them at the
 * next paint.
 */
type Place = 'main' | 'details' | 'camera';

/**
 * Whether the highest level is open to this device. It decides on the button for that level, on
 * the values `option` lets through and on the wording of two descriptions.
 */
const ultraCapable = (): boolean => ultraAllowed('extreme');

/** A button that is called by a word; a bare text is both its value and its word. */
const worded = (...options: (string | [value: string, word: string])[]): Option[] =>
  options.map((option) =>
    typeof option === 'string' ? [option, `gfxp.o.${option}`] : [option[0], `gfxp.o.${option[1]}`],
  );
/**
 * The label is ready to show and no text name: `numbered('x', 8, 4, 2)` starts with `['8', '8x']`.
 */
const numbered = (unit: string, ...values: number[]): Option[] => values.map((n) => [String(n), `${n}${unit}`]);

const ON_OFF = worded('on', 'off');
/**
 * The unlimited choice is stored as `'0'`, before `'60'` and `'30'`.
 */
const FPS_CAPS = [...worded(['0', 'nolimit']), ...numbered('', 60, 30)];
/**
 * The middle value is stored as `low` but borrows the word of `lite`.
 */
const AMOUNTS = worded('full', ['low', 'lite'], 'off');
/**
 * Spread into rows that the battery saver overrules: they are locked while it is on, and a note
 * says why.
 */
const HELD_BY_BATTERY: Partial<ChoiceRow> = { disabled: batterySaver, note: () => (batterySaver() ? 'gfxp.dep' : '') };

/**
 * `own` is spread last, so a row can replace the description derived from its key, as `scale`
 * does.
 */
function row(key: string, own: Pick<ChoiceRow, 'options' | 'get' | 'set'> & Partial<ChoiceRow>): ChoiceRow {
  return { kind: 'choice', store: 'gfx', key, label: `gfxp.${key}.l`, desc: `gfxp.${key}.d`, ...own };
}

function preference(key: string, isOn: () => boolean, set: (on: boolean) => void, cost?: 0): ChoiceRow {
  return row(key, { cost, options: ON_OFF, get: () => toButtonValue(isOn()), set: (_, value) => set(value === 'on') });
}

/** On, off, or as the game finds right for this device, which the row then tells. */
function byDevice(key: string, mode: () => string, isOn: () => boolean, set: (mode: string) => void): ChoiceRow {
  return row(key, {
    cost: 0,
    options: worded('auto', 'on', 'off'),
    // Only the automatic mode needs telling what it came to; with a fixed choice the pressed
    // button already says it.
    note: () => (mode() === 'auto' ? (isOn() ? 'gfxp.nowOn' : 'gfxp.nowOff') : ''),
    get: mode,
    set: (_, value) => set(value),
  });
}

/** Values that this device cannot have get no button, and a row that is left with no choice is not shown. */
function option(key: GfxKey, cost: 1 | 2 | 3, options: readonly Option[], more: Partial<ChoiceRow> = {}): ChoiceRow {
  // Worked out at each call, so the buttons follow what the device is allowed at that moment.
  const allowed = (value: string): boolean => isGfxValueAllowed(key, value, ultraCapable());
  return row(key, {
    cost,
    options: options.map(([value, label]) => [value, label, () => allowed(value)]),
    // Counts the values that remain: if only "off" is allowed, one is left and the row is hidden.
    shown: () => options.filter(([value]) => allowed(value)).length > 1,
    get: () => gfxNow[key],
    set: (_, value) => setGfxOption(key, value),
    ...more,
  });
}

export const GFX_OPTION_ROWS: Readonly<Record<Place, readonly ChoiceRow[]>> = {
  main: [
    preference('battery', batterySaver, setBatterySaver, 0),
    preference('autoadj', gfxAutoAdj, setAutoAdj),
    byDevice('micro', microMode, gfxMicro, setMicro),
    byDevice('mplite', mpLiteMode, mpLiteOn, setMpLite),
    option('scale', 3, numbered('%', 200, 150, 100, 85, 75, 65, 50), {
      ...HELD_BY_BATTERY,
      desc: () => (ultraCapable() ? 'gfxp.scale.du' : 'gfxp.scale.d'),
    }),
    option('fps', 3, FPS_CAPS, HELD_BY_BATTERY),
    row('lobbyfps', {
      ...HELD_BY_BATTERY,
      cost: 0,
      options: FPS_CAPS,
      get: lobbyFps,
      set: (_, cap) => setLobbyFps(cap),
    }),
    preference('ritmo', ritmoOn, setRitmo),
    option('aa', 3, [...numbered('x', 8, 4, 2), ...worded(['0', 'off'])]),
    preference('evvis', eventVisualsShown, setEventVisualsShown),
  ],
  details: [
    option('bloom', 2, worded(['hq', 'max'], ['on', 'normal'], 'lite', 'off')),
    option('ssr', 2, worded(['hq', 'max'], 'on', 'off')),
    option('cine', 1, ON_OFF),
    option('lights', 2, ON_OFF),
    option('view', 2, worded('far', 'mid', 'near')),
    option('scenery', 2, worded('full', ['low', 'simple'])),
    option('cars', 2, worded('high', 'mid', 'low')),
    option('reflect', 1, ON_OFF),
    option('smoke', 1, AMOUNTS),
    option('event', 2, AMOUNTS),
    option('anim', 1, ON_OFF),
  ],
  camera: [option('mblur', 1, ON_OFF), option('grade', 2, ON_OFF)],
};

/** Both levels above "Alto" stand on the high tier. A press on the level in force only drops what was set by hand. */
function pickTier({ commands }: Game, tier: string): void {
  if (isOneOf(tier, QUALITY_TIERS)) commands.applySetting('quality', tier);
  if (!isOneOf(tier, ULTRA_LEVELS)) return;
  // Skipped for the level already in force, so the quality setting is not applied again. Changing
  // from `ultra` to `extreme` does go through here, and the level is set after the tier it stands
  // on.
  if (tier !== gfxUltra()) commands.applySetting('quality', 'high');
  setGfxUltra(tier);
}

export const QUALITY_ROW: ChoiceRow = {
  kind: 'choice',
  store: 'setting',
  key: 'quality',
  label: 'qpre.q',
  tag: () => (gfxOverridden() ? 'gfxp.custom' : ''),
  desc: () => (ultraCapable() ? 'qpre.qDpc' : 'qpre.qD'),
  options: [
    ['extreme', 'gfxp.extreme', ultraCapable],
    ['ultra', 'gfxp.ultra'],
    ['high', 'gq.q.high'],
    ['medium', 'gq.q.medium'],
    ['low', 'gq.q.low'],
  ],
  // While a level above "Alto" is on, the quality setting itself says `high`; returning it would
  // light the wrong button.
  get: ({ settings }) => (gfxUltra() === 'off' ? settings.quality : gfxUltra()),
  set: pickTier,
};

const isBalanced = (): boolean => gfxNow.aa === '0';
/**
 * Hidden on the low tier, and where the preset already has `aa` at `'0'` and nobody has changed
 * that. With a preset of `'4'` and a current `'0'` the row stays, its button locked and reading as
 * in use. With a preset of `'0'` and a current `'4'` it is offered again.
 */
const offersBalance = (): boolean =>
  gfxTier() !== 'low' && !(isBalanced() && gfxPreset(gfxTier(), gfxUltra()).aa === '0');

/**
 * The reset button sets the level that is already in force, which is how values chosen by hand are
 * dropped; `pickTier` relies on the same call.
 */
export const PERFORMANCE_GROUP: Group = {
  title: 'gfxp.perfH',
  rows: [
    action(
      { desc: 'gfxp.intro' },
      { id: 'gfx-reset', label: 'gfxp.reset', shown: gfxOverridden, press: () => setGfxUltra(gfxUltra()) },
    ),
    action(
      { label: 'gfxp.balL', desc: 'gfxp.balD', cost: 0, shown: offersBalance },
      {
        id: 'gfx-balance',
        label: () => (isBalanced() ? 'gfxp.balOn' : 'gfxp.balUse'),
        disabled: isBalanced,
        // Changes only this one option, so the tier stays as it is. The way back is the `aa` row
        // or the reset button.
        press: () => setGfxOption('aa', '0'),
      },
    ),
    ...GFX_OPTION_ROWS.main,
    fold('gfxp.more', GFX_OPTION_ROWS.details),
    action(
      { label: 'gfxp.linkL', desc: 'gfxp.linkD' },
      settingsJumpButton('gfxp.jCam', 'camera', '#cam-speedfx'),
      settingsJumpButton('gfxp.jA11y', 'acess', '#a11y-photo-row'),
    ),
  ],
};
