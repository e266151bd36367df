/**
 * One batch: a single draw of many instances, each showing one of the geometries that lie back to back in its buffers.
 * It counts who uses each geometry, reuses freed ranges before it grows, and writes only what changed.
 */
import { BatchedMesh, type BufferGeometry, type Color, type Object3D } from 'three';
import { markHeavy, perfEvent, perfLogSwitch } from '@/base/perfLog';
import {
  batchDrawList,
  growBatch,
  joinBatchDraws,
  listRows,
  shareInstances,
  trimBatchRange,
  withoutInstances,
} from '@/render/engineInternals';
import { shareWorldMatrix } from '@/render/worldMatrices';
import type { BatchFamily } from './batchFamilies';
import type { TextureUpload } from './fastTextureUpload';
import type { InstanceTable } from './InstanceTable';
import { joinable, markVertices } from './joinedDraws';
import { geometryVersion, storedPart } from './vertexLayout';

/** An amount of buffer. */
export interface Extent {
  verts: number;
  index: number;
}

export interface BatchSetup {
  renderOrder: number;
  group: Object3D;
  /** Shared by all batches of the group. */
  instances: InstanceTable;
  /** Compiles the batch's shader; without it the batch is ready at once. */
  prepare?: (mesh: Object3D) => Promise<unknown>;
  upload?: TextureUpload;
  /** The browser cannot draw many ranges with one call. */
  joined?: boolean;
  /** Size the buffers to their first content. */
  fit?: boolean;
  /** The peak that an earlier batch of the same key reached. */
  hint?: Extent;
}

interface Range extends Extent {
  /** Its geometry id in the mesh. */
  gid: number;
}

interface StoredGeometry {
  range: Range;
  /** `geometryVersion` when it was copied. */
  version: number;
  instances: number;
  /** Its owner has freed it: it goes with its last instance. */
  disposed: boolean;
}

const START = { instances: 32, verts: 4096, index: 8192 } as const;
const SMALLEST_FITTED: Extent = { verts: 256, index: 512 };
const SMALLEST_EMPTIED = { verts: 16, index: 48, step: 16 } as const;
/** A freed range is reused only for a geometry that nearly fills it. */
const REUSE = { slack: 1.5, spareVerts: 16, spareIndex: 48 } as const;
/** Shares of a capacity in use: at most the first, it is halved; above the second, doubled. */
const COMPACT = { sparse: 1 / 8, crowded: 3 / 4 } as const;

function extentOf(geometry: BufferGeometry): Extent {
  return { verts: geometry.attributes.position.count, index: geometry.index?.count ?? 0 };
}

function doubledToHold(capacity: number, needed: number): number {
  let size = capacity;
  while (size < needed) size *= 2;
  return size;
}

function halvedWhileSparse(capacity: number, used: number, smallest: number): number {
  let size = capacity;
  while (size > smallest && used <= size * COMPACT.sparse) size = Math.ceil(size / 2);
  return size;
}

function withHeadroom(capacity: number, used: number): number {
  return used > capacity * COMPACT.crowded ? capacity * 2 : capacity;
}

function snugFit(used: number, smallest: number): number {
  return Math.max(smallest, Math.ceil(used / SMALLEST_EMPTIED.step) * SMALLEST_EMPTIED.step);
}

/** Work that spoils the frame's timing. */
function heavyWork(kind: string, detail: string, work: () => void): void {
  const startedAt = performance.now();
  work();
  markHeavy();
  if (perfLogSwitch.on) perfEvent(kind, detail, performance.now() - startedAt);
}

export class BatchStore {
  readonly mesh: BatchedMesh;
  /** Its shader is compiled; until then its meshes are drawn on their own. */
  ready: boolean;
  /** Instances placed in this frame, and in the last one. */
  shown = 0;
  lastShown = 0;
  /** The batcher's frame in which it last became empty. */
  emptyAt = 0;
  /** The most buffer that it ever used. */
  readonly peak: Extent = { verts: 0, index: 0 };

