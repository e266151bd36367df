/** A line icon for every kind of item: what stands where an item has no picture. */
import { cssColor } from '@/base/cssColor';
import { html, type Markup } from '@/base/dom/html';
import { keysOf } from '@/base/fields';
import { findById } from '@/cars/cosmetics/colorTable';
import { NITRO_COLORS } from '@/render/exhaust/nitroColors';
import { circle } from '@/shell/look/icon';
import './itemPictures.lazy.css';

/**
 * The flat side of the lamp is at x 11, which leaves x 15 to 22 free for the two beams that the
 * laser icon adds.
 */
const HEADLIGHT = 'M11 6C6 6 3 8.5 3 12s3 6 8 6z';

/** Path data on a grid of 24. */
export const ITEM_KIND_ICONS = {
  car: `M4.5 16H2v-4l3-1 3-4h7l3.5 4 3.5 1v4h-2.5M9.5 16h5M5 11h13.5${circle(7, 16, 2.5)}${circle(17, 16, 2.5)}`,
  rim: `${circle(12, 12, 9)}${circle(12, 12, 2.5)}M12 3v6.5M12 14.5V21M3 12h6.5M14.5 12H21`,
  wing: 'M2 6v5M22 6v5M2 8.5h20M8 8.5V17M16 8.5V17M5 17h14',
  bumper: 'M2 8h20v6l-2 3H4l-2-3zM6 12.5h4M14 12.5h4',
  exhaust: 'M2 12a4.5 3.5 0 1 0 9 0a4.5 3.5 0 1 0-9 0M13 12a4.5 3.5 0 1 0 9 0a4.5 3.5 0 1 0-9 0',
  mirror: 'M10 6h7a4 4 0 0 1 0 8h-7a3 3 0 0 1-3-3V9a3 3 0 0 1 3-3zM10 14l-2 4H3v-5',
  paint: 'M12 3s7 7.5 7 11.5a7 6.5 0 0 1-14 0C5 10.5 12 3 12 3z',
  neon: 'M3 15h18M6 19h12M12 5v5M5.5 7l2 3.5M18.5 7l-2 3.5',
  trail: 'M2 9c3-4 6 3 10 0s7 2 10-1M2 16c3-4 6 3 10 0s7 2 10-1',
  plate: 'M4 7h16a2 2 0 0 1 2 2v6a2 2 0 0 1-2 2H4a2 2 0 0 1-2-2V9a2 2 0 0 1 2-2zM6 12h12',
  hood: 'M7 5h10l4 10H3zM6 15v4M18 15v4',
  skirt: 'M2 9h20M4 13h16l-1.5 4h-13z',
  interior: 'M6 2h4v3H6zM6 8h4l1.5 7H19v4H7.5zM10 19v3M17 19v3',
  item: 'M12 2l9 5v10l-9 5-9-5V7zM3 7l9 5 9-5M12 12v10',
  nitro: 'M2 8h4l3 2.5v3L6 16H2M12 12c1-4 5-3 10 0-5 3-9 4-10 0z',
  ecu: 'M5 5h14v14H5zM9 2v3M15 2v3M9 19v3M15 19v3M2 9h3M2 15h3M19 9h3M19 15h3M13 8.5L10 12h4l-3 3.5',
  filtro: 'M8.5 3h7L19 16H5zM11 3l-1.5 13M13 3l1.5 13M9 16v5h6v-5',
  turbo: `M11 5a8 8 0 1 0 7.5 5H22V5z${circle(11, 13, 3)}`,
  acc: `M3 17h12M9 17l6-9M14 3h7v5h-7z${circle(5.5, 20, 1.5)}${circle(12.5, 20, 1.5)}`,
  laser: `${HEADLIGHT}M15 9.5h7M15 14.5h7`,
  tow: 'M8 3h8v5H8zM10 8l-2 9a4 4 0 0 0 8 0l-2-9',
  fogo: 'M12 2c1 5 7 7 7 13a7 7 0 0 1-14 0c0-2.5 1-4 2.5-5.5C8 11 9 12 10 12c-1-4 0-7 2-10z',
  'perso-fitax': `${circle(12, 12, 8)}M4 4l16 16M20 4L4 20`,
  'perso-escada': 'M2 5h20M2 11h20M7 5v6M12 5v6M17 5v6M6 14v3M18 14v3M2 20c3-4 17-4 20 0',
  'perso-camber': 'M11 3l6 1.5L13 18l-6-1.5zM3 21h18',
} as const;

/**
 * Taken from the table's keys, so an icon added there is a kind at once. Unless it also gets an
 * entry in one of the two lists below, only an id equal to its name finds it.
 */
type ItemKind = keyof typeof ITEM_KIND_ICONS;

/** How the picture ids of each kind begin. */
const ID_STARTS: Partial<Record<ItemKind, RegExp>> = {
  rim: /^rims?-/,
  wing: /^wings?-/,
  bumper: /^bumpers?-/,
  exhaust: /^exhausts?-/,
  mirror: /^mirror/,
  paint: /^(paint|pack)-/,
  neon: /^neon/,
  trail: /^trails?-/,
  plate: /^plate/,
  hood: /^hood/,
  skirt: /^skirt/,
  interior: /^int-/,
  car: /^(cars?|x)-/,
  acc: /^(acc|gct)-/,
};
/**
 * Their ids begin with the kind's own name and a hyphen: `nitro-gold` is a nitro. The `perso-`
 * kinds are in neither list, because their names are already whole picture ids.
 */
const NAMED_BY_ID: readonly ItemKind[] = ['nitro', 'laser', 'ecu', 'filtro', 'turbo', 'fogo', 'tow'];

/**
 * These are compared as whole ids before any colour is looked up. `laser-rgb` could get no tint
 * otherwise, since the lookup reads only ids that start with `nitro-`.
 */
const RAINBOW_IDS = ['nitro-rgb', 'laser-rgb'];
const RAINBOW_PINK = 0xff6ad5;

/**
 * An id belongs to a kind by being its name, by the kind's pattern, or by the name and a hyphen.
 * So `x-kaze` is a car and `pack-1` a paint, while an empty or unknown id ends as the plain
 * `item`.
 */
export function itemKindOf(pictureId: string): ItemKind {
  const isOfKind = (kind: ItemKind) =>
    pictureId === kind ||
    ID_STARTS[kind]?.test(pictureId) ||
    (NAMED_BY_ID.includes(kind) && pictureId.startsWith(`${kind}-`));
  // No two of the tests accept the same id, so the order of the table does not matter. A new
  // pattern that overlaps another would make the first kind in the table win.
  return keysOf(ITEM_KIND_ICONS).find(isOfKind) ?? 'item';
}

/**
 * For `nitro-gold` the id looked up is `gold`. Undefined means that the icon gets no colour of its
 * own, and itemIconHtml then writes no style attribute.
 */
function tintOf(pictureId: string): number | undefined {
  if (RAINBOW_IDS.includes(pictureId)) return RAINBOW_PINK;
  return findById(NITRO_COLORS, pictureId.match(/^nitro-(.+)/)?.[1])?.hex;
}

/** The icon of the item's kind, on a panel that fills its container. */
export function itemIconHtml(pictureId: string): Markup {
  const kind = itemKindOf(pictureId);
  const tint = tintOf(pictureId);
  return html`<span class="item-pic-fb" data-k="${kind}" aria-hidden="true" ${tint && html`style="color:${cssColor(tint)}"`}
    ><svg viewBox="0 0 24 24"><path d="${ITEM_KIND_ICONS[kind]}"/></svg></span>`;
}
