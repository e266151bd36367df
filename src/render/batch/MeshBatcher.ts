/**
 * Draws thousands of small meshes in a few calls. Before a draw it places an instance for each mesh of its items and
 * hides the mesh; afterwards it shows them again, so that the rest of the game never knows.
 */
import {
  type BufferGeometry,
  type Camera,
  Frustum,
  Group,
  Matrix4,
  type Mesh,
  type Object3D,
  Scene,
  Sphere,
} from 'three';
import { objectMarks } from '@/render/marks';
import { bendWithRoad } from '../bend/worldBend';
import type { BatchSetup, BatchStore, Extent } from './BatchStore';
import { FamilyIndex, syncFamily } from './batchFamilies';
import { sweepBatcher } from './batchUpkeep';
import { InstanceTable } from './InstanceTable';
import { type AheadCursor, collectParts, type ItemParts, preloadAhead, type QuickAudit } from './itemParts';
import { type Admission, accept, collectMesh, hideForDraw, type Slot } from './slots';

/** Asked every frame, so it should answer a list that it keeps. */
export type ItemSource = () => readonly Object3D[];

export interface BatcherOptions {
  /** The roots to collect. */
  items: ItemSource;
  /** More roots, whose parts may move, and of which only standard materials are batched. */
  extra?: ItemSource;
  /** Items that will soon come into view. */
  ahead?: ItemSource;
  /** Radius of the sphere by which an item is culled; none means no culling. */
  cullRadius?: number;
  /** Keeps a mesh out of the batches. */
  skip?: (mesh: Mesh) => boolean;
  /** How far all items have scrolled along z. The batches then scroll as one, and no instance needs rewriting. */
  anchor?: () => number;
  /** The parts of the items move; otherwise their local matrices are frozen when they are first seen. */
  dynamic?: boolean;
  maxVerts?: number;
  /** With fewer items batching does not pay. */
  minItems?: number;
  /** Buffers start at the size of their content. */
  fit?: boolean;
  /** Empty batches shrink between races, are released when idle, or are released between races only. */
  shrinkEmpty?: boolean;
  releaseEmpty?: boolean;
  releaseOnCompact?: boolean;
}

/** The anchor wraps around at this distance, which keeps instance positions small enough for single precision. */
const ANCHOR_PERIOD_M = 2048;
const CULL_CENTRE_HEIGHT_M = 1;
const SWEEP_EVERY = 30;

const frustum = new Frustum();
const viewProjection = new Matrix4();
const cullSphere = new Sphere();

export class MeshBatcher {
  /** Holds the batches' meshes. */
  readonly group = new Group();
  readonly instances = new InstanceTable();
  enabled = true;
  /** The renderer's services. */
  prepare: BatchSetup['prepare'];
  upload: BatchSetup['upload'];
  joined: BatchSetup['joined'];
  /** When set, every quick acceptance is checked and counted here. */
  audit?: QuickAudit;

  /** By family, vertex layout and render order. */
  readonly batches = new Map<string, BatchStore>();
  /** The keys of released batches, with the size that they had reached. */
  readonly readyKeys = new Map<string, Extent>();
  released = 0;
  readonly families = new FamilyIndex();
  readonly slots = new Map<Object3D, Slot>();
  readonly parts = new WeakMap<Object3D, ItemParts>();
  /** Never batched: meshes whose faces would turn inside out, and geometries that change. */
  readonly mirrored = new WeakSet<Object3D>();
  readonly volatile = new WeakSet<BufferGeometry>();

  /** This frame's items, nearest first. */
  readonly nearest: Object3D[] = [];
  /** The objects hidden for the draw, and the slots whose instance is shown. */
  readonly hidden: Object3D[] = [];
  readonly shownSlots: Slot[] = [];
  frameNo = 0;
  /** What the group is moved by along z, and the instances are not. */
  shiftZ = 0;
  /** There are enough items. */
  busy = false;
  /** Preloading: the items taken up, and the one in hand. */
  readonly scanned = new WeakSet<Object3D>();
  aheadCur?: AheadCursor;
  /** How many of the traffic's bodies have been warmed. */
  warmI = 0;

  constructor(
    name: string,
    readonly options: BatcherOptions,
  ) {
    this.group.name = name;
    this.group.matrixAutoUpdate = false;
  }
}

function inVisibleChain(object: Object3D): boolean {
  if (!object.visible) return false;
  return object.parent ? inVisibleChain(object.parent) : object instanceof Scene;
}

