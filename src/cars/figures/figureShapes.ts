/** The few shapes that a person is made of. All bring positions and normals, and nothing else. */
import {
  BoxGeometry,
  BufferGeometry,
  Float32BufferAttribute,
  MathUtils,
  SphereGeometry,
  Triangle,
  Vector3,
} from 'three';
import { clamp } from '@/base/maths';

/** An ellipse at a height; `cz` moves it back. */
export interface Ring {
  /**
   * The centre stays at x 0. The front is toward -z, so a positive `cz` is backward.
   */
  readonly y: number;
  readonly rx: number;
  readonly rz: number;
  readonly cz: number;
}

export function ring(y: number, rx: number, rz = rx, cz = 0): Ring {
  return { y, rx, rz, cz };
}

/** Between the two rings around `y`, or the nearest one. */
export function ringAt(rings: readonly Ring[], y: number): Ring {
  // Heights must rise from ring to ring, since equal neighbours would divide by zero below. Index
  // 0 is skipped so that a ring below always exists. With rings at 0, 0.1 and 0.2, a `y` of 0.125
  // finds index 2 and a share of 0.25.
  const upper = rings.findIndex((one, index) => index > 0 && one.y >= y);
  // Above the last ring, `upper` is -1, and `at(-1)` and `at(-2)` pick the last two; the share is
  // then clamped to 1, which gives the last ring. Below the first, it is clamped to 0.
  const to = rings.at(upper) ?? rings[0];
  const from = rings.at(upper - 1) ?? to;
  const share = clamp((y - from.y) / (to.y - from.y), 0, 1);
  const between = (key: 'rx' | 'rz' | 'cz'): number => MathUtils.lerp(from[key], to[key], share);
  // The result keeps the height that was asked for, even where the radii come from an end ring.
  return ring(y, between('rx'), between('rz'), between('cz'));
}

interface LatheOptions {
  sides?: number;
  /** Which ends are closed. */
  caps?: 'both' | 'bottom' | 'none';
  /** Column 0 begins at the front. */
  keeps?: (column: number) => boolean;
}

/** A skin around rings that follow each other upward. */
export function lathe(rings: readonly Ring[], { sides = 10, caps = 'both', keeps }: LatheOptions = {}): BufferGeometry {
  const positions: number[] = [];
  const indices: number[] = [];
  for (const { y, rx, rz, cz } of rings) {
    for (let side = 0; side < sides; side++) {
      const angle = (2 * Math.PI * side) / sides;
      // Angle 0 is at the front and grows toward +x. Each row has exactly `sides` points, so a
      // point's index is row * sides + side.
      positions.push(rx * Math.sin(angle), y, cz - rz * Math.cos(angle));
    }
  }
  for (let row = 0; row < rings.length - 1; row++) {
    for (let column = 0; column < sides; column++) {
      if (keeps && !keeps(column)) continue;
      // The remainder joins the last column to column 0. No point is doubled there, so the
      // computed normals run smoothly over the seam.
      const [a, b] = [row * sides + column, row * sides + ((column + 1) % sides)];
      // This order makes the skin face outward only while the rings go upward; listed downward, it
      // would be inside out.
      indices.push(a, a + sides, b + sides, a, b + sides, b);
    }
  }
  const close = (row: number, up: boolean): void => {
    const { y, cz } = rings[row];
    // Taken before the push, so it is the index of the new centre point. The edge points are
    // shared with the wall, which softens the shading around the rim.
    const centre = positions.length / 3;
    positions.push(0, y, cz);
    for (let column = 0; column < sides; column++) {
      const [a, b] = [row * sides + column, row * sides + ((column + 1) % sides)];
      // Swapping the two edge points turns the fan over: the top one faces up and the bottom one
      // down.
      indices.push(centre, up ? b : a, up ? a : b);
    }
  };
  if (caps !== 'none') close(0, false);
  if (caps === 'both') close(rings.length - 1, true);
  return shapeOf(positions, indices);
}

/** Hangs down from its joint. `middle` is its radius a little above half way. */
export function limb(
  length: number,
  top: number,
  bottom: number,
  { middle, depth = 1, sides = 8 }: { middle?: number; depth?: number; sides?: number } = {},
): BufferGeometry {
  const at = (y: number, radius: number): Ring => ring(y, radius, radius * depth);
  const bulge = middle === undefined ? [] : [at(-0.45 * length, middle)];
  // The bottom ring comes first because `lathe` needs rising heights. A length of 0.4 gives rings
  // at -0.4, -0.18 when there is a `middle`, and 0.
  return lathe([at(-length, bottom), ...bulge, at(0, top)], { sides });
}

