/** What stands in for an item's missing picture: a car that wears the item, and the icon of its kind meanwhile. */
import { html, type Markup } from '@/base/dom/html';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { TOW_COLORS, towCode } from '@/cars/look/accessoryCodes';
import type { CarLook } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { STRIPE_TYPES, stripeCode, stripeDefaults } from '@/cars/look/stripes';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import { thumbAttr } from '@/cars/thumbs/thumbKey';
import { itemIconHtml } from './itemKindIcons';

type Fields = Partial<CarLook>;

/**
 * The car that wears the item. Its fields are the lowest layer of the look, so an item may replace
 * them: `perso:escada` brings its own model.
 */
const SHOT_CAR = { model: 'kaze', paint: 'silver', stance: 'low' } as const;
/** An item string, or the id of its picture. */
const ITEM_KEY = /^([a-z0-9]+)[:-](.+)$/;
/**
 * It is not tied to the start, because an image's `src` reads as a full address.
 * `/shop/paint-red.webp` gives `paint-red`.
 */
const PICTURE_ID = /\/shop\/(.+?)\.webp/;

const COLOUR_FIELDS = new Map([
  ['paint', 'paint'],
  ['neon', 'neon'],
  ['wcol', 'wheels'],
  ['laser', 'laser'],
]);
const EXTRAS = new Map<string, Fields>([
  ['perso:fitax', { fx: 'ya' }],
  ['perso:escada', { model: 'unico', esc: 1 }],
  ['perso:camber', { cb: 8 }],
]);

/**
 * The item string is put together again with a colon, so `tow-red` and `tow:red` are looked up
 * alike. For a colour kind the id goes into the field unchecked; itemShotLook passes the result
 * through sanitizeLook.
 */
function fieldsWearing(kind: string, id: string): Fields | undefined {
  const item = `${kind}:${id}`;
  const field = COLOUR_FIELDS.get(kind);
  if (field) return { [field]: id };
  const strap = TOW_COLORS.find((colour) => colour.item === item);
  if (strap) return { ts: towCode({ where: 'a', side: 'b', color: strap.code }) };
  const stripe = STRIPE_TYPES.find((type) => type.item === item);
  return stripe ? { fa1: stripeCode(stripeDefaults(stripe.code)) } : EXTRAS.get(item);
}

/** Null for an item that no car shows. */
export function itemShotLook(key: string, base: Fields = {}): CarLook | null {
  const [, kind = '', id = ''] = key.match(ITEM_KEY) ?? [];
  const worn = fieldsWearing(kind, id);
  if (!worn) return null;
  const look = { ...SHOT_CAR, ...base, ...worn };
  // The base or the item may have named a model that is not in the catalogue. Asking for an own
  // key keeps inherited names such as `constructor` from counting as cars.
  if (!Object.hasOwn(CAR_SPECS, look.model)) look.model = SHOT_CAR.model;
  return sanitizeLook(look, lookSwitches());
}

export function carModelOf(key: string): string | null {
  const [, kind, model] = key.match(ITEM_KEY) ?? [];
  return (kind === 'car' || kind === 'x') && Object.hasOwn(CAR_SPECS, model) ? model : null;
}

/**
 * The model must be a key of CAR_SPECS, or reading its signature throws. carModelOf answers only
 * such models.
 */
export function carThumbAttr(model: string): Markup {
  return thumbAttr({ model, ...CAR_SPECS[model].signature });
}

export function fixBrokenShopImg(image: HTMLImageElement): void {
  // Read before the image is replaced, for afterwards it has no parent. An image that is already
  // out of the page is left alone.
  const place = image.parentElement;
  if (!place) return;
  const id = image.src.match(PICTURE_ID)?.[1] ?? '';
  const model = carModelOf(id);
  const look = itemShotLook(id);
  // A car item is pictured by the car itself, any other by the car that wears it. When neither
  // exists the icon stays alone, and there is nothing to scan for.
  const thumb = model ? carThumbAttr(model) : look && thumbAttr(look);
  image.outerHTML = html`<span class="item-pic-wrap" ${thumb}>${itemIconHtml(id)}</span>`.toString();
  if (thumb) scanThumbs(place);
}
