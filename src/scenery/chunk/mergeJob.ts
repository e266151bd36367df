/**
 * Merges the pieces of one material into one geometry. Pieces of one vertex layout are written straight into typed
 * arrays, one at a time, so that the work can stop at a deadline; any other mix is merged at once.
 */
import { BufferAttribute, BufferGeometry, Euler, Matrix3, Matrix4, Vector3 } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { boxU, boxV, isSizedBox, type Shape, type SizedBox, sizedBox, unitBox } from './sizedBox';

/**
 * Placement of one shape: its origin in metres, angles in radians and a uniform scale. The shape
 * is only read here, since other pieces may use the same one.
 */
export interface Piece {
  shape: Shape;
  x: number;
  y: number;
  z: number;
  yaw: number;
  pitch: number;
  roll: number;
  scale: number;
}

/**
 * Call `write` until it returns true and only then `finish`; before that an incremental geometry
 * still has zeros where pieces are to come.
 */
export interface MergeJob {
  /** Writes pieces until all are in (true) or the deadline has passed (false). */
  write(deadline: number): boolean;
  /** The merged geometry, or null when the pieces do not fit together. */
  finish(): BufferGeometry | null;
}

/** The index 65535 restarts a strip in WebGL 2, so 16-bit indices serve one vertex fewer than they could count. */
export const MAX_SHORT_INDEX_VERTICES = 65535;
const LEADING_ATTRIBUTES = ['position', 'normal', 'uv'];

/**
 * Scratch objects shared by all jobs. `matrix` holds the piece last passed to `matrixOf`, so a
 * piece must be written completely before another is placed.
 */
const matrix = new Matrix4();
const normalMatrix = new Matrix3();
const rotation = new Euler();
const vertex = new Vector3();

/**
 * Needs at least one piece, since the first sets the layout that all others must match.
 */
export function startMerge(pieces: readonly Piece[]): MergeJob {
  const reference = sourceOf(pieces[0]);
  // Tangents would have to be turned with the piece, but the incremental path copies attributes it
  // does not know unchanged.
  const writable = reference.hasAttribute('position') && !reference.hasAttribute('tangent');
  if (writable && pieces.every((piece) => hasLayoutOf(reference, sourceOf(piece)))) {
    return new IncrementalMerge(pieces, reference);
  }
  // Here all the work happens in `finish`, whatever the deadline.
  return { write: () => true, finish: () => mergeAtOnce(pieces) };
}

function sourceOf({ shape }: Piece): BufferGeometry {
  return isSizedBox(shape) ? unitBox(shape.faces, shape.zs) : shape;
}

/** One order for every mesh, so that equal layouts look equal to whoever batches them. */
function orderedNames(geometry: BufferGeometry): string[] {
  const names = Object.keys(geometry.attributes);
  // The set keeps the first place of each name, so uv, position, color becomes position, uv,
  // color.
  return [...new Set([...LEADING_ATTRIBUTES.filter((name) => names.includes(name)), ...names])];
}

/**
 * The reference passes through this check too, as the first piece, so its own arrays are known to
 * be plain floats. Interleaved or integer attributes fail, because the merged arrays are always
 * Float32Array.
 */
function hasLayoutOf(reference: BufferGeometry, geometry: BufferGeometry): boolean {
  const names = Object.keys(reference.attributes);
  if (!geometry.index !== !reference.index || Object.keys(geometry.morphAttributes).length > 0) return false;
  if (Object.keys(geometry.attributes).length !== names.length) return false;
  return names.every((name) => {
    const wanted = reference.attributes[name];
    const attribute = geometry.attributes[name];
    return (
      attribute instanceof BufferAttribute &&
      attribute.array instanceof Float32Array &&
      attribute.itemSize === wanted.itemSize &&
      attribute.normalized === wanted.normalized
    );
  });
}

/**
 * Scales first, then turns by roll, yaw and pitch, then moves, so the scale does not affect the
 * position. The result is the shared `matrix`, valid until the next call.
 */
function matrixOf({ x, y, z, yaw, pitch, roll, scale }: Piece): Matrix4 {
  return matrix
    .makeRotationFromEuler(rotation.set(pitch, yaw, roll))
    .scale(vertex.setScalar(scale))
    .setPosition(x, y, z);
}

class IncrementalMerge implements MergeJob {
  private readonly geometry = new BufferGeometry();
  private nextPiece = 0;
  private vertexOffset = 0;
  private indexOffset = 0;

