/** The outlines that factory parts are cut to, and the ways in which an outline gets its thickness. */
import { type BufferGeometry, Shape, Vector3 } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { LruMap } from '@/base/collections/LruMap';
import { runSync } from '@/base/loading/slicedJobs';
import { lerp } from '@/base/maths';
import type { Outline, Point2 } from '@/cars/catalogue/CarSpec';
import { evenly, extrudeAcross, shapeOf, type Vec3 } from '@/cars/fittings/shapes/solids';
import { creaseNormals } from '@/cars/geometry/shapes/creaseNormals';
import { moved, type PartMesh, SIDES } from './PartMesh';

const CACHED_SHAPES = 160;
/** A rounded corner takes at most this share of each of its edges. */
const FILLET_SHARE = 0.45;
const TINY_M = 0.0001;

// Cars get copies, so none of these reaches the GPU and the cache can simply forget them.
const shapes = new LruMap<string, BufferGeometry>(CACHED_SHAPES);

/** The key must hold every dimension that shapes the geometry. */
export function cachedGeometry(key: readonly (string | number)[], make: () => BufferGeometry): BufferGeometry {
  const name = key.join(':');
  const shape = getOrMake(shapes, name, make);
  return shape.clone();
}

/** A rectangle round the origin, counter-clockwise from its bottom right corner. */
export function filletRect(w: number, h: number, radius: number, segments: number): Point2[] {
  const r = Math.max(5 * TINY_M, Math.min(radius, w / 2 - TINY_M, h / 2 - TINY_M));
  return [0, 1, 2, 3].flatMap((corner) => {
    const [u, v] = [(corner < 2 ? 1 : -1) * (w / 2 - r), (corner % 3 === 0 ? -1 : 1) * (h / 2 - r)];
    const angles = evenly(((corner - 1) * Math.PI) / 2, (corner * Math.PI) / 2, segments);
    return angles.map((angle): Point2 => [u + r * Math.cos(angle), v + r * Math.sin(angle)]);
  });
}

function between([u0, v0]: Point2, [u1, v1]: Point2, share: number): Point2 {
  return [lerp(u0, u1, share), lerp(v0, v1, share)];
}

export function filletPolygon(points: Outline, radius: number, segments: number): Point2[] {
  return points.flatMap((corner, k) => {
    const neighbours = [points[(k + points.length - 1) % points.length], points[(k + 1) % points.length]];
    const edges = neighbours.map(([u, v]) => Math.hypot(u - corner[0], v - corner[1]));
    const cut = Math.min(radius, FILLET_SHARE * Math.min(...edges));
    if (segments <= 0 || cut < TINY_M) return [corner];
    const [from, to] = neighbours.map((neighbour, side) => between(corner, neighbour, cut / edges[side]));
    return evenly(0, 1, segments).map((t) => between(between(from, corner, t), between(corner, to, t), t));
  });
}

/** An airfoil round its mid-chord: a blunt nose at −x, and a thin trailing edge that the camber lifts. */
export function foilShape(c: number, t: number, camber: number): Shape {
  return new Shape()
    .moveTo(-c / 2, 0)
    .bezierCurveTo(-c / 2, 0.62 * t, -0.32 * c, t * (0.98 + camber), -0.1 * c, t * (1 + camber))
    .bezierCurveTo(0.18 * c, t * (1 + camber), 0.38 * c, t * (0.55 + 1.4 * camber), c / 2, t * (0.12 + 1.6 * camber))
    .lineTo(c / 2, t * (0.02 + 1.5 * camber))
    .bezierCurveTo(0.3 * c, t * (0.9 * camber - 0.04), -0.2 * c, -0.32 * t, -c / 2, 0);
}

/** An outline drawn as (z, y), centred on x = 0. The thickness includes both bevels. */
export function sidePlate(outline: Outline, thickness: number, bevel: number, bevelSegments = 1): BufferGeometry {
  return extrudeAcross(shapeOf(outline), Math.max(0.001, thickness - 2 * bevel), {
    bevelEnabled: bevel > 0,
    bevelThickness: bevel,
    bevelSize: bevel,
    bevelSegments,
  });
}

/** An outline drawn as (x, z), hanging from y = 0. */
export function flatSlab(outline: Outline, thickness: number, bevel: number, bevelSegments: number): BufferGeometry {
  const turned = outline.map(([x, z]): Point2 => [z, -x]);
  return sidePlate(turned, thickness, bevel, bevelSegments)
    .rotateZ(Math.PI / 2)
    .translate(0, -thickness / 2, 0);
}

/** Shades it smooth across every edge whose faces meet at less than `angle`. */
export function crease(geometry: BufferGeometry, angle: number): BufferGeometry {
  return runSync(creaseNormals(geometry, angle));
}

/** A flat plate of a polygon that is all in sight from its own middle. */
export function extrudePlate(mesh: PartMesh, points: readonly Vec3[], normal: Vec3, thickness: number): void {
  const middle = points.reduce((sum, point) => moved(sum, point, 1 / points.length), [0, 0, 0]);
  const [back, front] = SIDES.map((side) => {
    const ring = points.map((point) => moved(point, normal, (side * thickness) / 2));
    mesh.fan(ring, moved([0, 0, 0], normal, side), moved(middle, normal, (side * thickness) / 2));
    return [...ring, ring[0]];
  });
  mesh.sheet([front, back], (k) => moved(moved(front[k], back[k + 1]), middle, -2));
}

/** The unit normal of the plane through three points, on its upper side. */
export function upwardNormal(origin: Vec3, a: Vec3, b: Vec3): Vec3 {
  const normal = new Vector3(...moved(a, origin, -1)).cross(new Vector3(...moved(b, origin, -1))).normalize();
  return (normal.y < 0 ? normal.negate() : normal).toArray();
}
