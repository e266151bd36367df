/**
 * Turns the hundreds of small meshes of a built car into one mesh for each material, with their transforms baked in.
 * Merges made only of shared geometries are cached, so that equal cars draw the same buffers.
 */
import {
  BufferAttribute,
  BufferGeometry,
  InstancedMesh,
  type Material,
  Matrix3,
  Matrix4,
  Mesh,
  type MeshStandardMaterial,
  type Object3D,
  Vector3,
} from 'three';
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js';
import { LruMap } from '@/base/collections/LruMap';
import { runSync } from '@/base/loading/slicedJobs';
import { compactGeometry } from './compactGeometry';
import { addSharedRef, dropShared, isShared, makeShared } from './sharing/sharedGeometry';
import { elementCount, floatAttribute, indexAttribute, isCompact, meshesUnder, shortNormals } from './vertexBuffers';

const MERGE = {
  cachedMerges: 24,
  /** A mesh costs one unit, and one more for this many corners. */
  elementsPerUnit: 400,
  unitsPerSlice: 24,
  verticesPerBake: 50000,
  /** Transforms that agree to a millionth are the same to the cache. */
  keyPrecision: 1e6,
} as const;

/** Where a source geometry ended up. */
export interface MergedRange {
  geo: BufferGeometry;
  /** Its first vertex in `geo`. */
  v0: number;
  /** How many vertices it has. */
  vn: number;
  /** Its first index in `geo`. */
  i0: number;
  /** How many indices it has. */
  iN: number;
}
export type SourceMap = Map<BufferGeometry, MergedRange>;
type SkipMesh = (mesh: Mesh) => boolean;

interface Source {
  mesh: Mesh;
  /** From the mesh's frame to the group's. */
  transform: Matrix4;
}

/** The meshes that become one. */
interface Bucket {
  material: Material;
  renderOrder: number;
  sources: Source[];
}

const IDENTITY = new Matrix4();
const mergedCache = new LruMap<string, BufferGeometry>(MERGE.cachedMerges, dropShared);

function needsUv(material: Material): boolean {
  const { map, normalMap } = material as Partial<MeshStandardMaterial>;
  return Boolean(map || normalMap);
}

function isShownIn(group: Object3D, mesh: Mesh): boolean {
  for (let node: Object3D | null = mesh; node && node !== group; node = node.parent) if (!node.visible) return false;
  return true;
}

function collectBuckets(group: Object3D, skip?: SkipMesh | null): Bucket[] {
  group.updateMatrixWorld(true);
  const toGroup = group.matrixWorld.clone().invert();
  const buckets = new Map<string, Bucket>();
  for (const mesh of meshesUnder(group)) {
    const { material, renderOrder, geometry } = mesh;
    if (!isShownIn(group, mesh) || skip?.(mesh) || Array.isArray(material)) continue;
    if (mesh instanceof InstancedMesh || !geometry.attributes.position) continue;
    if (needsUv(material) && !geometry.attributes.uv) continue;
    const name = `${material.uuid}:${renderOrder}`;
    const bucket = buckets.get(name) ?? { material, renderOrder, sources: [] };
    buckets.set(name, bucket);
    bucket.sources.push({ mesh, transform: toGroup.clone().multiply(mesh.matrixWorld) });
  }
  return [...buckets.values()];
}

function transformKey(transform: Matrix4): string {
  return transform.elements.map((element) => Math.round(element * MERGE.keyPrecision)).join();
}

/** Null unless every source is shared: only those stay the same from one car to the next. */
function cacheKeyOf({ material, renderOrder, sources }: Bucket): string | null {
  if (!sources.every(({ mesh }) => isShared(mesh.geometry))) return null;
  const parts = sources.map(({ mesh, transform }) => `${mesh.geometry.uuid}@${transformKey(transform)}`);
  return `${renderOrder}|${needsUv(material)}|${material.vertexColors}|${parts.join('|')}`;
}

function storeCached(key: string, geometry: BufferGeometry): void {
  // Another build may have stored the same merge while this one was paused.
  const rival = mergedCache.get(key);
  if (rival) dropShared(rival);
  mergedCache.set(key, makeShared(geometry));
}

