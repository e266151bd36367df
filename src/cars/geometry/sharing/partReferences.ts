/**
 * A car's merged meshes hold every panel of its body already, so the body cache keeps only where each panel lies in
 * them, and makes a geometry of that slice when the body is needed again.
 */
import { BufferAttribute, BufferGeometry } from 'three';
import type { MergedRange, SourceMap } from '@/cars/geometry/mergeGroup';
import { indexAttribute } from '@/cars/geometry/vertexBuffers';

interface PartRef extends MergedRange {
  /** The car is gone, and this slice alone keeps its buffers in memory. */
  orphan: boolean;
}

type Parts = ReadonlyMap<string, BufferGeometry>;

const originals = new WeakMap<BufferGeometry, BufferGeometry>();

/** Tells that `twin` has the vertices of `original`, and will be merged in its place. */
export function recordTwin(twin: BufferGeometry, original: BufferGeometry): void {
  originals.set(twin, original);
}

function partRefOf({ userData }: BufferGeometry): PartRef | undefined {
  return userData.partRef;
}

function canSlice({ index, attributes: { position, normal } }: BufferGeometry): boolean {
  return index !== null && position.array instanceof Float32Array && normal?.array instanceof Int16Array;
}

function placeholderFor(range: MergedRange): BufferGeometry {
  const partRef: PartRef = { ...range, orphan: false };
  range.geo.addEventListener('dispose', () => {
    partRef.orphan = true;
  });
  return Object.assign(new BufferGeometry(), { userData: { partRef } });
}

/** Only the index is copied. */
function sliceOf({ geo, v0, vn, i0, iN }: PartRef): BufferGeometry {
  const indices = (geo.index?.array ?? new Uint16Array()).subarray(i0, i0 + iN).map((vertex) => vertex - v0);
  const part = new BufferGeometry().setIndex(indexAttribute(indices, vn));
  for (const name of ['position', 'normal']) {
    const { array, normalized } = geo.attributes[name];
    part.setAttribute(name, new BufferAttribute(array.subarray(3 * v0, 3 * (v0 + vn)), 3, normalized));
  }
  part.userData.compact = true;
  return part;
}

/** A list of the caller's own in which every part is real geometry. */
export function resolveParts(parts: Parts): Map<string, BufferGeometry> {
  return new Map(
    [...parts].map(([key, part]) => {
      const partRef = partRefOf(part);
      return [key, partRef ? sliceOf(partRef) : part];
    }),
  );
}

/** Points the cache's parts into the car that has just been merged from `used`. */
export function referenceParts(cached: Map<string, BufferGeometry>, used: Parts, merged: SourceMap): void {
  const ranges = new Map([...merged].map(([source, range]) => [originals.get(source) ?? source, range]));
  for (const [key, part] of used) {
    const range = ranges.get(part);
    if (range && canSlice(range.geo)) cached.set(key, placeholderFor(range));
    // A panel that this car goes without, such as an open hood, must not pin a whole car that is gone.
    else if (partRefOf(cached.get(key) ?? part)?.orphan) cached.set(key, part.clone());
  }
}
