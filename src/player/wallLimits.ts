/** How far from the centre line the car may go: the roadside wall, and the wall that closes in on sharp curves. */
import { clamp, lerp, smoothstep } from '@/base/maths';
import { LANE_WIDTH, PLAYER_CAR_TUNING, ROAD_HALF_WIDTH, SHOULDER_WIDTH } from '@/track/tuning';

export const CURVE_WALL = {
  /** Curvature (1/m) at which the wall begins to close in, and at which it is at full strength. */
  kLo: 1 / 1100,
  kHi: 1 / 330,
  margin: 0.15,
  /** Below this strength, leaning on the wall never ends in a crash. */
  crashFrom: 0.3,
  graceHard: 0.7,
  graceSoft: 1.1,
  /** Contact time is forgiven this many times faster than it builds. */
  decay: 2,
  floorGap: 0.25,
} as const;

const SHOULDER = { narrowM: 1, leastUsableM: SHOULDER_WIDTH * 0.55, barrierM: 0.45 } as const;
const HALF_CAR_M = PLAYER_CAR_TUNING.width / 2;
/** The curve wall always leaves room for a car in the outer lane. */
const INNERMOST_LIMIT_M = ROAD_HALF_WIDTH - LANE_WIDTH / 2 + HALF_CAR_M + CURVE_WALL.floorGap;

/** The greatest |x| of the car's centre beside a shoulder of this width. */
export function laneLimit(shoulderM: number): number {
  const usableM = Math.max(SHOULDER.leastUsableM, shoulderM - SHOULDER.barrierM);
  return ROAD_HALF_WIDTH + usableM - HALF_CAR_M - Math.max(0, SHOULDER.narrowM - shoulderM);
}

/** Strength of the curve wall, 0 to 1, for the road's curvature. */
export function wallCurveFactor(curvature: number): number {
  return smoothstep(CURVE_WALL.kLo, CURVE_WALL.kHi, Math.abs(curvature));
}

export function curveWallLimit(limitM: number, strength: number): number {
  if (strength <= 0) return limitM;
  return Math.max(limitM - CURVE_WALL.margin * strength, Math.min(limitM, INNERMOST_LIMIT_M));
}

export function wallContactTime(seconds: number, touching: boolean, strength: number, dt: number): number {
  if (strength < CURVE_WALL.crashFrom) return 0;
  return touching ? seconds + dt : Math.max(0, seconds - CURVE_WALL.decay * dt);
}

/** Seconds that the car may lean on a curve wall before it counts as a hit. */
export function wallGrace(strength: number): number {
  const sharpness = clamp((strength - CURVE_WALL.crashFrom) / (1 - CURVE_WALL.crashFrom), 0, 1);
  return lerp(CURVE_WALL.graceSoft, CURVE_WALL.graceHard, sharpness);
}
