// What the server calls an item in its texts, also one that is not for sale.
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { eventNeon, eventPaint } from '@/cars/cosmetics/eventLooks';
import { avatarPiece } from '@/social/avatar/avatarPieces';
import { RANKED_TAGS } from '@/social/tags/rankedTags';
import { catalogueEntry } from './catalogue';

const NOT_SOLD: Readonly<Record<string, (id: string) => string | undefined>> = {
  car: (id) => CAR_SPECS[id]?.name,
  x: (id) => CAR_SPECS[id]?.name,
  paint: (id) => prefixed('Pintura', eventPaint(id)?.name),
  neon: (id) => prefixed('Neon', eventNeon(id)?.name),
  tag: (id) => prefixed('Tag', Object.hasOwn(RANKED_TAGS, id) ? RANKED_TAGS[id].label : undefined),
  av: (id) => avatarPiece(id)?.name,
};

const prefixed = (kind: string, name?: string) => name && `${kind} ${name}`;

export function nameOfItem(item: string): string {
  const [kind, id = ''] = item.split(':');
  const own = Object.hasOwn(NOT_SOLD, kind) ? NOT_SOLD[kind](id) : undefined;
  return catalogueEntry(item)?.name ?? own ?? item;
}
