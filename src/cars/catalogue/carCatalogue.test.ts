/*
 * Holds the assembled catalogue against the id lists and the RAINBOW sale, so a model added on one
 * side alone fails here.
 */
import { expect, test } from 'vitest';
import { RAINBOW_S1 } from '@/cars/owned/rainbowSale';
import { CAR_SPECS } from './carCatalogue';
import { MODEL_IDS } from './modelIds';
import { RAINBOW_CAR_SPECS } from './models/rainbowCars';
import { S2_CAR_IDS } from './passS2Cars';

test('every car that can be owned has its record, and a RAINBOW car is sold under its own name', () => {
  expect(Object.keys(CAR_SPECS).sort()).toEqual([...MODEL_IDS, ...S2_CAR_IDS, 'carriola'].sort());
  expect(Object.values(RAINBOW_CAR_SPECS)).toMatchObject(
    RAINBOW_S1.cars.map(({ id, name }) => ({ id, name, signature: { paint: RAINBOW_S1.paint } })),
  );
});

test('an edition is its base car under another name and paint', () => {
  // `toEqual` skips undefined keys, so the `livery: undefined` that an edition carries does not
  // count as a difference from its base.
  expect(CAR_SPECS.aero_ouro).toEqual({
    ...CAR_SPECS.aero,
    id: 'aero_ouro',
    name: 'Aero RS Ouro',
    fixedPaint: 'excl-gold',
  });
});

test('only real ids name a car', () => {
  for (const id of ['constructor', '__proto__', 'toString'])
    expect([CAR_SPECS[id], id in CAR_SPECS]).toEqual([undefined, false]);
});
