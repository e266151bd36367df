/** What Children's Day puts beside the road: balloons, pennants, pinwheels and toy blocks, in five bright colours. */
import {
  BoxGeometry,
  BufferGeometry,
  ConeGeometry,
  CylinderGeometry,
  DoubleSide,
  Float32BufferAttribute,
  type MeshLambertMaterial,
  SphereGeometry,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { glowTexture } from '@/render/textures/glowTextures';
import { flatPlane } from '@/scenery/kit/kitGeometry';
import { groundLight, lit, unlit } from '@/scenery/kit/kitMaterials';
import type { Point } from '../../chunk/ChunkBuilder';
import { bulbShape, mergeable } from '../decorTools';

const TOY_GLOW = 0.32;

/** A material that shines a little in its own colour, which the moon alone would turn to grey. */
export function selfLit(colour: number, glow: number): MeshLambertMaterial {
  // The emissive colour is scaled in place, so this relies on `lit` giving a new material for each
  // call.
  const material = lit(colour, colour);
  material.emissive.multiplyScalar(glow);
  return material;
}

/**
 * Pennants and blades are single flat triangles, which would vanish from behind if just one side
 * were drawn.
 */
const toy = (colour: number) => Object.assign(selfLit(colour, TOY_GLOW), { side: DoubleSide });

/**
 * A bare triangle has positions alone. `mergeable` adds the index, normals and uvs that balloons
 * and blocks have, because parts of one paint are merged and `mergeGeometries` refuses unlike
 * sets.
 */
function triangle(...corners: Point[]): BufferGeometry {
  return mergeable(new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners.flat(), 3)));
}

/**
 * Where each origin lies matters to the placing code: poles and blocks stand on it, a pennant
 * hangs from it and a blade turns about it.
 */
export function toyShapes() {
  return {
    balloon: mergeGeometries([
      new SphereGeometry(0.32, 10, 8).scale(1, 1.18, 1),
      new ConeGeometry(0.06, 0.09, 5).rotateX(Math.PI).translate(0, -0.41, 0),
    ]),
    flag: triangle([0, 0, -0.22], [0, 0, 0.22], [0, -0.42, 0]),
    blade: triangle([0, 0, 0], [0, 0.24, 0], [0.15, 0.1, 0]),
    bulb: mergeable(bulbShape()),
    pole: new CylinderGeometry(0.045, 0.06, 1, 6).translate(0, 0.5, 0),
    block: new BoxGeometry().translate(0, 0.5, 0),
    hub: new SphereGeometry(0.04, 6, 4),
    glow: flatPlane(1, 1),
  };
}

/**
 * The base class disposes of these materials, which leaves the glow texture they refer to
 * untouched.
 */
export function toyMaterials() {
  return {
    cY: toy(0xffcf2e),
    cP: toy(0xff4f9a),
    cB: toy(0x2fb8ff),
    cG: toy(0x4fdc6c),
    cO: toy(0xff8a2e),
    bY: unlit([3, 2.2, 0.4]),
    bP: unlit([3, 0.7, 1.7]),
    bB: unlit([0.6, 1.9, 3.2]),
    bG: unlit([0.8, 2.8, 0.9]),
    pole: lit(0xd8d2e4, 0x1a1622),
    glowP: groundLight([1.4, 0.35, 0.9], glowTexture(), { opacity: 0.5, layer: 2 }),
    glowB: groundLight([0.3, 0.9, 1.5], glowTexture(), { opacity: 0.45, layer: 2 }),
  };
}

/**
 * Taken from the keys above, so a new paint or shape becomes a valid name for `place` as soon as
 * it is added.
 */
export type ToyPaint = keyof ReturnType<typeof toyMaterials>;
export type ToyShape = keyof ReturnType<typeof toyShapes>;
