/** The camera's projection: near plane, field of view and view shift, each rebuilt only when it has really changed. */
import type { CameraRig } from './CameraRig';

const NOTICEABLE = { nearM: 0.001, fovDeg: 0.01, aspect: 0.001 } as const;
/** Height of the virtual view out of which a shifted window is cut. */
const VIEW_UNITS = 1000;

export class ViewShift {
  x = 0;
  y = 0;
  aspect = 0;
}

export function setNear({ camera }: CameraRig, nearM: number): void {
  if (Math.abs(camera.near - nearM) < NOTICEABLE.nearM) return;
  camera.near = nearM;
  camera.updateProjectionMatrix();
}

export function applyFov({ camera, fov }: CameraRig): void {
  if (Math.abs(camera.fov - fov) <= NOTICEABLE.fovDeg) return;
  camera.fov = fov;
  camera.updateProjectionMatrix();
}

/** Moves the picture left and up by shares of the screen, to clear a panel without changing the perspective. */
export function setViewShift({ camera, viewShift }: CameraRig, x: number, y: number): void {
  if (viewShift.x === x && viewShift.y === y && Math.abs(viewShift.aspect - camera.aspect) < NOTICEABLE.aspect) return;
  viewShift.x = x;
  viewShift.y = y;
  viewShift.aspect = camera.aspect;
  const width = VIEW_UNITS * camera.aspect;
  if (x === 0 && y === 0) camera.clearViewOffset();
  else camera.setViewOffset(width, VIEW_UNITS, width * x, VIEW_UNITS * y, width, VIEW_UNITS);
}
