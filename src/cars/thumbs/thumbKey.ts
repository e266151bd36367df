/** How a screen asks for the picture of a look: by a key in its markup. No 3D is needed for that. */
import { LruMap } from '@/base/collections/LruMap';
import { cssColor } from '@/base/cssColor';
import { type HtmlValue, html, type Markup } from '@/base/dom/html';
import { fnv1a } from '@/base/hashes';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { findById, isCustomColor } from '@/cars/cosmetics/colorTable';
import { EXCLUSIVE_PAINTS, PAINTS, SPECIAL_PAINTS } from '@/cars/cosmetics/paints';
import { type CarLook, paintOf } from '@/cars/look/carLook';
import { hasDecalKit } from '@/cars/look/decals';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { switchOn } from '@/shell/launch/launchSwitches';
import { icon } from '@/shell/look/icon';

/** Another number makes every key new. */
const KEY_VERSION = 6;
const LISTED_PAINTS = [...PAINTS, ...SPECIAL_PAINTS, ...EXCLUSIVE_PAINTS];
const UNLISTED_PAINT = '#8a8f96';

/** The looks behind the keys that were given out last. Strangers' cars would otherwise fill it without end. */
const looks = new LruMap<string, CarLook>(500);

export function thumbHash(text: string): string {
  return fnv1a(text).toString(36);
}

/** Takes a look from anywhere, or only some of its fields. */
export function thumbKey(given: unknown): string {
  const look = sanitizeLook(given, lookSwitches());
  const stickers = hasDecalKit(look) ? `|ad${Number(switchOn('adesivos'))}` : '';
  const key = `${look.model}-${thumbHash(`${KEY_VERSION}|${JSON.stringify(look)}${stickers}`)}`;
  if (!looks.get(key)) looks.set(key, look);
  return key;
}

/** For an element's opening tag; `scanThumbs` then fills the element. */
export function thumbAttr(look: unknown): Markup {
  return html`data-thumb="${thumbKey(look)}"`;
}

/** An element of its own for the picture, with the outline of a car until it comes. */
export function thumbHtml(thumb: HtmlValue, className = ''): Markup {
  return html`<span class="thumb ${className}" ${thumb}>${icon('car')}</span>`;
}

export function lookOfThumb(key: string): CarLook | undefined {
  return looks.get(key);
}

function shownPaint(look: CarLook): string {
  return paintOf(look, CAR_SPECS[look.model]?.fixedPaint);
}

/** The colour of a paint that has one plain colour to its name. */
export function listedPaintHex(look: CarLook): number | undefined {
  return findById(LISTED_PAINTS, shownPaint(look))?.hex;
}

/** A colour for the place where the picture will be. */
export function thumbPaintHex(look: CarLook): string {
  const paint = shownPaint(look);
  if (isCustomColor(paint)) return paint;
  const hex = listedPaintHex(look);
  return hex === undefined ? UNLISTED_PAINT : cssColor(hex);
}
