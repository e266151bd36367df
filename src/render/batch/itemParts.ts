/**
 * The path for items whose parts never move against their root, such as road chunks. An item is taken apart once;
 * after that a frame walks a flat list, and while the item stands still it writes nothing at all.
 */
import { Matrix4, type Object3D } from 'three';
import { objectMarks } from '@/render/marks';
import type { MeshBatcher } from './MeshBatcher';
import {
  accept,
  collectMesh,
  hideForDraw,
  type PlainMesh,
  preloadMesh,
  type Slot,
  shiftedMatrix,
  slotFits,
} from './slots';
import { geometryVersion } from './vertexLayout';

/** One descendant of an item, in depth-first order. */
interface PartNode {
  readonly object: Object3D;
  /** The object again, if it can be batched. */
  readonly piece?: PlainMesh;
  /** A bare group, which draws nothing itself. */
  readonly plain: boolean;
  /** The index of the first node after its subtree. */
  next: number;
  slot?: Slot;
}

export class ItemParts {
  readonly nodes: PartNode[] = [];
  readonly pieces: PlainMesh[] = [];
  /** Some piece is hidden through its owner. */
  hasOwners = false;
  /** The root's matrix when it was last collected. */
  readonly matrix = new Float32Array(16).fill(Number.NaN);
  /** The frames of the last collection and of the last full pass. */
  seen = -1;
  full = -1;
  /** That pass found the item in view. */
  calm = false;
}

/** Counts the quick acceptances of a batcher, and those that a full pass would have done differently. */
export interface QuickAudit {
  quick: number;
  diff: number;
  why: Partial<Record<'familia' | 'geometria' | 'posicao' | 'cor', number>>;
}

/** Where preloading stands in the item that it is working on. */
export interface AheadCursor {
  item: Object3D;
  pieces: readonly PlainMesh[];
  next: number;
}

/** Quick passes trust that nothing changed; this often a full pass makes sure. */
const FULL_PASS_EVERY = 30;
const PRELOAD_VERTS_PER_FRAME = 8192;
const AUDIT_TOLERANCE_M = 0.001;

const batched: PlainMesh[] = [];
const auditMatrix = new Matrix4();

function isPlainGroup(object: Object3D): boolean {
  return object.type === 'Group' || object.type === 'Object3D';
}

function addDescendants(batcher: MeshBatcher, parts: ItemParts, parent: Object3D): void {
  for (const object of parent.children) {
    if (object.matrixAutoUpdate) object.updateMatrix();
    object.matrixAutoUpdate = false;
    const piece = accept(batcher, object, 'static') ? object : undefined;
    const node: PartNode = { object, piece, plain: isPlainGroup(object), next: 0 };
    parts.nodes.push(node);
    if (piece) parts.pieces.push(piece);
    if (piece && objectMarks(piece).owner) parts.hasOwners = true;
    addDescendants(batcher, parts, object);
    node.next = parts.nodes.length;
  }
}

function decompose(batcher: MeshBatcher, item: Object3D): ItemParts {
  const parts = new ItemParts();
  addDescendants(batcher, parts, item);
  batcher.parts.set(item, parts);
  // A newcomer that the list did not know would vanish whenever the root is hidden as a whole.
  const forget = (): void => {
    batcher.parts.delete(item);
    item.removeEventListener('childadded', forget);
  };
  item.addEventListener('childadded', forget);
  return parts;
}

function partsOf(batcher: MeshBatcher, item: Object3D): ItemParts {
  return batcher.parts.get(item) ?? decompose(batcher, item);
}

/** Remembers the item's matrix and answers whether it is a new one. */
function noteMatrix(batcher: MeshBatcher, parts: ItemParts, item: Object3D): boolean {
  const matrix = shiftedMatrix(batcher, item);
  let moved = false;
  for (let i = 0; i < 16; i++) moved ||= parts.matrix[i] !== matrix[i];
  if (moved) parts.matrix.set(matrix);
  return moved;
}