  constructor(
    private readonly pieces: readonly Piece[],
    reference: BufferGeometry,
  ) {
    // Totals are counted first so that each array is allocated once at its final size.
    let vertices = 0;
    let indices = 0;
    for (const piece of pieces) {
      const source = sourceOf(piece);
      vertices += source.attributes.position.count;
      indices += source.index?.count ?? 0;
    }
    for (const name of orderedNames(reference)) {
      const { itemSize, normalized } = reference.attributes[name];
      this.geometry.setAttribute(
        name,
        new BufferAttribute(new Float32Array(vertices * itemSize), itemSize, normalized),
      );
    }
    if (reference.index) {
      const array = vertices > MAX_SHORT_INDEX_VERTICES ? new Uint32Array(indices) : new Uint16Array(indices);
      this.geometry.setIndex(new BufferAttribute(array, 1));
    }
  }

  write(deadline: number): boolean {
    while (this.nextPiece < this.pieces.length) {
      // The clock is read after the piece, so even a call with an expired deadline moves on by
      // one.
      this.writePiece(this.pieces[this.nextPiece++]);
      if (performance.now() > deadline) break;
    }
    return this.nextPiece === this.pieces.length;
  }

  finish(): BufferGeometry {
    return this.geometry;
  }

  private writePiece(piece: Piece): void {
    const source = sourceOf(piece);
    const box = isSizedBox(piece.shape) ? piece.shape : null;
    // Also fills `matrix`, which `writePositions` reads below.
    normalMatrix.getNormalMatrix(matrixOf(piece));
    for (const name in this.geometry.attributes) {
      const { array, itemSize } = this.geometry.attributes[name];
      const from = source.attributes[name].array;
      const at = this.vertexOffset * itemSize;
      if (name === 'position') writePositions(from, array, at, box);
      else if (name === 'normal') writeNormals(from, array, at);
      else if (name === 'uv' && box) writeBoxUvs(source, array, at, box);
      else array.set(from, at);
    }
    const index = this.geometry.index?.array;
    if (index && source.index) {
      // Indices count from the piece's own first vertex. After a box of 24 vertices, corner 0 of
      // the next piece becomes 24.
      for (const corner of source.index.array) index[this.indexOffset++] = corner + this.vertexOffset;
    }
    this.vertexOffset += source.attributes.position.count;
  }
}

type Values = BufferAttribute['array'];

function writePositions(from: Values, to: Values, at: number, box: SizedBox | null): void {
  for (let i = 0; i < from.length; i += 3) {
    vertex.fromArray(from, i);
    // Rounded as a built box would be, so that a record and its geometry merge to the same bytes.
    if (box) vertex.set(Math.fround(vertex.x * box.w), Math.fround(vertex.y * box.h), Math.fround(vertex.z * box.d));
    vertex.applyMatrix4(matrix).toArray(to, at + i);
  }
}

function writeNormals(from: Values, to: Values, at: number): void {
  for (let i = 0; i < from.length; i += 3) {
    // The result is normalised, so a scaled piece keeps normals of length one.
    vertex.fromArray(from, i).applyNormalMatrix(normalMatrix);
    vertex.toArray(to, at + i);
  }
}

/**
 * The unit normal tells which face a vertex is on, and so which sides of the box its texture is
 * measured by.
 */
function writeBoxUvs(unit: BufferGeometry, to: Values, at: number, box: SizedBox): void {
  const { normal, uv } = unit.attributes;
  for (let i = 0; i < uv.count; i++) {
    to[at + 2 * i] = boxU(box, uv.getX(i), normal.getX(i));
    to[at + 2 * i + 1] = boxV(box, uv.getY(i), normal.getY(i));
  }
}

function mergeAtOnce(pieces: readonly Piece[]): BufferGeometry | null {
  const placed = pieces.map((piece) => {
    const { shape } = piece;
    // Placing changes the geometry itself, so a shape that others may use is cloned first.
    const geometry = isSizedBox(shape) ? sizedBox(shape.w, shape.h, shape.d, shape) : shape.clone();
    return geometry.applyMatrix4(matrixOf(piece));
  });
  // `mergeGeometries` refuses a mix of indexed and unindexed pieces, so the latter get the plain
  // index 0, 1, 2 and so on.
  if (placed.some((geometry) => geometry.index)) {
    for (const geometry of placed) {
      if (!geometry.index) geometry.setIndex([...Array(geometry.attributes.position.count).keys()]);
    }
  }
  const merged: BufferGeometry | null = mergeGeometries(placed);
  for (const geometry of placed) geometry.dispose();
  // Null means that the attributes did not match, and is passed on for the caller to handle.
  if (merged) {
    merged.attributes = Object.fromEntries(orderedNames(merged).map((name) => [name, merged.attributes[name]]));
  }
  return merged;
}
