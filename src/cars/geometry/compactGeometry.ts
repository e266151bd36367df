/**
 * Shrinks a geometry for the GPU: identical vertices become one, normals become 16-bit integers and the index 16 bits
 * where it can. Runs as build steps, since a car body has a few hundred thousand corners.
 */
import { BufferGeometry, type Object3D } from 'three';
import { isShared } from './sharing/sharedGeometry';
import {
  elementCount,
  hasCompactLayout,
  indexAttribute,
  isCompact,
  meshesUnder,
  pickVertices,
  quantiseNormal,
  shortNormals,
} from './vertexBuffers';

const SLICE_VERTICES = 8192;
/** Position (3), normal (3) and uv (2). */
const KEY_WORDS = 8;
const EMPTY_SLOT = -1;

export function canCompact(geometry: BufferGeometry): boolean {
  if (isCompact(geometry) || geometry.groups.length > 0) return false;
  if (Object.keys(geometry.morphAttributes).length > 0 || !hasCompactLayout(geometry)) return false;
  return geometry.drawRange.start === 0 && geometry.drawRange.count >= elementCount(geometry);
}

/** Floats as their bit patterns, so that they compare and hash exactly. */
function wordsOf(array: ArrayLike<number>): ArrayLike<number> {
  return array instanceof Float32Array ? new Int32Array(array.buffer, array.byteOffset, array.length) : array;
}

/** An open-addressed hash set of a geometry's distinct vertices. */
class VertexTable {
  /** For each distinct vertex, the first source vertex that had it. */
  readonly firsts: number[] = [];
  private readonly slots: Int32Array;
  private readonly keys: Int32Array;
  private readonly positions: ArrayLike<number>;
  private readonly normals: ArrayLike<number> | null;
  private readonly uvs: ArrayLike<number> | null;

  constructor(geometry: BufferGeometry) {
    const { position, normal, uv } = geometry.attributes;
    this.slots = new Int32Array(2 ** Math.ceil(Math.log2(2 * position.count))).fill(EMPTY_SLOT);
    this.keys = new Int32Array(position.count * KEY_WORDS);
    this.positions = wordsOf(position.array);
    this.normals = normal?.array ?? null;
    this.uvs = uv ? wordsOf(uv.array) : null;
  }

  /** The output index of a source vertex, which is added when it is new. */
  indexOf(vertex: number): number {
    const next = this.firsts.length;
    const mask = this.slots.length - 1;
    let slot = this.writeKey(vertex, next * KEY_WORDS) & mask;
    for (; this.slots[slot] !== EMPTY_SLOT; slot = (slot + 1) & mask) {
      if (this.sameKey(this.slots[slot] * KEY_WORDS, next * KEY_WORDS)) return this.slots[slot];
    }
    this.slots[slot] = next;
    this.firsts.push(vertex);
    return next;
  }

  /** Writes the vertex's key into the next free place and answers its hash. */
  private writeKey(vertex: number, at: number): number {
    const { keys, positions, normals, uvs } = this;
    const quantised = normals instanceof Int16Array;
    for (let axis = 0; axis < 3; axis++) {
      keys[at + axis] = positions[vertex * 3 + axis];
      if (!normals) continue;
      const component = normals[vertex * 3 + axis];
      keys[at + 3 + axis] = quantised ? component : quantiseNormal(component);
    }
    if (uvs) {
      keys[at + 6] = uvs[vertex * 2];
      keys[at + 7] = uvs[vertex * 2 + 1];
    }
    let hash = 0;
    for (let word = 0; word < KEY_WORDS; word++) {
      hash = Math.imul(hash ^ keys[at + word], 0x9e3779b1);
      hash ^= hash >>> 15;
    }
    return hash;
  }

  private sameKey(a: number, b: number): boolean {
    for (let word = 0; word < KEY_WORDS; word++) if (this.keys[a + word] !== this.keys[b + word]) return false;
    return true;
  }
}

function withoutDegenerates(indices: Uint32Array): Uint32Array {
  let kept = 0;
  for (let i = 0; i + 2 < indices.length; i += 3) {
    const a = indices[i];
    const b = indices[i + 1];
    const c = indices[i + 2];
    if (a === b || b === c || a === c) continue;
    indices[kept++] = a;
    indices[kept++] = b;
    indices[kept++] = c;
  }
  return indices.subarray(0, kept);
}

/** A new compact geometry, or null when the source is empty or holds what compact geometry cannot. */
export function* compactGeometry(
  source: BufferGeometry,
  dropDegenerate = false,
): Generator<void, BufferGeometry | null> {
  if (!canCompact(source) || source.attributes.position.count === 0 || elementCount(source) === 0) return null;
  const table = new VertexTable(source);
  const remap = new Uint32Array(source.attributes.position.count);
  for (let vertex = 0; vertex < remap.length; vertex++) {
    if (vertex > 0 && vertex % SLICE_VERTICES === 0) yield;
    remap[vertex] = table.indexOf(vertex);
  }
  const indices = source.index ? new Uint32Array(source.index.array).map((vertex) => remap[vertex]) : remap;

  const compact = new BufferGeometry();
  compact.name = source.name;
  for (const [name, attribute] of Object.entries(source.attributes)) {
    const picked = pickVertices(attribute, table.firsts);
    compact.setAttribute(name, name === 'normal' ? shortNormals(picked) : picked);
  }
  compact.setIndex(indexAttribute(dropDegenerate ? withoutDegenerates(indices) : indices, table.firsts.length));
  compact.boundingBox = source.boundingBox?.clone() ?? null;
  compact.boundingSphere = source.boundingSphere?.clone() ?? null;
  compact.userData.compact = true;
  return compact;
}

/** Compacts the group's own geometries in place. The replaced ones are not freed: they may be cached pieces. */
export function* compactGroup(group: Object3D, minElements: number, dropDegenerate = false): Generator<void, void> {
  for (const mesh of meshesUnder(group)) {
    const { geometry } = mesh;
    if (mesh.userData.sharedGeo || isShared(geometry) || elementCount(geometry) < minElements) continue;
    mesh.geometry = (yield* compactGeometry(geometry, dropDegenerate)) ?? geometry;
  }
}
