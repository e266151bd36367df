/** Makes solids and panes out of side outlines, whose points (u, v) lie at z = -u, y = v. */
import { type BufferGeometry, ExtrudeGeometry, Shape, ShapeUtils, Vector2, Vector3 } from 'three';
import { toCreasedNormals } from 'three/addons/utils/BufferGeometryUtils.js';
import { BODY_BEVEL, type ProfilePoint } from '@/cars/geometry/SideProfile';
import { type Corner, orientedGeometry } from '@/cars/geometry/shapes/orientedGeometry';

export type Outline = readonly ProfilePoint[];

const CREASE_ANGLE = Math.PI / 5;
const BEVEL_STEPS = 3;
/** How far normals lean outward for each metre from the car's middle. */
const CROWN = 0.32;

function toVectors(outline: Outline): Vector2[] {
  return outline.map(([u, v]) => new Vector2(u, v));
}

function extrudeAcross(outline: Outline, depth: number, bevel: number): BufferGeometry {
  const settings = {
    depth,
    bevelEnabled: bevel > 0,
    bevelSize: bevel,
    bevelThickness: bevel,
    bevelSegments: BEVEL_STEPS,
  };
  const solid = new ExtrudeGeometry(new Shape(toVectors(outline)), settings);
  solid.deleteAttribute('uv').clearGroups();
  return solid.translate(0, 0, -depth / 2).rotateY(Math.PI / 2);
}

/** A solid `thickness` wide with rounded edges, centred on x = 0; seen from the side it is one bevel larger all round. */
export function extrudeSilhouette(outline: Outline, thickness: number): BufferGeometry {
  return smoothSolid(extrudeAcross(outline, Math.max(0.1, thickness - 2 * BODY_BEVEL), BODY_BEVEL));
}

/** A silhouette as a solid with square edges and exactly the outline's size. */
export function extrudeSlab(outline: Outline, thickness: number): BufferGeometry {
  return smoothSolid(extrudeAcross(outline, thickness, 0));
}

/**
 * Smooths all but the sharp edges, and shades the faces that run across the car (tail, roof, bonnet) as if they
 * bulged. A truly flat tail would throw the player's headlights back as one white glare.
 */
export function smoothSolid(solid: BufferGeometry): BufferGeometry {
  const geometry = toCreasedNormals(solid, CREASE_ANGLE);
  const { position, normal } = geometry.attributes;
  const facing = new Vector3();
  for (let i = 0; i < position.count; i++) {
    facing.fromBufferAttribute(normal, i);
    facing.x += CROWN * position.getX(i) * (1 - Math.abs(facing.x));
    facing.normalize();
    normal.setXYZ(i, facing.x, facing.y, facing.z);
  }
  return geometry;
}

/**
 * Multiplies every x by a factor. Normals follow the factor's slope and not the triangles: a flank is cut into long
 * slivers, which would each catch the light differently.
 */
export function shapeWidth(geometry: BufferGeometry, factorAt: (y: number, z: number) => number): BufferGeometry {
  const { position, normal } = geometry.attributes;
  const point = new Vector3();
  const facing = new Vector3();
  const probe = 0.01;
  for (let i = 0; i < position.count; i++) {
    const { x, y, z } = point.fromBufferAttribute(position, i);
    const factor = factorAt(y, z);
    const across = facing.fromBufferAttribute(normal, i).x / factor;
    facing.x = across;
    facing.y -= (across * x * (factorAt(y + probe, z) - factorAt(y - probe, z))) / (2 * probe);
    facing.z -= (across * x * (factorAt(y, z + probe) - factorAt(y, z - probe))) / (2 * probe);
    facing.normalize();
    position.setX(i, x * factor);
    normal.setXYZ(i, facing.x, facing.y, facing.z);
  }
  return geometry;
}

/** Moves each edge inward by its own distance; edge i runs from point i to the next. */
export function insetPolygon(outline: Outline, distances: readonly number[]): Outline {
  const points = toVectors(outline);
  const inward = ShapeUtils.isClockWise(points) ? -1 : 1;
  const edges = points.map((point, i) => {
    const along = points[(i + 1) % points.length].clone().sub(point).normalize();
    return { along, start: new Vector2(-along.y, along.x).multiplyScalar(inward * distances[i]).add(point) };
  });
  return edges.map((edge, i) => {
    const before = edges[(i + edges.length - 1) % edges.length];
    const turn = before.along.cross(edge.along);
    if (Math.abs(turn) < 1e-9) return [edge.start.x, edge.start.y];
    const reach = edge.start.clone().sub(before.start).cross(edge.along) / turn;
    return [before.start.x + reach * before.along.x, before.start.y + reach * before.along.y];
  });
}

/** The part of the polygon where a·u + b·v + c ≥ 0. */
export function clipPolygon(outline: Outline, a: number, b: number, c: number): Outline {
  const depthOf = ([u, v]: ProfilePoint) => a * u + b * v + c;
  return outline.flatMap((point, i) => {
    const next = outline[(i + 1) % outline.length];
    const kept = depthOf(point) >= 0 ? [point] : [];
    if (depthOf(point) >= 0 === depthOf(next) >= 0) return kept;
    const share = depthOf(point) / (depthOf(point) - depthOf(next));
    const crossing: ProfilePoint = [point[0] + share * (next[0] - point[0]), point[1] + share * (next[1] - point[1])];
    return [...kept, crossing];
  });
}

/** Triangles of the right side together with their mirror image, all facing away from the car's middle. */
export function onBothFlanks(right: readonly Corner[]): BufferGeometry {
  const left = right.map(([x, y, z]): Corner => [-x, y, z]);
  return orientedGeometry([...right, ...left], ({ x }) => [x, 0, 0]);
}

/** An outline filled in on both flanks, at the half width that `xAt` gives for each height. */
export function flankPanes(outline: Outline, xAt: (y: number) => number): BufferGeometry {
  const triangles = outline.length < 3 ? [] : ShapeUtils.triangulateShape(toVectors(outline), []);
  return onBothFlanks(triangles.flat().map((i): Corner => [xAt(outline[i][1]), outline[i][1], -outline[i][0]]));
}
