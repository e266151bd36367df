/** Fits a saved layout onto a screen that it may not have been made on: inside the safe area, and without overlaps. */
import { clamp } from '@/base/maths';
import type { SafeInsets } from '@/shell/safeArea';
import type { CtlId, CtlLayout, CtlPlace } from './layoutStore';

/** A control by its centre and size, in px of the app. */
export interface CtlBox {
  cx: number;
  cy: number;
  w: number;
  h: number;
}

export interface CtlScreen {
  width: number;
  height: number;
  safe: SafeInsets;
  hudScale: number;
}

const SIZE_PX = { smallestSide: 48, largestSide: 170, smallestByHudScale: 40 } as const;
const EDGE_MARGIN_PX = 4;
const TOUCHING_PX = 1;
const FREE_SPOT = { ringPx: 8, directions: 32 } as const;
/** Controls that overlap shrink together, down to half their size; a smaller fit must be better by some px². */
const SHRINK = { attempts: 11, share: 0.05, betterBy: 0.5 } as const;

export const ctlScaleMin = ({ w, h }: CtlBox): number => Math.min(1, SIZE_PX.smallestSide / Math.min(w, h));
export const ctlScaleMax = ({ w, h }: CtlBox): number => Math.max(1, SIZE_PX.largestSide / Math.max(w, h));

/** `usual` is where the style sheet puts the control. */
function placeCtlButton(usual: CtlBox, stored: CtlPlace | undefined, scale: number, screen: CtlScreen): CtlBox {
  const chosen = clamp((stored?.s ?? 1) * scale, ctlScaleMin(usual), ctlScaleMax(usual));
  const smallest = Math.min(chosen, SIZE_PX.smallestByHudScale / Math.min(usual.w, usual.h));
  const factor = Math.max(chosen * screen.hudScale, smallest);
  const cx = stored ? stored.x * screen.width : usual.cx;
  const cy = stored ? stored.y * screen.height : usual.cy;
  return clampToSafe({ cx, cy, w: usual.w * factor, h: usual.h * factor }, screen);
}

export function clampToSafe({ cx, cy, w, h }: CtlBox, { width, height, safe }: CtlScreen): CtlBox {
  const within = (centre: number, size: number, before: number, after: number, length: number): number => {
    const reach = EDGE_MARGIN_PX + size / 2;
    const [lowest, highest] = [before + reach, length - after - reach];
    return lowest > highest ? length / 2 : clamp(centre, lowest, highest);
  };
  return { cx: within(cx, w, safe.l, safe.r, width), cy: within(cy, h, safe.t, safe.b, height), w, h };
}

/** In px². */
export function ctlOverlap(a: CtlBox, b: CtlBox): number {
  const across = (a.w + b.w) / 2 - Math.abs(a.cx - b.cx) - TOUCHING_PX;
  const down = (a.h + b.h) / 2 - Math.abs(a.cy - b.cy) - TOUCHING_PX;
  return across > 0 && down > 0 ? across * down : 0;
}

function findFreeSpot(box: CtlBox, others: readonly CtlBox[], screen: CtlScreen): CtlBox {
  const isFree = (spot: CtlBox): boolean => others.every((other) => ctlOverlap(spot, other) === 0);
  const away = ({ cx, cy }: CtlBox): number => Math.hypot(cx - box.cx, cy - box.cy);
  if (isFree(box)) return box;
  for (let radius = FREE_SPOT.ringPx; radius < Math.max(screen.width, screen.height); radius += FREE_SPOT.ringPx) {
    const ring = Array.from({ length: FREE_SPOT.directions }, (_, direction) => {
      const angle = (2 * Math.PI * direction) / FREE_SPOT.directions;
      const [cx, cy] = [box.cx + radius * Math.cos(angle), box.cy + radius * Math.sin(angle)];
      return clampToSafe({ ...box, cx, cy }, screen);
    });
    const [nearest] = ring.filter(isFree).sort((a, b) => away(a) - away(b));
    if (nearest) return nearest;
  }
  return box;
}

type CtlBoxes = ReadonlyMap<CtlId, CtlBox>;

export function placeAll(usual: CtlBoxes, { btn }: CtlLayout, scale: number, screen: CtlScreen): CtlBoxes {
  const boxes = new Map([...usual].map(([id, box]) => [id, placeCtlButton(box, btn[id], scale, screen)]));
  const placed = [...boxes].flatMap(([id, box]) => (btn[id] ? box : []));
  // A layout saved with another gearbox or way of steering has left no room for the controls of this one.
  for (const [id, box] of boxes) {
    if (btn[id] || placed.every((other) => ctlOverlap(box, other) === 0)) continue;
    const others = [...boxes.values()].filter((other) => other !== box);
    boxes.set(id, findFreeSpot(box, others, screen));
  }
  const [left, right] = [boxes.get('left'), boxes.get('right')];
  // Each may have gone round the other.
  if (left && right && !btn.left && !btn.right && left.cx > right.cx) boxes.set('left', right).set('right', left);
  return boxes;
}

function totalOverlap(boxes: readonly CtlBox[]): number {
  const overlaps = boxes.flatMap((box, index) => boxes.slice(0, index).map((other) => ctlOverlap(box, other)));
  return overlaps.reduce((sum, area) => sum + area, 0);
}

export function fitCtlLayout(usual: CtlBoxes, layout: CtlLayout, screen: CtlScreen): CtlBoxes {
  let best = { boxes: usual, overlap: Infinity };
  for (let attempt = 0; attempt < SHRINK.attempts && best.overlap > 0; attempt++) {
    const boxes = placeAll(usual, layout, layout.scale * (1 - SHRINK.share * attempt), screen);
    const overlap = totalOverlap([...boxes.values()]);
    if (overlap === 0 || overlap < best.overlap - SHRINK.betterBy) best = { boxes, overlap };
  }
  return best.boxes;
}
