// The shapes that the models are put together from. Every edge that a hand could touch is broken by a bevel, which is
// what catches the light.
import {
  BoxGeometry,
  BufferGeometry,
  CatmullRomCurve3,
  CylinderGeometry,
  ExtrudeGeometry,
  Float32BufferAttribute,
  LatheGeometry,
  MathUtils,
  Path,
  Shape,
  TorusGeometry,
  TubeGeometry,
  Vector2,
  Vector3,
} from 'three';
import { ConvexGeometry } from 'three/addons/geometries/ConvexGeometry.js';
import type { Point, Size } from '@/scenery/chunk/ChunkBuilder';

export type Outline = readonly (readonly [x: number, y: number])[];

export const SIDES = [-1, 1] as const;

/** `count` values from one end to the other. */
export function spread(from: number, to: number, count: number): number[] {
  return Array.from({ length: count }, (_, n) => MathUtils.lerp(from, to, count > 1 ? n / (count - 1) : 0.5));
}

export const plainBox = (size: Size, at: Point = [0, 0, 0]) => new BoxGeometry(...size).translate(...at);

/** A box whose edges and corners are cut off. */
export function block([width, height, depth]: Size, at: Point = [0, 0, 0], bevel = 0.02): BufferGeometry {
  const [x, y, z] = [width / 2, height / 2, depth / 2];
  const cut = Math.min(bevel, 0.45 * Math.min(width, height, depth));
  const points = SIDES.flatMap((sx) =>
    SIDES.flatMap((sy) =>
      SIDES.flatMap((sz) => [
        new Vector3(sx * x, sy * (y - cut), sz * (z - cut)),
        new Vector3(sx * (x - cut), sy * y, sz * (z - cut)),
        new Vector3(sx * (x - cut), sy * (y - cut), sz * z),
      ]),
    ),
  );
  return new ConvexGeometry(points).translate(...at);
}

/** Turned about the upright axis; the profile runs from the bottom up. */
export function turned(profile: Outline, sides = 32): BufferGeometry {
  return new LatheGeometry(
    profile.map(([out, up]) => new Vector2(out, up)),
    sides,
  );
}

/** A standing drum with broken edges. */
export function drum(radius: number, height: number, sides = 32, bevel = 0.01): BufferGeometry {
  const [edge, half] = [radius - bevel, height / 2];
  return turned(
    [
      [0, -half],
      [edge, -half],
      [radius, bevel - half],
      [radius, half - bevel],
      [edge, half],
      [0, half],
    ],
    sides,
  );
}

export const ring = (radius: number, thickness: number, sides = 48, around = 8) =>
  new TorusGeometry(radius, thickness, around, sides).rotateX(Math.PI / 2);

/** From standing to lying along z, its top towards the viewer. */
export const facing = (shape: BufferGeometry) => shape.rotateX(Math.PI / 2);

export const lying = (shape: BufferGeometry) => shape.rotateZ(Math.PI / 2);

export function rod(from: Point, to: Point, radius: number, sides = 8): BufferGeometry {
  const [start, end] = [new Vector3(...from), new Vector3(...to)];
  const length = start.distanceTo(end);
  const shape = new CylinderGeometry(radius, radius, length, sides).translate(0, length / 2, 0).rotateX(Math.PI / 2);
  return shape.lookAt(end.sub(start)).translate(...from);
}

/** A soft line through the points. */
export function pipe(points: readonly Point[], radius: number, steps = 16, sides = 8): BufferGeometry {
  return new TubeGeometry(new CatmullRomCurve3(points.map((point) => new Vector3(...point))), steps, radius, sides);
}

interface Ribs {
  pitch: number;
  depth: number;
  /** Rows of vertices, for the light to change on the way up. */
  rows: number;
}

/** A pressed sheet with upright ribs. Faces +z, its middle at the origin, and its ribs stand out of z = 0. */
export function corrugated(length: number, height: number, { pitch, depth, rows }: Ribs): BufferGeometry {
  const count = Math.max(1, Math.round(length / pitch));
  const step = length / count;
  const profile = Array.from({ length: count }, (_, rib) => {
    const x = rib * step - length / 2;
    return [
      [x, 0],
      [x + 0.38 * step, 0],
      [x + 0.5 * step, depth],
      [x + 0.88 * step, depth],
    ] as const;
  }).flat();
  const heights = spread(-height / 2, height / 2, rows + 1);
  const corners: number[] = [];
  [...profile.slice(1), [length / 2, 0] as const].forEach(([x1, z1], n) => {
    const [x0, z0] = profile[n];
    for (let row = 0; row < rows; row++) {
      const [low, high] = [heights[row], heights[row + 1]];
      corners.push(x0, low, z0, x1, low, z1, x1, high, z1, x0, low, z0, x1, high, z1, x0, high, z0);
    }
  });
  return new BufferGeometry().setAttribute('position', new Float32BufferAttribute(corners, 3));
}

export function shapeOf(outline: Outline, holes: readonly Outline[] = []): Shape {
  const points = (line: Outline) => line.map(([x, y]) => new Vector2(x, y));
  const shape = new Shape(points(outline));
  shape.holes.push(...holes.map((hole) => new Path(points(hole))));
  return shape;
}

/** An outline given a thickness, its front at z = 0 and its front edges bevelled. */
export function plate(shape: Shape | Shape[], depth: number, bevel = 0.01, curveSegments = 4): BufferGeometry {
  const cut = Math.min(bevel, depth / 2.2);
  return new ExtrudeGeometry(shape, {
    depth: depth - 2 * cut,
    bevelThickness: cut,
    bevelSize: cut,
    bevelOffset: -cut,
    bevelSegments: 1,
    curveSegments,
  }).translate(0, 0, cut - depth);
}

export function rectangle(width: number, height: number, corner = 0, steps = 3): Outline {
  const [x, y] = [width / 2 - corner, height / 2 - corner];
  if (corner === 0) {
    return [
      [-x, -y],
      [x, -y],
      [x, y],
      [-x, y],
    ];
  }
  return [
    [x, y, 0],
    [-x, y, 1],
    [-x, -y, 2],
    [x, -y, 3],
  ].flatMap(([cx, cy, quarter]) =>
    spread(0, 1, steps + 1).map((turn) => {
      const angle = ((quarter + turn) * Math.PI) / 2;
      return [cx + corner * Math.cos(angle), cy + corner * Math.sin(angle)] as const;
    }),
  );
}

export function polygon(radius: number, sides: number, from = 0): Outline {
  return spread(0, 1, sides + 1)
    .slice(1)
    .map((turn) => {
      const angle = from + turn * 2 * Math.PI;
      return [radius * Math.cos(angle), radius * Math.sin(angle)] as const;
    });
}

/** Points in and out between two radii. */
export function star(outer: number, inner: number, points: number, from = Math.PI / 2): Outline {
  return Array.from({ length: 2 * points }, (_, n) => {
    const angle = from + (n * Math.PI) / points;
    const radius = n % 2 === 0 ? outer : inner;
    return [radius * Math.cos(angle), radius * Math.sin(angle)] as const;
  });
}

/** The three arrows of the curve marker, as one row of outlines that starts at x = 0. */
export function chevrons(height: number, count = 3): Shape[] {
  const [half, thick] = [height / 2, 0.42 * height];
  return Array.from({ length: count }, (_, n) => {
    const x = n * 0.66 * height;
    return shapeOf([
      [x, -half],
      [x + thick, -half],
      [x + thick + half, 0],
      [x + thick, half],
      [x, half],
      [x + half, 0],
    ]);
  });
}
