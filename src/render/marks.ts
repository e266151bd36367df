/**
 * The marks that builders leave in the user data of materials, geometries and objects for the batcher, the chunk
 * builder and the car merger to read. They are declared here once, so that a misspelt mark fails to compile.
 */
import type { BufferGeometry, Material, Mesh, Object3D } from 'three';

/** What a compile hook receives: the shader sources and the uniforms of one program. */
export type ShaderSource = Parameters<Material['onBeforeCompile']>[0];

/** Changes a material's shader. The base hook has already run when a detail hook is called. */
type DetailHook = (shader: ShaderSource) => void;

export interface MaterialMarks {
  /** Meshes of this material are always drawn on their own. */
  noBatch?: boolean;
  /** Belongs to a one-off road structure; never batched. */
  special?: boolean;
  /** Its batches and its family are freed as soon as nothing uses them. */
  batchRelease?: boolean;
  /** Takes roughness and metalness from a palette texture. */
  palette?: boolean;
  /** Has a compile hook and a program key of its own, which a batch material must copy. */
  ownCompile?: boolean;
  /** The road-detail patch, kept so that the reflection mask can be composed on top of it. */
  detailCompile?: DetailHook;
  /** Program cache key of `detailCompile`. */
  detailKey?: string;
  /** The relief patch while it is on, kept so that the snow's fade can be composed on top of it. */
  relevoCompile?: DetailHook;
  /** Suffix that the relief patch adds to the program key. */
  relevoKey?: string;
  /** Cache key of a guide sign; only signs that carry it are counted and evicted. */
  signKey?: string;
}

export interface GeometryMarks {
  /** The chunk builder must not cut it along z. */
  noSlice?: boolean;
}

export interface ObjectMarks {
  /** Hidden even while its batch is being prepared: it has no shader of its own. */
  batchOnly?: boolean;
  /** Part of a one-off road structure: disposed with its chunk, skipped by the world batcher. */
  special?: boolean;
  /** A special made of kit materials, which the low tier batches all the same. */
  specialKit?: boolean;
  /** The object to hide in place of this mesh while a batch draws it. */
  owner?: Object3D;
  /** The far level of detail of a traffic car. */
  lodFar?: boolean;
  /** The meshes to batch in place of this object's subtree. */
  batchProxies?: () => readonly Mesh[];
  /** On the world group: the chunks that will soon come into view. */
  ahead?: readonly Object3D[];
  /** Its geometry is shared: disposal, merging and flattening leave it alone. */
  sharedGeo?: boolean;
  /** Stays a mesh of its own when its group is merged by material. */
  noMerge?: boolean;
  /** Keeps its own node when its group is flattened. */
  noFlatten?: boolean;
  /** A beam of light on a car: no part of its shape. */
  laser?: boolean;
}

/** The live marks of a material, to read or to write: `materialMarks(glass).noBatch = true`. */
export function materialMarks(material: Material): MaterialMarks {
  return material.userData;
}

export function geometryMarks(geometry: BufferGeometry): GeometryMarks {
  return geometry.userData;
}

export function objectMarks(object: Object3D): ObjectMarks {
  return object.userData;
}
