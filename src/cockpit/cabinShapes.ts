/**
 * The few operations that every piece of a cabin is shaped with: lofts, swept tubes, soft boxes, seams. Texture
 * coordinates are metres along the surface, as the interior's patterns expect them.
 */
import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  CatmullRomCurve3,
  ExtrudeGeometry,
  InstancedMesh,
  type Material,
  Matrix4,
  Quaternion,
  Shape,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { clamp, lerp } from '@/base/maths';
import { indexAttribute } from '@/cars/geometry/vertexBuffers';

/**
 * The shared axes are only read or copied from; changing one in place would bend every later
 * shape.
 */
const UP = new Vector3(0, 1, 0);
const ACROSS = new Vector3(1, 0, 0);

function shapeOf(positions: Float32Array, normals: Float32Array, uvs: Float32Array, corners: ArrayLike<number>) {
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(positions, 3))
    .setAttribute('normal', new BufferAttribute(normals, 3))
    .setAttribute('uv', new BufferAttribute(uvs, 2))
    .setIndex(indexAttribute(corners, positions.length / 3));
}

export interface GridOptions {
  /** The last point of a row joins its first one; the last row joins the first row. */
  closedU?: boolean;
  closedV?: boolean;
  /** Faces the other way: without it, the way along a row × the way from row to row. */
  flip?: boolean;
}

/** A smooth skin over rows of points. */
export function gridSurface(rows: readonly (readonly Vector3[])[], options: GridOptions = {}): BufferGeometry {
  const { closedU = false, closedV = false, flip = false } = options;
  // The first row sets the width, so the rows must all be equally long.
  const [height, width] = [rows.length, rows[0].length];
  // A closed direction repeats its first points at the end: 8 points round a tube make 9 columns.
  // The two vertices at the joint share a place but need different texture coordinates, zero and
  // the full length.
  const columns = width + Number(closedU);
  const lines = height + Number(closedV);
  const positions = new Float32Array(lines * columns * 3);
  const normals = new Float32Array(lines * columns * 3);
  const uvs = new Float32Array(lines * columns * 2);
  // At an open edge the place itself stands in for the missing neighbour, so the slope there is
  // taken from one side only.
  const neighbour = (place: number, count: number, closed: boolean) =>
    closed ? (place + count) % count : clamp(place, 0, count - 1);
  const along = new Vector3();
  const down = new Vector3();

  for (let line = 0; line < lines; line++) {
    const row = rows[line % height];
    // The remainder gives a repeated row the same neighbours as the first one, hence the same
    // normals, and no crease shows at the joint.
    const above = rows[neighbour((line % height) - 1, height, closedV)];
    const below = rows[neighbour((line % height) + 1, height, closedV)];
    for (let column = 0; column < columns; column++) {
      const place = column % width;
      const vertex = line * columns + column;
      const point = row[place];
      put(point, positions, vertex);
      along.subVectors(row[neighbour(place + 1, width, closedU)], row[neighbour(place - 1, width, closedU)]);
      down.subVectors(below[place], above[place]);
      along.cross(down);
      // Where neighbours coincide, as in a row drawn together to one point, there is no direction
      // to take, and the normal is simply up, whatever `flip` says.
      if (along.lengthSq() < 1e-14) along.copy(UP);
      else along.normalize().multiplyScalar(flip ? -1 : 1);
      put(along, normals, vertex);
      // Each row sums its own lengths from zero. The repeated column has place 0 and measures back
      // to the row's last point, which closes the round.
      if (column > 0) uvs[2 * vertex] = uvs[2 * vertex - 2] + point.distanceTo(row[place ? place - 1 : width - 1]);
      if (line > 0) uvs[2 * vertex + 1] = uvs[2 * (vertex - columns) + 1] + point.distanceTo(above[place]);
    }
  }
  return shapeOf(positions, normals, uvs, gridCorners(lines, columns, flip));
}

