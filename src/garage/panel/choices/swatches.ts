/** The squares of colour: a palette with its free picker, and the groups of colours that are sold, won or themed. */
import { cssColor } from '@/base/cssColor';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { zoneColorName } from '@/cars/cosmetics/colorEntry';
import { type ColorEntry, isCustomColor } from '@/cars/cosmetics/colorTable';
import { COLLECTION_SWATCHES, type EventLook, eventNeon, eventPaint } from '@/cars/cosmetics/eventLooks';
import { eventLookText } from '@/cars/cosmetics/eventLookText';
import { NEONS } from '@/cars/cosmetics/lights';
import { EXCLUSIVE_PAINTS, exclusivePaintStyle, ORIGINAL_PAINT, RAINBOW_PAINT } from '@/cars/cosmetics/paints';
import type { ThemeColor } from '@/cars/cosmetics/themeLines';
import { p2ItemShown } from '@/cars/owned/itemRelease';
import { exclusivePaintOwned, type OwnedList } from '@/cars/owned/ownedItems';
import { currentEvent } from '@/shell/launch/currentEvent';
import { icon } from '@/shell/look/icon';
import { dataText } from '@/shell/text/dataTexts';
import { tr } from '@/shell/text/texts';
import { gemsFor } from '@/shop/prices';

/**
 * Turns colour tables into markup for the garage's colour buttons; it attaches no listeners and
 * keeps no state. The colour builders pass their entries through `swatch`, and choices that need a
 * written name go through `namedSwatches`. What a press means travels in data attributes:
 * `data-value` for a colour that can be picked, `data-how` for one that can only be explained. The
 * titled groups end in `group`, which leaves out the heading when no swatch remains. The wheel
 * below starts and ends on #ff2bd6, so the conic gradient closes without a seam.
 */
export const HUE_WHEEL = 'conic-gradient(#ff2bd6, #ffd23f, #3dff6a, #33ccff, #ff2bd6)';

/** Finishes that one flat tone would misrepresent. */
const FINISHES: Readonly<Record<string, string>> = {
  ...COLLECTION_SWATCHES,
  rgb: HUE_WHEEL,
  chrome: 'linear-gradient(135deg, #15171a, #d8dde4 45%, #2a2d31 60%, #9aa1a8)',
  chrome2: 'linear-gradient(135deg, #8d949c, #fff 45%, #a9b0b8 60%, #e9edf2)',
  chameleon: 'linear-gradient(135deg, #14806e, #3b2a8a 55%, #8a2a6e)',
  [RAINBOW_PAINT.id]: 'linear-gradient(120deg, #ff3d8e, #ffd23f, #3dff6a, #33ccff, #a040ff)',
};

/** The CSS background of a colour. */
export function swatchFill({ id, hex, swatch }: ColorEntry): string {
  // The entry's own `swatch` wins, then a finish listed for its id, then the flat tone. An entry
  // `chrome` without a `swatch` thus gets the metal gradient, whatever its `hex` says.
  return swatch ?? FINISHES[id] ?? cssColor(hex);
}

/** The name of whatever a colour field may hold, in the player's language. */
export function colourName(palette: readonly ColorEntry[], id: string): string {
  // A free colour's id is also the text shown for it, in capitals, so it is settled before any
  // table is searched.
  if (isCustomColor(id)) return tr('garh.custom', { hex: id.toUpperCase() });
  // The palette is compared by identity, so neon callers must pass `NEONS` itself. A filtered copy
  // would be looked up among the event paints.
  const earned = palette === NEONS ? eventNeon(id) : eventPaint(id);
  return earned ? eventLookText(earned, 'n') : dataText(zoneColorName(id, palette));
}

interface Swatch {
  readonly fill: string;
  readonly title: string;
  /**
   * Ignored when `how` is given.
   */
  readonly value?: string;
  /** What unlocks it; a locked one can be tried on. */
  readonly item?: string;
  /** For a colour that can only be won: it is locked, and a press says this. */
  readonly how?: string;
  /**
   * Text drawn on the square itself, such as `ORIG` or `???`.
   */
  readonly mark?: string;
  readonly className?: string;
}

export function swatch({ fill, title, value, item, how, mark, className }: Swatch): Markup {
  // `how` takes the place of `value` and `item`, so a colour that can only be won leaves no id in
  // the button to pick.
  const meaning = how ? html`data-how="${how}"` : html`data-value="${value}" data-item="${item}"`;
  // The square does not show its name, so the title also serves as its accessible label.
  return html`<button type="button" class="swatch ${className} ${how && 'locked'}" ${meaning} style="--c:${fill}"
    title="${title}" aria-label="${title}">${mark}</button>`;
}

export const dot = (fill: string): Markup => html`<i class="dot" style="--c:${fill}"></i>`;

/** Choices that are no colour of their own, such as "like the body". */
export function namedSwatches(
  choices: readonly { value: string; name: string; fill: string; title?: string }[],
): Markup {
  const chips = choices.map(
    ({ value, name, fill, title }) =>
      html`<button type="button" class="chip" data-value="${value}" title="${title}">${dot(fill)}${name}</button>`,
  );
  return html`<div class="sw-base">${chips}</div>`;
}