function mismatchOf(
  batcher: MeshBatcher,
  { mesh, batch, id, record, geometry, version }: Slot,
): keyof QuickAudit['why'] | undefined {
  if (record.family !== batch.family || batch.family.dead) return 'familia';
  if (geometryVersion(geometry) !== version) return 'geometria';
  const placed = batch.mesh.getMatrixAt(id, auditMatrix).elements;
  if (shiftedMatrix(batcher, mesh).some((value, i) => Math.abs(value - placed[i]) > AUDIT_TOLERANCE_M))
    return 'posicao';
  return batch.family.tinted && record.material.color && !batch.hasColour(id, record.material.color)
    ? 'cor'
    : undefined;
}

function auditSlot(batcher: MeshBatcher, audit: QuickAudit, slot: Slot): void {
  const mismatch = mismatchOf(batcher, slot);
  audit.quick++;
  if (!mismatch) return;
  audit.diff++;
  audit.why[mismatch] = (audit.why[mismatch] ?? 0) + 1;
}

/** Keeps the instance as it is, if nothing about it has changed but its place. */
function acceptQuickly(batcher: MeshBatcher, slot: Slot | undefined, moved: boolean): boolean {
  if (!slot?.isShown || !slotFits(batcher, slot) || !slot.record.material.visible) return false;
  if (slot.batch.family.tinted && slot.record.colouredAt > slot.placed) return false;
  if (moved) slot.batch.move(slot.id, shiftedMatrix(batcher, slot.mesh));
  slot.frame = batcher.frameNo;
  slot.batch.shown++;
  if (batcher.audit) auditSlot(batcher, batcher.audit, slot);
  return true;
}

/** Begins a pass over the item, and answers whether a quick one will do. */
function beginPass({ frameNo }: MeshBatcher, parts: ItemParts, inView: boolean): boolean {
  const trusted = parts.seen === frameNo - 1 && parts.calm && frameNo - parts.full < FULL_PASS_EVERY;
  const quick = trusted && inView;
  parts.seen = frameNo;
  if (!quick) {
    parts.full = frameNo;
    parts.calm = inView;
  }
  return quick;
}

/** An item out of view has its pieces hidden and none placed. */
export function collectParts(batcher: MeshBatcher, item: Object3D, inView: boolean): void {
  const parts = partsOf(batcher, item);
  // Only what is anchored stands still: even in a parked car the halo of a lamp may grow.
  const moved = !batcher.options.anchor || noteMatrix(batcher, parts, item);
  const quick = beginPass(batcher, parts, inView);

  let count = 0;
  let drawsItself = !isPlainGroup(item);
  for (let i = 0; i < parts.nodes.length; ) {
    const node = parts.nodes[i];
    const { object, piece } = node;
    const present = object.visible && object.parent !== null;
    i = present ? i + 1 : node.next;
    if (!present || node.plain) continue;
    if (piece && (!inView || (quick && acceptQuickly(batcher, node.slot, moved)))) {
      batched[count++] = piece;
    } else if (piece && collectMesh(batcher, piece)) {
      batched[count++] = piece;
      node.slot = batcher.slots.get(piece);
    } else {
      drawsItself = true;
    }
  }

  if (drawsItself || parts.hasOwners) for (let i = 0; i < count; i++) hideForDraw(batcher, batched[i]);
  else if (count > 0) hideForDraw(batcher, item);
}

function nextCursor(batcher: MeshBatcher, ahead: readonly Object3D[]): AheadCursor | undefined {
  for (const item of ahead) {
    if (batcher.scanned.has(item)) continue;
    batcher.scanned.add(item);
    return { item, pieces: partsOf(batcher, item).pieces, next: 0 };
  }
  return undefined;
}

/** Copies the geometry of the items about to come into view, a little per frame, so that their first frame is cheap. */
export function preloadAhead(batcher: MeshBatcher, ahead: readonly Object3D[]): void {
  let cursor = batcher.aheadCur && ahead.includes(batcher.aheadCur.item) ? batcher.aheadCur : undefined;
  let budget: number = PRELOAD_VERTS_PER_FRAME;
  while (budget > 0) {
    cursor ??= nextCursor(batcher, ahead);
    if (!cursor) break;
    if (cursor.next < cursor.pieces.length) budget -= preloadMesh(batcher, cursor.pieces[cursor.next++]);
    else cursor = undefined;
  }
  batcher.aheadCur = cursor;
}