/** A copy in the group's frame that holds only what the material reads. */
function* workingCopy({ mesh, transform }: Source, material: Material): Generator<void, BufferGeometry> {
  const source = mesh.geometry;
  const { position, normal, uv, color } = source.attributes;
  let copy = new BufferGeometry().setAttribute('position', floatAttribute(position));
  // Most of a car is panels that stay where they are: their 16-bit normals need no round trip through floats.
  const moves = !transform.equals(IDENTITY);
  if (normal) copy.setAttribute('normal', moves || !isCompact(source) ? floatAttribute(normal) : normal.clone());
  if (needsUv(material)) copy.setAttribute('uv', uv.clone());
  if (material.vertexColors && color) copy.setAttribute('color', color.clone());
  if (source.index) {
    copy.setIndex(source.index.clone());
    if (!isCompact(source)) copy = copy.toNonIndexed();
  }
  if (!normal) copy.computeVertexNormals();
  if (moves) yield* bakeMatrix(copy, transform);
  return transform.determinant() < 0 ? flipWinding(copy) : copy;
}

/** Parts can only be joined when they store each attribute the same way; the odd ones out become floats. */
function alignAttributes(parts: BufferGeometry[]): void {
  for (const name of ['uv', 'color']) {
    const model = parts.find((part) => part.hasAttribute(name))?.attributes[name];
    if (!model) continue;
    const alike = parts.every(({ attributes: { [name]: own } }) => {
      return own?.array.constructor === model.array.constructor && own.itemSize === model.itemSize;
    });
    if (alike) continue;
    const size = name === 'uv' ? 2 : 3;
    for (const part of parts) {
      const { position, [name]: own } = part.attributes;
      const white = () => new BufferAttribute(new Float32Array(position.count * size).fill(1), size);
      part.setAttribute(name, own ? floatAttribute(own, size) : white());
    }
  }
}

function* asCompactPart(part: BufferGeometry): Generator<void, BufferGeometry> {
  const compact = part.index ? null : yield* compactGeometry(part, true);
  if (compact) return compact;
  if (!part.index) {
    const { count } = part.attributes.position;
    const inOrder = Array.from({ length: count }, (_, vertex) => vertex);
    part.setIndex(indexAttribute(inOrder, count));
  }
  return part.setAttribute('normal', shortNormals(part.attributes.normal));
}

function recordRanges(sourceMap: SourceMap, sources: Source[], parts: BufferGeometry[], geo: BufferGeometry): void {
  const identity = transformKey(IDENTITY);
  let v0 = 0;
  let i0 = 0;
  sources.forEach(({ mesh: { geometry }, transform }, i) => {
    const vn = parts[i].attributes.position.count;
    const iN = elementCount(parts[i]);
    const unchanged = isCompact(geometry) && geometry.index && transformKey(transform) === identity;
    if (unchanged) sourceMap.set(geometry, { geo, v0, vn, i0, iN });
    v0 += vn;
    i0 += iN;
  });
}

/** `mergeGeometries` joins indices one by one in a plain list, which took half of a repaint; it is left the vertices. */
export function joinParts(parts: BufferGeometry[]): BufferGeometry | null {
  if (parts.length === 1) return parts[0];
  if (!parts[0].index) return mergeGeometries(parts);
  const joined = mergeGeometries(parts.map(({ attributes }) => Object.assign(new BufferGeometry(), { attributes })));
  if (!joined) return null;
  const indices = new Uint32Array(parts.reduce((sum, part) => sum + elementCount(part), 0));
  let [corner, firstVertex] = [0, 0];
  for (const { index, attributes } of parts) {
    const own = index?.array ?? [];
    for (let i = 0; i < own.length; i++) indices[corner++] = firstVertex + own[i];
    firstVertex += attributes.position.count;
  }
  return joined.setIndex(indexAttribute(indices, firstVertex));
}