  private readonly max: Extent = { verts: START.verts, index: START.index };
  private readonly geometries = new Map<BufferGeometry, StoredGeometry>();
  private readonly geometryOfInstance: BufferGeometry[] = [];
  /** Where each instance lies in the table. */
  private readonly rows: number[] = [];
  private readonly free: Range[] = [];
  private prepare: BatchSetup['prepare'];
  private laidOut = false;
  /** Indices in the mesh for each that the batch may store: a joined batch lines up its draws in the second half. */
  private readonly indexShare: number;
  /** A geometry was stored that the GPU has not seen. */
  private uploadPending = false;

  constructor(
    readonly family: BatchFamily,
    private readonly setup: BatchSetup,
  ) {
    const { renderOrder, group, instances, prepare, upload, joined } = setup;
    this.indexShare = joined ? 2 : 1;
    const mesh = new BatchedMesh(START.instances, START.verts, START.index * this.indexShare, family.base);
    mesh.perObjectFrustumCulled = false;
    mesh.frustumCulled = false;
    mesh.sortObjects = false;
    mesh.matrixAutoUpdate = false;
    shareWorldMatrix(mesh, group);
    mesh.renderOrder = renderOrder;
    mesh.visible = false;
    shareInstances(mesh, instances.matrices, family.tinted ? instances.colours : null);
    mesh.getMatrixAt = (id, matrix) => matrix.fromArray(instances.matrixAt(this.rows[id]));
    const joinedRange = { start: 0, count: 0 };
    mesh.onBeforeRender = (engine, scene, camera, geometry, material, drawGroup) => {
      const drawList = batchDrawList(mesh);
      const { version } = drawList;
      BatchedMesh.prototype.onBeforeRender.call(mesh, engine, scene, camera, geometry, material, drawGroup);
      if (joined) joinBatchDraws(mesh, joinedRange);
      if (joined || drawList.version === version) return;
      listRows(mesh, this.rows);
      upload?.(drawList);
    };
    group.add(mesh);
    this.mesh = mesh;
    this.prepare = prepare;
    this.ready = !prepare;
  }

  get empty(): boolean {
    return this.mesh.instanceCount === 0;
  }

  /** The number of geometries in its buffers. */
  get stored(): number {
    return this.geometries.size;
  }

  get capacity(): Extent & { instances: number; bytes: number } {
    const { attributes, index } = this.mesh.geometry;
    const buffers = index ? [...Object.values(attributes), index] : Object.values(attributes);
    const bytes = buffers.reduce((sum, { array }) => sum + array.byteLength, 0);
    return { ...this.max, instances: this.mesh.maxInstanceCount, bytes };
  }

  /** The version that the geometry had when it was stored. */
  versionOf(geometry: BufferGeometry): number | undefined {
    return this.geometries.get(geometry)?.version;
  }

  /** Answers the id of a new instance of the geometry. */
  add(geometry: BufferGeometry): number {
    const { mesh } = this;
    const source = this.sourceFor(geometry);
    const stored = this.geometries.get(source) ?? this.storeGeometry(source);
    if (mesh.instanceCount >= mesh.maxInstanceCount) {
      const doubled = mesh.maxInstanceCount * 2;
      heavyWork('lote-instancias', String(doubled), () => growBatch(mesh, doubled));
    }
    stored.instances++;
    const id = withoutInstances(mesh, () => mesh.addInstance(stored.range.gid));
    this.geometryOfInstance[id] = source;
    this.rows[id] = this.setup.instances.take();
    if (this.setup.joined) markVertices(mesh, stored.range.gid, this.rows[id]);
    // A copy goes with its instance.
    if (source !== geometry) source.dispose();

    const becomeReady = (): void => {
      this.ready = true;
    };
    this.prepare?.(mesh).then(becomeReady, becomeReady);
    this.prepare = undefined;
    return id;
  }

