// An endless row of looks with factory kit, stripes, stickers and tow straps.
import type { CarLook } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import { UNICA, UNICA_SLOTS } from '@/cars/parts/partSlots';
import { stickerFields, stripeFields } from '../../../tests/support/cars/liveries';

const MODELS = ['kaze', 'aero', 'duna', 'stallion'];
const STRIPE_KINDS = 'abcdefgijk';
const STRAPS = ['ab1', 'fl2', 'rra'];

/** The first wears all there is. No two are alike, so a cache that never lets go shows as growth. */
export function dressedLook(nth: number): CarLook {
  const kit = Object.fromEntries(UNICA_SLOTS.map((slot, place) => [slot, (nth * place) % 3 ? 'stock' : UNICA]));
  return lookFrom({
    model: MODELS[nth % MODELS.length],
    paint: 'red',
    ...kit,
    ...stripeFields(`${STRIPE_KINDS[nth % STRIPE_KINDS.length]}-h`, {}, `S${nth}`),
    ...stickerFields(),
    dt: `N${nth}`,
    plateText: `P${nth}`,
    ts: STRAPS[nth % STRAPS.length],
  });
}
