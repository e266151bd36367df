/*
 * Checks that softening a siren near the camera shrinks the red glow as it is drawn, read from its
 * world matrix.
 */
import { expect, test } from 'vitest';
import { makeTrafficCar } from '@/cars/traffic/trafficCars';
import { softenSiren } from './sirenGlare';

test('close to the camera, the glow of a police light is drawn smaller', () => {
  const { group, siren } = makeTrafficCar('police', 0);
  if (!siren) throw new Error('A police car without a siren');
  const drawnSize = () => {
    group.updateMatrixWorld();
    return siren.glowRed.matrixWorld.elements[0];
  };
  const full = drawnSize();
  // At 5 m, (5 - 3) / 22 is about 0.09, so the floor of 0.45 applies.
  softenSiren(siren, { x: 0, z: 0 }, { x: 0, y: 1.6, z: 5 }, false);
  expect(drawnSize()).toBeCloseTo(0.45 * full);
});
