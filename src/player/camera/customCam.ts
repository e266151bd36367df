/** The player's own offsets to the chase camera: six whole numbers on a grid, kept on the device. */
import { clamp } from '@/base/maths';
import { readJson, removeKey, writeJson } from '@/base/storage';
import type { CamStyle } from './cameraStyles';
import type { CamView } from './chasePose';

const STORAGE_KEY = 'corvena.cam';

export const CAM_CUSTOM_KEYS = ['dist', 'height', 'side', 'pitch', 'fov', 'speed'] as const;

export type CamField = (typeof CAM_CUSTOM_KEYS)[number];

/** `dist`, `height` and `speed` (the speed effects) are percent, `side` tenths of a metre, `pitch` and `fov` degrees. */
export type CustomCam = Record<CamField, number>;

/** All that the player chooses about the camera. */
export interface CamSetup {
  view: CamView;
  style: CamStyle;
  cam: CustomCam;
}

export const CAM_CUSTOM_RANGES = {
  dist: { min: 70, max: 140, step: 5 },
  height: { min: 50, max: 125, step: 5 },
  side: { min: -15, max: 15, step: 1 },
  pitch: { min: -8, max: 4, step: 1 },
  fov: { min: -12, max: 10, step: 1 },
  speed: { min: 0, max: 200, step: 10 },
} as const;

export const CAM_CUSTOM_DEFAULT: Readonly<CustomCam> = {
  dist: 100,
  height: 100,
  side: 0,
  pitch: 0,
  fov: 0,
  speed: 100,
};

function snapCamField(field: CamField, value: unknown): number {
  if (typeof value !== 'number' || !Number.isFinite(value)) return CAM_CUSTOM_DEFAULT[field];
  const { min, max, step } = CAM_CUSTOM_RANGES[field];
  return clamp(min + Math.round((value - min) / step) * step, min, max);
}

export function sanitizeCamCustom(value: unknown): CustomCam {
  const given = new Map(Object.entries(value ?? {}));
  const cam = { ...CAM_CUSTOM_DEFAULT };
  for (const field of CAM_CUSTOM_KEYS) cam[field] = snapCamField(field, given.get(field));
  return cam;
}

export function isDefaultCamCustom(cam: CustomCam): boolean {
  return CAM_CUSTOM_KEYS.every((field) => cam[field] === CAM_CUSTOM_DEFAULT[field]);
}

export function loadCamCustom(): CustomCam {
  return sanitizeCamCustom(readJson(STORAGE_KEY));
}

export function saveCamCustom(cam: CustomCam): void {
  if (isDefaultCamCustom(cam)) removeKey(STORAGE_KEY);
  else writeJson(STORAGE_KEY, cam);
}