function gridCorners(lines: number, columns: number, flip: boolean): Uint32Array {
  const corners = new Uint32Array((lines - 1) * (columns - 1) * 6);
  let next = 0;
  for (let line = 0; line < lines - 1; line++) {
    for (let column = 0; column < columns - 1; column++) {
      const a = line * columns + column;
      const b = a + columns;
      // Both triangles of a cell wind so that their front agrees with the normals above; `flip`
      // must turn the two together, or the light would fall on the wrong side.
      corners.set(flip ? [a, b, a + 1, a + 1, b, b + 1] : [a, a + 1, b, a + 1, b + 1, b], next);
      next += 6;
    }
  }
  return corners;
}

export interface PathFrames {
  /** The tangents. */
  t: Vector3[];
  /** The normals. */
  n: Vector3[];
  /** The binormals. */
  b: Vector3[];
}

/** Axes that follow a path without twisting round it. */
export function transportFrames(points: readonly Vector3[], closed: boolean, up: Vector3 = UP): PathFrames {
  const count = points.length;
  const at = (place: number) => points[closed ? (place + count) % count : clamp(place, 0, count - 1)];
  // Each tangent runs from the point before to the point after, so it halves the angle at a corner
  // between equal pieces.
  const t = points.map((_, i) =>
    at(i + 1)
      .clone()
      .sub(at(i - 1))
      .normalize(),
  );
  const first = t[0].clone().cross(up);
  // A path that sets out along `up` leaves no cross product to start from, so another axis has to
  // serve.
  if (first.length() < 1e-3) first.crossVectors(t[0], ACROSS);
  const n = [first.normalize()];
  const turn = new Quaternion();
  // Each normal is the one before it, turned by the smallest rotation between the two tangents;
  // that is what keeps twist out. The order matters, as every step builds on the last.
  for (let i = 1; i < count; i++) n.push(n[i - 1].clone().applyQuaternion(turn.setFromUnitVectors(t[i - 1], t[i])));
  return { t, n, b: t.map((tangent, i) => tangent.clone().cross(n[i])) };
}

export interface SweepOptions {
  /**
   * Settles only the first normal, from which the others are carried along. With `normalRef` given
   * it has no influence on the section.
   */
  up?: Vector3;
  /** 2 makes an ellipse; more squares it off. */
  squircle?: number;
  /** Where the section's second half-extent points, for each point of the path. Otherwise it follows the path's frames. */
  normalRef?: (point: number) => Vector3;
}

/** A tube along a path. `radii` answers the half-extents of its section at a point. */
export function sweepSection(
  path: readonly Vector3[],
  closed: boolean,
  segments: number,
  radii: (point: number) => readonly [number, number],
  { up, squircle = 2, normalRef }: SweepOptions = {},
): BufferGeometry {
  const frames = transportFrames(path, closed, up);
  // The sign is taken out first because a negative number has no real fractional power. With
  // `squircle` at 4, the 0.71 of a 45° point becomes 0.84, which pushes it towards the corner.
  const rounded = (value: number) => Math.sign(value) * Math.abs(value) ** (2 / squircle);
  const section = Array.from({ length: segments }, (_, j) => {
    const angle = (2 * Math.PI * j) / segments;
    return [rounded(Math.cos(angle)), rounded(Math.sin(angle))] as const;
  });
  const rings = path.map((centre, i) => {
    let [first, second] = [frames.n[i], frames.b[i]];
    if (normalRef) {
      const tangent = frames.t[i];
      // Cloned because the same vector may be handed out for every point. Its part along the path
      // is then removed to set the section square to it, so the reference must not run parallel to
      // the path.
      second = normalRef(i).clone();
      second.addScaledVector(tangent, -second.dot(tangent)).normalize();
      // In this order, first × second is the tangent, just as with the path's own frames, and the
      // tube faces outward either way.
      first = second.clone().cross(tangent);
    }
    const [ra, rb] = radii(i);
    return section.map(([a, b]) =>
      centre
        .clone()
        .addScaledVector(first, a * ra)
        .addScaledVector(second, b * rb),
    );
  });
  const tube = gridSurface(rings, { closedU: true, closedV: closed });
  if (closed) return tube;
  const [start, end] = [rings[0], rings[rings.length - 1]];
  // Geometries merge only if all or none have an index, and the lids have none. Their vertices are
  // their own, which keeps the rim sharp. An open path needs two points at least, since each lid
  // looks at the ring next to it.
  const parts = [tube.toNonIndexed(), capOf(start, rings[1], true), capOf(end, rings[rings.length - 2], false)];
  return mergeGeometries(parts);
}

