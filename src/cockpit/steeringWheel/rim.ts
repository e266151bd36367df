/** The rim of a steering wheel: its line, the tube around it, and the seams on the tube. */
import { BufferAttribute, type BufferGeometry, type Material, MathUtils, Vector3 } from 'three';
import { gridSurface, resampleLoop, type SeamLine } from '../cabinShapes';

type RimShape = 'round' | 'flat' | 'gt' | 'hyper';

/** Half the tube's section: in the wheel's plane, and along its axis. */
type TubeSize = readonly [inPlane: number, axial: number];

export interface Rim {
  /** Counter-clockwise from 3 o'clock, evenly spaced, as the driver sees it. */
  readonly points: readonly Vector3[];
  readonly sizes: readonly TubeSize[];
  /** Points around the tube. */
  readonly seg: number;
}

/** A stretch of the rim; `to` is reached past 3 o'clock when it is the smaller one. */
export interface RimRange {
  from: number;
  to: number;
  material: Material;
}

export const AXIS = new Vector3(0, 0, 1);

const OUTLINE = { samples: 720, smoothings: 18, flatBelow: -0.8 } as const;
/** Exponent, and half the width and the height as shares of the radius. */
const SQUARED = { gt: [3.2, 1, 0.68], hyper: [3.6, 1.08, 0.66] } as const;
/** The rows of holes in perforated leather, along the rim and around it: whole rows fit, or the join would show. */
const HOLES_M = { along: 0.00381, around: 0.0044 } as const;

function outlinePoint(shape: RimShape, angle: number, radius: number): Vector3 {
  const [x, y] = [Math.cos(angle), Math.sin(angle)];
  if (shape === 'round') return new Vector3(radius * x, radius * y, 0);
  if (shape === 'flat') return new Vector3(radius * x, radius * Math.max(y, OUTLINE.flatBelow), 0);
  const [exponent, across, up] = SQUARED[shape];
  const squared = (value: number) => Math.sign(value) * Math.abs(value) ** (2 / exponent);
  return new Vector3(squared(x) * across * radius, squared(y) * up * radius, 0);
}

export function rimOutline(shape: RimShape, radius: number, count: number): Vector3[] {
  let loop = Array.from({ length: OUTLINE.samples }, (_, n) =>
    outlinePoint(shape, (2 * Math.PI * n) / OUTLINE.samples, radius),
  );
  for (let pass = 0; pass < OUTLINE.smoothings; pass++) {
    loop = loop.map((point, n) => {
      const before = loop[(n + loop.length - 1) % loop.length];
      const after = loop[(n + 1) % loop.length];
      return point.clone().multiplyScalar(2).add(before).add(after).divideScalar(4);
    });
  }
  return resampleLoop(loop, count);
}

/** Degrees run counter-clockwise from 3 o'clock. */
export function nearestAngleIndex(points: readonly Vector3[], degrees: number): number {
  let nearest = 0;
  let least = Number.POSITIVE_INFINITY;
  for (const [i, { x, y }] of points.entries()) {
    const apart = MathUtils.euclideanModulo(MathUtils.RAD2DEG * Math.atan2(y, x) - degrees + 180, 360) - 180;
    if (Math.abs(apart) >= least) continue;
    least = Math.abs(apart);
    nearest = i;
  }
  return nearest;
}

/** Where the tube's skin is at an angle around it, 0 towards the wheel's centre; and which way it faces there. */
function skinAt({ points, sizes }: Rim, index: number, angle: number): { at: Vector3; facing: Vector3 } {
  const count = points.length;
  const place = index % count;
  const tangent = points[(place + 1) % count].clone().sub(points[(place + count - 1) % count]);
  const inward = AXIS.clone().cross(tangent).normalize();
  const [inPlane, axial] = sizes[place];
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  return {
    at: points[place]
      .clone()
      .addScaledVector(inward, inPlane * cos)
      .addScaledVector(AXIS, axial * sin),
    facing: inward
      .multiplyScalar(cos / inPlane)
      .addScaledVector(AXIS, sin / axial)
      .normalize(),
  };
}

/** Runs out and back again, so that a pattern meets its own mirror image and no join is seen. */
const mirrored = (share: number, length: number, period: number): number =>
  (1 - Math.abs(1 - 2 * (share % 1))) * Math.max(1, Math.round(length / 2 / period)) * period;

/** One piece of skin for each range. They share the normals of the whole rim, so that only the material changes. */
export function sweepRim(rim: Rim, ranges: readonly RimRange[]): (readonly [BufferGeometry, Material])[] {
  const { points, sizes, seg } = rim;
  const count = points.length;
  const columns = seg + 1;
  const rings = points.map((_, i) => Array.from({ length: seg }, (_, j) => skinAt(rim, i, (2 * Math.PI * j) / seg).at));
  const whole = gridSurface(rings, { closedU: true, closedV: true });
  const facing = whole.attributes.normal.array;
  const girth = 2 * Math.PI * Math.hypot(...sizes[0]) * Math.SQRT1_2;
  const length = count * points[0].distanceTo(points[1]);

  return ranges.map(({ from, to, material }) => {
    const last = to > from ? to : to + count;
    const lines = Array.from({ length: last - from + 1 }, (_, row) => from + row);
    const piece = gridSurface(
      lines.map((line) => rings[line % count]),
      { closedU: true },
    );
    const normals = new Float32Array(3 * columns * lines.length);
    const uvs: number[] = [];
    for (const [row, line] of lines.entries()) {
      const first = 3 * columns * (line % count);
      normals.set(facing.subarray(first, first + 3 * columns), 3 * columns * row);
      const along = mirrored(line / count, length, HOLES_M.along);
      for (let j = 0; j < columns; j++) uvs.push(mirrored(j / seg, girth, HOLES_M.around), along);
    }
    piece.setAttribute('normal', new BufferAttribute(normals, 3));
    piece.setAttribute('uv', new BufferAttribute(new Float32Array(uvs), 2));
    return [piece, material];
  });
}

/** All the way around, at an angle from the side that faces the wheel's centre. */
export function rimLine(rim: Rim, angle: number): SeamLine {
  const line = [...rim.points, rim.points[0]].map((_, i) => skinAt(rim, i, angle));
  return { pts: line.map(({ at }) => at), nrm: line.map(({ facing }) => facing) };
}
