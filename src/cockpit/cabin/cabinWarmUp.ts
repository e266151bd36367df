/**
 * Draws a new cabin piece by piece, out of sight, before anybody sees it: a driver that has compiled a shader still does
 * much of its work at the first real draw.
 */
import type { Material, Object3D } from 'three';
import { drawAhead } from '@/core/frame/coveredScene';
import { type Drawable, drawablesOf } from '@/render/warmup/sceneWalks';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { InteriorParts } from '../interior/interiorRecords';
import { carMatrix, placeCabin } from '../view/carSpace';
import { drawRear } from '../view/mirrorPass';

/** Of one step. */
const MOST = { materials: 3, pieces: 40 } as const;

export interface WarmQueue {
  readonly parts: InteriorParts;
  readonly pieces: readonly Drawable[];
  next: number;
  readonly seen: Set<Material>;
}

/** The cabin counts as cold until `warmStep` has been through all of it. */
export function queueWarmUp({ cabin, own }: CockpitDirector, parts: InteriorParts): void {
  cabin.warmDolls = own.dolls;
  cabin.warmQ = { parts, pieces: drawablesOf(parts.root), next: 0, seen: new Set() };
}

/** Once a frame, until the queue is gone. */
export function warmStep(director: CockpitDirector): void {
  const { cabin, mirrors, shown } = director;
  const { warmQ } = cabin;
  if (!warmQ) return;
  if (warmQ.parts !== cabin.parts || shown) {
    cabin.warmQ = null;
    return;
  }
  if (!carMatrix(director)) return;
  placeCabin(director, warmQ.parts.root);
  const from = warmQ.next;
  takePieces(warmQ);
  if (warmQ.next > from) {
    drawPieces(director, warmQ, from);
    return;
  }
  cabin.warmQ = null;
  if (mirrors.rear) drawRear(director, mirrors.rear, warmQ.parts);
}

function takePieces(queue: WarmQueue): void {
  const { pieces, seen } = queue;
  const [from, seenBefore] = [queue.next, seen.size];
  while (queue.next < pieces.length && queue.next - from < MOST.pieces && seen.size - seenBefore < MOST.materials) {
    for (const material of [pieces[queue.next++].material].flat()) seen.add(material);
  }
}

/** Also what is hidden as yet: the rain on the windscreen, or what the people in the car hold up, comes later. */
function drawPieces({ game }: CockpitDirector, { parts, pieces, next }: WarmQueue, from: number): void {
  const hidden: Object3D[] = [];
  parts.root.traverse((node) => {
    if (!node.visible) hidden.push(node);
  });
  for (const node of hidden) node.visible = true;
  // A piece that is hidden would hide its children too; one on no layer is only passed over.
  const layers = pieces.map((piece) => piece.layers.mask);
  for (const [at, piece] of pieces.entries()) if (at < from || at >= next) piece.layers.mask = 0;
  drawAhead(game, parts.root);
  for (const [at, piece] of pieces.entries()) piece.layers.mask = layers[at];
  for (const node of hidden) node.visible = false;
}
