/** Drops the triangles that nobody would miss. The simplifier loads in the background; without it nothing is dropped. */
import type { MeshoptSimplifier, SimplifierFlags } from 'meshoptimizer/simplifier';
import { BufferGeometry } from 'three';
import { hasCompactLayout, indexAttribute, isCompact, pickVertices } from './vertexBuffers';

export interface SimplifyOptions {
  /** How far the surface may move, in metres. */
  maxErr: number;
  /** How much a change of shading counts against that error. */
  normalW: number;
  /** Borders may move and small loose pieces may go. */
  free?: boolean;
}

const MIN_INDICES = 300;
/** A smaller gain is not worth a second copy of the buffers. */
const MAX_KEPT_SHARE = 0.97;

let simplifier: typeof MeshoptSimplifier | null = null;
let file: string | undefined;
let failed = false;
let loading: Promise<void> | null = null;

async function fetchSimplifier(address?: string): Promise<void> {
  try {
    const module: typeof import('./simplifierFile') = await (address
      ? import(/* @vite-ignore */ address)
      : import('./simplifierFile'));
    await module.MeshoptSimplifier.ready;
    file = module.SIMPLIFIER_FILE;
    if (module.MeshoptSimplifier.supported) simplifier = module.MeshoptSimplifier;
    else failed = true;
  } catch {
    failed = true;
  }
}

/**
 * Settles, and never rejects, once the simplifier is ready or has failed. A worker passes the page's `simplifierFile`:
 * its own copy would be another download.
 */
export function loadSimplifier(address?: string): Promise<void> {
  loading ??= fetchSimplifier(address);
  return loading;
}

/** Undefined until it has loaded. */
export function simplifierFile(): string | undefined {
  return file;
}

export function simplifierReady(): boolean {
  return simplifier !== null;
}

export function simplifierFailed(): boolean {
  return failed;
}

/** Normal and uv of every vertex as floats, side by side. */
function shadingStream(geometry: BufferGeometry, stride: number): Float32Array {
  const { normal, uv } = geometry.attributes;
  const stream = new Float32Array(normal.count * stride);
  for (let vertex = 0; vertex < normal.count; vertex++) {
    for (let part = 0; part < stride; part++) {
      stream[vertex * stride + part] = part < 3 ? normal.getComponent(vertex, part) : uv.getComponent(vertex, part - 3);
    }
  }
  return stream;
}

/** A geometry of only the vertices that `indices` uses, in the order of their first use. */
function rebuild(source: BufferGeometry, indices: Uint32Array): BufferGeometry {
  const newIndexOf = new Int32Array(source.attributes.position.count).fill(-1);
  const used: number[] = [];
  const renumbered = indices.map((vertex) => {
    if (newIndexOf[vertex] < 0) newIndexOf[vertex] = used.push(vertex) - 1;
    return newIndexOf[vertex];
  });
  const result = new BufferGeometry().setIndex(indexAttribute(renumbered, used.length));
  for (const [name, attribute] of Object.entries(source.attributes)) {
    result.setAttribute(name, pickVertices(attribute, used));
  }
  if (isCompact(source)) result.userData.compact = true;
  return result;
}

/** A lighter geometry, or the same one when it cannot be simplified or would gain too little. The source is not freed. */
export function simplifyGeometry(geometry: BufferGeometry, { maxErr, normalW, free }: SimplifyOptions): BufferGeometry {
  const { index, attributes } = geometry;
  if (!simplifier || !index || index.count < MIN_INDICES) return geometry;
  if (!attributes.normal || !hasCompactLayout(geometry)) return geometry;
  const weights = attributes.uv ? [normalW, normalW, normalW, 1, 1] : [normalW, normalW, normalW];
  const flags: SimplifierFlags[] = ['ErrorAbsolute', free ? 'Prune' : 'LockBorder'];
  const [indices] = simplifier.simplifyWithAttributes(
    new Uint32Array(index.array),
    attributes.position.array as Float32Array,
    3,
    shadingStream(geometry, weights.length),
    weights.length,
    weights,
    null,
    0,
    maxErr,
    flags,
  );
  return indices.length >= index.count * MAX_KEPT_SHARE ? geometry : rebuild(geometry, indices);
}

/**
 * Indices of a mesh with at most `triangles`, unless its surface would move by more than `maxShare` of its size.
 * `attributes` holds as many floats per vertex as there are weights. Null without the simplifier.
 */
export function simplifyToBudget(
  mesh: { indices: Uint32Array; positions: Float32Array; attributes: Float32Array; weights: number[] },
  triangles: number,
  maxShare: number,
): Uint32Array | null {
  const { indices, positions, attributes, weights } = mesh;
  const target = 3 * Math.floor(triangles);
  const flags: SimplifierFlags[] = ['Permissive', 'Prune'];
  const stride = weights.length;
  return (
    simplifier?.simplifyWithAttributes(
      indices,
      positions,
      3,
      attributes,
      stride,
      weights,
      null,
      target,
      maxShare,
      flags,
    )[0] ?? null
  );
}
