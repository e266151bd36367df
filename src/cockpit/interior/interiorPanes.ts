/** What the garage offers in each section of the inside of a car. Every option names its field and its value. */
import { cssColor } from '@/base/cssColor';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { fmtAmount, GEM_ICON_HTML } from '@/economy/currency';
import { WHEEL_LOCK_ANGLES } from '@/player/input/pad/padConfig';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { type TextEnd, type TextKey, tr } from '@/shell/text/texts';
import { priceOf } from '@/shop/prices';
import { HORNS, hornOrStd } from '@/sound/cues/horns';
import { CHARMS, charmOrNone } from '../charms/charmCatalogue';
import type { CockpitDirector } from '../director/CockpitDirector';
import { canUse } from '../director/interiorStyle';
import { PLAQUES, plaqueOf } from '../displays/plaqueCatalogue';
import { WHEEL_STYLES } from '../steeringWheel/wheelStyles';
import { wheelId, wheelLock, wheelLockGuessed } from '../view/wheelTurn';
import type { InteriorChoice } from './interiorChoice';
import { type InteriorKey, interiorItemOf } from './interiorItems';
import {
  BELT_COLORS,
  type ColourOption,
  HEADLINER_COLORS,
  INSERT_MATERIALS,
  LEATHER_COLORS,
  LED_COLORS,
  STITCH_COLORS,
  TRIM_MATERIALS,
} from './interiorOptions';
import './interiorTexts';

/** What a pane is drawn from. */
export interface PaneView {
  /**
   * Asked for what may be used, and for the driver's seat and steering wheel settings, which are
   * not part of `style`.
   */
  readonly director: CockpitDirector;
  readonly model: string;
  readonly style: InteriorChoice;
}

/** A field of the choice, or one of the driver's own settings. */
type OptionKey = InteriorKey | 'neck' | 'giro' | 'seatY' | 'seatZ' | 'fov';

/**
 * The value is compared with `===`, so it must have the very type that the choice holds: 0.4 and
 * not '0.4'.
 */
interface Option {
  readonly value: string | number;
  readonly name: string;
  /** A sample of it. */
  readonly picture?: Markup;
}

type Colours = readonly ColourOption[];

// Building blocks

function nameOf(colours: Colours, colour: number): string {
  // A car can hold a colour that no table lists. It is then called by the text for the original,
  // and no swatch is marked as current.
  const known = colours.find(({ hex }) => hex === colour);
  return known ? dataText(known.name) : tr('gar.int.original');
}

/**
 * Frames one setting: its label, the name of what is chosen now, the buttons, and a hint that is
 * left out when there is none.
 */
function group(label: TextKey, current: string, content: HtmlValue, hint?: string): Markup {
  return html`<div class="opt int-opt"><p class="opt-label"><b>${tr(label)}</b><em>${current}</em></p>${content}
    ${hint && html`<p class="opt-hint">${hint}</p>`}</div>`;
}

/** An option's address, by which the panel knows it and the focus finds it again. */
const marks = (key: OptionKey, value: string | number, isCurrent: boolean) =>
  html`id="int-${key}-${value}" data-k="${key}" data-v="${value}" aria-pressed="${String(isCurrent)}"`;

/**
 * Draws no price and no lock, which suits colours because `INTERIOR_ITEMS` has no entry for them.
 * A colour that is to be sold would have to go through `picks` instead.
 */
function swatches(key: InteriorKey, colours: Colours, current: number): Markup {
  const button = ({ hex }: ColourOption) => {
    const name = nameOf(colours, hex);
    // The address holds the colour in decimal: 0xe0102a as a stitch gives the id
    // `int-stitch-14684202`. It leaves here as text, while `LISTED` compares numbers.
    return html`<button type="button" class="swatch ${hex === current && 'active'}" ${marks(key, hex, hex === current)}
      style="--c:${cssColor(hex)}" title="${name}" aria-label="${name}"></button>`;
  };
  return html`<div class="sw-colors">${colours.map(button)}</div>`;
}

/**
 * For options without a price: like `swatches`, it never asks `canUse`, so nothing in such a row
 * is shown as locked.
 */
function seg(key: OptionKey, options: readonly Option[], current: string | number): Markup {
  const button = ({ value, name }: Option) =>
    html`<button type="button" class="${value === current && 'active'}" ${marks(key, value, value === current)}>${name}</button>`;
  return html`<div class="seg int-seg">${options.map(button)}</div>`;
}

