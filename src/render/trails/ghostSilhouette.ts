/**
 * A car reduced to one light mesh of positions, for its afterimages: welded on a coarse grid, each triangle once. The
 * work yields often, since it runs inside frames.
 */
import { BufferAttribute, BufferGeometry, InstancedMesh, Matrix4, Mesh, type Object3D, Vector3 } from 'three';
import { tripleHash } from '@/base/hashes';
import type { BuiltCar } from '@/cars/build/builtCar';
import { objectMarks } from '@/render/marks';

/**
 * Only group is walked for geometry; glow and reflection are there to be recognised on the way and
 * skipped.
 */
export type GhostSource = Pick<BuiltCar, 'group' | 'glow' | 'reflection'>;

/**
 * The yields carry no value. The result is the generator's return value, so a caller has to resume
 * it until done, and yield* hands the inner result up.
 */
type Steps<Result> = Generator<void, Result, void>;

interface Piece {
  position: BufferGeometry['attributes'][string];
  index: BufferAttribute | null;
  /** Its draw range. */
  first: number;
  triangles: number;
  /** Into the space of the car's group. */
  matrix: Matrix4;
}

/** For each welded vertex, the sum of the positions in its cell and their number: four values. */
interface Welded {
  sums: Float32Array;
  /** For each piece, the welded vertex of each of its own. */
  weldedOf: Uint32Array[];
}

/**
 * Ten bits an axis give 1024 cells of 2.5 cm, or 25.6 m centred on the origin of the car's group.
 * Points more than 12.8 m out on an axis wrap round and would weld with cells on the other side.
 */
const CELL = { sizeM: 0.025, bits: 10 } as const;
const ITEMS_PER_STEP = 4096;

const sumOf = (values: number[]): number => values.reduce((sum, value) => sum + value, 0);

/** An open-addressed table of the numbers 0, 1, 2…; the caller keeps what they stand for. */
class HashSlots {
  readonly slots: Int32Array;
  private readonly bits: number;

  /**
   * The size is rounded up to a power of two, so that a slot can be cut from the top bits of a
   * hash: 1500 asked for gives 11 bits and 2048 slots. A slot of -1 is free. The caller must ask
   * for more slots than it will fill, as a probe ends only at a match or a free slot.
   */
  constructor(leastSlots: number) {
    this.bits = Math.max(4, Math.ceil(Math.log2(leastSlots)));
    this.slots = new Int32Array(2 ** this.bits).fill(-1);
  }

  /**
   * The unsigned shift keeps the top bits, so a negative hash also lands within the table. At
   * least 4 bits are kept, since a shift by 32 would count as a shift by 0.
   */
  first(hash: number): number {
    return hash >>> (32 - this.bits);
  }

  /**
   * Linear probing: past the last slot the search goes on from slot 0.
   */
  after(slot: number): number {
    return (slot + 1) % this.slots.length;
  }
}

function collectPieces({ group, glow, reflection }: GhostSource): Piece[] {
  // World matrices of the parents and of everything below must be fresh before they are read. The
  // inverse then takes out where the car stands, so the mesh comes out the same anywhere on the
  // road.
  group.updateWorldMatrix(true, true);
  const toGroup = group.matrixWorld.clone().invert();
  const pieces: Piece[] = [];

  function addPiece({ geometry, matrixWorld }: Mesh): void {
    const { index, drawRange, attributes } = geometry;
    const { position } = attributes;
    if (!position || position.itemSize < 3) return;
    // The draw range may reach past the data, as its count is Infinity by default, so the end is
    // held to the index or, without one, to the vertices. A leftover of one or two corners is
    // dropped, and a range that starts beyond the end gives no piece.
    const end = Math.min((index ?? position).count, drawRange.start + drawRange.count);
    const triangles = Math.floor((end - drawRange.start) / 3);
    const matrix = new Matrix4().multiplyMatrices(toGroup, matrixWorld);
    if (triangles > 0) pieces.push({ position, index, first: drawRange.start, triangles, matrix });
  }

  function walk(object: Object3D): void {
    const { batchProxies, laser } = objectMarks(object);
    // Returning here also leaves out all the children, so one hidden parent hides its whole
    // branch.
    if (!object.visible || object === glow || object === reflection || laser) return;
    // Proxies take the place of the object's own mesh, but its children are still walked. An
    // instanced mesh is left out, as its one world matrix does not tell where its instances are.
    if (batchProxies) batchProxies().forEach(addPiece);
    else if (object instanceof Mesh && !(object instanceof InstancedMesh)) addPiece(object);
    object.children.forEach(walk);
  }

  walk(group);
  return pieces;
}

