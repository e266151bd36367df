/** The sections of the sound tab: a grid of chips for each slot, with the turbo's size and the parts' colours. */
import { cssColor } from '@/base/cssColor';
import { type HtmlValue, html, type Markup, trustedMarkup } from '@/base/dom/html';
import { findById } from '@/cars/cosmetics/colorTable';
import {
  FILTER_BASE_COLORS,
  KIT_SLOT,
  SOUND_KIT_COLORS,
  SOUND_KITS,
  SOUND_KITS_EXTRA,
  type SoundKit,
  soundKitColors,
  soundKitEntry,
  soundKitSlot,
  TURBO_BASE_COLORS,
  turboLevelOf,
} from '@/cars/look/soundKits';
import { p2ItemShown } from '@/cars/owned/itemRelease';
import type { OwnedList } from '@/cars/owned/ownedItems';
import type { EngineKitBits } from '@/cars/upgrades/engineKit';
import { dualPriceHtml } from '@/economy/currency';
import { drawnIcon, icon } from '@/shell/look/icon';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { priceOf } from '@/shop/prices';
import { shopImageUrl } from '@/shop/shopImageUrl';
import { heading } from '../editors/editorControls';
import { kitColorName, kitName, kitShort } from './somTexts';
import { KIT_BIT, KIT_SLOT_PARTS, ORIGINAL } from './soundEdits';

/**
 * Turns the player's saved sound choices into the markup of the sound tab, and changes nothing
 * itself. `somMarkup` makes a section for each slot, puts the exhaust first when there is an
 * engine kit, and draws the sections from that one list as tiles and as bodies. Stock, kit and
 * shop parts all end in `chip`, which writes the ids and data attributes that say what a tap
 * means. `sx` has one character for each place: in `00a30` the third is the turbo's part and the
 * fourth its level. `sxc` is read as a pair of colours, filter first.
 */
export interface SoundSetup {
  readonly sx: string | undefined;
  readonly sxc: string | undefined;
  readonly owned: OwnedList;
  /** Null for a player without the engine kit. */
  readonly kit: EngineKitBits | null;
}

interface Section {
  /**
   * The slot number as text, or `k` for the exhaust, which cannot clash with a number. The tile's
   * `data-sec` and the section's `data-section` both carry it, so the two have to stay equal.
   */
  readonly id: string;
  /** Names its title, its icon and the picture of its original part. */
  readonly word: keyof typeof SOM_NAV_ICONS;
  /**
   * The name of what is fitted, shown on the tile and again in the section's heading.
   */
  readonly value: string;
  readonly body: Markup;
}

/**
 * The order here is the order on the page. `word` is joined into text keys and picture names, so
 * it cannot be renamed on its own. `kitText` is the key of the kit part's line, and with an `N`
 * added that of its name; it is null for the flame, which has no counterpart in `KIT_SLOT_PARTS`.
 */
const SOM_SLOTS = [
  { slot: KIT_SLOT.ecu, word: 'ecu', kitText: 'gar.som.k3Ecu' },
  { slot: KIT_SLOT.filter, word: 'filtro', kitText: 'gar.som.k3Filtro' },
  { slot: KIT_SLOT.turbo, word: 'turbo', kitText: 'gar.som.k3Turbo' },
  { slot: KIT_SLOT.flame, word: 'fogo', kitText: null },
] as const;

/**
 * Indexed by the turbo's level, so it needs one entry for each step of the slider, from 0 to
 * `MAX_TURBO_LEVEL`.
 */
const LEVEL_TEXTS: readonly TextKey[] = ['gar.som.lv0', 'gar.som.lv1', 'gar.som.lv2', 'gar.som.lv3'];

const SOM_NAV_ICONS = {
  escape: '<path d="M2 9h12v6H2m12-7h5v8h-5z"/><ellipse cx="19" cy="12" rx="2.5" ry="4"/>',
  ecu: '<path class="f" d="M6 6h12v12H6z"/><path d="M6 6h12v12H6zm4 4h4v4h-4zM9 3v3m6-3v3M9 18v3m6-3v3M3 9h3m-3 6h3m12-6h3m-3 6h3"/>',
  filtro: '<path class="f" d="M8 4h8l3 13H5z"/><path d="M8 4h8l3 13H5zm2.5 0-1 13m4-13 1 13M8 17v4h8v-4"/>',
  turbo:
    '<circle class="f" cx="11" cy="13" r="7"/><path d="M21 6H11a7 7 0 1 0 6.3 4H21z"/><circle cx="11" cy="13" r="2.6"/>',
  fogo: '<path class="f" d="M12 21c-4 0-3-5 0-8 3 3 4 8 0 8z"/><path d="M12 3c1 4 6 6 6 12a6 6 0 0 1-12 0c0-2 1-4 2-5l1.5 2C11 9 10 6 12 3z"/>',
} as const;

const MAX_TURBO_LEVEL = 3;

const drawing = (paths: string) => drawnIcon(trustedMarkup(paths));
const picture = (id: string) => html`<img src="${shopImageUrl(id)}" alt="" loading="lazy" draggable="false">`;