  /** Stores a geometry ahead of its first instance. Answers the work that took, in vertices. */
  store(geometry: BufferGeometry): number {
    if (this.geometries.has(geometry)) return 0;
    const capacityBefore = this.laidOut ? this.max.verts : 0;
    this.storeGeometry(geometry);
    return geometry.attributes.position.count + this.max.verts - capacityBefore;
  }

  /** Shows the instance in this frame. */
  place(id: number, matrix: Float32Array, colour?: Color): void {
    const { instances } = this.setup;
    instances.move(this.rows[id], matrix);
    if (colour) instances.paint(this.rows[id], colour);
    this.mesh.setVisibleAt(id, true);
    this.shown++;
  }

  /** Shows the instance elsewhere, and otherwise as in the last frame. */
  move(id: number, matrix: Float32Array): void {
    this.setup.instances.move(this.rows[id], matrix);
  }

  hasColour(id: number, colour: Color): boolean {
    return this.setup.instances.hasColour(this.rows[id], colour);
  }

  hide(id: number): void {
    this.mesh.setVisibleAt(id, false);
  }

  remove(id: number): void {
    this.mesh.deleteInstance(id);
    this.setup.instances.giveBack(this.rows[id]);
    const geometry = this.geometryOfInstance[id];
    const stored = this.geometries.get(geometry);
    if (!stored) return;
    stored.instances--;
    this.dropIfUnwanted(geometry, stored);
  }

  /** Ends the frame. A batch with nothing to show is still drawn once after storing, which uploads its buffers. */
  sync(): void {
    this.mesh.visible = this.shown > 0 || (this.uploadPending && this.ready);
    if (this.ready) this.uploadPending = false;
    this.lastShown = this.shown;
    this.shown = 0;
  }

  /** Between races: closes gaps, gives back what is barely used, and makes room where the next race would have to. */
  compact(shrinkWhenEmpty = false): void {
    const startedAt = performance.now();
    const { mesh, max } = this;
    if (this.free.length > 0) this.pack();
    const used = this.used();
    const smallest = this.setup.fit ? SMALLEST_FITTED : START;
    const snug = shrinkWhenEmpty && this.empty;
    const sizeFor = (part: keyof Extent): number =>
      snug
        ? Math.min(max[part], snugFit(used[part], SMALLEST_EMPTIED[part]))
        : withHeadroom(halvedWhileSparse(max[part], used[part], smallest[part]), used[part]);
    this.resize(sizeFor('verts'), sizeFor('index'));
    const instances = withHeadroom(mesh.maxInstanceCount, mesh.instanceCount);
    if (instances > mesh.maxInstanceCount) growBatch(mesh, instances);
    if (perfLogSwitch.on) perfEvent('lote-prepara', `troca de corrida ${max.verts}v`, performance.now() - startedAt);
  }

  dispose(): void {
    for (const geometry of this.geometries.keys()) geometry.removeEventListener('dispose', this.onGeometryDisposed);
    this.mesh.removeFromParent();
    withoutInstances(this.mesh, () => this.mesh.dispose());
  }

  private readonly onGeometryDisposed = ({ target }: { target: BufferGeometry }): void => {
    const stored = this.geometries.get(target);
    if (!stored) return;
    stored.disposed = true;
    this.dropIfUnwanted(target, stored);
  };

  private dropIfUnwanted(geometry: BufferGeometry, stored: StoredGeometry): void {
    if (!stored.disposed || stored.instances > 0) return;
    this.geometries.delete(geometry);
    geometry.removeEventListener('dispose', this.onGeometryDisposed);
    this.free.push(stored.range);
  }

  /** In a joined batch no two instances share a geometry, so one that is in use is stored again as a copy. */
  private sourceFor(geometry: BufferGeometry): BufferGeometry {
    const shared = this.setup.joined && this.geometries.get(geometry)?.instances;
    return shared ? storedPart(geometry, this.family.attrs) : geometry;
  }

  /** What the mesh is given: it takes its layout from the first geometry, and copies only that from the later ones. */
  private partFor(geometry: BufferGeometry): BufferGeometry {
    if (this.setup.joined) return joinable(storedPart(geometry, this.family.attrs));
    return this.laidOut ? geometry : storedPart(geometry, this.family.attrs);
  }