/** Written out, since cabins write a million of them. */
function put({ x, y, z }: Vector3, into: Float32Array, vertex: number): void {
  into[3 * vertex] = x;
  into[3 * vertex + 1] = y;
  into[3 * vertex + 2] = z;
}

/** A flat lid over the end of a tube. */
function capOf(ring: readonly Vector3[], inner: readonly Vector3[], reversed: boolean): BufferGeometry {
  const outward = ring[0].clone().sub(inner[0]).normalize();
  // Summed into a fresh vector, as the ring's own points are still needed.
  const centre = ring.reduce((sum, point) => sum.add(point), new Vector3()).divideScalar(ring.length);
  const positions = new Float32Array(9 * ring.length);
  const normals = new Float32Array(9 * ring.length);
  const uvs = new Float32Array(6 * ring.length);
  for (const [j, point] of ring.entries()) {
    const next = ring[(j + 1) % ring.length];
    // The lid at the start looks back along the path, so its triangles run the other way round.
    const corners = reversed ? [centre, next, point] : [centre, point, next];
    for (const [corner, spot] of corners.entries()) {
      const vertex = 3 * j + corner;
      put(spot, positions, vertex);
      put(outward, normals, vertex);
      // The lid is measured flat: x + z grows by metres whether it spans x or z.
      uvs[2 * vertex] = spot.x + spot.z;
      uvs[2 * vertex + 1] = spot.y;
    }
  }
  return new BufferGeometry()
    .setAttribute('position', new BufferAttribute(positions, 3))
    .setAttribute('normal', new BufferAttribute(normals, 3))
    .setAttribute('uv', new BufferAttribute(uvs, 2));
}

type Axis = readonly [x: number, y: number, z: number];

/** Each face's normal, and the axes of its grid. */
const BOX_FACES: readonly (readonly [Axis, Axis, Axis])[] = [
  [
    [1, 0, 0],
    [0, 0, -1],
    [0, 1, 0],
  ],
  [
    [-1, 0, 0],
    [0, 0, 1],
    [0, 1, 0],
  ],
  [
    [0, 1, 0],
    [1, 0, 0],
    [0, 0, -1],
  ],
  [
    [0, -1, 0],
    [1, 0, 0],
    [0, 0, 1],
  ],
  [
    [0, 0, 1],
    [1, 0, 0],
    [0, 1, 0],
  ],
  [
    [0, 0, -1],
    [-1, 0, 0],
    [0, 1, 0],
  ],
];

