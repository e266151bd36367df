/** Looking a car over: a drag turns the camera round it, and a pinch or the wheel brings it nearer. */
import type { CameraRig } from '@/player/camera/CameraRig';
import { orbitBy, zoomBy } from '@/player/camera/showroomOrbit';

const ZOOM_PER_WHEEL_PX = 0.0012;

/** @param skip a selector of the parts of the element that keep their own gestures */
export function bindInspect(element: HTMLElement, rig: CameraRig, isActive = () => true, skip = 'button, input'): void {
  const pointers = new Map<number, { x: number; y: number }>();
  const takes = ({ target }: Event) => isActive() && !(target as Element).closest(skip);
  const spread = (): number => {
    const [first, second] = pointers.values();
    return Math.hypot(first.x - second.x, first.y - second.y);
  };

  element.addEventListener('pointerdown', (event) => {
    if (!takes(event)) return;
    pointers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    element.setPointerCapture(event.pointerId);
  });
  element.addEventListener('pointermove', ({ pointerId, clientX, clientY }) => {
    const pointer = pointers.get(pointerId);
    if (!pointer) return;
    const pinching = pointers.size > 1;
    const before = pinching ? spread() : 0;
    if (!pinching) orbitBy(rig, clientX - pointer.x);
    pointer.x = clientX;
    pointer.y = clientY;
    if (before > 0 && spread() > 0) zoomBy(rig, before / spread());
  });
  for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    element.addEventListener(type, ({ pointerId }) => pointers.delete(pointerId));
  }
  const onWheel = (event: WheelEvent): void => {
    if (!takes(event)) return;
    event.preventDefault();
    zoomBy(rig, Math.exp(event.deltaY * ZOOM_PER_WHEEL_PX));
  };
  element.addEventListener('wheel', onWheel, { passive: false });
}
