/** Notices when the menu's camera has jumped, and covers the cut with a short fade from black. */
import { Vector3 } from 'three';
import type { CameraOverride, CameraRig } from '@/player/camera/CameraRig';
import { screenFade } from '@/shell/page/screenFade';

/** After a step longer than `longestStepS` even a gliding camera has come far. */
const CUT = { moveM: 4, turnRad: 0.6, longestStepS: 0.12 } as const;

const forward = new Vector3();

/** The camera as the last step left it. */
export class CameraSample {
  ok = false;
  readonly lastCamPos = new Vector3();
  readonly lastCamDir = new Vector3(0, 0, -1);
  override: CameraOverride | null = null;
}

/** Once a step, after the rig. */
export function cameraCutCheck(
  sample: CameraSample,
  { camera, override }: CameraRig,
  mayCut: boolean,
  dt: number,
): void {
  forward.set(0, 0, -1).applyQuaternion(camera.quaternion);
  if (sample.ok && mayCut) {
    const jumped =
      camera.position.distanceTo(sample.lastCamPos) > CUT.moveM || forward.angleTo(sample.lastCamDir) > CUT.turnRad;
    if (jumped && (override !== sample.override || (!override && dt < CUT.longestStepS))) screenFade();
  }
  sample.ok = true;
  sample.lastCamPos.copy(camera.position);
  sample.lastCamDir.copy(forward);
  sample.override = override;
}
