// What the server calls an item in its texts, also one that is not for sale.
import { styleOfTag } from '@/account/tags/tagStyles';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { findById } from '@/cars/cosmetics/colorTable';
import { eventNeon, eventPaint } from '@/cars/cosmetics/eventLooks';
import { trailName } from '@/cars/cosmetics/trails';
import { NITRO_COLORS } from '@/render/exhaust/nitroColors';
import { avatarPiece } from '@/social/avatar/avatarPieces';
import { catalogueEntry } from './catalogue';

const NOT_SOLD: Readonly<Record<string, (id: string) => string | undefined>> = {
  car: (id) => CAR_SPECS[id]?.name,
  x: (id) => CAR_SPECS[id]?.name,
  paint: (id) => prefixed('Pintura', eventPaint(id)?.name),
  neon: (id) => prefixed('Neon', eventNeon(id)?.name),
  xc: (id) => CAR_SPECS[id]?.name,
  trail: (id) => prefixed('Rastro', trailName(id)),
  nitro: (id) => prefixed('Nitro', findById(NITRO_COLORS, id)?.name),
  tag: (id) => prefixed('Tag', styleOfTag(id)?.label),
  av: (id) => avatarPiece(id)?.name,
};

const prefixed = (kind: string, name?: string | null) => (name ? `${kind} ${name}` : undefined);

export function nameOfItem(item: string): string {
  const [kind, id = ''] = item.split(':');
  const own = Object.hasOwn(NOT_SOLD, kind) ? NOT_SOLD[kind](id) : undefined;
  return catalogueEntry(item)?.name ?? own ?? item;
}