/** @param paged one section at a time, under a row of tiles */
export function somMarkup(setup: SoundSetup, paged: boolean): Markup {
  const slots = SOM_SLOTS.map((row) => slotSection(setup, row));
  const sections = setup.kit ? [exhaustSection(setup.kit), ...slots] : slots;
  const tiles = sections.map(
    ({ id, word, value }) => html`<button type="button" class="gsel-tile" id="som-to-${id}" data-sec="${id}">
      <span class="gsel-prev">${drawing(SOM_NAV_ICONS[word])}</span><span class="gsel-name">${tr(`gar.som.${word}`)}</span>
      <small class="xs-val">${value}</small></button>`,
  );
  const bodies = sections.map(
    ({ id, word, value, body }) =>
      html`<section class="opt e2-sec" data-section="${id}">${heading(tr(`gar.som.${word}`), value)}${body}</section>`,
  );
  return html`${paged && html`<nav class="gsel" id="som-nav" aria-label="${tr('gar.som.nav')}">${tiles}</nav>`}
    ${bodies}<p class="opt-hint">${tr('gar.som.note')}</p>`;
}

interface Chip {
  readonly id: string;
  /** The data attributes that say what a tap does. */
  readonly does: Markup;
  readonly picture: Markup;
  readonly name: string;
  readonly line: string;
  readonly active: boolean;
  /** The item that it still takes. */
  readonly needs?: string;
  readonly free?: boolean;
  readonly listen?: HtmlValue;
}

/**
 * `needs` decides first: with it the chip is locked and its foot shows the price, even if `active`
 * is set too. Otherwise the foot says equipped, free or owned, in that order. `listen` stands
 * beside the button because HTML allows no button inside another.
 */
function chip({ id, does, picture, name, line, active, needs, free, listen }: Chip): Markup {
  // A label replaces the chip's own content for a screen reader, so a locked part is announced
  // with what a tap does. An owned chip gets none and is read by its content.
  const label = needs && html`aria-label="${tr('gar.som.lockedAria', { name })}"`;
  const owned = tr(active ? 'gar.som.equipped' : free ? 'gar.som.free' : 'gar.som.mine');
  return html`<div class="e2-cell"><button type="button" id="som-${id}" ${does} ${label} aria-pressed="${String(active)}"
    class="tile e2-chip ${active && 'active'} ${needs ? 'locked' : 'is-owned'}">
    <span class="pic">${picture}</span><span class="name">${name}</span><span class="sub">${line}</span>
    <span class="foot">${needs ? lockedStatus(needs) : owned}</span></button>${listen}</div>`;
}

function lockedStatus(item: string): Markup {
  const price = priceOf(item);
  return html`${icon('lock')}
    <span class="e2-price">${price ? dualPriceHtml(price) : tr('gar.som.inShop')}</span>
    <span class="e2-buy">· ${tr('gar.som.buy')}</span>`;
}

/**
 * The id holds the bit and the state it sets: `som-k1-1` switches the kit's turbo on. A slot gets
 * only the chip for "on"; its bit is cleared by picking the original or a shop part, in
 * `pickPart`.
 */
function kitChip(bit: number, on: boolean, face: Pick<Chip, 'picture' | 'name' | 'line' | 'active'>): Markup {
  return chip({ ...face, id: `k${bit}-${Number(on)}`, does: html`data-k3="${bit}" data-on="${Number(on)}"` });
}

/**
 * Both chips write the same bit, so exactly one of them is active. Neither is locked, because
 * `somMarkup` asks for this section only when there is a kit.
 */
function exhaustSection({ v8, fx }: EngineKitBits): Section {
  const stock = { picture: picture('escape-original'), name: tr('gar.som.original'), line: tr('gar.som.escapeNone') };
  const kit = { picture: picture('escape-t333'), name: tr('gar.som.escape333'), line: tr('gar.som.escape333s') };
  const chips = [
    kitChip(KIT_BIT.v8, false, { ...stock, active: !v8 }),
    kitChip(KIT_BIT.v8, true, { ...kit, active: v8 }),
  ];
  const body = html`<div class="e2-grid">${chips}</div>
    <label class="check"><input type="checkbox" id="som-mist" ${fx && html`checked`}><span>${trHtml('gar.som.fx333')}</span></label>`;
  return { id: 'k', word: 'escape', value: (v8 ? kit : stock).name, body };
}

