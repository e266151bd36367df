/**
 * A look as one text, to tell whether two looks are the same car as far as a profile card shows it. Stripes, decals
 * and the other extras take no part: a difference in them alone never makes one look replace another.
 */
import { asRecord } from '@/base/fields';
import type { CarLook } from '@/cars/look/carLook';

// biome-ignore format: rows read better than one field a line
export const LOOK_KEY_FIELDS = [
  'model', 'paint', 'wheels', 'rim', 'tire', 'wing', 'stance', 'neon', 'trail', 'plateText', 'plateStyle',
  'bumperF', 'bumperR', 'skirts', 'hood', 'tint',
  'hoodColor', 'roofColor', 'mirrorColor', 'bumperFColor', 'bumperRColor', 'skirtColor', 'wingColor', 'caliperColor',
  'exhaust', 'mirrors', 'plates', 'repaint', 'laser',
] as const satisfies readonly (keyof CarLook)[];

/** As much as the server keeps of each on a profile card. */
const KEPT_LENGTH = { plate: 7, field: 24 } as const;

function textPart(field: string, value: unknown): string {
  if (typeof value !== 'string') return '';
  if (field !== 'plateText') return value.slice(0, KEPT_LENGTH.field);
  return value
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, KEPT_LENGTH.plate);
}

function stepPart(value: unknown): number {
  const step = typeof value === 'string' || typeof value === 'number' ? Number(value) : 0;
  return Number.isFinite(step) && step >= 1 ? Math.round(step) : 0;
}

export function lookKey(look: unknown): string {
  const raw = asRecord(look);
  const texts = LOOK_KEY_FIELDS.map((field) => textPart(field, raw[field]));
  return [...texts, stepPart(raw.rimSize), stepPart(raw.offset)].join('|');
}
