/*
 * Looks only at the materials that the paint modules hand out, with no renderer: which colours are
 * capped, which ids give a paint and what the animated ones share. Materials, switches and the
 * colour of the clock are module state that outlives a test, so a test that switches clearcoat or
 * animation off also switches it on again.
 */
import { MeshPhysicalMaterial, Texture } from 'three';
import { expect, test, vi } from 'vitest';
import { TINT_MATS } from './bodyMaterials';
import { CAR_MATS, colorPaintMat, setClearcoat } from './carMaterials';
import { RGB_PAINT, rgbColor, setPaintAnim, updateRgb } from './paintClock';
import { isAnimatedPaint, setChromeEnv, specialPaintMat } from './specialPaints';

test('only pale paints are capped, and a colour is one material', () => {
  expect([0xffffff, 0xffff00, 0x000000].map((hex) => colorPaintMat(hex).userData.paintCap.value)).toEqual([
    0.84, 10000, 10000,
  ]);
  expect(colorPaintMat(0x123456)).toBe(colorPaintMat(0x123456));
});

test('the clearcoat switch reaches old materials and those made while it is off', () => {
  setClearcoat(false);
  const coated = [CAR_MATS.glass, ...TINT_MATS, colorPaintMat(0x654321)];
  expect(coated.map(({ clearcoat }) => clearcoat)).toEqual([0, 0, 0, 0]);
  setClearcoat(true);
  expect(coated.map(({ clearcoat }) => clearcoat)).toEqual([1, 1, 1, 1]);
});

test('ids that are no special paint give none', () => {
  for (const id of ['red', 'top10_s1', 'rkc-other', 'camp_s0', 'constructor']) expect(specialPaintMat(id)).toBeNull();
});

test('all animated paints share one program, still ones do not use it', () => {
  for (const id of ['rainbow_s1', 'excl-gold', 'camp_s3', 'phantom', 'tempestade']) {
    const paint = specialPaintMat(id) as MeshPhysicalMaterial;
    // The recipes of rainbow_s1 and excl-gold name no sheen, so theirs can only come from
    // withSpecialShader.
    expect([isAnimatedPaint(paint), paint.customProgramCacheKey(), paint.sheen > 0]).toEqual([
      true,
      'car-special',
      true,
    ]);
    expect(specialPaintMat(id)).toBe(paint);
  }
  // The fallback is itself animated, so a podium paint that is missing fails here too.
  expect(isAnimatedPaint(specialPaintMat('podio_s3') ?? RGB_PAINT)).toBe(false);
});

test('the RGB paint follows the clock until animation is switched off', () => {
  // At 0.12 turns a second this is hue 0.5, cyan. Had the update at 0 seconds not been ignored,
  // both would be red.
  updateRgb(0.5 / 0.12);
  setPaintAnim(false);
  updateRgb(0);
  setPaintAnim(true);
  expect([rgbColor.getHex(), RGB_PAINT.color.getHex()]).toEqual([0x00ffff, 0x00ffff]);
});

test('the mirror paint bakes its environment once, as soon as it is needed', () => {
  vi.useFakeTimers();
  const map = new Texture();
  const bake = vi.fn(() => map);
  setChromeEnv(bake);
  const paint = specialPaintMat('chrome2');
  expect(paint instanceof MeshPhysicalMaterial && paint.envMap).toBe(map);
  vi.runAllTimers();
  expect(bake).toHaveBeenCalledOnce();
  vi.useRealTimers();
});
