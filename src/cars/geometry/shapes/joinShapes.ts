/** Joins primitives of any origin (boxes, lathes, extrusions, loose triangles) into one untextured geometry. */
import type { BufferGeometry } from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';

/** Plain triangles with position and normal only. The shapes are used up. */
export function joinShapes(shapes: readonly BufferGeometry[]): BufferGeometry {
  return mergeGeometries(shapes.map((shape) => (shape.index ? shape.toNonIndexed() : shape).deleteAttribute('uv')));
}
