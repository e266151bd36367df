/**
 * Draws a new cabin piece by piece, out of sight, before anybody sees it: a driver that has compiled a shader still does
 * much of its work at the first real draw.
 */
import type { Material } from 'three';
import { type Drawable, drawablesOf } from '@/render/sceneWalks';
import { warmDraw } from '@/render/shaderWarmup';
import type { InteriorParts } from '../interior/interiorRecords';
import { carMatrix, placeCabin } from '../view/carSpace';
import { drawRear } from '../view/mirrorPass';
import type { CockpitDirector } from './CockpitDirector';

/** Of one step. */
const MOST = { materials: 3, pieces: 40 } as const;

export interface WarmQueue {
  readonly parts: InteriorParts;
  readonly pieces: readonly Drawable[];
  next: number;
  readonly seen: Set<Material>;
}

export function startWarmUp(director: CockpitDirector, parts: InteriorParts): void {
  director.cabin.warmQ = { parts, pieces: drawablesOf(parts.root), next: 0, seen: new Set() };
  warmStep(director);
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

/** Also what is hidden as yet: the rain on the windscreen comes in the middle of a race. */
function drawPieces({ host }: CockpitDirector, { parts, pieces, next }: WarmQueue, from: number): void {
  const visible = pieces.map((piece) => piece.visible);
  for (const [at, piece] of pieces.entries()) piece.visible = at >= from && at < next;
  parts.root.visible = true;
  warmDraw(host.renderer, host.scene, parts.root);
  parts.root.visible = false;
  for (const [at, piece] of pieces.entries()) piece.visible = visible[at];
}