/** What an option that has to be bought says of it. */
function tag({ director, model }: PaneView, key: InteriorKey, value: string | number): HtmlValue {
  // The order of these tests matters. A free option says nothing; while the `cockpit` switch is
  // off, a sold one shows the premium note, even to an owner; only after that do ownership and
  // price count.
  const item = interiorItemOf(key, value);
  if (!item) return null;
  if (!switchOn('cockpit')) return html`<small class="int-premium">${tr('gar.int.premium')}</small>`;
  if (canUse(director, model, key, value)) return null;
  // An item without a price in gems still gets its lock, only with no amount beside it.
  const gems = priceOf(item)?.gems;
  return html`<small class="int-price">${icon('lock')}${gems && [GEM_ICON_HTML, fmtAmount(gems)]}</small>`;
}

/** Options that may cost something, each with its price. */
function picks(view: PaneView, key: InteriorKey, options: readonly Option[], current: string | number): Markup {
  const button = ({ value, name, picture }: Option) => {
    // A locked option stays a pressable button with its usual address. The class only changes how
    // it looks, so whoever handles the press has to check again whether the option may be used.
    const isLocked = !canUse(view.director, view.model, key, value);
    const classes = [value === current && 'active', isLocked && 'locked'].filter(Boolean).join(' ');
    return html`<button type="button" class="pick ${classes}" ${marks(key, value, value === current)}
      >${picture}<span>${name}</span>${tag(view, key, value)}</button>`;
  };
  return html`<div class="chip-grid int-picks">${options.map(button)}</div>`;
}

/**
 * Gives an empty string when no option has the current value, so a value must be brought to one of
 * the options before it is looked up here.
 */
const currentName = (options: readonly Option[], current: unknown): string =>
  options.find(({ value }) => value === current)?.name ?? '';

/**
 * On a tie the earlier value stays, because only a smaller distance replaces it: 85 lies 15 from
 * both 70 and 100 and gives 70. The list must not be empty, since `reduce` has no starting value
 * and would throw.
 */
const nearest = (values: readonly number[], wanted: number): number =>
  values.reduce((best, value) => (Math.abs(value - wanted) < Math.abs(best - wanted) ? value : best));

// The sections

function wheelPane(view: PaneView): HtmlValue {
  // An unknown style falls back to the first one. From here on `current.id` is used rather than
  // the saved value, so that heading, marked button and description speak of the same wheel.
  const current = WHEEL_STYLES.find(({ id }) => id === view.style.wheel) ?? WHEEL_STYLES[0];
  const options = WHEEL_STYLES.map(({ id, name }) => ({ value: id, name: dataText(name) }));
  const hint = dataText(current.description);
  return group('gar.int.wheel', currentName(options, current.id), picks(view, 'wheel', options, current.id), hint);
}

function seatsPane(view: PaneView): HtmlValue {
  const { insert, shell } = view.style;
  const materials = INSERT_MATERIALS.map(({ id, name }) => ({ value: id, name: dataText(name) }));
  // These two values are written out in `LISTED.shell` as well; a third one missing there would be
  // dropped when a record is read.
  const shells = [
    { value: 'leather', name: tr('gar.int.leather') },
    { value: 'carbon', name: tr('gar.int.carbon') },
  ];
  return [
    group('gar.int.insert', currentName(materials, insert), picks(view, 'insert', materials, insert)),
    group('gar.int.shell', currentName(shells, shell), picks(view, 'shell', shells, shell), tr('gar.int.shellHint')),
  ];
}

function leatherPane({ style }: PaneView): HtmlValue {
  // The narrow type of `key` leaves only fields that hold a colour, so one value can serve both
  // the name and the swatches.
  const colours = (label: TextKey, key: 'leather' | 'insertColor' | 'headliner', table: Colours, hint?: string) =>
    group(label, nameOf(table, style[key]), swatches(key, table, style[key]), hint);
  return [
    colours('gar.int.leatherColor', 'leather', LEATHER_COLORS, tr('gar.int.leatherHint')),
    colours('gar.int.insertColor', 'insertColor', LEATHER_COLORS, tr('gar.int.insertColorHint')),
    colours('gar.int.headliner', 'headliner', HEADLINER_COLORS),
  ];
}