  private unusedIndices(): number {
    return this.mesh.unusedIndexCount - this.max.index * (this.indexShare - 1);
  }

  private used(): Extent {
    const { mesh, max } = this;
    return { verts: max.verts - mesh.unusedVertexCount, index: Math.max(0, max.index - this.unusedIndices()) };
  }

  private resize(verts: number, index: number): void {
    if (verts === this.max.verts && index === this.max.index) return;
    this.max.verts = verts;
    this.max.index = index;
    this.mesh.setGeometrySize(verts, index * this.indexShare);
    this.uploadPending = this.laidOut;
  }

  private storeGeometry(geometry: BufferGeometry): StoredGeometry {
    const part = this.partFor(geometry);
    const size = extentOf(part);
    this.takeWorkingSize(size);
    const range = this.reuse(part, size) ?? this.append(part, size);
    const stored = { range, version: geometryVersion(geometry), instances: 0, disposed: false };
    this.geometries.set(geometry, stored);
    geometry.addEventListener('dispose', this.onGeometryDisposed);
    this.uploadPending = true;
    return stored;
  }

  /** A fitted batch starts at twice its first geometry; any other returns to the usual size after shrinking. */
  private takeWorkingSize(first: Extent): void {
    const { fit, hint } = this.setup;
    const { max } = this;
    if (fit && !this.laidOut) {
      const sizeFor = (part: keyof Extent): number =>
        doubledToHold(SMALLEST_FITTED[part], Math.max(2 * first[part], hint?.[part] ?? 0));
      this.resize(sizeFor('verts'), sizeFor('index'));
    } else if (!fit && (max.verts < START.verts || max.index < START.index)) {
      this.resize(Math.max(max.verts, START.verts), Math.max(max.index, START.index));
      markHeavy();
    }
  }

  private reuse(geometry: BufferGeometry, { verts, index }: Extent): Range | undefined {
    let best: Range | undefined;
    for (const range of this.free) {
      const holds = range.verts >= verts && range.index >= index;
      const snug =
        range.verts <= REUSE.slack * verts + REUSE.spareVerts && range.index <= REUSE.slack * index + REUSE.spareIndex;
      if (holds && snug && (!best || range.verts < best.verts)) best = range;
    }
    if (!best) return undefined;
    this.free.splice(this.free.indexOf(best), 1);
    this.mesh.setGeometryAt(best.gid, geometry);
    return best;
  }

  private hasRoomFor({ verts, index }: Extent): boolean {
    return verts <= this.mesh.unusedVertexCount && index <= this.unusedIndices();
  }

  private append(geometry: BufferGeometry, size: Extent): Range {
    const { max, peak } = this;
    if (!this.hasRoomFor(size) && this.free.length > 0)
      heavyWork('lote-compacta', this.family.base.type, () => this.pack());
    const used = this.used();
    if (!this.hasRoomFor(size)) {
      const verts = doubledToHold(max.verts, used.verts + size.verts);
      const index = doubledToHold(max.index, used.index + size.index);
      heavyWork('lote-cresce', `${verts}v`, () => this.resize(verts, index));
    }
    const gid = this.mesh.addGeometry(geometry);
    this.laidOut = true;
    peak.verts = Math.max(peak.verts, used.verts + size.verts);
    peak.index = Math.max(peak.index, used.index + size.index);
    return { gid, ...size };
  }

  private pack(): void {
    const { mesh } = this;
    for (const { gid } of this.free.splice(0)) mesh.deleteGeometry(gid);
    for (const { range } of this.geometries.values()) {
      trimBatchRange(mesh, range.gid);
      const reserved = mesh.getGeometryRangeAt(range.gid);
      range.verts = reserved?.reservedVertexCount ?? range.verts;
      range.index = Math.max(0, reserved?.reservedIndexCount ?? range.index);
    }
    mesh.optimize();
  }
}
