/** Finishes a lofted surface: drops collapsed triangles, turns it outwards, and shades it smooth except at creases. */
import { BufferAttribute, type BufferGeometry, Vector3 } from 'three';
import { cellHash } from '@/base/hashes';
import { clamp } from '@/base/maths';
import { indexAttribute } from '@/cars/geometry/vertexBuffers';

/**
 * Places are compared on a 0.1 mm grid. Rounding decides, not distance: 0.12344 falls in cell 1234
 * and 0.12346 in 1235, so those two stay apart.
 */
const WELD_STEPS_PER_METRE = 10000;
/**
 * How much work each loop does before it yields.
 */
const PER_STEP = { triangles: 4000, corners: 12000, shadedTriangles: 3000 } as const;
/**
 * `facing` is a cosine, so a cap's normal lies within about 26° of the z axis; `beyond` is a
 * distance from `zCentre`.
 */
const END_CAP = { facing: 0.9, beyond: 1.5 } as const;

/**
 * Scratch vectors shared by every generator here. Runs may interleave, so no value in them may be
 * relied on after a `yield`.
 */
const a = new Vector3();
const b = new Vector3();
const c = new Vector3();
const normal = new Vector3();
const edge = new Vector3();

/** Loads the triangle that starts at `first` into a, b and c, and its unnormalised normal into `normal`. */
function readTriangle(geometry: BufferGeometry, first: number): void {
  const { index } = geometry;
  const { position } = geometry.attributes;
  a.fromBufferAttribute(position, index ? index.getX(first) : first);
  b.fromBufferAttribute(position, index ? index.getX(first + 1) : first + 1);
  c.fromBufferAttribute(position, index ? index.getX(first + 2) : first + 2);
  // Counter-clockwise corners give a normal towards the viewer: (0,0,0), (1,0,0), (0,1,0) yield
  // (0,0,1). Its length is twice the triangle's area.
  normal.subVectors(c, b).cross(edge.subVectors(a, b));
}

const endsStep = (first: number) => (first / 3 + 1) % PER_STEP.triangles === 0;

/**
 * The index is replaced only at the end, so a run that is abandoned leaves the geometry as it was.
 * Vertices stay even when no triangle uses them.
 */
export function* dropDegenerate(geometry: BufferGeometry): Generator<void, void> {
  const { index } = geometry;
  if (!index) return;
  const kept: number[] = [];
  for (let first = 0; first < index.count; first += 3) {
    readTriangle(geometry, first);
    // The limit amounts to an area of 0.5 mm², so long slivers go as well as triangles with
    // coinciding corners.
    if (normal.lengthSq() > 1e-12) kept.push(index.getX(first), index.getX(first + 1), index.getX(first + 2));
    if (endsStep(first)) yield;
  }
  geometry.setIndex(indexAttribute(kept, geometry.attributes.position.count));
}

/** Winds a closed, indexed surface outwards; end caps that folded over face away from `zCentre` too. */
export function* orientShell(geometry: BufferGeometry, zCentre: number): Generator<void, void> {
  const { index } = geometry;
  if (!index) return;
  // Adds up to six times the signed volume, which is negative when a closed surface is wound
  // inwards, wherever the origin lies.
  let volume = 0;
  for (let first = 0; first < index.count; first += 3) {
    readTriangle(geometry, first);
    volume += a.dot(normal);
    if (endsStep(first)) yield;
  }
  for (let first = 0; first < index.count; first += 3) {
    // Stands ahead of the `continue` below, which would skip it, and ahead of the read, whose
    // vectors must not live across a pause.
    if (endsStep(first)) yield;
    readTriangle(geometry, first);
    const fromCentre = (a.z + b.z + c.z) / 3 - zCentre;
    const onCap = Math.abs(normal.z) > END_CAP.facing * normal.length() && Math.abs(fromCentre) > END_CAP.beyond;
    // A cap triangle is judged by itself: 1.8 ahead of the centre with a negative normal.z, it is
    // turned. The others all follow the sign of the volume.
    if (onCap ? normal.z * fromCentre >= 0 : volume >= 0) continue;
    const second = index.getX(first + 1);
    index.setX(first + 1, index.getX(first + 2));
    index.setX(first + 2, second);
  }
  index.needsUpdate = true;
}

