/** Ways of putting a piece on a car so that it lies on the body, however round that is where the piece goes. */
import { BoxGeometry, BufferGeometry, Float32BufferAttribute, type Material, Matrix4, type Mesh, Vector3 } from 'three';
import { addMesh, type BuildContext, surfaceY, surfaceZ } from '@/cars/build/buildContext';
import { SurfaceProbeGrid } from '@/cars/geometry/SurfaceProbeGrid';
import { sharedPiece } from '@/cars/geometry/sharing/sharedPiece';
import { bend, evenly, type Vec3 } from './solids';

/** The longest piece of a bar that stays straight on a face, and how the face is searched for where a ray misses it. */
const FACE = { acrossM: 0.09, upM: 0.08, searchStepM: 0.01, searchM: 0.3, overEdgeM: 0.02 } as const;
/** An end's lower edge is read this far inside its tip, which lies within `tipBelowM` of the underside. */
const END_EDGE = { insideM: 0.1, tipBelowM: 0.5 } as const;

export function unitBox(): BufferGeometry {
  return sharedPiece('unitBox', () => new BoxGeometry());
}

export function addBox(build: BuildContext, material: Material, size: Vec3, at: Vec3, turn: Vec3 = [0, 0, 0]): Mesh {
  const box = addMesh(build, unitBox(), material, ...at);
  box.scale.set(...size);
  box.rotation.set(...turn);
  return box;
}

/** Adds the mirror image of a finished piece of the right side, tags and all. Answers both. */
export function onBothSides(right: Mesh): [right: Mesh, left: Mesh] {
  const left = right.clone();
  left.position.x *= -1;
  left.rotation.y *= -1;
  left.rotation.z *= -1;
  left.scale.x *= -1;
  right.parent?.add(left);
  return [right, left];
}

/** Marks a piece as too small to matter on the distant copies of a car. */
export function nearOnly(mesh: Mesh): Mesh {
  mesh.userData.nearOnly = true;
  return mesh;
}

export interface TopSpot {
  x?: number;
  z: number;
  /** The piece follows the slope of the body over this length, and over this width when it has one. */
  length: number;
  width?: number;
  lift: number;
}

/** Adds a piece, modelled round its own centre, on the hood, the roof or the deck. */
export function layOnTop(build: BuildContext, geometry: BufferGeometry, material: Material, spot: TopSpot): Mesh {
  const { x = 0, z, length, width, lift } = spot;
  const [ahead, behind] = [surfaceY(build, x, z - length / 2), surfaceY(build, x, z + length / 2)];
  const mesh = addMesh(build, geometry, material, x, (ahead + behind) / 2 + lift, z);
  mesh.rotation.x = Math.atan2(ahead - behind, length);
  if (width) mesh.rotation.z = Math.atan2(surfaceY(build, x + width / 2, z) - surfaceY(build, x - width / 2, z), width);
  return mesh;
}

/** Adds a box bent to the top of the body; the y of `at` is its centre's height over that surface. */
export function addTopPiece(build: BuildContext, material: Material, size: Vec3, [atX, lift, atZ]: Vec3): Mesh {
  const box = new BoxGeometry(...size, Math.ceil(size[0] / FACE.acrossM), 1, Math.ceil(size[2] / FACE.acrossM));
  bend(box, (x, y, z) => [atX + x, surfaceY(build, atX + x, atZ + z) + lift + y, atZ + z]);
  return addMesh(build, box, material);
}

/** The underside's height at (x, z); the clearance beside the body. */
export function undersideY({ entry, spec }: BuildContext, x: number, z: number): number {
  return entry.probeY.hit(x, z, 0, 1) ?? spec.clearance;
}

/** Height of the lower edge of the nose or the tail, which on many cars lies well above the clearance. */
export function endEdgeY(build: BuildContext, front: boolean): number {
  const { clearance } = build.spec;
  const reaches = evenly(clearance, clearance + END_EDGE.tipBelowM, 5).map((y) =>
    Math.abs(surfaceZ(build, front, 0, y)),
  );
  return undersideY(build, 0, (Math.max(...reaches) - END_EDGE.insideM) * (front ? -1 : 1));
}

/** The z of the nose or the tail at (x, y); null where a ray passes that end by. */
export function faceHit({ entry, spec, measures }: BuildContext, front: boolean, x: number, y: number): number | null {
  const outwards = front ? -1 : 1;
  const arch = measures.arches[front ? 0 : 1];
  const z = entry.probeZ.hit(x, y, outwards * spec.length, -outwards);
  return z !== null && outwards * (z - arch.z) > arch.r ? z : null;
}

export type Face = (x: number, y: number) => number;

/** The nose or the tail as a surface without holes: below and beside the body it carries on from the nearest edge. */
export function faceOf(build: BuildContext, front: boolean): Face {
  const lowest = endEdgeY(build, front) + FACE.overEdgeM;
  return (x, y) => {
    const height = Math.max(y, lowest);
    for (let inwards = 0; inwards < FACE.searchM; inwards += FACE.searchStepM) {
      const z = faceHit(build, front, Math.max(0, Math.abs(x) - inwards), height);
      if (z !== null) return z;
    }
    return surfaceZ(build, front, 0, height);
  };
}

/** Adds a box bent to a face; the z of `at` is how far its centre stands out of that surface. */
export function addFacePiece(build: BuildContext, face: Face, material: Material, size: Vec3, at: Vec3): Mesh {
  const box = new BoxGeometry(...size, Math.ceil(size[0] / FACE.acrossM), Math.ceil(size[1] / FACE.upM));
  return addMesh(build, bendToFace(box, face, at), material);
}

export function bendToFace(geometry: BufferGeometry, face: Face, [atX, atY, proud]: Vec3): BufferGeometry {
  const offset = Math.sign(face(atX, atY)) * proud;
  return bend(geometry, (x, y, z) => [atX + x, atY + y, face(atX + x, atY + y) + offset + z]);
}

/** The body panel of this key, while it hangs on the car. */
export function panelOf({ body }: BuildContext, key: string): Mesh | undefined {
  return body.children.find((child): child is Mesh => child.name === `shell:${key}`);
}

/** A probe along the car, in the body's frame, over pieces that are on it already. */
export function* probeOver({ body }: BuildContext, meshes: readonly Mesh[]): Generator<void, SurfaceProbeGrid> {
  body.updateWorldMatrix(true, true);
  const toBody = body.matrixWorld.clone().invert();
  const [corner, transform] = [new Vector3(), new Matrix4()];
  const corners: number[] = [];
  for (const { geometry, matrixWorld } of meshes) {
    const { position } = geometry.attributes;
    transform.multiplyMatrices(toBody, matrixWorld);
    for (let at = 0; at < (geometry.index ?? position).count; at++) {
      corner.fromBufferAttribute(position, geometry.index?.getX(at) ?? at).applyMatrix4(transform);
      corners.push(corner.x, corner.y, corner.z);
    }
    yield;
  }
  const soup = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3));
  return yield* SurfaceProbeGrid.build(soup, 'z');
}
