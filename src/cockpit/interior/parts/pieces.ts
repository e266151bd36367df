/** Ways to hang a piece in the cabin, for all who build it. */
import {
  type BufferGeometry,
  CircleGeometry,
  Group,
  type Material,
  Matrix4,
  Mesh,
  type Object3D,
  TorusGeometry,
  Vector3,
} from 'three';
import { inMetres } from '../../materials/inMetres';

export type Place = readonly [x: number, y: number, z: number];

export const UP = new Vector3(0, 1, 0);
export const REARWARD = new Vector3(0, 0, 1);
/** Left, then right. */
export const SIDES = [-1, 1] as const;

const ORIGIN: Place = [0, 0, 0];
const basis = new Matrix4();

/** `tilt` is about the car's x, its top towards the rear. */
export function addPiece(
  parent: Object3D,
  shape: BufferGeometry,
  material: Material,
  at: Place = ORIGIN,
  tilt = 0,
): Mesh {
  const piece = new Mesh(shape, material);
  piece.position.set(...at);
  piece.rotation.x = tilt;
  parent.add(piece);
  return piece;
}

export function addGroup(parent: Object3D, at: Place): Group {
  const group = new Group();
  group.position.set(...at);
  parent.add(group);
  return group;
}

/** Turns the front of a piece, its +z, towards a point of its parent's frame. */
export function faceTowards(piece: Object3D, point: Vector3): void {
  piece.quaternion.setFromRotationMatrix(basis.lookAt(point, piece.position, UP));
}

/** Lays a piece on a surface that leans along the car only. */
export function layOn(piece: Object3D, normal: Vector3): void {
  piece.quaternion.setFromUnitVectors(REARWARD, normal);
}

export function discShape(radius: number, segments: number): BufferGeometry {
  return inMetres(new CircleGeometry(radius, segments), 2 * radius, 2 * radius);
}

export function ringShape(radius: number, tube: number, sides: number, segments: number): BufferGeometry {
  return inMetres(new TorusGeometry(radius, tube, sides, segments), 2 * Math.PI * radius, 2 * Math.PI * tube);
}

/** A perforated disc in a metal ring, facing +z. */
export function addSpeaker(parent: Object3D, materials: { grille: Material; alu: Material }, size: SpeakerSize): void {
  const { radius, tube, segments, ringZ } = size;
  addPiece(parent, discShape(radius, segments), materials.grille);
  addPiece(parent, ringShape(radius + 0.001, tube, 8, 40), materials.alu, [0, 0, ringZ]);
}

interface SpeakerSize {
  radius: number;
  tube: number;
  segments: number;
  ringZ: number;
}