/** The angle at `corner` between the edges to `left` and `right`. */
function cornerAngle(corner: Vector3, left: Vector3, right: Vector3): number {
  const leftSq = corner.distanceToSquared(left);
  const rightSq = corner.distanceToSquared(right);
  // An edge without length would give 0 / 0; as 0, the corner simply carries no weight in the
  // shading.
  if (leftSq === 0 || rightSq === 0) return 0;
  // The law of cosines: sides 3 and 4 opposite 5 give (9 + 16 − 25) / 24 = 0, a right angle.
  // Rounding can push the quotient just past ±1, where acos is NaN.
  return Math.acos(
    clamp((leftSq + rightSq - left.distanceToSquared(right)) / (2 * Math.sqrt(leftSq * rightSq)), -1, 1),
  );
}

/** Each triangle's unit normal and each corner's angle. */
function* measureFaces(soup: BufferGeometry): Generator<void, { faces: Float64Array; angles: Float64Array }> {
  const corners = soup.attributes.position.count;
  // Three numbers per triangle, so a triangle's normal starts at the same position as its first
  // corner.
  const faces = new Float64Array(corners);
  const angles = new Float64Array(corners);
  for (let first = 0; first < corners; first += 3) {
    readTriangle(soup, first);
    normal.normalize().toArray(faces, first);
    angles[first] = cornerAngle(a, b, c);
    angles[first + 1] = cornerAngle(b, c, a);
    angles[first + 2] = cornerAngle(c, a, b);
    if (endsStep(first)) yield;
  }
  return { faces, angles };
}

/** Links the corners that share a place into rings: the answer holds, for each corner, the next of its ring. */
function* weldCorners(soup: BufferGeometry): Generator<void, Int32Array> {
  const { position } = soup.attributes;
  // A power of two above twice the corners: 12 corners get 32 slots. The table is at most half
  // full, so the probing below reaches an empty slot.
  const mask = 2 ** Math.ceil(Math.log2(2 * position.count + 1)) - 1;
  const table = new Int32Array(mask + 1).fill(-1);
  const cells = new Int32Array(3 * position.count);
  const next = new Int32Array(position.count);
  for (let corner = 0; corner < position.count; corner++) {
    const x = Math.round(position.getX(corner) * WELD_STEPS_PER_METRE);
    const y = Math.round(position.getY(corner) * WELD_STEPS_PER_METRE);
    const z = Math.round(position.getZ(corner) * WELD_STEPS_PER_METRE);
    cells[3 * corner] = x;
    cells[3 * corner + 1] = y;
    cells[3 * corner + 2] = z;
    let slot = cellHash(x, y, z) & mask;
    let twin = table[slot];
    // Different cells can share a slot, so the cells themselves are compared before two corners
    // are joined.
    while (twin >= 0 && (cells[3 * twin] !== x || cells[3 * twin + 1] !== y || cells[3 * twin + 2] !== z)) {
      slot = (slot + 1) & mask;
      twin = table[slot];
    }
    if (twin < 0) {
      table[slot] = next[corner] = corner;
    } else {
      // Goes in right behind the place's first corner: 4, 9 and 20 end up as 4 → 20 → 9 → 4.
      next[corner] = next[twin];
      next[twin] = corner;
    }
    if ((corner + 1) % PER_STEP.corners === 0) yield;
  }
  return next;
}

/** The surface without index, each corner shaded by the faces round it that lie within `angle` of its own. */
export function* creaseNormals(geometry: BufferGeometry, angle = Math.PI / 3): Generator<void, BufferGeometry> {
  // Without an index the geometry itself is used, and its normals are overwritten.
  const soup = geometry.index ? geometry.toNonIndexed() : geometry;
  yield;
  const { faces, angles } = yield* measureFaces(soup);
  const next = yield* weldCorners(soup);
  yield;
  const smoothAbove = Math.cos(angle);
  const normals = new Float32Array(3 * next.length);
  for (let corner = 0; corner < next.length; corner++) {
    a.fromArray(faces, corner - (corner % 3));
    normal.set(0, 0, 0);
    let twin = corner;
    do {
      b.fromArray(faces, twin - (twin % 3));
      // Weighting by angle keeps the triangulation out of the result: a square corner split into
      // 45° and 45° pulls as much as one of 90°. By default, faces 30° apart blend (0.87 > 0.5)
      // and faces 90° apart do not.
      if (a.dot(b) > smoothAbove) normal.addScaledVector(b, angles[twin]);
      twin = next[twin];
    } while (twin !== corner);
    // The sum is zero where no corner had any weight, as in a collapsed triangle; the face's own
    // normal then stands in.
    (normal.lengthSq() > 0 ? normal.normalize() : a).toArray(normals, 3 * corner);
    if ((corner + 1) % (3 * PER_STEP.shadedTriangles) === 0) yield;
  }
  return soup.setAttribute('normal', new BufferAttribute(normals, 3));
}
