/**
 * For what flies above the road. It bends with the road, but belongs to neither carriageway of a fork: taking a side
 * would fling it across the widened median each time that it crossed the centre line.
 */
import { Material, ShaderChunk } from 'three';
import type { ShaderSource } from '../marks';
import { BEND_STATEMENT } from './bendShader';

/** The side argument of `applyBendSide` for which a fork shifts nothing. */
export const NO_FORK_SIDE = 'uForkRef.x / uForkRef.y';

/** For a material with a compile hook of its own. */
export function ignoreForks(shader: ShaderSource): void {
  const projection = ShaderChunk.project_vertex.replace(BEND_STATEMENT, `bendSide = ${NO_FORK_SIDE};\n$&`);
  shader.vertexShader = shader.vertexShader.replace('#include <project_vertex>', projection);
}

export function ignoringForks<Kind extends Material>(material: Kind): Kind {
  material.customProgramCacheKey = () => 'ignoreForks';
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    ignoreForks(shader);
  };
  return material;
}
