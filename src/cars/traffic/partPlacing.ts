/** Short ways to put boxes, planes and cylinders on a traffic model. Sizes are width (x), height (y), length (z). */
import {
  BoxGeometry,
  type BufferGeometry,
  CylinderGeometry,
  type Material,
  Mesh,
  type Object3D,
  PlaneGeometry,
} from 'three';
import type { Corner } from '@/cars/geometry/shapes/orientedGeometry';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';

export type Size = readonly [width: number, height: number, length: number];

export const SIDES = [-1, 1] as const;

export function addPart(group: Object3D, material: Material, geometry: BufferGeometry, at: Corner = [0, 0, 0]): Mesh {
  const mesh = new Mesh(geometry, material);
  mesh.position.set(...at);
  group.add(mesh);
  return mesh;
}

/** The part at `at`, and its mirror image on the other side. */
export function addPair(group: Object3D, material: Material, geometry: BufferGeometry, [x, y, z]: Corner): Mesh[] {
  return SIDES.map((side) => {
    const mesh = addPart(group, material, geometry, [side * x, y, z]);
    mesh.scale.x = side;
    return mesh;
  });
}

export function addBox(group: Object3D, material: Material, size: Size, at: Corner): Mesh {
  const box = sharedPiece(`box:${size.map((metres) => metres.toFixed(4))}`, () => new BoxGeometry(...size));
  return addPart(group, material, box, at);
}

export function addBoxPair(group: Object3D, material: Material, size: Size, [x, y, z]: Corner): Mesh[] {
  return SIDES.map((side) => addBox(group, material, size, [side * x, y, z]));
}

/** A plane on each flank, facing outward, so that a picture on it reads the right way round from both sides. */
export function addFlankPlanes(group: Object3D, material: Material, length: number, height: number, at: Corner): void {
  for (const side of SIDES) {
    const plane = new PlaneGeometry(length, height).rotateY((side * Math.PI) / 2);
    addPart(group, material, plane, [side * at[0], at[1], at[2]]);
  }
}

/** A box that stands at its place already, for joining with others. */
export function placedBox(size: Size, at: Corner): BufferGeometry {
  return new BoxGeometry(...size).translate(...at);
}

/** A cylinder that lies along the car. */
export function lengthwiseCylinder(rearRadius: number, frontRadius: number, length: number, sides: number) {
  return new CylinderGeometry(rearRadius, frontRadius, length, sides).rotateX(Math.PI / 2);
}
