/**
 * The mountain that a tunnel runs into. It meets the top of the portal's wall at z = 0, rises behind it in spurs and
 * gullies, and reaches forward on both sides of the road as the slopes of a cutting.
 */
import type { BufferGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { lerp, smoothstep } from '@/base/maths';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { indexedGeometry, markNoSlice } from '@/scenery/kit/kitGeometry';

/** In metres. */
export interface Massif {
  wallHeight: number;
  /** The level that the slopes run out at. */
  footY: number;
  /** From the road's centre to where the cutting begins to rise. */
  cutFromX: number;
  halfWidth: number;
  /** From the top of the wall to the summit. */
  rise: number;
  /** How far it runs on over the tube. */
  depth: number;
  /** A dip along the road between two summits: its rise, and between which distances from the centre it climbs out. */
  saddle?: { rise: number; fromX: number; toX: number };
}

const CUTTING = { lengthM: 44, slope: 0.9, rows: 4 } as const;
const GRID = { columnsPerSide: 12, rows: 14 } as const;

export function massifHeight(massif: Massif, x: number, z: number): number {
  const { wallHeight, footY, halfWidth, depth, saddle } = massif;
  const out = Math.abs(x);
  const rise = saddle ? lerp(saddle.rise, massif.rise, smoothstep(saddle.fromX, saddle.toX, out)) : massif.rise;
  const across = 1 - smoothstep(saddle?.toX ?? 0.12 * halfWidth, halfWidth, out);
  const atWall = (wallHeight - 0.5 - footY) * (1 - smoothstep(0, CUTTING.lengthM, z));
  const swell = Math.sin(Math.PI * Math.max(0, -z / depth) ** 0.8);
  const spurs = 1 - Math.abs(Math.sin(0.034 * x + 0.9 + 0.012 * z));
  const crags = Math.sin(0.11 * x + 0.07 * z) * Math.sin(0.09 * z - 0.05 * x);
  return footY + across * (atWall + rise * swell * (0.72 + 0.3 * spurs + 0.08 * crags));
}

export function massifGeometry(massif: Massif): BufferGeometry {
  return kitGeometry(`massif:${JSON.stringify(massif)}`, () => {
    const { footY, cutFromX, halfWidth, depth } = massif;
    const { columnsPerSide, rows } = GRID;
    // Columns crowd toward the road, where the slopes are seen from close by.
    const right = steps(columnsPerSide).map((t) => lerp(cutFromX, halfWidth, t ** 1.6));
    const left = right.map((x) => -x).reverse();
    const frontZ = steps(CUTTING.rows).map((t) => CUTTING.lengthM * (1 - t));
    const behindZ = steps(rows).map((t) => -depth * t);
    const cut = (x: number, z: number) =>
      Math.min(massifHeight(massif, x, z), footY + CUTTING.slope * (Math.abs(x) - cutFromX));
    const behind = sheet([...left, 0, ...right], behindZ, (x, z) => massifHeight(massif, x, z));
    return markNoSlice(mergeGeometries([behind, sheet(left, frontZ, cut), sheet(right, frontZ, cut)]));
  });
}

/** From 0 to 1 in so many equal steps. */
function steps(count: number): number[] {
  return Array.from({ length: count + 1 }, (_, n) => n / count);
}

/** Ground over a grid whose columns run from left to right and whose rows run from near to far. */
function sheet(xs: number[], zs: number[], heightAt: (x: number, z: number) => number): BufferGeometry {
  const width = xs.length;
  const quad = [0, 1, width, width, 1, width + 1];
  return indexedGeometry(
    zs.flatMap((z) => xs.flatMap((x) => [x, heightAt(x, z), z])),
    zs.flatMap((z) => xs.flatMap((x) => [x, z])),
    zs
      .slice(1)
      .flatMap((_, row) => xs.slice(1).flatMap((_, column) => quad.map((corner) => row * width + column + corner))),
  );
}