function cellOf(metres: number): number {
  // Rounding down, not towards zero, keeps the cells on both sides of zero equally wide. 0.06 m
  // falls in cell 2 and gives 514; -0.01 m falls in cell -1 and gives 511.
  return (Math.floor(metres / CELL.sizeM) + 2 ** (CELL.bits - 1)) & (2 ** CELL.bits - 1);
}

function* weld(pieces: Piece[]): Steps<Welded> {
  const total = sumOf(pieces.map(({ position }) => position.count));
  // There can be no more cells than vertices, so a third of the slots or more stay free and each
  // probe comes to an end.
  const table = new HashSlots(1.5 * total);
  const keys = new Int32Array(total);
  const sums = new Float32Array(4 * total);
  const weldedOf = pieces.map(({ position }) => new Uint32Array(position.count));
  const point = new Vector3();
  let cells = 0;
  let done = 0;
  for (const [nth, { position, matrix }] of pieces.entries()) {
    for (let vertex = 0; vertex < position.count; vertex++) {
      const { x, y, z } = point.fromBufferAttribute(position, vertex).applyMatrix4(matrix);
      // x takes bits 0 to 9, y 10 to 19 and z 20 to 29. The key stays below 2 ** 30, so it is
      // never negative and survives the Int32Array unchanged.
      const key = cellOf(x) | (cellOf(y) << CELL.bits) | (cellOf(z) << (2 * CELL.bits));
      let slot = table.first(tripleHash(key, 0, 0));
      // A slot holds a cell's number, not its key. Different keys can meet in one slot, so the key
      // is compared before the cell is taken as found.
      while (table.slots[slot] >= 0 && keys[table.slots[slot]] !== key) slot = table.after(slot);
      if (table.slots[slot] < 0) table.slots[slot] = cells++;
      const cell = table.slots[slot];
      keys[cell] = key;
      weldedOf[nth][vertex] = cell;
      sums[4 * cell] += x;
      sums[4 * cell + 1] += y;
      sums[4 * cell + 2] += z;
      // The fourth value counts the vertices; the division that makes a mean of the sums waits
      // until assemble.
      sums[4 * cell + 3]++;
      // The count runs on across pieces, so many small ones share a step.
      if (++done % ITEMS_PER_STEP === 0) yield;
    }
  }
  return { sums, weldedOf };
}

/** Triangles without repeats. The same corners the other way round face the other side, and are another triangle. */
class TriangleSet {
  readonly corners: Uint32Array;
  count = 0;
  private readonly table: HashSlots;

  /**
   * The room is for the worst case, in which no triangle repeats, and at least half of the slots
   * stay free for the probes.
   */
  constructor(most: number) {
    this.corners = new Uint32Array(3 * most);
    this.table = new HashSlots(2 * most);
  }

  add(a: number, b: number, c: number): void {
    // Welding can pull two corners of a small triangle into one cell, which leaves it without
    // area.
    if (a === b || b === c || a === c) return;
    // Turning the corners until the smallest leads gives each triangle one spelling without
    // changing its winding: (7, 2, 5) becomes (2, 5, 7), while (7, 5, 2) becomes (2, 7, 5) and
    // stays distinct.
    if (a < b && a < c) this.addFromSmallest(a, b, c);
    else if (b < c) this.addFromSmallest(b, c, a);
    else this.addFromSmallest(c, a, b);
  }

