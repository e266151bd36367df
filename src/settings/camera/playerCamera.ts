/** The player's camera as one thing, though it is kept as two settings and a record, and the ready-made ones. */
import type { Game } from '@/core/Game';
import { setCustom } from '@/player/camera/CameraRig';
import type { CamView } from '@/player/camera/chasePose';
import {
  CAM_CUSTOM_DEFAULT,
  CAM_CUSTOM_KEYS,
  type CamSetup,
  type CustomCam,
  sanitizeCamCustom,
  saveCamCustom,
} from '@/player/camera/customCam';

/** A preset leaves the style as it is. */
export const CAM_PRESETS: readonly { id: string; view: CamView; cam: CustomCam }[] = [
  { id: 'default', view: 'far', cam: CAM_CUSTOM_DEFAULT },
  { id: 'pc', view: 'pc', cam: CAM_CUSTOM_DEFAULT },
  { id: 'near', view: 'near', cam: CAM_CUSTOM_DEFAULT },
  { id: 'far', view: 'far', cam: { ...CAM_CUSTOM_DEFAULT, dist: 130, height: 105, fov: 2 } },
  { id: 'cinema', view: 'far', cam: { ...CAM_CUSTOM_DEFAULT, dist: 85, height: 50, pitch: 2, fov: -6, speed: 140 } },
  { id: 'bumper', view: 'bumper', cam: CAM_CUSTOM_DEFAULT },
];

export function cameraOf({ settings, rig }: Game): CamSetup {
  return { view: settings.camView, style: settings.camera, cam: rig.custom ?? CAM_CUSTOM_DEFAULT };
}

export function setCamera({ settings, rig, commands }: Game, { view, style, cam }: Partial<CamSetup>): void {
  if (cam) {
    const snapped = sanitizeCamCustom(cam);
    saveCamCustom(snapped);
    setCustom(rig, snapped);
  }
  if (view && view !== settings.camView) commands.applySetting('camView', view);
  if (style && style !== settings.camera) commands.applySetting('camera', style);
}

/** The id of the preset that this camera is, if it is one. */
export function presetOf({ view, cam }: CamSetup): string | null {
  const same = CAM_PRESETS.find(
    (preset) => preset.view === view && CAM_CUSTOM_KEYS.every((field) => preset.cam[field] === cam[field]),
  );
  return same?.id ?? null;
}
