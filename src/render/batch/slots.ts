/**
 * A slot ties one mesh to one instance of a batch. Here meshes are tested, given their slot, placed and let go.
 * Whatever is refused stays visible and is drawn on its own, so refusing never changes the picture.
 */
import {
  BatchedMesh,
  type BufferGeometry,
  InstancedMesh,
  Material,
  Mesh,
  Object3D,
  ShaderMaterial,
  SkinnedMesh,
} from 'three';
import { perfEvent, perfLogSwitch } from '@/base/perfLog';
import { materialMarks, objectMarks } from '@/render/marks';
import { BatchStore } from './BatchStore';
import { type BatchFamily, type MaterialRecord, recordOf, refreshRecord, syncFamily } from './batchFamilies';
import type { MeshBatcher } from './MeshBatcher';
import { hasOwnHook, isStandardKind } from './materialSignature';
import { geometryVersion, hasStaticUsage, isStorable, layoutKey } from './vertexLayout';

export type PlainMesh = Mesh<BufferGeometry, Material>;

export interface Slot {
  readonly mesh: PlainMesh;
  readonly batch: BatchStore;
  /** Its instance in the batch. */
  readonly id: number;
  readonly geometry: BufferGeometry;
  /** The version of the geometry's copy in the batch. */
  readonly version?: number;
  record: MaterialRecord;
  /** The frames in which it was last collected, and last written. */
  frame: number;
  placed: number;
  /** Its instance is shown. */
  isShown: boolean;
  dead: boolean;
}

/** Which meshes of an item may be batched. */
export type Admission = 'static' | 'dynamic' | 'dynamicStandard';

const NOTES = { fresh: '', reborn: ' (renasce pronto)', rebornAhead: ' (renasce à frente)' } as const;

const instanceMatrix = new Float32Array(16);

/** A mesh with children is not plain: hiding it for the draw would hide them too. */
function isPlainMesh(node: Object3D): node is PlainMesh {
  if (
    !(node instanceof Mesh) ||
    node instanceof InstancedMesh ||
    node instanceof SkinnedMesh ||
    node instanceof BatchedMesh
  ) {
    return false;
  }
  const ownDrawStep = node.onBeforeRender !== Object3D.prototype.onBeforeRender;
  return node.material instanceof Material && !node.morphTargetInfluences && node.children.length === 0 && !ownDrawStep;
}

/** A shader of its own knows nothing of instances, unless its material says that the hook may be copied. */
function admitsMaterial(material: Material, admission: Admission): boolean {
  const { noBatch, special, ownCompile } = materialMarks(material);
  if (noBatch || special || material instanceof ShaderMaterial || (hasOwnHook(material) && !ownCompile)) return false;
  if (admission === 'static') return true;
  return !material.vertexColors && (admission === 'dynamic' || isStandardKind(material));
}

export function accept(batcher: MeshBatcher, node: Object3D, admission: Admission): node is PlainMesh {
  if (!isPlainMesh(node) || batcher.volatile.has(node.geometry) || !admitsMaterial(node.material, admission))
    return false;
  const { geometry } = node;
  if (admission !== 'static' && !hasStaticUsage(geometry)) {
    batcher.volatile.add(geometry);
    return false;
  }
  const { maxVerts = Number.POSITIVE_INFINITY, skip } = batcher.options;
  return geometry.hasAttribute('position') && geometry.attributes.position.count <= maxVerts && !skip?.(node);
}

function batchKey(family: BatchFamily, mesh: PlainMesh): string {
  return `${family.id}|${layoutKey(mesh.geometry, family.attrs)}|${mesh.renderOrder}`;
}

/** A batch that was released before has its shader compiled still, and comes back ready and at its old size. */
function openBatch(
  batcher: MeshBatcher,
  key: string,
  family: BatchFamily,
  mesh: PlainMesh,
  rebornNote: string,
): BatchStore {
  const { group, instances, upload, joined, options } = batcher;
  const hint = batcher.readyKeys.get(key);
  const prepare = hint ? undefined : batcher.prepare;
  syncFamily(family, batcher.frameNo);
  const batch = new BatchStore(family, {
    renderOrder: mesh.renderOrder,
    group,
    instances,
    prepare,
    upload,
    joined,
    fit: options.fit,
    hint,
  });
  batch.emptyAt = batcher.frameNo;
  batcher.batches.set(key, batch);
  if (perfLogSwitch.on && !objectMarks(mesh).batchOnly)
    perfEvent('lote-novo', group.name + (hint ? rebornNote : NOTES.fresh));
  return batch;
}

