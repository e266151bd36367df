/** Turning and zooming the car that wears a preview, with one finger, two, or the wheel. */
import { clamp } from '@/base/maths';
import { showcase, showcasePreview } from './showcaseState';

const OWN_GESTURES = '#shop-sheet, #sheet-close, button, a, input, select';
/** A longer way is a drag; two taps in short order put the car back. */
const TAP = { mostPx: 12, againMs: 320 } as const;
const PINCH_TRAVEL_PX = 10;
const WHEEL = { mostPx: 60, zoomPerPx: 0.004 } as const;

interface Place {
  x: number;
  y: number;
}

export function bindShowcaseGestures(shop: HTMLElement): void {
  const pointers = new Map<number, Place>();
  let travel = 0;
  let spread = 0;
  let lastTapAt = -Infinity;

  const steered = () => (showcasePreview(shop) === null ? null : showcase.shopGarageScene);
  const spreadNow = () => {
    const [first, second] = pointers.values();
    return Math.hypot(first.x - second.x, first.y - second.y);
  };

  shop.addEventListener('pointerdown', ({ target, pointerId, clientX, clientY }) => {
    const garage = steered();
    if (!garage || (target as Element).closest(OWN_GESTURES)) return;
    pointers.set(pointerId, { x: clientX, y: clientY });
    garage.dragging = true;
    if (pointers.size === 1) travel = 0;
    if (pointers.size === 2) spread = spreadNow();
  });

  addEventListener('pointermove', ({ pointerId, clientX, clientY }) => {
    const place = pointers.get(pointerId);
    if (!place) return;
    const [dx, dy] = [clientX - place.x, clientY - place.y];
    place.x = clientX;
    place.y = clientY;
    const garage = steered();
    if (pointers.size === 1) {
      travel += Math.abs(dx) + Math.abs(dy);
      garage?.orbit(dx, dy);
    } else if (pointers.size === 2) {
      const before = spread;
      spread = spreadNow();
      if (before > 0 && spread > 0) garage?.zoom(before / spread);
      travel += PINCH_TRAVEL_PX;
    }
  });

  const onTap = (): void => {
    const now = performance.now();
    if (now - lastTapAt < TAP.againMs) showcase.shopGarageScene?.resetView();
    lastTapAt = now;
  };
  const letGo = ({ pointerId }: PointerEvent): void => {
    if (!pointers.delete(pointerId) || pointers.size > 0) return;
    const garage = showcase.shopGarageScene;
    if (garage) {
      garage.dragging = false;
      garage.release();
    }
    if (travel > TAP.mostPx) shop.classList.add('sg-dragged');
    else onTap();
  };
  addEventListener('pointerup', letGo);
  addEventListener('pointercancel', letGo);

  const onWheel = (event: WheelEvent): void => {
    const garage = steered();
    if (!garage || (event.target as Element).closest(OWN_GESTURES)) return;
    event.preventDefault();
    garage.zoom(Math.exp(WHEEL.zoomPerPx * clamp(event.deltaY, -WHEEL.mostPx, WHEEL.mostPx)));
  };
  shop.addEventListener('wheel', onWheel, { passive: false });
}
