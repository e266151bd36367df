// Tells what a ray over a model meets, for the light that is baked into vertex colours.
import type { BufferGeometry } from 'three';

/**
 * Sorts the triangles of some shapes into a tree of nested boxes once, then answers for many rays
 * whether anything is in the way. A ray that misses a box skips all that is inside it, and only
 * the leaves test triangles. The search ends at the first hit it comes upon, which need not be the
 * nearest. Coordinates are copied when the tree is built, so shapes that move afterwards need a
 * new tree.
 */
const LEAF_SIZE = 4;
/**
 * Serves both as the least determinant and as the least distance, so that a ray does not meet a
 * triangle at its very start.
 */
const EPSILON = 1e-7;

interface Branch {
  /** Least x, y, z, then greatest. */
  bounds: Float64Array;
  /**
   * Absent in a leaf. A branch that has them keeps its own `triangles` empty.
   */
  halves?: [Branch, Branch];
  /** Nine numbers a triangle. */
  triangles: Float64Array;
}

function boundsOf(triangles: readonly Float64Array[]): Float64Array {
  const bounds = new Float64Array([Infinity, Infinity, Infinity, -Infinity, -Infinity, -Infinity]);
  for (const triangle of triangles) {
    for (let n = 0; n < 9; n++) {
      const axis = n % 3;
      bounds[axis] = Math.min(bounds[axis], triangle[n]);
      bounds[axis + 3] = Math.max(bounds[axis + 3], triangle[n]);
    }
  }
  return bounds;
}

/**
 * Reorders the list it is given. It halves by count and not by position, so even triangles in the
 * same place are divided and the recursion ends: 10 become 5 and 5, then 2 and 3. An empty list
 * gives a leaf that nothing meets.
 */
function grow(triangles: Float64Array[]): Branch {
  const bounds = boundsOf(triangles);
  if (triangles.length <= LEAF_SIZE)
    return { bounds, triangles: Float64Array.from(triangles.flatMap((one) => [...one])) };
  const [dx, dy, dz] = [0, 1, 2].map((axis) => bounds[axis + 3] - bounds[axis]);
  const axis = dx > Math.max(dy, dz) ? 0 : dy > dz ? 1 : 2;
  // Three times the centre along the axis, which sorts the same as the centre itself.
  const middle = (one: Float64Array) => one[axis] + one[axis + 3] + one[axis + 6];
  triangles.sort((a, b) => middle(a) - middle(b));
  const half = triangles.length >> 1;
  const halves: [Branch, Branch] = [grow(triangles.slice(0, half)), grow(triangles.slice(half))];
  return { bounds, halves, triangles: new Float64Array() };
}

/** Numbers instead of vectors: this runs millions of times. */
class Ray {
  constructor(
    readonly x: number,
    readonly y: number,
    readonly z: number,
    readonly dx: number,
    readonly dy: number,
    readonly dz: number,
    readonly length: number,
  ) {}

  /**
   * Finds the distances at which the ray crosses each pair of opposite faces; it is in the box
   * where all three spans overlap. From x = 0 with dx = 0.5, faces at 2 and 3 are crossed at 4 and
   * 6.
   */
  entersBox(b: Float64Array): boolean {
    const [ix, iy, iz] = [1 / this.dx, 1 / this.dy, 1 / this.dz];
    const [x0, x1] = [(b[0] - this.x) * ix, (b[3] - this.x) * ix];
    const [y0, y1] = [(b[1] - this.y) * iy, (b[4] - this.y) * iy];
    const [z0, z1] = [(b[2] - this.z) * iz, (b[5] - this.z) * iz];
    // A negative direction swaps near and far, hence the inner min and max. The 0 admits a box
    // that the ray starts in, and `length` rules out those beyond its reach.
    const enter = Math.max(Math.min(x0, x1), Math.min(y0, y1), Math.min(z0, z1), 0);
    return enter <= Math.min(Math.max(x0, x1), Math.max(y0, y1), Math.max(z0, z1), this.length);
  }

  /**
   * The Möller–Trumbore test, which counts both sides of a triangle; `at` is where its nine
   * numbers begin. For corners (0,0,0), (1,0,0), (0,1,0) and a ray from (0.2, 0.3, 1) straight
   * down z, u is 0.2, v is 0.3 and the distance is 1.
   */
  meetsTriangle(t: Float64Array, at: number): boolean {
    const { dx, dy, dz } = this;
    const [ax, ay, az] = [t[at], t[at + 1], t[at + 2]];
    const [ux, uy, uz] = [t[at + 3] - ax, t[at + 4] - ay, t[at + 5] - az];
    const [vx, vy, vz] = [t[at + 6] - ax, t[at + 7] - ay, t[at + 8] - az];
    const [px, py, pz] = [dy * vz - dz * vy, dz * vx - dx * vz, dx * vy - dy * vx];
    const determinant = ux * px + uy * py + uz * pz;
    // Nearly zero when the ray runs along the triangle's plane or the triangle has hardly any
    // area; dividing by it would give nonsense.
    if (Math.abs(determinant) < EPSILON) return false;
    const [tx, ty, tz] = [this.x - ax, this.y - ay, this.z - az];
    const u = (tx * px + ty * py + tz * pz) / determinant;
    if (u < 0 || u > 1) return false;
    const [qx, qy, qz] = [ty * uz - tz * uy, tz * ux - tx * uz, tx * uy - ty * ux];
    const v = (dx * qx + dy * qy + dz * qz) / determinant;
    if (v < 0 || u + v > 1) return false;
    const distance = (vx * qx + vy * qy + vz * qz) / determinant;
    // In the unit of `length` only because the direction is a unit vector.
    return distance > EPSILON && distance < this.length;
  }
}

export class TriangleTree {
  private readonly root: Branch;

  constructor(shapes: readonly BufferGeometry[]) {
    const triangles: Float64Array[] = [];
    for (const { attributes, index } of shapes) {
      const { position } = attributes;
      // Without an index, each three positions in a row are a triangle.
      const corners = index?.count ?? position.count;
      const corner = (n: number) => {
        const vertex = index?.getX(n) ?? n;
        return [position.getX(vertex), position.getY(vertex), position.getZ(vertex)];
      };
      for (let n = 0; n < corners; n += 3) {
        triangles.push(Float64Array.from([...corner(n), ...corner(n + 1), ...corner(n + 2)]));
      }
    }
    this.root = grow(triangles);
  }

  /** Whether anything lies within `length` of a point, in the direction given by a unit vector. */
  blocks(x: number, y: number, z: number, dx: number, dy: number, dz: number, length: number): boolean {
    return this.search(this.root, new Ray(x, y, z, dx, dy, dz, length));
  }

  private search({ bounds, halves, triangles }: Branch, ray: Ray): boolean {
    if (!ray.entersBox(bounds)) return false;
    if (halves) return this.search(halves[0], ray) || this.search(halves[1], ray);
    for (let at = 0; at < triangles.length; at += 9) if (ray.meetsTriangle(triangles, at)) return true;
    return false;
  }
}
