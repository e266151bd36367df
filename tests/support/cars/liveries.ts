// Stripes and stickers for a look, written short.
import type { DecalFields, StripeFields } from '@/cars/look/carLook';
import { decalKitDefault, type Sticker, writeDecals } from '@/cars/look/decals';
import { type StripeLayer, stripeDefaults, writeStripes } from '@/cars/look/stripes';

const EVERY_PART = 15;

export const EVERY_FACE: readonly Sticker[] = [
  { k: 'L', f: 'l', m: 0, x: 5, y: 20, s: 46, r: 0 },
  { k: 'T', f: 'r', m: 0, x: 0, y: 0, s: 40, r: 8 },
  { k: 'L', f: 'h', m: 0, x: 0, y: 0, s: 80, r: 180 },
  { k: 'T', f: 't', m: 0, x: 0, y: 0, s: 30, r: 0 },
  { k: 'T', f: 'b', m: 0, x: 0, y: 100, s: 16, r: 0 },
];

/** "a-g42-k2": each layer's kind with its number or design, on every part that it can go on. */
export function stripeFields(layers: string, more: Partial<StripeLayer> = {}, text = 'Corvena'): StripeFields {
  const layerOf = (name: string) => ({
    ...stripeDefaults(name[0]),
    parts: EVERY_PART,
    x: Number(name.slice(1)),
    ...more,
  });
  return writeStripes({ layers: layers.split('-').filter(Boolean).map(layerOf), text });
}

/** The first kit, as it comes or with these stickers. */
export function stickerFields(stickers?: readonly Sticker[]): DecalFields {
  const kit = decalKitDefault('tovan01');
  return writeDecals(kit && { ...kit, stickers: [...(stickers ?? kit.stickers)] });
}