const ROUNDING = 0.32;

/**
 * Pulls the points of a divided box onto a rounded one of the same outer size. The radius follows
 * the smallest side, so a thin plate gets only a slight rounding. Each side must be above 0.
 */
export function softBox(width: number, height: number, depth: number): BufferGeometry {
  const box = new BoxGeometry(width, height, depth, 2, 2, 2).deleteAttribute('uv');
  box.clearGroups();
  const radius = ROUNDING * Math.min(width, height, depth);
  const inner = new Vector3(width, height, depth).multiplyScalar(0.5).subScalar(radius);
  const least = inner.clone().negate();
  const corner = new Vector3();
  const core = new Vector3();
  const { position, normal } = box.attributes;
  for (let i = 0; i < position.count; i++) {
    corner.fromBufferAttribute(position, i);
    // Clamping finds the nearest point of a smaller inner box, and the direction from there is the
    // normal. For a cube of 0.1 the radius is 0.032 and the inner half 0.018: a corner at 0.05
    // moves to about 0.0365 on each axis, while the middle of a face stays at 0.05. Points doubled
    // along the box's edges get equal normals, so no crease shows.
    core.copy(corner).clamp(least, inner);
    corner.sub(core).normalize();
    normal.setXYZ(i, corner.x, corner.y, corner.z);
    core.addScaledVector(corner, radius);
    position.setXYZ(i, core.x, core.y, core.z);
  }
  return box;
}

export function ellipsoid(rx: number, ry = rx, rz = rx, around = 8, up = 6): BufferGeometry {
  // Scaling the geometry, and not a mesh, also corrects the normals for unequal radii.
  return new SphereGeometry(1, around, up).deleteAttribute('uv').scale(rx, ry, rz);
}

interface SurfaceOptions {
  /** Every facet keeps its own normal. */
  flat?: boolean;
  /** The last column is the first one again. */
  closed?: boolean;
  keeps?: (row: number, column: number) => boolean;
}

/** A skin over rows of points, which faces away from `centre`. */
export function surface(
  rows: readonly (readonly Vector3[])[],
  centre: Vector3,
  { flat = false, closed = false, keeps }: SurfaceOptions = {},
): BufferGeometry {
  // A closed skin drops its repeated last column and wraps to the first: of 5 points per row, 4
  // are kept and the last quad joins 3 to 0. All rows must be equally long.
  const columns = rows[0].length - (closed ? 1 : 0);
  const indices: number[] = [];
  for (let row = 0; row < rows.length - 1; row++) {
    for (let column = 0; column < rows[0].length - 1; column++) {
      if (keeps && !keeps(row, column)) continue;
      const [a, b] = [row * columns + column, row * columns + ((column + 1) % columns)];
      indices.push(a, a + columns, b + columns, a, b + columns, b);
    }
  }
  const points = rows.flatMap((row) => row.slice(0, columns));
  // The list holds whole triples, so reversing it turns each triangle over: 0, 1, 2 becomes 2, 1,
  // 0. Callers may therefore give their rows in either direction.
  if (facingOf(points, indices, centre) < 0) indices.reverse();
  const shape = shapeOf(
    points.flatMap((point) => point.toArray()),
    indices,
  );
  if (!flat) return shape;
  // Each triangle gets three points of its own, and the normals must be computed again because the
  // copied ones are still smooth.
  const facets = shape.toNonIndexed();
  facets.computeVertexNormals();
  return facets;
}

/** Positive when most of the surface faces away from `centre`. */
function facingOf(points: readonly Vector3[], indices: readonly number[], centre: Vector3): number {
  const triangle = new Triangle();
  const normal = new Vector3();
  const middle = new Vector3();
  let facing = 0;
  for (let i = 0; i < indices.length; i += 3) {
    triangle.set(points[indices[i]], points[indices[i + 1]], points[indices[i + 2]]);
    const size = Math.sqrt(triangle.getArea());
    // Triangles vote by the square root of their area, so large ones do not drown out the rest.
    // Those without area add 0, so rows may repeat points.
    facing += size * Math.sign(triangle.getNormal(normal).dot(triangle.getMidpoint(middle).sub(centre)));
  }
  return facing;
}

function shapeOf(positions: readonly number[], indices: number[]): BufferGeometry {
  const shape = new BufferGeometry();
  shape.setAttribute('position', new Float32BufferAttribute(positions, 3)).setIndex(indices);
  // Comes after the index, through which neighbouring triangles share points and get averaged
  // normals.
  shape.computeVertexNormals();
  return shape;
}
