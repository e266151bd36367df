/**
 * The plain shapes that every scenery kit starts from, in chunk space: x across the road, y up, and a chunk running
 * from z = 0 to z = -48.
 */
import { BufferGeometry, Float32BufferAttribute, PlaneGeometry, SphereGeometry } from 'three';
import { mergeGeometries, mergeVertices } from 'three/addons/utils/BufferGeometryUtils.js';
import { geometryMarks } from '@/render/marks';
import { CHUNK_LENGTH } from '@/track/routeModel';
import { LANE_WIDTH, ROAD_HALF_WIDTH } from '@/track/tuning';
import type { Point } from '../chunk/ChunkBuilder';

/** The asphalt texture repeats every so many metres along the road. */
const ROAD_REPEAT_M = 8;
const WELD_DISTANCE = 0.0001;
const QUAD_TRIANGLES = [0, 1, 2, 2, 1, 3];

/** The yaw that turns a flat sign standing on `side` (-1 left, +1 right) toward the road. */
export const facingRoad = (side: number): number => (-side * Math.PI) / 2;

/** Keeps the chunk builder from cutting a small or round shape into slices for the world bend. */
export function markNoSlice<T extends BufferGeometry>(geometry: T): T {
  geometryMarks(geometry).noSlice = true;
  return geometry;
}

/** Joins the parts into one indexed shape with shared vertices, and releases them. */
export function mergeWelded(parts: BufferGeometry[]): BufferGeometry {
  const soups = parts.map((part) => (part.index ? part.toNonIndexed() : part));
  const merged = mergeGeometries(soups);
  for (const used of new Set([...parts, ...soups])) used.dispose();
  if (!merged.hasAttribute('uv')) {
    merged.setAttribute('uv', new Float32BufferAttribute(2 * merged.getAttribute('position').count, 2));
  }
  const welded = mergeVertices(merged, WELD_DISTANCE);
  merged.dispose();
  welded.computeBoundingSphere();
  return markNoSlice(welded);
}

export function indexedGeometry(positions: number[], uvs: number[], index: number[]): BufferGeometry {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute(positions, 3));
  geometry.setAttribute('uv', new Float32BufferAttribute(uvs, 2));
  geometry.setIndex(index);
  geometry.computeVertexNormals();
  return geometry;
}

/** A quad with `a` and `b` at one end and `c` and `d` at the other, textured by the metre. */
export function groundQuad(a: Point, b: Point, c: Point, d: Point): BufferGeometry {
  const corners = [a, b, c, d];
  const uvs = corners.flatMap(([x, , z]) => [x, z]);
  return indexedGeometry(corners.flat(), uvs, QUAD_TRIANGLES);
}

/** A chunk-long quad between two edges, each with its height at the near and the far end. It always faces up. */
export function groundStrip(
  x0: number,
  y0Near: number,
  y0Far: number,
  x1: number,
  y1Near: number,
  y1Far: number,
): BufferGeometry {
  if (x0 > x1) return groundStrip(x1, y1Near, y1Far, x0, y0Near, y0Far);
  return groundQuad([x0, y0Near, 0], [x1, y1Near, 0], [x0, y0Far, -CHUNK_LENGTH], [x1, y1Far, -CHUNK_LENGTH]);
}

/** A copy of a ground quad that faces the other way. */
export function flippedQuad(quad: BufferGeometry): BufferGeometry {
  const flipped = quad.clone().setIndex([0, 2, 1, 2, 3, 1]);
  flipped.computeVertexNormals();
  return flipped;
}

/** A lumpy half sphere: a low bush, or a mound of snow. */
export function bumpyDome(rx: number, ry: number, rz: number): BufferGeometry {
  const dome = new SphereGeometry(1, 8, 4, 0, 2 * Math.PI, 0, Math.PI / 2).scale(rx, ry, rz);
  const position = dome.getAttribute('position');
  for (let i = 0; i < position.count; i++) {
    position.setY(i, position.getY(i) * (1 + 0.18 * Math.sin(3.1 * position.getX(i) + 1.7 * position.getZ(i))));
  }
  dome.computeVertexNormals();
  return dome;
}

/** Rewrites every texture coordinate as `u0 + u × uSpan`, `v0 + v × vSpan`. */
export function remapUv<T extends BufferGeometry>(geometry: T, uSpan: number, vSpan: number, u0 = 0, v0 = 0): T {
  const uv = geometry.getAttribute('uv');
  for (let i = 0; i < uv.count; i++) uv.setXY(i, u0 + uv.getX(i) * uSpan, v0 + uv.getY(i) * vSpan);
  return geometry;
}

/** A rectangle lying flat, facing up. */
export function flatPlane(width: number, depth: number, uRepeat = 1, vRepeat = 1): BufferGeometry {
  return remapUv(new PlaneGeometry(width, depth).rotateX(-Math.PI / 2), uRepeat, vRepeat);
}

/** A flat quad from the span [x0a, x1a] at `za` to [x0b, x1b] at `zb`, textured in step with the road. */
export function roadStrip(
  x0a: number,
  x1a: number,
  x0b: number,
  x1b: number,
  y = 0,
  za = 0,
  zb = -CHUNK_LENGTH,
): BufferGeometry {
  const corners: Point[] = [
    [x0a, y, za],
    [x1a, y, za],
    [x0b, y, zb],
    [x1b, y, zb],
  ];
  const uvs = corners.flatMap(([x, , z]) => [(x + ROAD_HALF_WIDTH) / (2 * LANE_WIDTH), -z / ROAD_REPEAT_M]);
  const strip = indexedGeometry(corners.flat(), uvs, QUAD_TRIANGLES);
  // A strip that tapers to a point has a triangle without area, which gives no normal.
  const normal = strip.getAttribute('normal');
  for (let i = 0; i < normal.count; i++) normal.setXYZ(i, 0, 1, 0);
  return strip;
}

/** A wedge without bottom or ends, sloping from `frontHeight` at +z to `backHeight` at -z. */
export function rampBlock(width: number, frontHeight: number, backHeight: number, length: number): BufferGeometry {
  const x = width / 2;
  const z = length / 2;
  const quads = [
    [-x, frontHeight, z, x, frontHeight, z, -x, backHeight, -z, x, backHeight, -z],
    [x, 0, z, x, 0, -z, x, frontHeight, z, x, backHeight, -z],
    [-x, 0, -z, -x, 0, z, -x, backHeight, -z, -x, frontHeight, z],
  ];
  const uvs = quads.flatMap(() => [0, 0, 1, 0, 0, 1, 1, 1]);
  const index = quads.flatMap((_, quad) => QUAD_TRIANGLES.map((corner) => 4 * quad + corner));
  return indexedGeometry(quads.flat(), uvs, index);
}
