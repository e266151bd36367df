/** Turning and zooming the car that wears a preview, with one finger, two, or the wheel. */
import { HeldFingers } from '@/base/HeldFingers';
import { clamp } from '@/base/maths';
import { showcase, showcasePreview } from './showcaseState';

const OWN_GESTURES = '#shop-sheet, #sheet-close, button, a, input, select';
/** A longer way is a drag; two taps in short order put the car back. */
const TAP = { mostPx: 12, againMs: 320 } as const;
/** What every step of a pinch adds to the way, so that the smallest one is no tap. */
const PINCH_STEP_PX = 10;
const WHEEL = { mostPx: 60, zoomPerPx: 0.004 } as const;

export function bindShowcaseGestures(shop: HTMLElement): void {
  const steered = () => (showcasePreview(shop) === null ? null : showcase.shopGarageScene);
  const fingers = new HeldFingers(
    (dx, dy) => steered()?.orbit(dx, dy),
    (factor) => {
      fingers.travelPx += PINCH_STEP_PX;
      steered()?.zoom(factor);
    },
  );
  let lastTapAt = -Infinity;

  shop.addEventListener('pointerdown', (event) => {
    const garage = steered();
    if (!garage || (event.target as Element).closest(OWN_GESTURES)) return;
    fingers.press(event);
    garage.dragging = true;
  });
  addEventListener('pointermove', (event) => fingers.move(event));

  const onTap = (): void => {
    const now = performance.now();
    if (now - lastTapAt < TAP.againMs) showcase.shopGarageScene?.resetView();
    lastTapAt = now;
  };
  const letGo = (event: PointerEvent): void => {
    if (!fingers.release(event) || !fingers.none) return;
    const garage = showcase.shopGarageScene;
    if (garage) {
      garage.dragging = false;
      garage.release();
    }
    if (fingers.travelPx > TAP.mostPx) shop.classList.add('sg-dragged');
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
