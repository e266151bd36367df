/** Tells the renderer where on screen the air shimmers behind the hot-asphalt trail. */
import { Vector3 } from 'three';
import type { Game } from '../Game';

const HAZE = { faintest: 0.01, halfWidthM: 1.1, halfHeightM: 0.7, margin: 0.02 } as const;

const centre = new Vector3();
const rim = new Vector3();

/** After the camera has moved. */
export function updateHeat({ renderer: { heat }, rig: { camera }, effects: { trail } }: Game): void {
  heat.strength = trail.heat;
  if (heat.strength <= HAZE.faintest) return;
  camera.updateMatrixWorld();
  centre.copy(trail.heatPoint).project(camera);
  if (centre.z > 1) heat.strength = 0;
  heat.x = (centre.x + 1) / 2;
  heat.y = (centre.y + 1) / 2;

  rim.copy(trail.heatPoint).x += HAZE.halfWidthM;
  heat.rx = Math.abs(rim.project(camera).x - centre.x) / 2 + HAZE.margin;
  rim.copy(trail.heatPoint).y += HAZE.halfHeightM;
  heat.ry = Math.abs(rim.project(camera).y - centre.y) / 2 + HAZE.margin;
}
