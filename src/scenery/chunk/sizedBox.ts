/**
 * Boxes that keep only the faces a driver can see: the vocabulary of nearly all scenery. A box is either built at
 * once (`sizedBox`) or described by a `SizedBox` record that becomes vertices only when its chunk is merged.
 */
import { BoxGeometry, BufferAttribute, BufferGeometry } from 'three';

/** One bit per face, in the order in which a box geometry lists its faces. */
export const BOX_FACE = { px: 1, nx: 2, py: 4, ny: 8, pz: 16, nz: 32 } as const;

export const FACES_ALL = 63;
export const FACES_X = BOX_FACE.px | BOX_FACE.nx;
export const FACES_Z = BOX_FACE.pz | BOX_FACE.nz;
export const FACE_TOP = BOX_FACE.py;
export const FACES_SIDES = FACES_X | FACES_Z;
export const FACES_NO_BOTTOM = FACES_ALL & ~BOX_FACE.ny;
export const FACES_NO_TOP = FACES_ALL & ~BOX_FACE.py;
/** For things that run on from chunk to chunk and stand on the ground. */
export const FACES_X_TOP = FACES_X | BOX_FACE.py;
/** For things that run on from chunk to chunk and hang in the air. */
export const FACES_NO_ENDS = FACES_ALL & ~FACES_Z;
/** For small flat things on the road, such as studs. */
export const FACES_Z_TOP = FACES_Z | BOX_FACE.py;

/** The x face that looks toward the road centre from a box at lateral position `x`. */
export function innerFace(x: number): number {
  return x < 0 ? BOX_FACE.px : BOX_FACE.nx;
}

/** The x face that looks away from the road. */
export function outerFace(x: number): number {
  return x < 0 ? BOX_FACE.nx : BOX_FACE.px;
}

export interface BoxOptions {
  /** Mask of `BOX_FACE` bits; all six by default. */
  faces?: number;
  /** Texture scale across u: positive is repeats over the face, negative is metres per repeat. */
  su?: number;
  /** Texture scale across v, like `su`. */
  sv?: number;
  /** Added to u. */
  uo?: number;
  /** Segments along z. */
  zs?: number;
}

/** A box described, not built: it costs a few numbers until its chunk is merged. */
export interface SizedBox extends Readonly<Required<BoxOptions>> {
  readonly isSizedBox: true;
  readonly w: number;
  readonly h: number;
  readonly d: number;
}

/** Anything that a chunk builder can place. */
export type Shape = BufferGeometry | SizedBox;

export function isSizedBox(shape: Shape): shape is SizedBox {
  return 'isSizedBox' in shape;
}

function describeBox(w: number, h: number, d: number, options: BoxOptions): SizedBox {
  const { faces = FACES_ALL, su = 1, sv = 1, uo = 0, zs = 1 } = options;
  return { isSizedBox: true, w, h, d, faces, su, sv, uo, zs };
}

/** Describes a box for a chunk builder. A flat one is built at once: a scaled unit box cannot stand in for it. */
export function boxPart(w: number, h: number, d: number, options: BoxOptions = {}): Shape {
  if (w > 0 && h > 0 && d > 0) return describeBox(w, h, d, options);
  return sizedBox(w, h, d, { ...options, zs: 1, uo: 0 });
}

export function boxFaces(w: number, h: number, d: number, faces: number): Shape {
  return boxPart(w, h, d, { faces });
}

/** Builds a box now, as a geometry that the caller owns. */
export function sizedBox(w: number, h: number, d: number, options: BoxOptions = {}): BufferGeometry {
  const box = describeBox(w, h, d, options);
  const whole = new BoxGeometry(w, h, d, 1, 1, box.zs);
  const { normal, uv } = whole.attributes;
  for (let i = 0; i < uv.count; i++) {
    uv.setXY(i, boxU(box, uv.getX(i), normal.getX(i)), boxV(box, uv.getY(i), normal.getY(i)));
  }
  return box.faces === FACES_ALL && box.zs === 1 ? whole : keepFaces(whole, box.faces);
}

/** The u of a box vertex, from its 0..1 coordinate on a face whose normal has the given x. */
export function boxU(box: SizedBox, u: number, normalX: number): number {
  if (box.su >= 0) return u * box.su + box.uo;
  return (u * (Math.abs(normalX) > 0.5 ? box.d : box.w)) / -box.su + box.uo;
}

/** The v of a box vertex, from its 0..1 coordinate on a face whose normal has the given y. */
export function boxV(box: SizedBox, v: number, normalY: number): number {
  if (box.su >= 0) return v * box.sv;
  return (v * (Math.abs(normalY) > 0.5 ? box.d : box.h)) / -box.sv;
}

/** Every face owns a run of vertices and one group of the index, so dropping faces is copying the other runs. */
function keepFaces(whole: BoxGeometry, faces: number): BufferGeometry {
  const wholeIndex = whole.index?.array ?? new Uint16Array();
  const keptVertices: number[] = [];
  const index: number[] = [];
  whole.groups.forEach(({ start, count }, face) => {
    if (!(faces & (1 << face))) return;
    const corners = wholeIndex.slice(start, start + count);
    const first = Math.min(...corners);
    const last = Math.max(...corners);
    for (const corner of corners) index.push(corner - first + keptVertices.length);
    for (let vertex = first; vertex <= last; vertex++) keptVertices.push(vertex);
  });

  const geometry = new BufferGeometry().setIndex(index);
  for (const [name, { array, itemSize, normalized }] of Object.entries(whole.attributes)) {
    const values = keptVertices.flatMap((vertex) => [...array.subarray(vertex * itemSize, (vertex + 1) * itemSize)]);
    geometry.setAttribute(name, new BufferAttribute(new Float32Array(values), itemSize, normalized));
  }
  return geometry;
}

const unitBoxes = new Map<number, BufferGeometry>();

/** The shared 1 m cube with those faces and z segments. Never change or dispose it. */
export function unitBox(faces: number, zs = 1): BufferGeometry {
  const key = faces + 64 * zs;
  let geometry = unitBoxes.get(key);
  if (!geometry) {
    geometry = sizedBox(1, 1, 1, { faces, zs });
    unitBoxes.set(key, geometry);
  }
  return geometry;
}