function stitchPane({ style: { stitch } }: PaneView): HtmlValue {
  return group(
    'gar.int.stitch',
    nameOf(STITCH_COLORS, stitch),
    swatches('stitch', STITCH_COLORS, stitch),
    tr('gar.int.stitchHint'),
  );
}

function trimPane(view: PaneView): HtmlValue {
  // The sample is an empty element that gets its look from a class ending in the id, such as
  // `int-chip-wood`; a new material needs a style for its own class.
  const options = TRIM_MATERIALS.map(({ id, name }) => ({
    value: id,
    name: dataText(name),
    picture: html`<i class="int-chip int-chip-${id}"></i>`,
  }));
  const { trim } = view.style;
  return group('gar.int.trim', currentName(options, trim), picks(view, 'trim', options, trim), tr('gar.int.trimHint'));
}

function ledsPane({ style: { led, ledK } }: PaneView): HtmlValue {
  const strengths = [
    { value: 0, name: tr('gar.int.ledOff') },
    { value: 0.4, name: tr('gar.int.ledLow') },
    { value: 0.75, name: tr('gar.int.ledMid') },
    { value: 1, name: tr('gar.int.ledHigh') },
  ];
  // A saved strength may be any share from 0 to 1, while `currentName` finds only the four listed
  // ones. A strength of 0.6, for example, is below 0.85 and is named as 0.75.
  const level = ledK <= 0.01 ? 0 : ledK < 0.5 ? 0.4 : ledK < 0.85 ? 0.75 : 1;
  return [
    group('gar.int.ambient', nameOf(LED_COLORS, led), swatches('led', LED_COLORS, led)),
    group('gar.int.intensity', currentName(strengths, level), seg('ledK', strengths, nearest([0, 0.4, 0.75, 1], ledK))),
  ];
}

function detailsPane(view: PaneView): HtmlValue {
  // These fields can be absent from a choice. The defaults keep one button marked, and the first
  // belt colour is the one a car comes with.
  const { pedals = 'alu', belt = BELT_COLORS[0].hex, item = 'none' } = view.style;
  const pedalKinds = [
    { value: 'alu', name: tr('gar.int.pedalsAlu') },
    { value: 'black', name: tr('gar.int.pedalsBlack') },
  ];
  // Apart from `none`, the values must be the keys of `INTERIOR_ITEMS.item`, or `tag` finds no
  // price and the object counts as free.
  const items = [
    { value: 'none', name: tr('gar.int.itemNone') },
    { value: 'bag', name: tr('gar.int.itemBag') },
    { value: 'helmet', name: tr('gar.int.itemHelmet') },
    { value: 'toolbox', name: tr('gar.int.itemTools') },
  ];
  // The toolbox has two texts, one on its button and another for the heading, so the heading
  // cannot simply take the button's name.
  const itemName = item === 'toolbox' ? tr('gar.int.itemToolbox') : currentName(items, item);
  return [
    group('gar.int.pedals', currentName(pedalKinds, pedals), seg('pedals', pedalKinds, pedals)),
    group('gar.int.belt', nameOf(BELT_COLORS, belt), swatches('belt', BELT_COLORS, belt)),
    group('gar.int.seatItem', itemName, picks(view, 'item', items, item)),
    switchOn('enfeites') && [charmGroup(view), hornGroup(view)],
    plaqueGroup(view),
  ];
}

function charmGroup(view: PaneView): Markup {
  const current = charmOrNone(view.style.charm);
  // Follows the catalogue, so a new charm appears by itself; without an entry in `INTERIOR_ITEMS`
  // it would be offered as free.
  const options = CHARMS.map(({ id, name }) => ({ value: id, name: dataText(name) }));
  const content = picks(view, 'charm', options, current);
  return group('gar.int.charm', currentName(options, current), content, tr('gar.int.charmHint'));
}

function hornGroup(view: PaneView): Markup {
  const current = hornOrStd(view.style.horn);
  const options = HORNS.map(({ id, name }) => ({ value: id, name: dataText(name) }));
  const content = picks(view, 'horn', options, current);
  return group('gar.int.horn', currentName(options, current), content, tr('gar.int.hornHint'));
}

