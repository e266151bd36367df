/**
 * A large sprite that stands in the road is cut off by it along a hard line. This fades it out just above that line,
 * without the depth texture that a cheap phone could not afford.
 */
import { Material, type MeshBasicMaterial, PointsMaterial } from 'three';

const FADES_BELOW_M = 0.4;

/** How high the vertex stands over the flat road, and for a point how many metres its sprite is tall. */
const HEIGHT_OF = {
  instances: 'vOverRoad = vec2( ( instanceMatrix * vec4( position, 1.0 ) ).y, 0.0 );',
  points: 'vOverRoad = vec2( position.y, size / projectionMatrix[ 1 ][ 1 ] );',
} as const;
const PIXEL_HEIGHT = {
  instances: 'vOverRoad.x',
  points: 'vOverRoad.x + ( 0.5 - gl_PointCoord.y ) * vOverRoad.y',
} as const;

/** For the material of a point cloud or of an instanced mesh, whose own origin lies on the road. */
export function softOnRoad<Soft extends PointsMaterial | MeshBasicMaterial>(material: Soft): Soft {
  const kind = material instanceof PointsMaterial ? 'points' : 'instances';
  const varying = 'varying vec2 vOverRoad;\n';
  const fade = `diffuseColor.a *= smoothstep( 0.0, ${FADES_BELOW_M}, ${PIXEL_HEIGHT[kind]} );`;
  material.customProgramCacheKey = () => 'softOnRoad';
  material.onBeforeCompile = (shader, renderer) => {
    Material.prototype.onBeforeCompile.call(material, shader, renderer);
    shader.vertexShader = varying + shader.vertexShader.replace('#include <begin_vertex>', `$&\n${HEIGHT_OF[kind]}`);
    shader.fragmentShader = varying + shader.fragmentShader.replace('#include <color_fragment>', `$&\n${fade}`);
  };
  return material;
}