export function dropSlot(batcher: MeshBatcher, slot: Slot): void {
  const { batch } = slot;
  batch.remove(slot.id);
  if (batch.empty) batch.emptyAt = batcher.frameNo;
  slot.dead = true;
  slot.isShown = false;
  batcher.slots.delete(slot.mesh);
}

/** Marks what can never be batched, so that the next frames need not find out again. */
function canBeStored(batcher: MeshBatcher, mesh: PlainMesh): boolean {
  if (batcher.mirrored.has(mesh) || !accept(batcher, mesh as Object3D, 'static')) return false;
  if (mesh.matrixWorld.determinant() < 0) batcher.mirrored.add(mesh);
  else if (!isStorable(mesh.geometry)) batcher.volatile.add(mesh.geometry);
  else return true;
  return false;
}

/** Gives the mesh a slot in the batch of its present material and geometry, keeping `old` if that is in it. */
function assignSlot(batcher: MeshBatcher, mesh: PlainMesh, old: Slot | undefined): Slot | undefined {
  if (!canBeStored(batcher, mesh)) {
    if (old) dropSlot(batcher, old);
    return undefined;
  }
  const { geometry } = mesh;
  const record = recordOf(batcher.families, mesh.material, batcher.frameNo);
  const key = batchKey(record.family, mesh);
  const batch = batcher.batches.get(key) ?? openBatch(batcher, key, record.family, mesh, NOTES.reborn);
  if (old?.batch === batch && old.geometry === geometry) {
    old.record = record;
    return old;
  }
  if (old) dropSlot(batcher, old);
  const id = batch.add(geometry);
  const slot = {
    mesh,
    batch,
    id,
    geometry,
    version: batch.versionOf(geometry),
    record,
    frame: 0,
    placed: 0,
    isShown: false,
    dead: false,
  };
  batcher.slots.set(mesh, slot);
  return slot;
}

/** The mesh still has the material, the family and the geometry that its slot was made for. */
export function slotFits(batcher: MeshBatcher, slot: Slot): boolean {
  const { mesh, record } = slot;
  if (mesh.material !== record.material || mesh.geometry !== slot.geometry) return false;
  refreshRecord(batcher.families, record, batcher.frameNo);
  return record.family === slot.batch.family;
}

/** The mesh's world matrix in the batcher's frame of reference. The array is reused. */
export function shiftedMatrix(batcher: MeshBatcher, object: Object3D): Float32Array {
  const { elements } = object.matrixWorld;
  for (let i = 0; i < 16; i++) instanceMatrix[i] = elements[i];
  instanceMatrix[14] = elements[14] - batcher.shiftZ;
  return instanceMatrix;
}

/** Puts the mesh into this frame's batches. Answers whether it must be hidden for the draw. */
export function collectMesh(batcher: MeshBatcher, mesh: PlainMesh): boolean {
  if (!mesh.material.visible) return false;
  const known = batcher.slots.get(mesh);
  const slot = known && slotFits(batcher, known) ? known : assignSlot(batcher, mesh, known);
  if (!slot) return false;
  if (slot.version !== geometryVersion(slot.geometry)) {
    batcher.volatile.add(slot.geometry);
    dropSlot(batcher, slot);
    return false;
  }

  const { batch, id } = slot;
  slot.frame = batcher.frameNo;
  if (!batch.ready) {
    batch.hide(id);
    return objectMarks(mesh).batchOnly === true;
  }
  batch.place(id, shiftedMatrix(batcher, mesh), batch.family.tinted ? slot.record.colour : undefined);
  slot.placed = batcher.frameNo;
  if (!slot.isShown) batcher.shownSlots.push(slot);
  slot.isShown = true;
  return true;
}

/** Hides the object, or the owner that it stands in for, until `endBatching`. */
export function hideForDraw(batcher: MeshBatcher, object: Object3D): void {
  const hidden = objectMarks(object).owner ?? object;
  if (!hidden.visible) return;
  hidden.visible = false;
  batcher.hidden.push(hidden);
}

/** Stores the geometry of a mesh that is about to be seen, in a batch that needs no compiling. Answers the work in vertices. */
export function preloadMesh(batcher: MeshBatcher, mesh: PlainMesh): number {
  if (!canBeStored(batcher, mesh)) return 0;
  const { family } = recordOf(batcher.families, mesh.material, batcher.frameNo);
  const key = batchKey(family, mesh);
  let batch = batcher.batches.get(key);
  if (!batch && batcher.readyKeys.has(key)) batch = openBatch(batcher, key, family, mesh, NOTES.rebornAhead);
  return batch?.store(mesh.geometry) ?? 0;
}
