/** Low-polygon pieces for the seasons' scenery, each in one colour that darkens towards the floor. */
import {
  BoxGeometry,
  type BufferGeometry,
  Color,
  ConeGeometry,
  CylinderGeometry,
  Euler,
  Float32BufferAttribute,
  IcosahedronGeometry,
  Matrix4,
  Quaternion,
  TorusGeometry,
  Vector3,
} from 'three';
import { clamp } from '@/base/maths';

export type At = readonly [x: number, y: number, z: number];

/**
 * The scale is applied first, then the turn, then the move, so `scale` runs along the shape's own
 * axes and `at` is where its origin ends up.
 */
export interface Pose {
  readonly at: At;
  /** Radians about x, y and z. */
  readonly turn?: At;
  readonly scale?: At;
}

export interface Scenery {
  /** In the stage's own material. */
  readonly solid: BufferGeometry[];
  /** Gives light, and takes none. */
  readonly lamps: BufferGeometry[];
}

/** The darkest share of the colour, and the height from which it is whole. */
const SHADE = { floor: 0.8, wholeFromY: 3 } as const;

/**
 * Takes the shape over: an indexed one is disposed of here and replaced, any other is changed in
 * place. Pass a fresh shape to each call.
 */
function placed(shape: BufferGeometry, { at, turn = [0, 0, 0], scale = [1, 1, 1] }: Pose): BufferGeometry {
  const piece = shape.index ? shape.toNonIndexed() : shape;
  if (piece !== shape) shape.dispose();
  // Positions alone are kept. The normals are computed anew once the pose is applied, and since no
  // two triangles share a corner by now, each face comes out flat.
  for (const name of ['uv', 'normal']) piece.deleteAttribute(name);
  const pose = new Matrix4().compose(
    new Vector3(...at),
    new Quaternion().setFromEuler(new Euler(...turn)),
    new Vector3(...scale),
  );
  piece.applyMatrix4(pose).computeVertexNormals();
  return piece;
}

/**
 * Reads the height of each vertex as it stands in the scene, so it has to run after `placed`;
 * before that, y would be measured from the shape's own middle.
 */
function painted(piece: BufferGeometry, hex: number, shadeAt: (y: number) => number): BufferGeometry {
  const { position } = piece.attributes;
  const colour = new Color(hex);
  const colours = new Float32BufferAttribute(new Float32Array(3 * position.count), 3);
  for (let vertex = 0; vertex < position.count; vertex++) {
    const share = shadeAt(position.getY(vertex));
    colours.setXYZ(vertex, colour.r * share, colour.g * share, colour.b * share);
  }
  return piece.setAttribute('color', colours);
}

/**
 * At y 0 the share is 0.8, at 1.5 it is 0.9, and from 3 upwards it stays 1. The clamp also holds
 * corners below the floor at 0.8.
 */
const shadeAtHeight = (y: number) => SHADE.floor + (1 - SHADE.floor) * clamp(y / SHADE.wholeFromY, 0, 1);

export function solid(shape: BufferGeometry, hex: number, pose: Pose): BufferGeometry {
  return painted(placed(shape, pose), hex, shadeAtHeight);
}

/**
 * The share is 1 at each height, so a lamp keeps its whole colour down to the floor.
 */
export function lamp(shape: BufferGeometry, hex: number, pose: Pose): BufferGeometry {
  return painted(placed(shape, pose), hex, () => 1);
}

export const box = (width: number, height: number, depth: number) => new BoxGeometry(width, height, depth);
export const post = (top: number, bottom: number, height: number, sides = 6) =>
  new CylinderGeometry(top, bottom, height, sides);
export const cone = (radius: number, height: number, sides = 8) => new ConeGeometry(radius, height, sides);
/** `detail` 0 is a rock, 1 a bush. */
export const lump = (radius: number, detail: 0 | 1 = 0) => new IcosahedronGeometry(radius, detail);
export const ring = (radius: number, thickness: number, sides: number) =>
  new TorusGeometry(radius, thickness, 6, sides);
