/*
 * Checks text and sizes without drawing anything: material compile hooks run on a copy of three's
 * standard shader, and the glow chain only reports its level heights.
 */
import { Material, MeshStandardMaterial, ShaderLib, type WebGLRenderer } from 'three';
import { expect, test } from 'vitest';
import { materialMarks, type ShaderSource } from '@/render/marks';
import { GLOW_SHAPES, GlowChain } from './GlowChain';
import { setReflectMask } from './reflectMask';

/**
 * The spread gives each call its own object, so hooks that reassign `fragmentShader` leave the
 * shared `ShaderLib.standard` as it was.
 */
function fragmentOf(material: Material): string {
  const shader = { ...ShaderLib.standard, uniforms: {} } as ShaderSource;
  material.onBeforeCompile(shader, {} as WebGLRenderer);
  return shader.fragmentShader;
}

test('the reflection mask comes and goes, and the road detail stays', () => {
  const asphalt = new MeshStandardMaterial();
  materialMarks(asphalt).detailKey = '-wear';
  materialMarks(asphalt).detailCompile = (shader) => {
    shader.fragmentShader += '// wear';
  };
  setReflectMask(asphalt, true);
  // The `s` flag lets `.*` cross lines, so this also proves that the detail patch survives after
  // the mask line.
  expect(fragmentOf(asphalt)).toMatch(/<opaque_fragment>\s+gl_FragColor\.a = .*wear$/s);
  expect(asphalt.customProgramCacheKey()).toBe('corvena-reflexo-wear');
  setReflectMask(asphalt, false);
  expect(fragmentOf(asphalt)).toBe(`${ShaderLib.standard.fragmentShader}// wear`);
  expect(asphalt.customProgramCacheKey()).toBe('-wear');

  const plain = new MeshStandardMaterial();
  setReflectMask(plain, true);
  setReflectMask(plain, false);
  // With no detail to keep, switching off deletes the own hook, and reading it finds the
  // prototype's again.
  expect([plain.onBeforeCompile, plain.userData]).toEqual([Material.prototype.onBeforeCompile, {}]);
});

test.each([
  ['hq', [360, 180, 90, 45]],
  ['on', [180, 90, 45]],
  ['lite', [180, 90]],
] as const)('the %s glow is sized by the picture, not by its grown target', (shape, heights) => {
  // From the picture's 720 lines `hq` starts at 360; the target's 1080 would give 540.
  const glow = new GlowChain(GLOW_SHAPES[shape]);
  glow.setSize(1280, 720, 1920, 1080);
  expect(glow.levels.map((level) => level.v.height)).toEqual(heights);
});
