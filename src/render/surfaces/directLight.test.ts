/*
 * Runs bindDirectLight on plain shader objects, with no renderer: twice on the library's basic
 * shader, where the second call must add nothing, and once on a shader without the tone-mapping
 * step, which must come out unchanged.
 */
import { AdditiveBlending, MeshBasicMaterial, ShaderLib } from 'three';
import { expect, test } from 'vitest';
import type { ShaderSource } from '@/render/marks';
import { bindDirectLight } from './directLight';

const shaderOf = (fragmentShader: string) => ({ fragmentShader, vertexShader: '', uniforms: {} }) as ShaderSource;

test('a material is declared once, and its blending is followed without a new program', () => {
  const material = new MeshBasicMaterial();
  const shader = shaderOf(ShaderLib.basic.fragmentShader);
  bindDirectLight(material, shader);
  bindDirectLight(material, shader);
  expect(shader.fragmentShader.match(/uniform bool uAddsLight/g)).toHaveLength(1);
  expect(shader.uniforms.uAddsLight.value).toBe(false);
  // The uniform reads the blending through a getter, so the change shows without binding again.
  material.blending = AdditiveBlending;
  expect(shader.uniforms.uAddsLight.value).toBe(true);
});

test('a shader that does no tone mapping is left alone', () => {
  const shader = shaderOf('void main() {}');
  bindDirectLight(new MeshBasicMaterial(), shader);
  expect(shader).toEqual(shaderOf('void main() {}'));
});
