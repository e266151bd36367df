/** How the player wants the other cars' name tags, and the records that lay them out. The others' cars own one. */
import { Vector3 } from 'three';
import { type Settings, TAG_DIST_M, TAG_SIZE_SCALE, tagModeOf } from '@/shell/settings/settings';
import type { NameTag, NameTier } from './NameTag';
import { ScreenBoxes } from './ScreenBoxes';
import { TagView } from './TagView';

type TagSettings = Pick<Settings, 'tagShow' | 'tagWho' | 'tagDist' | 'tagDim' | 'tagSize'>;

/** A tag that takes part in a layout, and the car that it hangs over. */
export interface TagItem {
  plate: NameTag;
  /** Where the car is drawn, and how far behind the player's it is. */
  readonly place: Vector3;
  z: number;
  watched: boolean;
  friend: boolean;
  /** The nearest car ahead, or behind. */
  adjacent: boolean;
  /** Not driven by a computer. */
  human: boolean;
  /** From the camera. */
  dist: number;
  /** The lowest is laid out first. */
  order: number;
  /** What comes out: the form and size of the name, and by how many metres it is raised over others. */
  tier: NameTier;
  scale: number;
  lift: number;
}

export class TagLayout {
  show: Settings['tagShow'] = 'tags';
  mode: ReturnType<typeof tagModeOf> = 'all';
  /** In metres. */
  far = Infinity;
  /** How far a name is shown among marks, in metres; a weak device spares itself the far ones. */
  namesTo = Infinity;
  size = 1;
  /** The opacity of a tag in the way, in the classic layout. */
  dim = 0.25;

  /** Seconds of layout, and those since the last one. */
  clock = 0;
  waited = 0;
  readonly view = new TagView();
  readonly taken = new ScreenBoxes();
  /** Grows as needed and is refilled in place; only the first `count` take part. */
  readonly items: TagItem[] = [];
  count = 0;
}

export function setTagname(layout: TagLayout, settings: TagSettings): void {
  layout.show = settings.tagShow;
  layout.mode = tagModeOf(settings);
  layout.far = TAG_DIST_M[settings.tagDist];
  layout.size = TAG_SIZE_SCALE[settings.tagSize];
  layout.dim = Number(settings.tagDim) / 100;
}

/** The next free record. */
export function addItem(layout: TagLayout, plate: NameTag): TagItem {
  const { items } = layout;
  if (items.length === layout.count) {
    const unmarked = { watched: false, friend: false, adjacent: false, human: false };
    const unplaced = { z: 0, dist: 0, order: 0, scale: 1, lift: 0 };
    items.push({ plate, place: new Vector3(), tier: 'compact', ...unmarked, ...unplaced });
  }
  const item = items[layout.count++];
  item.plate = plate;
  return item;
}

/** In place: there are sixteen at most, and their order hardly changes from frame to frame. */
export function sortItems({ items, count }: TagLayout): void {
  for (let i = 1; i < count; i++) {
    const item = items[i];
    let at = i;
    for (; at > 0 && items[at - 1].order > item.order; at--) items[at] = items[at - 1];
    items[at] = item;
  }
}
