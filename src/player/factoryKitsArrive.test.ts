/*
 * Plays a failed and then a successful load of the separate car parts on one mounted car. A mocked
 * module rejects until a flag flips. The top of the painted mesh, measured before and after, shows
 * whether the wing arrived.
 */
import { Box3 } from 'three';
import { expect, test, vi } from 'vitest';
import { setCarDetail } from '@/cars/build/carDetail';
import { loadUniquePartsFor, uniquePartsLoaded, whenUniquePartsLoaded } from '@/cars/build/uniquePartsLoader';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { flushLook, mountCar, setLook, showing } from './model/carModelSlot';
import { PlayerCar } from './PlayerCar';

const network = vi.hoisted(() => ({ up: false }));

// The factory reads the flag when it runs, so the flag must flip before the load is tried again.
vi.mock('@/cars/kits/uniqueParts', (original) => (network.up ? original() : Promise.reject(new Error('offline'))));

test('a car is built stock while the kits cannot be fetched, and gets its tall wing once they can', async () => {
  const look: CarLook = { ...LOOK_DEFAULTS, model: 'carga69', wing: 'unica' };
  // Reads `car` lazily, so call it only once the car exists.
  const height = () => new Box3().setFromObject(car.model?.paintMeshes[0] ?? car.root).max.y;
  const arrived = vi.fn();
  whenUniquePartsLoaded(arrived);
  // The default look succeeds even offline.
  expect(await loadUniquePartsFor(LOOK_DEFAULTS)).toBe(true);
  expect(await loadUniquePartsFor(look)).toBe(false);

  setCarDetail('low');
  const car = new PlayerCar();
  mountCar(car, look, { headlight: false });
  const stock = height();
  await loadUniquePartsFor(look);
  expect([showing(car, look), uniquePartsLoaded(), arrived.mock.calls.length]).toEqual([true, false, 0]);

  network.up = true;
  vi.resetModules();
  expect(await loadUniquePartsFor(look)).toBe(true);
  expect(arrived).toHaveBeenCalledOnce();
  // The car already counts as showing this look, yet setting it again must rebuild it.
  setLook(car, look);
  flushLook(car);
  expect(height()).toBeGreaterThan(stock + 0.1);
});
