/** What drives on the highway: how common each kind is, which lanes it may use and how fast it goes there. */
import { keysOf } from '@/base/fields';
import { clamp, lerp, randRange } from '@/base/maths';
import { LANE_COUNT, TRAFFIC_TUNING } from '@/track/tuning';
import type { TrafficKind } from './looks/trafficTypes';

/** Weights of the civilian kinds. Seeded runs depend on the order. */
const TRAFFIC_MIX: readonly { kind: TrafficKind; weight: number }[] = [
  { kind: 'sedan', weight: 34 },
  { kind: 'hatch', weight: 24 },
  { kind: 'suv', weight: 20 },
  { kind: 'van', weight: 11 },
  { kind: 'truck', weight: 11 },
];

/** The length that a spawn is planned with, before its model is chosen. */
export const TRAFFIC_LENGTHS: Readonly<Record<TrafficKind, number>> = {
  sedan: 4.6,
  hatch: 4,
  suv: 4.8,
  van: 5.3,
  truck: 10.6,
  police: 4.9,
};

/** For whoever plans around cars that have no model. */
export const TRAFFIC_WIDTHS: Readonly<Record<TrafficKind, number>> = {
  sedan: 1.84,
  hatch: 1.76,
  suv: 1.95,
  van: 2,
  truck: 2.5,
  police: 1.9,
};

/** How many models of each body are built before a run, so that none has to be built during it. */
const WARM_COUNTS: Readonly<Record<TrafficKind, readonly number[]>> = {
  sedan: [12],
  hatch: [8],
  suv: [8],
  truck: [4],
  van: [2, 3, 2],
  police: [2],
};

export const TRAFFIC_WARM_SET = keysOf(WARM_COUNTS).flatMap((kind) =>
  WARM_COUNTS[kind].map((count, variant) => ({ kind, variant, count })),
);

/** The mode in which trucks crawl and the other cars pull out to pass them. */
export const SLOW_TRUCKS = {
  /** How far below its lane's speed a truck drives, and the least that it does. */
  offlineSlow: 5.5,
  offlineMin: 13,
  /** After this many seconds within `passGap` of a slower car, a driver tries to pass at `passRate` a second. */
  passPatience: 0.7,
  passRate: 1.6,
  passGap: 26,
  /** In a shared schedule the whole right lane is this much slower. */
  syncSlow: 5.5,
} as const;

const SPEED = { jitter: 2, truckSlow: 2.5, min: 12, max: 40 } as const;
/** Heavy vehicles keep to the right. */
const LEFTMOST_LANE: Readonly<Record<TrafficKind, number>> = {
  sedan: 0,
  hatch: 0,
  suv: 0,
  van: 1,
  police: 1,
  truck: 2,
};

export function allowedLane(kind: TrafficKind, lane: number): boolean {
  return lane >= LEFTMOST_LANE[kind] && lane < LANE_COUNT;
}

function weightOf({ kind, weight }: (typeof TRAFFIC_MIX)[number], truckFactor: number): number {
  return kind === 'truck' ? weight * truckFactor : weight;
}

/** The kind that a uniform draw in [0, 1) stands for. */
export function pickTrafficKind(draw: number, truckFactor = 1): TrafficKind {
  let total = 0;
  for (const entry of TRAFFIC_MIX) total += weightOf(entry, truckFactor);
  let left = draw * total;
  for (const entry of TRAFFIC_MIX) {
    left -= weightOf(entry, truckFactor);
    if (left <= 0) return entry.kind;
  }
  return 'sedan';
}

/** The cars wanted over all lanes between the player and the spawn distance; more as the run goes on. */
export function fullDensity(progress: number): number {
  return lerp(TRAFFIC_TUNING.densityStart, TRAFFIC_TUNING.densityEnd, progress);
}

/** The usual speed of a lane: lane 0 is the fastest, and all get faster as the run goes on. */
export function laneRhythm(lane: number, progress: number): number {
  const slow = lerp(TRAFFIC_TUNING.speedMinStart, TRAFFIC_TUNING.speedMinEnd, progress);
  const fast = lerp(TRAFFIC_TUNING.speedMaxStart, TRAFFIC_TUNING.speedMaxEnd, progress);
  return lerp(fast, slow, lane / (LANE_COUNT - 1));
}

export function pickSpeed(kind: TrafficKind, lane: number, progress: number, slowTrucks: boolean): number {
  const speed = laneRhythm(lane, progress) + randRange(-SPEED.jitter, SPEED.jitter);
  if (kind !== 'truck') return clamp(speed, SPEED.min, SPEED.max);
  if (slowTrucks) return clamp(speed - SLOW_TRUCKS.offlineSlow, SLOW_TRUCKS.offlineMin, SPEED.max);
  return clamp(speed - SPEED.truckSlow, SPEED.min, SPEED.max);
}