function followAnchor(batcher: MeshBatcher, anchor: number): void {
  const shiftZ = anchor - ANCHOR_PERIOD_M * Math.round(anchor / ANCHOR_PERIOD_M);
  if (shiftZ === batcher.shiftZ) return;
  batcher.shiftZ = shiftZ;
  batcher.group.matrix.makeTranslation(0, 0, shiftZ);
  batcher.group.updateMatrixWorld(true);
}

const depthOf = (item: Object3D): number => Math.abs(item.matrixWorld.elements[14]);

/** Sorts the visible items into `nearest` and answers how many to collect. */
function gatherItems(batcher: MeshBatcher): number {
  const { nearest, options } = batcher;
  let count = 0;
  for (const item of options.items()) {
    if (!inVisibleChain(item)) continue;
    let at = count++;
    for (; at > 0 && depthOf(nearest[at - 1]) > depthOf(item); at--) nearest[at] = nearest[at - 1];
    nearest[at] = item;
  }
  const { minItems = 0 } = options;
  if (count >= minItems) batcher.busy = true;
  else if (count <= minItems / 2) batcher.busy = false;
  return batcher.busy ? count : 0;
}

/** Tests the item where the bend will draw it. */
function inView(item: Object3D, radius: number): boolean {
  const { center } = cullSphere;
  center.setFromMatrixPosition(item.matrixWorld);
  center.y += CULL_CENTRE_HEIGHT_M;
  bendWithRoad(center);
  cullSphere.radius = radius;
  return frustum.intersectsSphere(cullSphere);
}

function takeMesh(batcher: MeshBatcher, node: Object3D, admission: Admission, seen: boolean): void {
  if (!accept(batcher, node, admission) || !node.visible || !node.parent) return;
  if (!seen || collectMesh(batcher, node)) hideForDraw(batcher, node);
}

/** The path for items whose parts move: the whole subtree is looked at anew. */
export function collectMoving(batcher: MeshBatcher, root: Object3D, admission: Admission, seen = true): void {
  for (const child of root.children) {
    if (!child.visible) continue;
    const proxies = objectMarks(child).batchProxies?.();
    if (proxies) for (const proxy of proxies) takeMesh(batcher, proxy, admission, seen);
    else if (child.children.length > 0) collectMoving(batcher, child, admission, seen);
    else takeMesh(batcher, child, admission, seen);
  }
}

function collectAll(batcher: MeshBatcher, camera: Camera): void {
  const { cullRadius, dynamic, extra, ahead } = batcher.options;
  if (cullRadius) {
    camera.updateMatrixWorld();
    frustum.setFromProjectionMatrix(
      viewProjection.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    );
  }
  const count = gatherItems(batcher);
  if (extra) for (const root of extra()) if (inVisibleChain(root)) collectMoving(batcher, root, 'dynamicStandard');
  for (let i = 0; i < count; i++) {
    const item = batcher.nearest[i];
    const seen = !cullRadius || inView(item, cullRadius);
    if (dynamic) collectMoving(batcher, item, 'dynamic', seen);
    else collectParts(batcher, item, seen);
  }
  if (ahead) preloadAhead(batcher, ahead());
}

function hideUncollected({ shownSlots, frameNo }: MeshBatcher): void {
  let kept = 0;
  for (const slot of shownSlots) {
    if (slot.dead) continue;
    slot.isShown = slot.frame === frameNo;
    if (slot.isShown) shownSlots[kept++] = slot;
    else slot.batch.hide(slot.id);
  }
  shownSlots.length = kept;
}

/** Closes the collection of a frame and gets every batch ready to be drawn. */
export function finishBatching(batcher: MeshBatcher): void {
  const { frameNo, upload, instances } = batcher;
  hideUncollected(batcher);
  if (frameNo % SWEEP_EVERY === 0) sweepBatcher(batcher);
  for (const batch of batcher.batches.values()) {
    batch.sync();
    if (batch.mesh.visible) syncFamily(batch.family, frameNo);
  }
  upload?.(instances.matrices);
  upload?.(instances.colours);
}

/** Before a draw, with the world matrices up to date. `endBatching` must follow the draw. */
export function beginBatching(batcher: MeshBatcher, camera: Camera): void {
  const { anchor } = batcher.options;
  batcher.frameNo++;
  if (anchor) followAnchor(batcher, anchor());
  if (batcher.enabled) collectAll(batcher, camera);
  finishBatching(batcher);
}

export function endBatching({ hidden }: MeshBatcher): void {
  for (let object = hidden.pop(); object; object = hidden.pop()) object.visible = true;
}