function slotSection(setup: SoundSetup, { slot, word, kitText }: (typeof SOM_SLOTS)[number]): Section {
  const { sx, owned, kit } = setup;
  const fitted = soundKitEntry(slot, soundKitSlot(sx, slot));
  const twin = KIT_SLOT_PARTS.get(slot);
  // False for the flame, which has no twin, and for a player whose `kit` is null.
  const twinOn = twin !== undefined && kit?.[twin] === true;
  const original = chip({
    id: `${slot}-${ORIGINAL}`,
    does: html`data-slot="${slot}" data-code="${ORIGINAL}" data-item=""`,
    picture: twin ? picture(`${word}-original`) : drawing(SOM_NAV_ICONS[word]),
    name: tr('gar.som.original'),
    line: tr(`gar.som.${word}None`),
    active: !fitted && !twinOn,
    free: true,
  });
  // Comes to nothing without the kit, and for the flame, which lacks both `twin` and `kitText`.
  const ofKit =
    kit &&
    twin &&
    kitText &&
    kitChip(KIT_BIT[twin], true, {
      picture: picture(`${word}-t333`),
      name: tr(`${kitText}N`),
      line: tr(kitText),
      active: twinOn,
    });
  // Extra parts must pass `p2ItemShown` with the player's items. The others are listed in any
  // case, and the ones not owned appear as locked chips.
  const listed = SOUND_KITS.filter(
    (part) => part.slot === slot && (!SOUND_KITS_EXTRA.includes(part) || p2ItemShown(part.item, owned)),
  );
  const body = html`<div class="e2-grid">${original}${ofKit}${listed.map((part) => partChip(part, part === fitted, owned))}</div>
    ${slot === KIT_SLOT.turbo && [levelBlock(sx), colorsHtml(setup, 1)]}${slot === KIT_SLOT.filter && colorsHtml(setup, 0)}`;
  const value = fitted ? kitName(fitted) : tr('gar.som.original');
  // The kit's part goes before a shop part in the title, just as it keeps the original from being
  // marked active.
  return { id: String(slot), word, value: twinOn ? '03:33' : value, body };
}

function partChip(part: SoundKit, active: boolean, owned: OwnedList): Markup {
  const { slot, code, item } = part;
  const name = kitName(part);
  const listen =
    slot !== KIT_SLOT.flame &&
    html`<button type="button" class="ico-btn" data-ouvir="${item}" aria-label="${tr('gar.som.listen', { name })}">${icon('sound')}</button>`;
  const does = html`data-slot="${slot}" data-code="${code}" data-item="${item}"`;
  // Names the item only while it is not owned; this alone makes the chip a locked one.
  const needs = owned.includes(item) ? undefined : item;
  return chip({
    id: `${slot}-${code}`,
    does,
    picture: picture(item),
    name,
    line: kitShort(part),
    active,
    needs,
    listen,
  });
}

function levelBlock(sx: string | undefined): Markup {
  // Also true while the engine kit's turbo is on, because `switchKitPart` puts the slot back to
  // the original.
  const off = soundKitSlot(sx, KIT_SLOT.turbo) === ORIGINAL;
  const level = turboLevelOf(sx);
  // The fill is the level's share of the track: level 2 of 3 gives about 66.7%.
  return html`<div class="e2-block ${off && 'off'}">${heading(tr('gar.som.apparent'), tr(LEVEL_TEXTS[level]))}
    <input type="range" id="som-level" min="0" max="${MAX_TURBO_LEVEL}" step="1" value="${level}" ${off && html`disabled`}
      aria-label="${tr('gar.som.apparent')}" style="--fill:${(100 * level) / MAX_TURBO_LEVEL}%">
    <p class="opt-hint">${tr(off ? 'gar.som.apparentOff' : 'gar.som.apparentOn')}</p></div>`;
}

/** The filter (0) shows from the turbo's first level on, the turbo itself (1) from the second. */
function colorsHtml({ sx, sxc }: SoundSetup, index: 0 | 1): Markup {
  // At level 1 the filter's colours open (1 <= 0 fails) while the turbo's stay off (1 <= 1 holds);
  // level 2 opens both.
  const off = turboLevelOf(sx) <= index;
  const key = index === 0 ? 'gar.som.colorFilter' : 'gar.som.colorTurbo';
  const hex =
    index === 0
      ? FILTER_BASE_COLORS[soundKitSlot(sx, KIT_SLOT.filter)]
      : (TURBO_BASE_COLORS[soundKitSlot(sx, KIT_SLOT.turbo)] ?? TURBO_BASE_COLORS.a);
  // Shares its id with the original part's code and takes the colour of the part now fitted, so
  // this swatch changes with the part.
  const stock = { id: ORIGINAL, name: tr('gar.som.stock'), hex };
  const colours = [stock, ...SOUND_KIT_COLORS.map((colour) => ({ ...colour, name: kitColorName(colour) }))];
  // A saved colour that is not in the list counts as the stock one, so a swatch is always marked.
  const chosen = findById(colours, soundKitColors(sxc)[index]) ?? stock;
  const swatches = colours.map(
    ({
      id,
      name,
      hex,
    }) => html`<button type="button" class="swatch ${id === chosen.id && 'active'}" id="som-c${index}-${id}"
      data-cor="${index}" data-c="${id}" style="--c:${cssColor(hex)}" title="${name}" aria-label="${name}"
      aria-pressed="${String(id === chosen.id)}" ${off && html`disabled`}></button>`,
  );
  return html`<div class="e2-block ${off && 'off'}">${heading(tr(key), chosen.name)}<div class="sw-colors">${swatches}</div>
    ${off && html`<p class="opt-hint">${tr(`${key}Off`)}</p>`}</div>`;
}
