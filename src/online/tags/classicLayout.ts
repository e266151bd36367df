/** The layout that shows every name. Those in the way of the road, the camera or a nearer name are dimmed. */
import { clamp } from '@/base/maths';
import { sortItems, type TagItem, type TagLayout } from './TagLayout';

/** Ahead, a name grows with its distance in metres. */
const SCALE = { from: 24, least: 1.2, most: 6 } as const;
/** The last metres before a tag leaves the player's limit. */
const FADE_OUT = 15;
/** Within so many metres, or taller than so many pixels. */
const NEAR = { distance: 40, px: 18 } as const;
const VERY_NEAR = { distance: 6, nameHeights: 1.6 } as const;
/** In shares of half the screen. */
const MIDDLE = { side: 0.22, from: -0.35, to: 0.25 } as const;
const COVERED = 0.4;
/** What is dimmed stays dimmed until it is clearly out of the way. */
const TO_LEAVE = 1.15;

export function layoutClassic(layout: TagLayout, dt: number): void {
  const { items, count, taken, dim } = layout;
  const dims = dt > 0 && dim < 1;
  taken.clear();
  for (let i = 0; i < count; i++) items[i].order = items[i].dist;
  sortItems(layout);
  for (let i = 0; i < count; i++) {
    const item = items[i];
    const { plate } = item;
    item.scale = clamp(-item.z / SCALE.from, SCALE.least, SCALE.most) * layout.size;
    const alpha = alphaOf(layout, item);
    if (dims) plate.dimOn = alpha > 0 && !item.watched && isInTheWay(layout, item);
    plate.applyClassic(item.scale, dims && plate.dimOn ? alpha * dim : alpha, dt);
  }
}

function alphaOf({ mode, far }: TagLayout, { watched, friend, z }: TagItem): number {
  if (mode === 'none') return 0;
  if (watched) return 1;
  return mode === 'friends' && !friend ? 0 : clamp((far - Math.abs(z)) / FADE_OUT, 0, 1);
}

function isInTheWay(layout: TagLayout, item: TagItem): boolean {
  const { view, taken } = layout;
  const { plate, place, scale, dist } = item;
  if (!view.sees(place)) return false;
  const k = plate.dimOn ? TO_LEAVE : 1;
  const centred = view.inCentre(plate.dimOn);
  const height = plate.rowHeight('full') * scale;
  const { next } = taken;
  view.frame(place, plate.classicRowMiddle(scale), plate.nameWidth('full') * scale, height, next);
  const px = height / (view.pixel * view.distance);
  if (dist >= NEAR.distance * k && px <= NEAR.px / k) return false;
  const veryNear = dist < VERY_NEAR.distance * k || px > (VERY_NEAR.nameHeights * view.namePx) / k;
  const central = Math.abs(next.x) < MIDDLE.side * k && next.y > MIDDLE.from * k && next.y < MIDDLE.to * k;
  const covers = taken.isCovered(COVERED / k);
  taken.keep();
  return central || covers || centred || veryNear;
}
