/** Where the chase camera wants to be for each view, and the player's own offsets on top. Pure. */
import { MathUtils, Vector3 } from 'three';
import { clamp, lerp } from '@/base/maths';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import type { CamProfile } from './cameraStyles';
import type { CustomCam } from './customCam';

/** `pc` is the far view of a wide screen, whatever the screen. */
export type CamView = 'far' | 'near' | 'bumper' | 'pc';

export class CameraPose {
  readonly pos = new Vector3();
  /** The point looked at. */
  readonly look = new Vector3();
  /** Vertical, in degrees. */
  fov = 70;
}

/** What the pose depends on. */
export interface ChaseView {
  /** The car's lateral position. */
  x: number;
  /** Speed, boost and depth in a tunnel, each 0 to 1. */
  speedK: number;
  boost: number;
  tunnel: number;
  view: CamView;
  wide: boolean;
  profile: CamProfile;
  baseFov: number;
  /** Degrees added for a moment. */
  kick: number;
  custom: CustomCam | null;
}

/**
 * `follow` is the share of the car's x that is taken; `rise` and `lookLead` are added at top speed and `duck` taken off
 * in a tunnel; `pullSpeed` and `pullBoost` are the shares of the style's pull-back.
 */
// biome-ignore format: a table
const MOUNTS = {
  farWide:    { follow: 0.7,  y: 4.3,  rise: 0.5, duck: 0.6,  z: 8.2,  pullSpeed: 0.8,  pullBoost: 1,    lookFollow: 0.85, lookY: 0.8,  lookAhead: 26, lookLead: 8,  fov: 0 },
  farNarrow:  { follow: 0.62, y: 7.2,  rise: 0.6, duck: 1.6,  z: 10.5, pullSpeed: 1,    pullBoost: 1,    lookFollow: 0.8,  lookY: 0,    lookAhead: 14, lookLead: 6,  fov: 0 },
  nearWide:   { follow: 0.94, y: 1.5,  rise: 0.1, duck: 0.1,  z: 5.3,  pullSpeed: 0.35, pullBoost: 0.45, lookFollow: 0.96, lookY: 1.05, lookAhead: 20, lookLead: 6,  fov: 6 },
  nearNarrow: { follow: 0.92, y: 2.3,  rise: 0,   duck: 0.2,  z: 6.4,  pullSpeed: 0.35, pullBoost: 0.45, lookFollow: 0.94, lookY: 0.7,  lookAhead: 14, lookLead: 4,  fov: 0 },
  bumper:     { follow: 1,    y: 0.72, rise: 0,   duck: 0.05, z: -(PLAYER_CAR_TUNING.length / 2 + 0.6),
                                                                       pullSpeed: 0,    pullBoost: 0,    lookFollow: 1,    lookY: 0.55, lookAhead: 40, lookLead: 10, fov: 2 },
} as const;

const CUSTOM_ELEVATION = { min: -1.3, max: 0.05, leastDistanceM: 0.01 } as const;

function mountOf({ view, wide }: ChaseView) {
  if (view === 'bumper') return MOUNTS.bumper;
  if (view === 'near') return wide ? MOUNTS.nearWide : MOUNTS.nearNarrow;
  return wide ? MOUNTS.farWide : MOUNTS.farNarrow;
}

export function chasePose(chase: ChaseView, out: CameraPose): CameraPose {
  const { boost, custom, profile, speedK, tunnel, x } = chase;
  const mount = mountOf(chase);
  out.pos.x = mount.follow * x;
  out.pos.y = mount.y + mount.rise * speedK - mount.duck * tunnel;
  out.pos.z = mount.z + mount.pullSpeed * speedK * profile.pullSpeed + mount.pullBoost * boost * profile.pullBoost;
  out.look.x = mount.lookFollow * x;
  out.look.y = mount.lookY;
  out.look.z = -mount.lookAhead - mount.lookLead * speedK;
  out.fov = chase.baseFov + mount.fov + speedK * profile.fovSpeed + boost * profile.fovBoost + chase.kick;
  if (custom) applyCamCustom(out, custom, tunnel);
  return out;
}

function applyCamCustom(pose: CameraPose, custom: CustomCam, tunnel: number): void {
  const { pos, look } = pose;
  if (pos.z > 0) pos.z *= custom.dist / 100;
  // A raised camera comes back down in a tunnel, or it would look through the roof.
  const y = (pos.y * custom.height) / 100;
  pos.y = y < pos.y ? y : lerp(y, pos.y, clamp(tunnel, 0, 1));
  pos.x += custom.side / 10;
  look.x += custom.side / 10;
  pose.fov += custom.fov;

  const distanceM = Math.sqrt((look.x - pos.x) ** 2 + (look.z - pos.z) ** 2);
  if (custom.pitch === 0 || distanceM <= CUSTOM_ELEVATION.leastDistanceM) return;
  const elevation = Math.atan2(look.y - pos.y, distanceM) + custom.pitch * MathUtils.DEG2RAD;
  look.y = pos.y + distanceM * Math.tan(clamp(elevation, CUSTOM_ELEVATION.min, CUSTOM_ELEVATION.max));
}
