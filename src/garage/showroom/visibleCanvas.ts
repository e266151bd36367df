/** The garage's sheet is opaque and covers half of the picture, which the renderer can then leave out. */
import type { VisibleRect } from '@/render/GameRenderer';

const LEAST_PX = 40;
const TOUCHING_PX = 1;

type Box = Pick<DOMRect, 'left' | 'top' | 'right' | 'bottom' | 'width' | 'height'>;

/** The part of the canvas beside a sheet that fills its right or its bottom side; null for any other place. */
export function garageRect(canvas: Box, sheet: Box): VisibleRect | null {
  if (Math.min(canvas.width, canvas.height, sheet.width, sheet.height) < LEAST_PX) return null;
  const free = { left: sheet.left - canvas.left, top: sheet.top - canvas.top };
  if (Math.max(canvas.right - sheet.right, canvas.bottom - sheet.bottom) > TOUCHING_PX) return null;
  const [width, height] = [Math.ceil(canvas.width), Math.ceil(canvas.height)];
  if (free.top <= TOUCHING_PX && free.left > LEAST_PX) {
    return { x: 0, y: 0, w: Math.min(width, Math.ceil(free.left + 1)), h: height };
  }
  if (free.left > TOUCHING_PX || free.top <= LEAST_PX) return null;
  const h = Math.min(height, Math.ceil(free.top + 1));
  return { x: 0, y: height - h, w: width, h };
}
