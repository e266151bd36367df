/** How lively the chase camera is, and how wide it looks on a screen of a given shape. */
import { MathUtils } from 'three';
import type { CustomCam } from './customCam';

export type CamStyle = 'soft' | 'normal' | 'aggressive';

export interface CamProfile {
  /** Degrees that the view widens at top speed, and under full boost. */
  readonly fovSpeed: number;
  readonly fovBoost: number;
  /** Metres that the camera drops back at top speed, and under full boost. */
  readonly pullSpeed: number;
  readonly pullBoost: number;
  /** Radians per unit of steering. */
  readonly roll: number;
  /** Scale and cap of shakes, and of kicks to the field of view. */
  readonly shake: number;
  readonly kick: number;
  /** Metres. */
  readonly boostRumble: number;
  /** Multiplies every follow rate. */
  readonly follow: number;
}

// biome-ignore format: a table
const CAM_STYLES: Readonly<Record<CamStyle, CamProfile>> = {
  soft:       { fovSpeed: 5,  fovBoost: 3,  pullSpeed: 1.4, pullBoost: 0.6, roll: 0.018, shake: 0.5, kick: 0.5, boostRumble: 0,    follow: 0.75 },
  normal:     { fovSpeed: 9,  fovBoost: 6,  pullSpeed: 2.4, pullBoost: 1.2, roll: 0.035, shake: 1,   kick: 1,   boostRumble: 0,    follow: 1 },
  aggressive: { fovSpeed: 14, fovBoost: 11, pullSpeed: 3.4, pullBoost: 2.2, roll: 0.06,  shake: 1.5, kick: 1.6, boostRumble: 0.06, follow: 1.35 },
};

/** Takes the place of every style under reduced motion. */
export const CAM_STYLE_CALM: CamProfile = {
  fovSpeed: 0,
  fovBoost: 0,
  pullSpeed: 1,
  pullBoost: 0.3,
  roll: 0,
  shake: 0,
  kick: 0,
  boostRumble: 0,
  follow: 0.85,
};

const NARROWEST_ASPECT = 0.2;

export function camStyleProfile(style: CamStyle, custom: CustomCam | null, calm: boolean): CamProfile {
  if (calm) return CAM_STYLE_CALM;
  const profile = CAM_STYLES[style];
  const strength = custom ? custom.speed / 100 : 1;
  if (strength === 1) return profile;
  return {
    ...profile,
    fovSpeed: profile.fovSpeed * strength,
    fovBoost: profile.fovBoost * strength,
    pullSpeed: profile.pullSpeed * strength,
    pullBoost: profile.pullBoost * strength,
    boostRumble: profile.boostRumble * strength,
  };
}

export function baseFovForAspect(aspect: number): number {
  if (aspect < 0.7) return 72;
  return aspect < 1 ? 64 : 56;
}

/** Widens a vertical field of view until an upright screen sees as much of the road's width as a square one. */
export function fovForAspect(fovDeg: number, aspect: number): number {
  if (aspect >= 1) return fovDeg;
  const halfWidth = Math.tan((fovDeg * MathUtils.DEG2RAD) / 2);
  return 2 * Math.atan(halfWidth / Math.max(NARROWEST_ASPECT, aspect)) * MathUtils.RAD2DEG;
}
