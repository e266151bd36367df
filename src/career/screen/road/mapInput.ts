/**
 * Moves the 3D map with a finger, the mouse, its wheel, the keys or a pad. A drag that ends on a button does not press it.
 */
import { isNavMode } from '@/shell/menu/menuNav';
import type { CarreiraMap3d } from '../../map/CarreiraMap3d';
import { drag, fling, focusOn } from '../../map/mapCamera';
import { nodeIndex } from './roadNodes';

const DRAG_FROM_PX = 8;
/** A finger that has rested this long before it lets go throws nothing. */
const FLING_WITHIN_MS = 90;
const WHEEL_SHARE = -0.6;
/** A pad's focus goes only where it sees a button: the view stays so far behind it that the fase before shows, too. */
const PAD_VIEW_BEHIND = 0.8;
const KEY_STEPS_PX: Readonly<Record<string, number>> = { ArrowUp: 120, PageUp: 120, ArrowDown: -120, PageDown: -120 };

interface Held {
  readonly pointer: number;
  readonly fromY: number;
  y: number;
  at: number;
  /** In pixels per second. */
  speed: number;
  isDrag: boolean;
}

export function bindMapInput(layer: HTMLElement, mapOf: () => CarreiraMap3d | null): void {
  let held: Held | null = null;
  let endedDrag = false;
  const move = (dy: number) => {
    const map = mapOf();
    if (map?.ready) drag(map, dy, layer.clientHeight);
  };

  layer.addEventListener('pointerdown', ({ pointerId, clientY, timeStamp }) => {
    endedDrag = false;
    held = { pointer: pointerId, fromY: clientY, y: clientY, at: timeStamp, speed: 0, isDrag: false };
  });
  layer.addEventListener('pointermove', ({ pointerId, clientY, timeStamp }) => {
    if (held?.pointer !== pointerId) return;
    if (!held.isDrag) {
      if (Math.abs(clientY - held.fromY) <= DRAG_FROM_PX) return;
      held.isDrag = true;
      layer.setPointerCapture(pointerId);
    }
    const dy = clientY - held.y;
    move(dy);
    held.speed = (dy * 1000) / Math.max(1, timeStamp - held.at);
    held.y = clientY;
    held.at = timeStamp;
  });
  for (const type of ['pointerup', 'pointercancel'] as const) {
    layer.addEventListener(type, ({ pointerId, timeStamp }) => {
      if (held?.pointer !== pointerId) return;
      const { isDrag, at, speed } = held;
      held = null;
      endedDrag = isDrag;
      const map = mapOf();
      if (isDrag && map?.ready && timeStamp - at < FLING_WITHIN_MS) fling(map, speed, layer.clientHeight);
    });
  }
  layer.addEventListener(
    'click',
    (event) => {
      if (endedDrag) event.stopPropagation();
      endedDrag = false;
    },
    { capture: true },
  );
  layer.addEventListener('wheel', ({ deltaY }) => move(deltaY * WHEEL_SHARE), { passive: true });
  layer.addEventListener('keydown', (event) => {
    const step = KEY_STEPS_PX[event.key];
    if (!step) return;
    event.preventDefault();
    // The fase that had the focus may leave the view, and would take the keys with it.
    layer.focus({ preventScroll: true });
    move(step);
  });
  layer.addEventListener('focusin', ({ target }) => {
    const map = mapOf();
    const index = target instanceof HTMLElement ? nodeIndex(target.dataset.fase ?? '') : -1;
    if (map?.ready && isNavMode() && index >= 0) focusOn(map, index - PAD_VIEW_BEHIND);
  });
}
