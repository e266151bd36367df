/**
 * The layout for players who want to see the road: a few names show, of whoever is near, a friend or newly come, and
 * none over another. Every other player is a small mark.
 */
import type { Vector3 } from 'three';
import { clamp } from '@/base/maths';
import { cleanBottom, NAME_ROW } from './NameTag';
import { sortItems, type TagItem, type TagLayout } from './TagLayout';
import type { TagView } from './TagView';

/** In metres. Within `full` a name has all its tags; friends and newcomers have theirs up to `name`, paler from `fade`. */
const BANDS = {
  all: { full: 18, near: 45, name: 115, fade: 85, most: 5, strangers: true },
  near: { full: 14, near: 28, name: 55, fade: 40, most: 3, strangers: true },
  friends: { full: 20, near: 0, name: 115, fade: 85, most: 8, strangers: false },
} as const;
type Bands = (typeof BANDS)[keyof typeof BANDS];

/** What was near stays near a little longer. */
const NEAR_TO_LEAVE = 1.08;
/** Who chooses first, in metres that a car counts as nearer. */
const RANK = { watched: 1e6, friend: 1000, adjacent: 400 } as const;
/** In seconds: after which absence a car is new, and for how long. */
const ARRIVAL = { goneFor: 3, newFor: 2, fade: 0.5 } as const;
const ALPHA = { centred: 0.3, farthest: 0.25, least: 0.02, mark: 0.9, centredMark: 0.75 } as const;

const SCALE = { from: 22, power: 0.55, most: 3, uprightBelow: 0.8, upright: 1.25 } as const;
/** The height over the road at which a tag's size is judged, and from how far at least. */
const JUDGED = { height: 2.3, distance: 0.5 } as const;
/** How far a name makes way upwards, in heights of its own. */
const LIFT = 1.1;
/** A name that gave way needs a little more room to come back. */
const SQUEEZED_SLACK = 0.02;

export function layoutClean(layout: TagLayout, mode: keyof typeof BANDS, dt: number): void {
  const { items, count, taken } = layout;
  const bands = BANDS[mode];
  layout.clock += dt;
  taken.clear();
  for (let i = 0; i < count; i++) items[i].order = rankOf(items[i]);
  sortItems(layout);
  let names = 0;
  for (let i = 0; i < count; i++) {
    const item = items[i];
    if (!isInPicture(layout, item)) item.plate.hide();
    else if (showName(layout, item, bands, names < bands.most, dt)) names++;
    else if (item.human) showMark(layout, item, dt);
    else item.plate.hide();
  }
}

function rankOf({ dist, watched, friend, adjacent }: TagItem): number {
  return dist - (watched ? RANK.watched : 0) - (friend ? RANK.friend : 0) - (adjacent ? RANK.adjacent : 0);
}

function isInPicture({ view, clock }: TagLayout, { plate, place }: TagItem): boolean {
  const seen = view.sees(place);
  plate.centerOn = seen && view.inCentre(plate.centerOn);
  if (!seen) return false;
  if (clock - plate.seenAt > ARRIVAL.goneFor) plate.enterAt = clock;
  plate.seenAt = clock;
  return true;
}

function showName(layout: TagLayout, item: TagItem, bands: Bands, oneMore: boolean, dt: number): boolean {
  const { plate, watched, friend, dist } = item;
  const eligible = oneMore && (friend || bands.strangers) && dist <= layout.namesTo;
  plate.nearOn = dist < bands.near * (plate.nearOn ? NEAR_TO_LEAVE : 1);
  const alpha = watched ? 1 : eligible ? nameAlpha(item, bands, layout.clock - plate.enterAt) : 0;
  if (alpha <= ALPHA.least || !findRoom(layout, item, bands)) return false;
  plate.apply(item.tier, item.scale, item.lift, alpha, dt);
  return true;
}

/** `age`: for how many seconds the car has been in the picture. */
function nameAlpha({ plate, friend, dist }: TagItem, bands: Bands, age: number): number {
  const { nearOn, centerOn } = plate;
  const nearby = nearOn && !centerOn ? 1 : 0;
  const called = dist < bands.name && (friend || age < ARRIVAL.newFor);
  const welcome = friend ? 1 : clamp((ARRIVAL.newFor - age) / ARRIVAL.fade, 0, 1);
  const alpha = called ? Math.max(nearby, welcome * (centerOn ? ALPHA.centred : 1)) : nearby;
  const farther = (dist - bands.fade) / (bands.name - bands.fade);
  return alpha * clamp(1 - farther, ALPHA.farthest, 1);
}

/** A name that covers another loses its tags, then moves up, and at last gives way. The watched car's never does. */
function findRoom(layout: TagLayout, item: TagItem, bands: Bands): boolean {
  const { taken } = layout;
  const { plate, watched } = item;
  const slack = plate.squeezed ? SQUEEZED_SLACK : 0;
  item.scale = nameScale(layout, item);
  item.lift = 0;
  item.tier = watched || item.dist < bands.full ? 'full' : 'compact';
  frameName(layout, item);
  if (item.tier === 'full' && !watched && taken.collides(slack)) {
    item.tier = 'compact';
    frameName(layout, item);
  }
  if (taken.collides(slack)) {
    item.lift = LIFT * plate.rowHeight(item.tier) * item.scale;
    frameName(layout, item);
  }
  plate.squeezed = item.lift > 0 && !watched && taken.collides(slack);
  if (!plate.squeezed) taken.keep();
  return !plate.squeezed;
}

function frameName({ view, taken }: TagLayout, { plate, place, tier, scale, lift }: TagItem): void {
  const height = plate.rowHeight(tier) * scale;
  view.frame(place, cleanBottom(scale) + height / 2 + lift, plate.nameWidth(tier) * scale, height, taken.next);
}

/** Names grow with the distance, but never past what reads well on the screen. */
function nameScale({ view, size }: TagLayout, { place, dist }: TagItem): number {
  const upright = view.aspect < SCALE.uprightBelow ? SCALE.upright : 1;
  const wanted = clamp((Math.max(dist, 1) / SCALE.from) ** SCALE.power, 1, SCALE.most) * upright * size;
  return Math.min(wanted, (view.namePx * size * metresInPixel(view, place)) / NAME_ROW);
}

function showMark({ view }: TagLayout, { plate, place }: TagItem, dt: number): void {
  const size = view.markPx * metresInPixel(view, place);
  plate.applyMark(size, plate.centerOn ? ALPHA.centredMark : ALPHA.mark, dt);
}

function metresInPixel(view: TagView, place: Vector3): number {
  view.lookAt(place, JUDGED.height);
  return view.pixel * Math.max(view.distance, JUDGED.distance);
}