function plaqueGroup(view: PaneView): Markup {
  // `none` is added by hand because it is not taken from `PLAQUES`. A plaque is named by its own
  // lines, with empty ones skipped: 'A', '' and 'B' give 'A B'.
  const options: Option[] = [
    { value: 'none', name: tr('gar.int.plaqueNone') },
    ...PLAQUES.map(({ id, lines, style, glow }) => ({
      value: id,
      name: lines.filter(Boolean).join(' '),
      picture: html`<i class="int-pl int-pl-${style}" translate="no" ${glow && html`style="--glow:${glow}"`}
        >${lines.map((line) => line && html`<b>${line}</b>`)}</i>`,
    })),
  ];
  // A plaque that the catalogue does not know is shown as `none`, so that one button is still
  // marked.
  const current = plaqueOf(view.style.plaque)?.id ?? 'none';
  const content = picks(view, 'plaque', options, current);
  return group('gar.int.plaque', currentName(options, current), content, tr('gar.int.plaqueHint'));
}

function driverPane({ director }: PaneView): HtmlValue {
  const { pos, neck } = director.seat;
  // Whole percent: an intensity of 0.5 becomes 50. The heading shows that exact figure, while the
  // nearest step, here 35, is the one marked.
  const percent = Math.round(neck.intensity * 100);
  const strengths = [
    { value: 0, name: tr('gar.int.neckOff') },
    { value: 35, name: tr('gar.int.neckLight') },
    { value: 70, name: tr('gar.int.neckMid') },
    { value: 100, name: tr('gar.int.neckStrong') },
  ];
  const marked = nearest([0, 35, 70, 100], percent);
  const motion = percent === 0 ? tr('gar.int.neckOff') : `${percent}%`;
  // `names` serves the heading and `options` the buttons. They differ only for the seat's height,
  // where the buttons are too short for words.
  const steps = (label: TextKey, key: 'seatY' | 'seatZ' | 'fov', options: readonly Option[], names = options) =>
    group(label, currentName(names, pos[key]), seg(key, options, pos[key]));
  // Numbers the texts upwards from `first`: four keys from -1 give -1, 0, 1 and 2. `normal` has to
  // land on 0, so a key put in front of the others needs a lower `first`.
  const named = (first: number, keys: readonly TextEnd<'gar.int.'>[]) =>
    keys.map((key, nth) => ({ value: first + nth, name: tr(`gar.int.${key}`) }));
  const heights = named(-2, ['seatVLow', 'seatLow', 'normal', 'seatHigh', 'seatVHigh']);
  // The sign is written apart from the amount to get a true minus instead of a hyphen: -2 becomes
  // '−2' and 1 becomes '+1', while 0 keeps its word.
  const heightSteps = heights.map(({ value, name }) => ({
    value,
    name: value === 0 ? name : `${value < 0 ? '−' : '+'}${Math.abs(value)}`,
  }));
  return [
    group('gar.int.neck', motion, seg('neck', strengths, marked), neckHint()),
    steps('gar.int.seatY', 'seatY', heightSteps, heights),
    steps('gar.int.seatZ', 'seatZ', named(-1, ['near', 'normal', 'far'])),
    steps('gar.int.fov', 'fov', named(-1, ['fovNarrow', 'normal', 'fovWide', 'fovVWide'])),
    wheelId(director) !== null && lockGroup(director),
  ];
}

const neckHint = (): string => tr('gar.int.neckHint', { setting: tr('acc11y.motion') });

/** How far the player's own steering wheel turns. */
function lockGroup(director: CockpitDirector): Markup {
  // The heading shows this angle even if it is not among `WHEEL_LOCK_ANGLES`; no button is marked
  // then. A guessed angle is followed by a note that says so.
  const lock = wheelLock(director);
  const options = WHEEL_LOCK_ANGLES.map((angle) => ({ value: angle, name: `${angle}°` }));
  const current = `${lock}°${wheelLockGuessed(director) ? ` ${tr('gar.int.lockGuessed')}` : ''}`;
  return group('gar.int.lock', current, seg('giro', options, lock), tr('gar.int.lockHint'));
}

/**
 * `satisfies` checks each pane and still keeps the exact keys, from which `InteriorSection` is
 * made. A pane added here also needs an entry in `INTERIOR_SECTIONS`, which the compiler does not
 * demand.
 */
export const PANES = {
  wheel: wheelPane,
  seats: seatsPane,
  leather: leatherPane,
  stitch: stitchPane,
  trim: trimPane,
  leds: ledsPane,
  details: detailsPane,
  driver: driverPane,
} as const satisfies Record<string, (view: PaneView) => HtmlValue>;

export type InteriorSection = keyof typeof PANES;
