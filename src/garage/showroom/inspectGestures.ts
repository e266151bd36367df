/** Looking a car over: a drag turns the camera round it, and a pinch or the wheel brings it nearer. */
import { HeldFingers } from '@/base/HeldFingers';
import type { CameraRig } from '@/player/camera/CameraRig';
import { orbitBy, zoomBy } from '@/player/camera/showroomOrbit';

const ZOOM_PER_WHEEL_PX = 0.0012;

/** @param skip a selector of the parts of the element that keep their own gestures */
export function bindInspect(element: HTMLElement, rig: CameraRig, isActive = () => true, skip = 'button, input'): void {
  const fingers = new HeldFingers(
    (dx) => orbitBy(rig, dx),
    (factor) => zoomBy(rig, factor),
  );
  const takes = ({ target }: Event) => isActive() && !(target as Element).closest(skip);

  element.addEventListener('pointerdown', (event) => {
    if (!takes(event)) return;
    fingers.press(event);
    element.setPointerCapture(event.pointerId);
  });
  element.addEventListener('pointermove', (event) => fingers.move(event));
  for (const type of ['pointerup', 'pointercancel', 'lostpointercapture'] as const) {
    element.addEventListener(type, (event) => fingers.release(event));
  }
  const onWheel = (event: WheelEvent): void => {
    if (!takes(event)) return;
    event.preventDefault();
    zoomBy(rig, Math.exp(event.deltaY * ZOOM_PER_WHEEL_PX));
  };
  element.addEventListener('wheel', onWheel, { passive: false });
}
