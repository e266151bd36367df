/** Fingers and the mouse on the picture of a replay: they turn and zoom the free camera, and a tap calls the buttons back. */
import { HeldFingers } from '@/base/HeldFingers';
import { dragFree, type PlayerCameras, zoomFree } from '../playerCameras';

/** In pixels; anything less is a tap. */
const DRAG_FROM = 2;
const WHEEL_FACTOR = { out: 1.1, in: 0.9 } as const;
const CONTROLS = 'button, input, .rpl-bar';

export function bindFreeCamera(root: HTMLElement, cameras: () => PlayerCameras | null, onTap: () => void): void {
  const freeCamera = () => {
    const cams = cameras();
    return cams?.cam === 'free' ? cams : null;
  };
  const fingers = new HeldFingers(
    (dx, dy) => {
      const cams = freeCamera();
      if (cams) dragFree(cams, dx, dy);
    },
    (factor) => {
      const cams = freeCamera();
      if (cams) zoomFree(cams, factor);
    },
  );

  root.addEventListener('pointerdown', (event) => {
    if ((event.target as Element).closest(CONTROLS)) return;
    fingers.press(event);
    root.setPointerCapture(event.pointerId);
  });
  root.addEventListener('pointermove', (event) => fingers.move(event));
  root.addEventListener('pointercancel', (event) => fingers.release(event));
  root.addEventListener('pointerup', (event) => {
    if (fingers.release(event) && fingers.none && fingers.travelPx <= DRAG_FROM) onTap();
  });
  root.addEventListener(
    'wheel',
    (event) => {
      const cams = freeCamera();
      if (!cams) return;
      event.preventDefault();
      event.stopPropagation();
      zoomFree(cams, event.deltaY > 0 ? WHEEL_FACTOR.out : WHEEL_FACTOR.in);
    },
    { passive: false },
  );
}
