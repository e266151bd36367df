/*
 * Drives exhausts through fixed frames of 1/60 s and checks what would be seen: material colours,
 * visibility flags and the extent of the flame vertices. Most tests take an exhaust that already
 * wears a fire style, give it orders and then update it, because flames are written and shown in
 * the update. The canvas and a high particle level are set once for all tests.
 */
import { Box3, type BufferAttribute, type MeshBasicMaterial, Vector3 } from 'three';
import { beforeAll, expect, test, vi } from 'vitest';
import { applyParticles } from '@/render/effects/particles';
import { flameBits, updateFlameBits } from '@/render/effects/sparks/flameBits';
import { objectsPerCall } from '../../../tests/support/allocations';
import { effectCar } from '../../../tests/support/cars/effectCar';
import { installCanvas } from '../../../tests/support/standIns/canvas';
import { ExhaustFx } from './ExhaustFx';
import type { FlameBatch } from './FlameBatch';
import { FLAME_STYLES } from './flameStyles';
import { NITRO_GLOW } from './nitroColors';
import { FULL_SIDES, PipeTips } from './pipeTips';

const DT = 1 / 60;

function exhaustWith(code: string, pipes = effectCar().pipes): ExhaustFx {
  const exhaust = new ExhaustFx(pipes);
  exhaust.setFire(code);
  return exhaust;
}

/**
 * A leftover part of a frame counts as a whole step, so `run(exhaust, DT)` is exactly one update.
 */
function run(exhaust: ExhaustFx, seconds: number): void {
  for (let step = 0; step < seconds / DT; step++) exhaust.update(DT);
}

const colourOf = (batch: FlameBatch) => (batch.material as MeshBasicMaterial).color.toArray();
/**
 * Measures the vertices themselves, whether or not the batch is visible. A copy that was switched
 * off has all its vertices at the origin.
 */
const extentOf = ({ geometry }: FlameBatch) =>
  new Box3().setFromBufferAttribute(geometry.getAttribute('position') as BufferAttribute);

beforeAll(() => {
  installCanvas();
  applyParticles({ particles: 'high', particlesAuto: false, quality: 'high' });
});

test('a fire style overrides the nitro colour, and gives it back when it is taken off', () => {
  const exhaust = exhaustWith('b');
  exhaust.setNitroStyle(true, 'green');
  expect(colourOf(exhaust.nitroOutside)).toEqual(FLAME_STYLES.get('b')?.outside.toArray());
  // Plain objects inherit a property of this name, so the lookup must not find a style under it;
  // an unknown code falls back to "0".
  exhaust.setFire('constructor');
  expect([exhaust.fireCode, colourOf(exhaust.nitroOutside)]).toEqual(['0', NITRO_GLOW.green]);
  expect(exhaust.fireOutside.material).toBe(exhaustWith('0').fireOutside.material);
});

test('the nitro flame leaves the lips backwards, unless the player has switched it off', () => {
  const exhaust = exhaustWith('0');
  exhaust.setNitro(true);
  exhaust.update(DT);
  const { min, max } = extentOf(exhaust.nitroOutside);
  expect(min.z).toBeCloseTo(2.35);
  // The length is multiplied by a random 0.75 to 1.25 in every frame, so the far end has just a
  // lower bound.
  expect(max.z).toBeGreaterThan(3.2);
  exhaust.setNitroStyle(false, 'blue');
  exhaust.update(DT);
  expect(exhaust.nitroOutside.visible).toBe(false);
});

test('paint that a pipe passes through does not close its mouth', () => {
  const { mouths } = new PipeTips([{ x: 0, y: 0.3, z: 2, r: 0.05, cut: 0.1 }], FULL_SIDES);
  const { min, max } = new Box3().setFromObject(mouths);
  expect([min.z > 2.1, max.z > min.z + 0.02]).toEqual([true, true]);
});

test('only a bang with a flame burns, and not for long', () => {
  const exhaust = exhaustWith('0');
  const burnsAfter = (seconds: number) => {
    run(exhaust, seconds);
    return exhaust.fireOutside.visible;
  };
  exhaust.bang(1, false);
  expect(burnsAfter(DT)).toBe(false);
  exhaust.bang(1, true);
  // The second call continues the same bang. At power 1 it lasts 0.10 to 0.16 s, times the
  // particle level's `life`.
  expect([burnsAfter(DT), burnsAfter(0.2)]).toEqual([true, false]);
});

// After-fire has 5 bangs times the style's `long`, rounded, hence 9 for "f". A shift has one at
// once and one from the queue. The spy still calls the real method, and 2 s outlast the longest
// burst here.
test.each([
  ['0', 'afterFire', 0],
  ['a', 'afterFire', 5],
  ['f', 'afterFire', 9],
  ['a', 'shiftFire', 0],
  ['g', 'shiftFire', 2],
] as const)('style %s answers %s with %i bangs', (code, burst, bangs) => {
  const exhaust = exhaustWith(code);
  const bang = vi.spyOn(exhaust, 'bang');
  exhaust[burst]();
  run(exhaust, 2);
  expect(bang).toHaveBeenCalledTimes(bangs);
});

test.each([true, false])('seen from inside (%s), a bonnet pipe shows no flame and sheds no petals', (inside) => {
  const exhaust = Object.assign(exhaustWith('k', [{ x: 0, y: 1, z: -1, r: 0.05, dir: [0, 1, 0] }]), { inside });
  exhaust.setNitro(true);
  exhaust.bang(1, true);
  exhaust.update(DT);
  updateFlameBits(DT, 0);
  // The nitro batch stays visible even when its pipe is hidden, so its height has to tell: zeroed
  // vertices have none.
  const nitroShows = extentOf(exhaust.nitroOutside).getSize(new Vector3()).y > 0;
  const petalsShow = flameBits.children.some(({ visible }) => visible);
  expect([nitroShows, exhaust.fireOutside.visible, petalsShow]).toEqual([!inside, !inside, !inside]);
});

test('a car without pipes takes every order and draws nothing', () => {
  const exhaust = exhaustWith('g', []);
  exhaust.setNitro(true);
  exhaust.setMouth(false);
  exhaust.shiftFire();
  run(exhaust, 0.2);
  expect([exhaust.group.children, exhaust.randomOutlet(0.4, new Vector3())]).toEqual([[], false]);
});

test('flames and their bits allocate nothing', async () => {
  const exhaust = exhaustWith('m');
  exhaust.setNitro(true);
  const made = await objectsPerCall((step) => {
    if (step % 50 === 0) exhaust.afterFire();
    exhaust.update(DT);
    updateFlameBits(DT, 50);
  });
  expect(made).toBeLessThan(0.5);
});
