/**
 * Keeps one copy of each distinct template geometry and counts its owners. Most templates have the same lane lines
 * and rails; disposing a registered geometry gives up one reference, and the last one frees it.
 */
import { BufferAttribute, BufferGeometry, Mesh, type Object3D } from 'three';
import { FNV_OFFSET, mixHash } from '@/base/hashes';

type Attribute = BufferGeometry['attributes'][string];

interface Registration {
  geometry: BufferGeometry;
  refs: number;
}

const byHash = new Map<number, Registration[]>();
const byGeometry = new WeakMap<BufferGeometry, Registration>();

/** The registered geometry with this content; the argument is disposed unless it becomes that geometry. */
export function shareGeometry(geometry: BufferGeometry): BufferGeometry {
  const hash = hashOf(geometry);
  const candidates = byHash.get(hash) ?? [];
  const twin = candidates.find((candidate) => sameGeometry(candidate.geometry, geometry));
  if (twin) {
    twin.refs++;
    geometry.dispose();
    return twin.geometry;
  }

  const registration = { geometry, refs: 1 };
  candidates.push(registration);
  byHash.set(hash, candidates);
  byGeometry.set(geometry, registration);
  geometry.dispose = () => {
    if (registration.refs === 0 || --registration.refs > 0) return;
    candidates.splice(candidates.indexOf(registration), 1);
    if (candidates.length === 0) byHash.delete(hash);
    BufferGeometry.prototype.dispose.call(geometry);
  };
  return geometry;
}

/** Takes one more reference; false when the geometry is not registered, or every owner has let go of it. */
export function acquireShared(geometry: BufferGeometry): boolean {
  const registration = byGeometry.get(geometry);
  if (!registration || registration.refs === 0) return false;
  registration.refs++;
  return true;
}

/** Disposes the geometry of every mesh in a baked group, which for shared geometry drops the group's reference. */
export function freeGeometry(group: Object3D): void {
  group.traverse((node) => {
    if (node instanceof Mesh) node.geometry.dispose();
  });
}

/** The bytes of an attribute, four at a time where their alignment allows. */
function contentOf({ array }: Attribute, asWords = isAligned(array)): Uint32Array | Uint8Array {
  const { buffer, byteOffset, byteLength } = array;
  return asWords ? new Uint32Array(buffer, byteOffset, byteLength / 4) : new Uint8Array(buffer, byteOffset, byteLength);
}

function isAligned(array: Attribute['array']): boolean {
  return array.byteOffset % 4 === 0 && array.byteLength % 4 === 0;
}

function hashOf(geometry: BufferGeometry): number {
  let hash = FNV_OFFSET;
  for (const name of Object.keys(geometry.attributes).sort()) {
    for (let i = 0; i < name.length; i++) hash = mixHash(hash, name.charCodeAt(i));
    hash = mixAttribute(hash, geometry.attributes[name]);
  }
  return (geometry.index ? mixAttribute(hash, geometry.index) : hash) >>> 0;
}

function mixAttribute(start: number, attribute: Attribute): number {
  let hash = [attribute.array.byteLength, attribute.itemSize, Number(attribute.normalized)].reduce(mixHash, start);
  const content = contentOf(attribute);
  for (let i = 0; i < content.length; i++) hash = mixHash(hash, content[i]);
  return hash;
}

function sameGeometry(a: BufferGeometry, b: BufferGeometry): boolean {
  if (Object.keys(a.morphAttributes).length > 0 || Object.keys(b.morphAttributes).length > 0) return false;
  if (JSON.stringify([a.drawRange, a.groups]) !== JSON.stringify([b.drawRange, b.groups])) return false;
  if (a.index && b.index ? !sameAttribute(a.index, b.index) : a.index !== b.index) return false;
  const names = Object.keys(a.attributes);
  if (names.length !== Object.keys(b.attributes).length) return false;
  return names.every((name) => sameAttribute(a.attributes[name], b.attributes[name]));
}

function sameAttribute(a: Attribute, b: Attribute | undefined): boolean {
  if (!(a instanceof BufferAttribute && b instanceof BufferAttribute)) return false;
  if (a.itemSize !== b.itemSize || a.normalized !== b.normalized) return false;
  if (a.array.constructor !== b.array.constructor || a.array.byteLength !== b.array.byteLength) return false;
  const asWords = isAligned(a.array) && isAligned(b.array);
  const left = contentOf(a, asWords);
  const right = contentOf(b, asWords);
  for (let i = 0; i < left.length; i++) if (left[i] !== right[i]) return false;
  return true;
}
