/**
 * Icons that were rendered ahead from the game's own shapes, by `scripts/pictures/renderItems.ts`. One that fails to
 * load gives its place to the drawing of its kind, so that no list shows a broken picture.
 */
import { html, type Markup } from '@/base/dom/html';
import { once } from '@/base/loading/once';
import { RIM_SIZES, RIM_STYLES } from '@/cars/cosmetics/wheels';
import { PART_SLOTS } from '@/cars/parts/partSlots';
import { BUILD_TAG } from '@/shell/buildSettings';
import './icon3d.lazy.css';

type IconDrawer = (a: string, b: string) => Markup;

/** The stock rim is another one on every car, and has a word in place of a picture. The Y spokes come only as stock. */
const PICTURED_RIMS = [...RIM_STYLES.map(({ id }) => id).filter((id) => id !== 'stock'), 'yspoke'];

/** The kinds of things that can be won. */
const PICTURED_ITEMS = ['charm', 'gold', 'horn', 'laser', 'neon', 'paint', 'paintrgb', 'plate', 'rim', 'trail'];

export const ICON3D_IDS: ReadonlySet<string> = new Set([
  ...PICTURED_ITEMS.map((kind) => `item-${kind}`),
  ...PICTURED_RIMS.map((id) => `rim-${id}`),
  ...RIM_SIZES.map(({ id }) => `rimsize-${id}`),
  ...PART_SLOTS.flatMap(({ key, options }) => options.map(({ id }) => `part-${key}-${id}`)),
]);

const fallbacks = new Map<string, IconDrawer>();

export function registerIconFallback(kind: string, draw: IconDrawer): void {
  fallbacks.set(kind, draw);
}

function replaceBroken({ target }: Event): void {
  if (!(target instanceof HTMLImageElement)) return;
  const [kind, a = '', b = ''] = target.dataset.ico3d?.split('|') ?? [];
  const draw = fallbacks.get(kind);
  if (draw) target.outerHTML = draw(a, b).toString();
}

/** Load errors do not bubble. */
const watchErrors = once(() => document.addEventListener('error', replaceBroken, true));

/** Null when the game has no such picture. `a` and `b` go to the drawer of `kind` if the picture fails. */
export function icon3dImg(id: string, classes: string, kind: string, a: string, b = ''): Markup | null {
  if (!ICON3D_IDS.has(id)) return null;
  watchErrors();
  const address = (density: string) => `./ico3d/${id}${density}.webp?v=${BUILD_TAG}`;
  return html`<img class="${classes} ico3d" src="${address('')}" srcset="${address('')} 1x, ${address('@2x')} 2x" alt=""
    aria-hidden="true" loading="lazy" decoding="async" draggable="false" data-ico3d="${kind}|${a}|${b}">`;
}