export function paletteSwatches(palette: readonly ColorEntry[], { withPicker = true } = {}): Markup {
  const colours = palette.map((colour) => {
    const className = colour.id === 'off' ? 'off' : '';
    return swatch({ fill: swatchFill(colour), title: dataText(colour.name), value: colour.id, className });
  });
  // The label wraps the native colour input, so a press anywhere on the plus square opens the
  // browser's own picker.
  const picker = html`<label class="swatch custom" title="${tr('garh.customTip')}">${icon('plus')}
    <input type="color" aria-label="${tr('garh.customAria')}"></label>`;
  return html`<div class="sw-colors">${colours}${withPicker && picker}</div>`;
}

/** Nothing when there are no swatches. */
function group(title: string, note: string, swatches: readonly Markup[], lead?: HtmlValue): HtmlValue {
  // The lead goes too: without special colours, the rainbow chip is not drawn even on a rainbow
  // car.
  if (swatches.length === 0) return null;
  return html`<p class="sw-sub"><b>${title}</b><span>${note}</span></p>${lead}<div class="sw-colors">${swatches}</div>`;
}

export function specialSwatches(colours: readonly ColorEntry[], onRainbowCar = false): HtmlValue {
  const swatches = colours.map((colour) => {
    // The shop or VIP hint is added for owners as well, since this function is not told what the
    // player owns.
    const title = dataText(colour.name) + tr('garh.tipShopOrVip');
    return swatch({ fill: swatchFill(colour), title, value: colour.id, item: colour.item });
  });
  const name = `${RAINBOW_PAINT.name} · ${tr('garh.rbExcl')}`;
  const rainbow = { value: RAINBOW_PAINT.id, name, fill: swatchFill(RAINBOW_PAINT), title: tr('garh.rbTitle') };
  return group(tr('garh.specials'), tr('garh.specialsSub'), swatches, onRainbowCar && namedSwatches([rainbow]));
}

/** Those that the player has won, and those that the running event offers. */
export function eventSwatches(colours: readonly EventLook[], owned: OwnedList): HtmlValue {
  // Undefined while no event runs; then a colour tied to an event is listed only if the player has
  // it.
  const running = currentEvent()?.id;
  const swatches = colours.flatMap((colour) => {
    const has = owned.includes(colour.item);
    // An `excl` colour stays hidden until it is won, even during its own event. Others appear
    // locked while their event runs and vanish afterwards unless won.
    if (!has && (colour.excl || colour.evId !== running)) return [];
    const [name, event, how] = ['n', 'e', 'h'].map((field) => eventLookText(colour, field));
    const fill = swatchFill(colour);
    if (has) return swatch({ fill, title: `${name} · ${event}`, value: colour.id });
    return swatch({ fill, title: `${name} · ${event} · ${how}`, how: `${name}: ${how}` });
  });
  return group(tr('garh.ev'), tr('garh.evSub'), swatches);
}

export function themeSwatches(colours: readonly ThemeColor[], owned: OwnedList): HtmlValue {
  const swatches = colours.flatMap(({ id, item, swatch: fill, name: ownName }) => {
    if (!p2ItemShown(item, owned)) return [];
    const name = dataText(ownName);
    const title = owned.includes(item) ? name : tr('tema.tipLocked', { name, n: gemsFor(item) });
    // Both `value` and `item` are passed even when the colour is locked, so it can be tried on,
    // unlike a locked event colour.
    return swatch({ fill, title, value: id, item });
  });
  return group(tr('tema.group'), tr('tema.groupSub'), swatches);
}

/** The paints of the exclusive cars, after the model's own fixed paint when it has one. */
export function legendSwatches(owned: OwnedList, fixedPaint: string | undefined): HtmlValue {
  // `swatch` is renamed to `fill` because the plain name would hide the `swatch` function called
  // below.
  const swatches = EXCLUSIVE_PAINTS.map(({ id, tier, swatch: fill, ...words }) => {
    const [name, how] = [dataText(words.name), dataText(words.how)];
    if (exclusivePaintOwned(id, owned)) return swatch({ fill, title: tr('garh.legendHas', { name }), value: id });
    // Ownership is tested first, so an owner sees the name. For anyone else a secret paint's title
    // tells only how it is won.
    if (tier === 'secret') return swatch({ fill, title: tr('garh.mystery', { how }), how, mark: '???' });
    return swatch({ fill, title: `${name} · ${how}`, how: `${name} · ${how}` });
  });
  if (fixedPaint) {
    const { name, swatch: fill } = exclusivePaintStyle(fixedPaint);
    const title = tr('garh.sigTitle', { name: dataText(name) });
    // Put in front of the list, with `ORIGINAL_PAINT` as its value instead of the paint's own id.
    swatches.unshift(swatch({ fill, title, value: ORIGINAL_PAINT, mark: 'ORIG' }));
  }
  return group(tr('garh.legend'), tr('garh.legendSub'), swatches);
}
