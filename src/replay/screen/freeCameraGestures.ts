/** Fingers and the mouse on the picture of a replay: they turn and zoom the free camera, and a tap calls the buttons back. */
import { dragFree, type PlayerCameras, zoomFree } from '../playerCameras';

/** In pixels; anything less is a tap. */
const DRAG_FROM = 2;
const WHEEL_FACTOR = { out: 1.1, in: 0.9 } as const;
const CONTROLS = 'button, input, .rpl-bar';

export function bindFreeCamera(root: HTMLElement, cameras: () => PlayerCameras | null, onTap: () => void): void {
  const fingers = new Map<number, { x: number; y: number }>();
  let movedPx = 0;
  const freeCamera = () => {
    const cams = cameras();
    return cams?.cam === 'free' ? cams : null;
  };
  const spread = (): number => {
    const [a, b] = [...fingers.values()];
    return Math.hypot(a.x - b.x, a.y - b.y);
  };

  root.addEventListener('pointerdown', (event) => {
    if ((event.target as Element).closest(CONTROLS)) return;
    if (fingers.size === 0) movedPx = 0;
    fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    root.setPointerCapture(event.pointerId);
  });
  root.addEventListener('pointermove', ({ pointerId, clientX, clientY }) => {
    const finger = fingers.get(pointerId);
    if (!finger) return;
    const [dx, dy] = [clientX - finger.x, clientY - finger.y];
    const before = fingers.size === 2 ? spread() : 0;
    finger.x = clientX;
    finger.y = clientY;
    movedPx += Math.abs(dx) + Math.abs(dy);
    const cams = freeCamera();
    if (!cams) return;
    if (fingers.size === 1) dragFree(cams, dx, dy);
    else if (fingers.size === 2 && spread() > 0) zoomFree(cams, before / spread());
  });
  for (const type of ['pointerup', 'pointercancel'] as const) {
    root.addEventListener(type, ({ pointerId }) => {
      if (fingers.delete(pointerId) && fingers.size === 0 && type === 'pointerup' && movedPx <= DRAG_FROM) onTap();
    });
  }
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