  private addFromSmallest(a: number, b: number, c: number): void {
    const { table, corners } = this;
    let slot = table.first(tripleHash(a, b, c));
    for (; table.slots[slot] >= 0; slot = table.after(slot)) {
      const at = 3 * table.slots[slot];
      if (corners[at] === a && corners[at + 1] === b && corners[at + 2] === c) return;
    }
    const at = 3 * this.count;
    table.slots[slot] = this.count++;
    corners[at] = a;
    corners[at + 1] = b;
    corners[at + 2] = c;
  }
}

function* distinctTriangles(pieces: Piece[], { weldedOf }: Welded): Steps<Uint32Array> {
  const set = new TriangleSet(sumOf(pieces.map(({ triangles }) => triangles)));
  let done = 0;
  for (const [nth, { index, first, triangles, matrix }] of pieces.entries()) {
    // Two lookups: from the element to the piece's own vertex, through the index if there is one,
    // and from there to the welded vertex.
    const corner = (element: number): number => weldedOf[nth][index ? index.getX(element) : element];
    // A mirrored piece would turn its faces inside out.
    const [second, third] = matrix.determinant() < 0 ? [2, 1] : [1, 2];
    for (let at = first; at < first + 3 * triangles; at += 3) {
      set.add(corner(at), corner(at + second), corner(at + third));
      if (++done % ITEMS_PER_STEP === 0) yield;
    }
  }
  // This is a view of the set's larger buffer, not a copy, and assemble writes its new numbers
  // into it.
  return set.corners.subarray(0, 3 * set.count);
}

/** Numbers the vertices by first use, each at the mean of its cell. */
function* assemble(corners: Uint32Array, { sums }: Welded): Steps<BufferGeometry> {
  // There is an entry for each source vertex, more than there may be cells. -1 marks a cell that
  // no triangle has used yet, and one that stays so gets no vertex in the mesh.
  const renumbered = new Int32Array(sums.length / 4).fill(-1);
  const positions = new Float32Array(3 * renumbered.length);
  let used = 0;
  for (let at = 0; at < corners.length; at++) {
    const cell = corners[at];
    if (renumbered[cell] < 0) {
      for (let axis = 0; axis < 3; axis++) positions[3 * used + axis] = sums[4 * cell + axis] / sums[4 * cell + 3];
      renumbered[cell] = used++;
    }
    corners[at] = renumbered[cell];
    if ((at + 1) % (3 * ITEMS_PER_STEP) === 0) yield;
  }
  // The copies cut the worst-case buffers down to what is used, so the mesh does not hold on to
  // them. Below 65,535 vertices the index fits 16 bits; from there on it takes 32.
  const geometry = new BufferGeometry()
    .setAttribute('position', new BufferAttribute(positions.slice(0, 3 * used), 3))
    .setIndex(new BufferAttribute(used < 0xffff ? new Uint16Array(corners) : corners.slice(), 1));
  geometry.computeBoundingSphere();
  return geometry;
}

/** Ends with null for a car that has nothing to show. */
export function* ghostSilhouette(car: GhostSource): Steps<BufferGeometry | null> {
  // Collecting runs in one go; the steps after it yield on their own. Welding has to come before
  // the triangles, because repeats between pieces show only once their corners share numbers.
  const pieces = collectPieces(car);
  yield;
  if (pieces.length === 0) return null;
  const welded = yield* weld(pieces);
  const corners = yield* distinctTriangles(pieces, welded);
  // Pieces alone do not make a mesh: if every triangle collapsed in the welding, the result is
  // null here too.
  return corners.length > 0 ? yield* assemble(corners, welded) : null;
}
