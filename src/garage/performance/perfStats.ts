/**
 * The figures that the garage shows for a tuned car. They are measured with the player car's own formulas and
 * constants, so what is promised is what is driven.
 */
import { kmhToMs, msToKmh } from '@/base/maths';
import type { DriveMultipliers } from '@/cars/upgrades/driveMultipliers';
import { boostTarget, brakeDecel, driveAccel, fullSteerSpeed } from '@/player/carPower';
import { DRIFT_TUNING, fastCatchK, SPOOL_RATE } from '@/player/drift/driftTuning';
import { LANE_WIDTH, NITRO_TUNING, PLAYER_CAR_TUNING } from '@/track/tuning';

/**
 * Turns a car's drive multipliers into six figures and tells how much better one figure is than
 * another. The sprint and the lane change are simulated in small fixed steps; the other four
 * follow from direct formulas. The order of this list is the order of the rows on screen, and the
 * type of the figures' keys is derived from it. Nothing here keeps state between calls, so equal
 * multipliers give equal figures.
 */
export const STAT_ORDER = ['accel', 'top', 'nitro', 'brake', 'grip', 'agility'] as const;

export type PerfStat = (typeof STAT_ORDER)[number];

/**
 * `better` decides which way statGain divides; a wrong direction would show a loss as a gain.
 */
export const PERF_STATS: Readonly<Record<PerfStat, { label: string; unit: string; better: 'up' | 'down' }>> = {
  accel: { label: 'Aceleração', unit: 's', better: 'down' },
  top: { label: 'Velocidade', unit: 'km/h', better: 'up' },
  nitro: { label: 'Nitro', unit: 's', better: 'up' },
  brake: { label: 'Freio', unit: 's', better: 'down' },
  grip: { label: 'Volante', unit: 's', better: 'down' },
  agility: { label: 'Troca de faixa', unit: 's', better: 'down' },
};

/** The stock car. */
export const PERF_BASE = { ...PLAYER_CAR_TUNING, drain: NITRO_TUNING.drainPerSec } as const;

/**
 * Simulated times come out as multiples of this step, about 8.3 ms.
 */
const STEP_S = 1 / 120;
/** Acceleration and braking are timed between these. */
export const SPRINT_KMH = { from: 100, to: 200 } as const;
/**
 * The limit ends the loop for a car that cannot reach the upper speed; its time then reads as 60
 * s.
 */
const SPRINT = { from: kmhToMs(SPRINT_KMH.from), to: kmhToMs(SPRINT_KMH.to), limitS: 60 } as const;
const LANE_CHANGE = { speed: 55.6, limitS: 5 } as const;
export const LANE_CHANGE_KMH = Math.round(msToKmh(LANE_CHANGE.speed));
const MAX_BITE_FACTOR = 1.5;

function sprintTime(multipliers: DriveMultipliers): number {
  let speed = SPRINT.from;
  // Spool starts empty and is raised before each step's acceleration is taken, so a slow build-up
  // is part of the measured time.
  let spool = 0;
  let steps = 0;
  for (; speed < SPRINT.to && steps * STEP_S < SPRINT.limitS; steps++) {
    spool = Math.min(1, spool + SPOOL_RATE.up * STEP_S);
    speed += driveAccel(multipliers, speed, PERF_BASE.cruiseEnd, spool) * STEP_S;
  }
  return steps * STEP_S;
}

function laneChangeTime(multipliers: DriveMultipliers): number {
  const fullLockSpeed = fullSteerSpeed(multipliers, LANE_CHANGE.speed);
  const catchRate = DRIFT_TUNING.catch * multipliers.grip * fastCatchK(LANE_CHANGE.speed);
  // With grip below 1 the sideways speed closes only a part of the gap to its target in each step.
  // The exponential keeps that part below 1, so it cannot overshoot. From grip 1 upwards the
  // target is reached at once.
  const caughtPerStep = multipliers.grip < 1 ? 1 - Math.exp(-catchRate * STEP_S) : 1;
  let steer = Math.min(1, PERF_BASE.steerBite * multipliers.steer);
  let vx = 0;
  let steps = 0;
  for (let x = 0; x < LANE_WIDTH && steps * STEP_S < LANE_CHANGE.limitS; steps++) {
    steer = Math.min(1, steer + PERF_BASE.steerRise * multipliers.steer * STEP_S);
    vx += (steer * fullLockSpeed - vx) * caughtPerStep;
    x += vx * STEP_S;
  }
  return steps * STEP_S;
}

/** In m/s, flat out on nitro at the end of the ramp. */
export function topSpeed(multipliers: DriveMultipliers): number {
  return boostTarget(PERF_BASE.cruiseEnd * multipliers.cruise, multipliers, true);
}

export function perfStats(multipliers: DriveMultipliers): Record<PerfStat, number> {
  // Only the initial bite is capped: a steer multiplier of 2 counts as 1.5 here, while the rise in
  // `grip` below still uses the full 2.
  const bite = PERF_BASE.steerBite * Math.min(MAX_BITE_FACTOR, multipliers.steer);
  return {
    accel: sprintTime(multipliers),
    top: msToKmh(topSpeed(multipliers)),
    nitro: 1 / (PERF_BASE.drain * multipliers.drain),
    brake: (SPRINT.to - SPRINT.from) / brakeDecel(multipliers),
    grip: (1 - bite) / (PERF_BASE.steerRise * multipliers.steer),
    agility: laneChangeTime(multipliers),
  };
}

/** The relative gain over `base`; positive is better, whichever way the figure runs. */
export function statGain(stat: PerfStat, value: number, base: number): number {
  // A time that falls from 5 s to 4 s gives 5 / 4 − 1 = 0.25, and a speed that rises from 200 to
  // 220 gives 0.1.
  return (PERF_STATS[stat].better === 'up' ? value / base : base / value) - 1;
}