/** Centred on the origin. `puff` is by how much each face bulges in its middle. */
export function roundedBox(
  width: number,
  height: number,
  depth: number,
  radius: number,
  segments = 6,
  puff = 0,
): BufferGeometry {
  const half = new Vector3(width, height, depth).multiplyScalar(0.5);
  // A radius too large for the box is held just below half the shortest side: 1 × 0.5 × 2 with a
  // radius of 0.9 gets 0.24975, and a thin core remains.
  const round = 0.999 * Math.min(radius, half.x, half.y, half.z);
  const core = half.clone().subScalar(round);
  const least = core.clone().negate();
  // A single step would leave only corner vertices, with no middle to bulge or to face straight
  // out.
  const steps = Math.max(2, segments);
  // The vertices crowd towards the edges, where the surface bends.
  const bent = Array.from({ length: steps + 1 }, (_, i) => {
    // With four steps the even places −1, −0.5, 0, 0.5, 1 become −1, −0.66, 0, 0.66, 1.
    const even = (2 * i) / steps - 1;
    return Math.sign(even) * Math.abs(even) ** 0.6;
  });
  const perFace = (steps + 1) ** 2;
  const positions = new Float32Array(6 * perFace * 3);
  const normals = new Float32Array(6 * perFace * 3);
  const uvs = new Float32Array(6 * perFace * 2);
  const corners: number[] = [];
  const point = new Vector3();
  const inner = new Vector3();
  const normal = new Vector3();
  let vertex = 0;
  for (const [facing, across, along] of BOX_FACES) {
    for (const [i, a] of bent.entries()) {
      for (const [j, b] of bent.entries()) {
        point.set(
          facing[0] + across[0] * a + along[0] * b,
          facing[1] + across[1] * a + along[1] * b,
          facing[2] + across[2] * a + along[2] * b,
        );
        point.multiply(half);
        // Each point of the sharp box is drawn to the nearest point of the core, then pushed out
        // again by the radius. For a unit cube with radius 0.1, the corner at 0.5 ends near 0.458
        // on each axis, while a face's middle stays at 0.5.
        inner.copy(point).clamp(least, core);
        normal.subVectors(point, inner);
        // With a radius of zero the point lies on the core itself, and only the face can tell the
        // direction.
        if (normal.lengthSq() > 1e-18) normal.normalize();
        else normal.fromArray(facing);
        point.copy(inner).addScaledVector(normal, round);
        // Measured before the bulge is added, in metres from the middle of the face.
        uvs[2 * vertex] = point.x * across[0] + point.y * across[1] + point.z * across[2];
        uvs[2 * vertex + 1] = point.x * along[0] + point.y * along[1] + point.z * along[2];
        // Full in the middle and zero along all four edges, so that neighbouring faces still meet.
        const bulge = puff * (1 - a * a) * (1 - b * b);
        point.set(point.x + facing[0] * bulge, point.y + facing[1] * bulge, point.z + facing[2] * bulge);
        put(point, positions, vertex);
        put(normal, normals, vertex);
        if (i < steps && j < steps) {
          // `q` is one step across and `vertex + 1` one step along. In the table across × along is
          // the face's normal for all six, which makes this winding face outward.
          const q = vertex + steps + 1;
          corners.push(vertex, q, vertex + 1, vertex + 1, q, q + 1);
        }
        vertex++;
      }
    }
  }
  const box = shapeOf(positions, normals, uvs, corners);
  // The bulge tilts the surface, so the normals are taken anew from the triangles. Faces share no
  // vertices, so each is smoothed by itself.
  if (puff) box.computeVertexNormals();
  return box;
}

/** Runs counter-clockwise around the origin. */
export function roundedRectShape(width: number, height: number, radius: number): Shape {
  const [x, y] = [width / 2, height / 2];
  // At most half of the shorter side: 2 × 1 with a radius of 0.8 gets 0.5, and its short sides
  // shrink to nothing between the curves.
  const s = Math.min(radius, x, y);
  return new Shape()
    .moveTo(s - x, -y)
    .lineTo(x - s, -y)
    .quadraticCurveTo(x, -y, x, s - y)
    .lineTo(x, y - s)
    .quadraticCurveTo(x, y, x - s, y)
    .lineTo(s - x, y)
    .quadraticCurveTo(-x, y, -x, y - s)
    .lineTo(-x, s - y)
    .quadraticCurveTo(-x, -y, s - x, -y);
}

/** A plate between z = 0 and z = `depth`, its bevels included. */
export function extrudeShape(outline: Shape, depth: number, bevel: number, curveSegments = 6): BufferGeometry {
  // The bevels are added at both ends, so they are taken off first: a depth of 10 mm with bevels
  // of 2 mm leaves 6 mm between them. They also widen the outline by `bevel` all round.
  const plate = new ExtrudeGeometry(outline, {
    depth: Math.max(0.0005, depth - 2 * bevel),
    bevelEnabled: bevel > 0,
    bevelThickness: bevel,
    bevelSize: bevel,
    bevelSegments: 3,
    curveSegments,
  });
  // The extrusion begins at −`bevel`; this brings its back to z = 0.
  plate.translate(0, 0, bevel).computeVertexNormals();
  return plate;
}

/** As many points, evenly spaced along the edges of a closed polygon. */
export function resampleLoop(loop: readonly Vector3[], count: number): Vector3[] {
  // The distance to each point from the first, and at the end the whole way round, closing edge
  // included.
  const reached = [0];
  for (const [i, point] of loop.entries()) reached.push(reached[i] + point.distanceTo(loop[(i + 1) % loop.length]));
  const total = reached[loop.length];
  let edge = 0;
  return Array.from({ length: count }, (_, k) => {
    // Divided by `count`, not one less, because the end of the loop is its beginning again.
    const target = (total * k) / count;
    // `edge` is kept from point to point, which works because the targets only grow. On a square
    // of side 1, the sixth of 8 points lies at 2.5: edge 2, halfway along.
    while (edge < loop.length - 1 && reached[edge + 1] <= target) edge++;
    const share = (target - reached[edge]) / Math.max(1e-12, reached[edge + 1] - reached[edge]);
    return loop[edge].clone().lerp(loop[(edge + 1) % loop.length], share);
  });
}

