/** The buffer formats of compact geometry, and the conversions that compaction, merging and simplification share. */
import { BufferAttribute, type BufferGeometry, type InterleavedBufferAttribute, Mesh, type Object3D } from 'three';

export type AnyAttribute = BufferAttribute | InterleavedBufferAttribute;

const NORMAL_STEPS = 32767;
/** 65535 itself restarts a strip on the GPU, so it cannot name a vertex. */
const SHORT_INDEX_LIMIT = 65535;

export function isCompact(geometry: BufferGeometry): boolean {
  return geometry.userData.compact === true;
}

/** How many corners the geometry draws. */
export function elementCount(geometry: BufferGeometry): number {
  return geometry.index?.count ?? geometry.attributes.position?.count ?? 0;
}

export function meshesUnder(root: Object3D): Mesh[] {
  const meshes: Mesh[] = [];
  root.traverse((object) => {
    if (object instanceof Mesh) meshes.push(object);
  });
  return meshes;
}

export function quantiseNormal(component: number): number {
  return Math.round(Math.max(-1, Math.min(1, component)) * NORMAL_STEPS);
}

export function indexAttribute(indices: ArrayLike<number>, vertexCount: number): BufferAttribute {
  return new BufferAttribute(vertexCount < SHORT_INDEX_LIMIT ? new Uint16Array(indices) : new Uint32Array(indices), 1);
}

/** A copy as plain floats, whatever the source's storage. */
export function floatAttribute(source: AnyAttribute, itemSize = source.itemSize): BufferAttribute {
  if (source instanceof BufferAttribute && !source.normalized && itemSize === source.itemSize) {
    return new BufferAttribute(new Float32Array(source.array), itemSize);
  }
  const values = new Float32Array(source.count * itemSize);
  for (let vertex = 0; vertex < source.count; vertex++) {
    for (let part = 0; part < itemSize; part++) values[vertex * itemSize + part] = source.getComponent(vertex, part);
  }
  return new BufferAttribute(values, itemSize);
}

/** The listed vertices of a plain attribute, bit for bit and in its own type. */
export function pickVertices(source: AnyAttribute, vertices: ArrayLike<number>): BufferAttribute {
  const { array, itemSize } = source;
  const picked = array.slice(0, vertices.length * itemSize);
  for (let slot = 0; slot < vertices.length; slot++) {
    const from = vertices[slot] * itemSize;
    for (let part = 0; part < itemSize; part++) picked[slot * itemSize + part] = array[from + part];
  }
  return new BufferAttribute(picked, itemSize, source.normalized);
}

/** Normals as 16-bit integers; an attribute that has them already is returned as it is. */
export function shortNormals(normals: AnyAttribute): AnyAttribute {
  const { array } = normals;
  if (array instanceof Int16Array) return normals;
  const quantised = new Int16Array(array.length);
  for (let i = 0; i < array.length; i++) quantised[i] = quantiseNormal(array[i]);
  return new BufferAttribute(quantised, 3, true);
}

/** Only position, normal and uv, not interleaved, each in a type that compact geometry can hold. */
export function hasCompactLayout(geometry: BufferGeometry): boolean {
  const { position } = geometry.attributes;
  if (!position) return false;
  return Object.entries(geometry.attributes).every(([name, attribute]) => {
    if (!(attribute instanceof BufferAttribute) || attribute.count !== position.count) return false;
    const { array, itemSize, normalized } = attribute;
    const isFloat = array instanceof Float32Array && !normalized;
    if (name === 'position') return itemSize === 3 && isFloat;
    if (name === 'normal') return itemSize === 3 && (isFloat || (array instanceof Int16Array && normalized));
    return name === 'uv' && itemSize === 2 && (isFloat || (array instanceof Uint8Array && normalized));
  });
}
