/*
 * Checks the material cache and the glow slots as plain data, without a renderer. The tests share
 * the modules' state: materials stay cached from one test to the next, and the last test counts on
 * every glow being off when it starts.
 */
import { Color, type MeshPhysicalMaterial, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { cabinLight, clearGlows, GLOW_SLOTS, setGlow } from './cabinLight';
import { interiorMaterial, type SurfaceKind, setLiteMaterials } from './interiorMaterials';

test('equal orders share a material, and any difference makes another', () => {
  const leather = interiorMaterial('leather', { color: 0x8a5532 });
  expect(interiorMaterial('leather', { color: 0x8a5532 })).toBe(leather);
  expect(interiorMaterial('leather', { color: 0x8a5532, fill: 0.5 })).not.toBe(leather);
  expect(interiorMaterial('quilted', { color: 0x8a5532 })).not.toBe(leather);
  setLiteMaterials(true);
  const lite = interiorMaterial('leather', { color: 0x8a5532 });
  // Set back before the checks, so that a failing one can't leave lite materials to the next test,
  // which needs clear coat and sheen.
  setLiteMaterials(false);
  expect(lite).not.toBe(leather);
  expect(interiorMaterial('leather', { color: 0x8a5532 })).toBe(leather);
});

test('no kind needs a program of its own', () => {
  const kinds: SurfaceKind[] = ['leather', 'suede', 'carbon', 'alu', 'piano', 'plastic', 'rubber', 'headliner'];
  const programs = kinds.map((kind) => {
    const material = interiorMaterial(kind, { color: 0x222222 }) as MeshPhysicalMaterial;
    // The library compiles a clear coat and a sheen in only where they are not zero.
    return [material.customProgramCacheKey(), material.clearcoat > 0, material.sheen > 0].join();
  });
  expect(new Set(programs)).toEqual(new Set(['ck-int,true,true']));
});

test('a glow beyond the last slot is left out, and clearing puts out all of them', () => {
  const light = [new Vector3(1, 2, 3), new Vector3(4, 5, 6), 0.3, new Color(1, 0, 0), 2] as const;
  // Slots run from 0 to 11, so -1 and 12 lie just outside and only slot 0 lights up.
  for (const slot of [-1, 0, GLOW_SLOTS]) setGlow(slot, ...light);
  // The strength is the fourth component of each end: places 3, 7 and so on to 47.
  const strengths = () => [...cabinLight.uCkGlowB.value.filter((_, at) => at % 4 === 3)];
  expect(strengths()).toEqual([2, ...new Array(GLOW_SLOTS - 1).fill(0)]);
  clearGlows();
  expect(strengths()).toEqual(new Array(GLOW_SLOTS).fill(0));
});