function* joinBucket(
  { material, sources }: Bucket,
  compactMode: boolean,
  sourceMap?: SourceMap | null,
): Generator<void, BufferGeometry | null> {
  const parts: BufferGeometry[] = [];
  let work = 0;
  for (const source of sources) {
    const cost = 1 + elementCount(source.mesh.geometry) / MERGE.elementsPerUnit;
    if (work > 0 && work + cost > MERGE.unitsPerSlice) {
      yield;
      work = 0;
    }
    work += cost;
    const copy = yield* workingCopy(source, material);
    parts.push(compactMode ? yield* asCompactPart(copy) : copy);
  }
  if (parts.length > 1) yield;
  alignAttributes(parts);
  const joined = joinParts(parts);
  if (!joined || !compactMode) return joined;
  joined.userData.compact = true;
  if (sourceMap) recordRanges(sourceMap, sources, parts, joined);
  return joined;
}

function removeEmptyGroups(parent: Object3D): void {
  for (const child of [...parent.children]) {
    removeEmptyGroups(child);
    if (child.type === 'Group' && child.children.length === 0) child.removeFromParent();
  }
}

/** Meshes that cannot be merged (hidden, skipped, instanced, several materials) stay where they are. */
export function* mergeGroupByMaterial(
  group: Object3D,
  skip?: SkipMesh | null,
  sourceMap?: SourceMap | null,
): Generator<void, Map<Material, Mesh>> {
  const buckets = collectBuckets(group, skip);
  const compactMode = buckets.some(({ sources }) => sources.some(({ mesh }) => isCompact(mesh.geometry)));
  const merged = new Map<Material, Mesh>();
  for (const bucket of buckets) {
    yield;
    const key = cacheKeyOf(bucket);
    const cached = key ? mergedCache.get(key) : undefined;
    const geometry = cached ?? (yield* joinBucket(bucket, compactMode, sourceMap));
    if (!geometry) continue;
    if (key && !cached) storeCached(key, geometry);
    const mesh = new Mesh(addSharedRef(geometry), bucket.material);
    mesh.renderOrder = bucket.renderOrder;
    for (const source of bucket.sources) {
      source.mesh.removeFromParent();
      if (isShared(source.mesh.geometry)) source.mesh.geometry.dispose();
    }
    group.add(mesh);
    merged.set(bucket.material, mesh);
  }
  removeEmptyGroups(group);
  return merged;
}

export function mergeGroupByMaterialNow(group: Object3D, skip?: SkipMesh | null): Map<Material, Mesh> {
  return runSync(mergeGroupByMaterial(group, skip));
}

/** Transforms a geometry in place, a large one in slices. */
export function* bakeMatrix(geometry: BufferGeometry, matrix: Matrix4): Generator<void, void> {
  const { position, normal, tangent } = geometry.attributes;
  if (position.count <= MERGE.verticesPerBake || tangent) {
    geometry.applyMatrix4(matrix);
    return;
  }
  const normalMatrix = new Matrix3().getNormalMatrix(matrix);
  const point = new Vector3();
  for (const attribute of normal ? [position, normal] : [position]) {
    for (let vertex = 0; vertex < attribute.count; vertex++) {
      point.fromBufferAttribute(attribute, vertex);
      if (attribute === position) point.applyMatrix4(matrix);
      else point.applyNormalMatrix(normalMatrix);
      attribute.setXYZ(vertex, point.x, point.y, point.z);
      if ((vertex + 1) % MERGE.verticesPerBake === 0) yield;
    }
    attribute.needsUpdate = true;
  }
  if (geometry.boundingBox) geometry.computeBoundingBox();
  if (geometry.boundingSphere) geometry.computeBoundingSphere();
}

/** Turns every triangle over, which a mirrored transform needs for its faces to keep pointing outward. */
export function flipWinding<G extends BufferGeometry>(geometry: G): G {
  for (const { array, itemSize, count } of geometry.index ? [geometry.index] : Object.values(geometry.attributes)) {
    for (let corner = 0; corner + 2 < count; corner += 3) {
      for (let second = (corner + 1) * itemSize; second < (corner + 2) * itemSize; second++) {
        const held = array[second];
        array[second] = array[second + itemSize];
        array[second + itemSize] = held;
      }
    }
  }
  return geometry;
}
