/**
 * Batches for browsers without `WEBGL_multi_draw`, such as Firefox, where the library would draw each instance with a
 * call of its own. There every instance gets vertices of its own, marked with its number, and so a single call can draw
 * them all.
 */
import { type BatchedMesh, BufferAttribute, type BufferGeometry } from 'three';
import { CHUNK_END, type ChunkPatch } from '@/render/bend/chunkPatch';

const MARK = 'batchInstance';
/** Without values: the mesh makes room for its vertices, and `markVertices` fills that in. */
const UNMARKED = new BufferAttribute(new Float32Array(), 1);

// The library looks up the number of an instance by that of its draw call.
const MARKED_INSTANCE = /* glsl */ `
#if defined( USE_BATCHING ) && ! defined( GL_ANGLE_multi_draw )
  attribute float ${MARK};
  #define getIndirectIndex( drawId ) ${MARK}
#endif
`;

export const JOINED_DRAW_PATCHES: readonly ChunkPatch[] = [
  { chunk: 'batching_pars_vertex', anchor: CHUNK_END, text: MARKED_INSTANCE },
];

/** Gives the geometry room for the marks, and an index when it has none: what is joined are indices. */
export function joinable(geometry: BufferGeometry): BufferGeometry {
  const { index, attributes } = geometry;
  if (!index) geometry.setIndex(Array.from({ length: attributes.position.count }, (_, vertex) => vertex));
  return geometry.setAttribute(MARK, UNMARKED);
}

/** Ties the stored geometry to its only instance. */
export function markVertices(mesh: BatchedMesh, geometryId: number, instanceId: number): void {
  const { vertexStart, vertexCount } = mesh.getGeometryRangeAt(geometryId);
  const marks = mesh.geometry.getAttribute(MARK) as BufferAttribute;
  marks.array.fill(instanceId, vertexStart, vertexStart + vertexCount);
  marks.addUpdateRange(vertexStart, vertexCount);
  marks.needsUpdate = true;
}
