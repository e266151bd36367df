// @vitest-environment happy-dom
import { type Material, ShaderChunk, ShaderLib, type WebGLRenderer } from 'three';
import { expect, test } from 'vitest';
import { BEND_STATEMENT } from '@/render/bend/bendShader';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import { facetMaterial, glowSprite, lightMaterial, sparkMaterial } from './goldMaterials';

// Must run before the table below is built, since the glow and spark materials draw their textures
// on a canvas as soon as they are made.
installCanvas();
installWorldBend();

test.each<[kind: keyof typeof ShaderLib, material: Material]>([
  ['basic', facetMaterial()],
  ['basic', lightMaterial()],
  ['points', sparkMaterial(1)],
  ['sprite', glowSprite(0).material],
])('the road bends what is drawn as %s, but nothing of the event', (kind, material) => {
  const { vertexShader, fragmentShader } = ShaderLib[kind];
  const shader = { vertexShader, fragmentShader, uniforms: {}, defines: {} } as never as Parameters<
    Material['onBeforeCompile']
  >[0];
  // Resolves the include the way the renderer would, so a bend that still sits in the chunk is
  // found as well as one in the shader's own text.
  const bends = () =>
    shader.vertexShader.replace('#include <project_vertex>', ShaderChunk.project_vertex).includes(BEND_STATEMENT);
  // Shows that the bend was there to begin with; otherwise the check after the hook could pass
  // without anything having been removed.
  expect(bends()).toBe(true);
  material.onBeforeCompile(shader, {} as WebGLRenderer);
  expect(bends()).toBe(false);
  expect(shader.vertexShader).toContain('viewMatrix * bentPosition');
});