/** As many points, evenly spaced along a smooth curve through the given ones; a closed one does not repeat its first. */
export function curvePoints(points: readonly Vector3[], count: number, closed = false): Vector3[] {
  const curve = new CatmullRomCurve3([...points], closed, 'centripetal');
  // The curve's length is measured in this many short pieces; more of them space the points more
  // evenly, at more cost.
  curve.arcLengthDivisions = 6 * points.length;
  // The curve answers one point more than the number asked for. When closed, that extra one
  // repeats the first and is cut off; when open, both ends count, so `count` must be at least 2.
  return closed ? curve.getSpacedPoints(count).slice(0, count) : curve.getSpacedPoints(count - 1);
}

export interface SeamLine {
  /**
   * One normal for each of these points, if `nrm` is a list.
   */
  pts: readonly Vector3[];
  /** Of the surface: the same one everywhere, or one for each point. */
  nrm: Vector3 | readonly Vector3[];
}

interface StitchSize {
  /**
   * From the middle of one stitch to the middle of the next, in metres; it must be above zero, or
   * the walk along the seam would never end.
   */
  step?: number;
  length?: number;
  thickness?: number;
  /** Above the surface. */
  lift?: number;
}

/** The threads of all seams as one instanced mesh, or null when not even one stitch fits. */
export function stitchInstances(
  lines: readonly SeamLine[],
  material: Material,
  { step = 0.0068, length = 0.0042, thickness = 0.0011, lift = 0.0004 }: StitchSize = {},
): InstancedMesh | null {
  const size = new Matrix4().makeScale(length, thickness, 0.7 * thickness);
  const stitches = lines.flatMap((line) => stitchesAlong(line, step, lift));
  if (stitches.length === 0) return null;
  const mesh = new InstancedMesh(new BoxGeometry(), material, stitches.length);
  // The size applies first, in the stitch's own axes: length along the seam, thickness across it,
  // and 0.7 of that upward.
  for (const [i, place] of stitches.entries()) mesh.setMatrixAt(i, place.multiply(size));
  // Only after all matrices are set, since the sphere is drawn round the stitches where they lie.
  mesh.computeBoundingSphere();
  return mesh;
}

function stitchesAlong({ pts, nrm }: SeamLine, step: number, lift: number): Matrix4[] {
  const stitches: Matrix4[] = [];
  const direction = new Vector3();
  const normal = new Vector3();
  const side = new Vector3();
  // Starts half a step in, so no stitch sits right on the seam's beginning.
  let toNext = step / 2;
  for (let i = 0; i + 1 < pts.length; i++) {
    const reach = pts[i].distanceTo(pts[i + 1]);
    direction.subVectors(pts[i + 1], pts[i]).normalize();
    // Two points in one place give a reach of zero, so the loop is passed over and nothing is
    // divided by it.
    for (; toNext < reach; toNext += step) {
      const share = toNext / reach;
      if (nrm instanceof Vector3) normal.copy(nrm);
      else normal.lerpVectors(nrm[i], nrm[i + 1], share);
      // A blended or slanting normal is set square to the seam, or the stitch would come out
      // skewed.
      normal.addScaledVector(direction, -normal.dot(direction)).normalize();
      side.crossVectors(normal, direction);
      const place = new Matrix4().makeBasis(direction, side, normal);
      place.setPosition(
        lerp(pts[i].x, pts[i + 1].x, share) + normal.x * lift,
        lerp(pts[i].y, pts[i + 1].y, share) + normal.y * lift,
        lerp(pts[i].z, pts[i + 1].z, share) + normal.z * lift,
      );
      stitches.push(place);
    }
    // What is left of the step carries over the corner: with steps of 6.8 mm and pieces of 10 mm,
    // stitches at 3.4 and then 10.2 put the second one 0.2 mm into the next piece.
    toNext -= reach;
  }
  return stitches;
}
