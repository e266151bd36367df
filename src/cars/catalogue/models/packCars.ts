/** The forty cars that are sold in packs of ten, in the order of the packs. */
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { type CompactCarDef, expandCarDef } from '@/cars/catalogue/compactCars';
import { AMERICAN_PACK } from './packCarsAmerica';
import { BRAZILIAN_PACK } from './packCarsBrazil';
import { GERMAN_PACK } from './packCarsGermany';
import { JAPANESE_PACK } from './packCarsJapan';

export const PACK_CAR_DEFS: readonly CompactCarDef[] = [
  ...JAPANESE_PACK,
  ...GERMAN_PACK,
  ...BRAZILIAN_PACK,
  ...AMERICAN_PACK,
];

export const PACK_CAR_SPECS: Readonly<Record<string, CarSpec>> = Object.fromEntries(
  PACK_CAR_DEFS.map((def) => [def.id, expandCarDef(def)]),
);
