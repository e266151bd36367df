/*
 * Covers both halves of the surface attribute: how addPmat fills or renames it on a geometry, and
 * whether the shader edits land in the library's standard shader.
 */
import { PlaneGeometry, ShaderLib } from 'three';
import { expect, test } from 'vitest';
import type { ShaderSource } from '@/render/marks';
import { addPmat, pmatPatch } from './pmatMaterial';

test('the surface triple comes from the file where it has one, and is never replaced', () => {
  const fromFile = new PlaneGeometry();
  const stored = fromFile.getAttribute('normal');
  addPmat(fromFile.setAttribute('_mat', stored));
  addPmat(fromFile, [1, 1, 1]);
  // The stored attribute is moved, not copied, and the later triple is ignored because `pmat`
  // already exists.
  expect(fromFile.getAttribute('pmat')).toBe(stored);
  expect(fromFile.hasAttribute('_mat')).toBe(false);

  const bare = new PlaneGeometry();
  addPmat(bare, [0.5, 1, 2]);
  expect([...bare.attributes.pmat.array.slice(-3)]).toEqual([0.5, 1, 2]);
});

test("every edit finds its place in the library's shader", () => {
  // A shallow copy is enough, since the patch assigns new strings and leaves the library's own
  // untouched.
  const shader = { ...ShaderLib.standard } as ShaderSource;
  pmatPatch(shader);
  expect(shader.vertexShader).toMatch(/attribute vec3 pmat.*vPmat = pmat/s);
  expect(shader.fragmentShader).toMatch(
    /float surfaceNoise.*int surfaceKind.*roughnessFactor = clamp.*metalnessFactor = 0.55.*\* surfaceSparkle.*vec3 lampRadiance.*irradiance = mix.*directSpecular \*=/s,
  );
});
