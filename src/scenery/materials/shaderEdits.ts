/** What the scenery's shader patches have in common: splicing code into a stock shader, and marking its variant. */
import type { Material, WebGLProgramParametersWithUniforms } from 'three';

export type ShaderSources = Pick<WebGLProgramParametersWithUniforms, 'vertexShader' | 'fragmentShader'>;

/** Inserts `code` after a shader chunk. A material without that chunk is left as it is. */
export function afterChunk(source: string, chunk: string, code: string): string {
  const include = `#include <${chunk}>`;
  return source.replace(include, () => `${include}\n${code}`);
}

/**
 * Hands the fragment stage each vertex's position and normal in the mesh's own space, untouched by the world bend,
 * and declares `library` (the patch's functions) there.
 */
export function passObjectSpace(shader: ShaderSources, position: string, normal: string, library: string): void {
  const varyings = `varying vec3 ${position};\nvarying vec3 ${normal};`;
  const declared = afterChunk(shader.vertexShader, 'common', varyings);
  shader.vertexShader = afterChunk(declared, 'begin_vertex', `${position} = position;\n${normal} = normal;`);
  shader.fragmentShader = afterChunk(shader.fragmentShader, 'common', `${varyings}\n${library}`);
}

/** Sets or clears a define on a fresh copy of the set: batch materials may share the old one. */
export function setDefine(material: Material, name: string, on: boolean): void {
  if (!on && !material.defines) return;
  const defines = { ...material.defines };
  if (on) defines[name] = '';
  else delete defines[name];
  material.defines = defines;
}
