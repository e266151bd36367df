/**
 * The shapes that a venue is put together from. All bring colour and texture coordinates, and the solid ones normals,
 * so that any of a kind merge into one mesh; what nobody can see is cut away before that.
 */
import {
  type Box3,
  BufferAttribute,
  BufferGeometry,
  CatmullRomCurve3,
  Color,
  type ColorRepresentation,
  CylinderGeometry,
  Float32BufferAttribute,
  IcosahedronGeometry,
  PlaneGeometry,
  Triangle,
  TubeGeometry,
  Vector3,
} from 'three';
import { mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import { FACES_ALL, sizedBox } from '@/scenery/chunk/sizedBox';
import { type AtlasCell, POSTO_ATLAS } from './postoTextures';

export type Triple = readonly [x: number, y: number, z: number];

/** An ellipsoid: `sy` stretches its height. */
export interface Blob {
  readonly x: number;
  readonly y: number;
  readonly z: number;
  readonly r: number;
  readonly sy: number;
}

const TUBE = { segments: 10, sides: 4 } as const;
/** A blob is a polyhedron, whose faces lie a little inside its radius. */
const BLOB_CORE = 0.9;
/** What lies this low shows nobody its underside. */
const GROUND = { underY: -0.001, lyingY: 0.021, facingDown: -0.9 } as const;
const WELD_DISTANCE = 0.00001;

export function tintGeometry(geometry: BufferGeometry, colour: ColorRepresentation): BufferGeometry {
  const tinted = geometry.index ? geometry.toNonIndexed() : geometry;
  if (tinted !== geometry) geometry.dispose();
  const { count } = tinted.attributes.position;
  const { r, g, b } = new Color(colour);
  const colours = new Float32Array(3 * count);
  for (let i = 0; i < colours.length; i += 3) colours.set([r, g, b], i);
  tinted.setAttribute('color', new BufferAttribute(colours, 3));
  if (!tinted.hasAttribute('uv')) tinted.setAttribute('uv', new Float32BufferAttribute(new Float32Array(2 * count), 2));
  return tinted;
}

function mapToCell(geometry: BufferGeometry, { u0, u1, v0, v1 }: AtlasCell, centre = false): BufferGeometry {
  const { uv } = geometry.attributes;
  for (let i = 0; i < uv.count; i++) {
    const [u, v] = centre ? [0.5, 0.5] : [uv.getX(i), uv.getY(i)];
    uv.setXY(i, u0 + u * (u1 - u0), v0 + v * (v1 - v0));
  }
  return geometry;
}

function place(geometry: BufferGeometry, x: number, y: number, z: number, yaw = 0): BufferGeometry {
  if (yaw !== 0) geometry.rotateY(yaw);
  return geometry.translate(x, y, z);
}

/** `faces` is a mask of `BOX_FACE` bits. */
export function propBox(
  [w, h, d]: Triple,
  [x, y, z]: Triple,
  colour: ColorRepresentation,
  yaw = 0,
  faces = FACES_ALL,
): BufferGeometry {
  return tintGeometry(place(sizedBox(w, h, d, { faces }), x, y, z, yaw), colour);
}

/** Without a top radius it is a bare cone. */
export function propCylinder(
  radius: number,
  height: number,
  [x, y, z]: Triple,
  colour: ColorRepresentation,
  sides = 8,
  topRadius = radius,
): BufferGeometry {
  const cylinder = new CylinderGeometry(topRadius, radius, height, sides, 1, topRadius <= 0);
  return tintGeometry(place(cylinder, x, y, z), colour);
}

export function propBlob({ x, y, z, r, sy }: Blob, colour: ColorRepresentation): BufferGeometry {
  return tintGeometry(place(new IcosahedronGeometry(r, 1).scale(1, sy, 1), x, y, z), colour);
}

export function propTube(points: readonly Triple[], radius: number, colour: ColorRepresentation): BufferGeometry {
  const curve = new CatmullRomCurve3(points.map((point) => new Vector3(...point)));
  return tintGeometry(new TubeGeometry(curve, TUBE.segments, radius, TUBE.sides), colour);
}

/** For the unlit material, which needs no normals. */
function unlit(geometry: BufferGeometry, colour: ColorRepresentation): BufferGeometry {
  return tintGeometry(geometry.deleteAttribute('normal'), colour);
}

/** Any shape in one colour of light. */
export function litShape(geometry: BufferGeometry, colour: ColorRepresentation): BufferGeometry {
  return mapToCell(unlit(geometry, colour), POSTO_ATLAS.white, true);
}

export function litBox([w, h, d]: Triple, [x, y, z]: Triple, colour: ColorRepresentation, yaw = 0): BufferGeometry {
  return litShape(place(sizedBox(w, h, d), x, y, z, yaw), colour);
}

/** An upright picture that faces +z. */
export function atlasPanel(
  width: number,
  height: number,
  [x, y, z]: Triple,
  cell: AtlasCell,
  yaw = 0,
  brightness = 1,
): BufferGeometry {
  const panel = mapToCell(new PlaneGeometry(width, height), cell);
  return unlit(place(panel, x, y, z, yaw), new Color().setScalar(brightness));
}

/** A spot of light, or of darkness, on the ground. */
export function glowDecal(
  width: number,
  depth: number,
  [x, y, z]: Triple,
  colour: ColorRepresentation,
  yaw = 0,
): BufferGeometry {
  const decal = mapToCell(new PlaneGeometry(width, depth).rotateX(-Math.PI / 2), POSTO_ATLAS.glow);
  return unlit(place(decal, x, y, z, yaw), colour);
}

/** A copy with the triangles that `keeps` answers for, given the index of their first corner. */
function keepTriangles(geometry: BufferGeometry, keeps: (first: number) => boolean): BufferGeometry {
  const firsts: number[] = [];
  for (let first = 0; first < geometry.attributes.position.count; first += 3) if (keeps(first)) firsts.push(first);
  const kept = new BufferGeometry();
  for (const [name, { array, itemSize, normalized }] of Object.entries(geometry.attributes)) {
    const values = new Float32Array(3 * itemSize * firsts.length);
    firsts.forEach((first, triangle) => {
      values.set(array.subarray(first * itemSize, (first + 3) * itemSize), 3 * itemSize * triangle);
    });
    kept.setAttribute(name, new BufferAttribute(values, itemSize, normalized));
  }
  geometry.dispose();
  return kept;
}

/** Leaves out what is buried in the blobs. The same geometry comes back when nothing is. */
export function cullInsideBlobs(geometry: BufferGeometry, blobs: readonly Blob[]): BufferGeometry {
  const { position } = geometry.attributes;
  const isInside = (corner: number): boolean =>
    blobs.some(({ x, y, z, r, sy }) => {
      const core = BLOB_CORE * r;
      const [dx, dy, dz] = [position.getX(corner) - x, position.getY(corner) - y, position.getZ(corner) - z];
      return (dx / core) ** 2 + (dy / (core * sy)) ** 2 + (dz / core) ** 2 < 1;
    });
  const isBuried = (first: number): boolean => isInside(first) && isInside(first + 1) && isInside(first + 2);
  for (let first = 0; first < position.count; first += 3) {
    if (isBuried(first)) return keepTriangles(geometry, (other) => !isBuried(other));
  }
  return geometry;
}

const CORNERS = [0, 1, 2, 3, 4, 5, 6, 7] as const;

function cornersOf({ min, max }: Box3): Vector3[] {
  return CORNERS.map(
    (bits) => new Vector3(bits & 1 ? max.x : min.x, bits & 2 ? max.y : min.y, bits & 4 ? max.z : min.z),
  );
}

/** Leaves out what the ground hides, and with a view box whatever is turned away from all of it. */
export function cullUnseen(geometry: BufferGeometry, viewBox?: Box3): BufferGeometry {
  const eyes = viewBox && cornersOf(viewBox);
  const { position } = geometry.attributes;
  const triangle = new Triangle();
  const normal = new Vector3();
  const toEye = new Vector3();
  return keepTriangles(geometry, (first) => {
    triangle.setFromAttributeAndIndices(position, first, first + 1, first + 2);
    const { a, b, c } = triangle;
    const top = Math.max(a.y, b.y, c.y);
    triangle.getNormal(normal);
    if (top < GROUND.underY || (top <= GROUND.lyingY && normal.y < GROUND.facingDown)) return false;
    return !eyes || eyes.some((eye) => toEye.subVectors(eye, a).dot(normal) > 0);
  });
}

export function weldGeometry(geometry: BufferGeometry): BufferGeometry {
  const welded = mergeVertices(geometry, WELD_DISTANCE);
  geometry.dispose();
  return welded;
}

export function finishSolid(geometry: BufferGeometry, viewBox?: Box3): BufferGeometry {
  return weldGeometry(cullUnseen(geometry, viewBox));
}
