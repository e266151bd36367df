/**
 * The schedule of the fast ranked races: three tiers of lanes, each at a speed of its own, as dense as the stretch of
 * road on which a racer will meet them. Nobody weaves.
 */
import { lerp } from '@/base/maths';
import type { Random } from '@/base/seededGenerators';
import { distanceRamp, LANE_COUNT, TRAFFIC_TUNING } from '@/track/tuning';
import { WALL_PAD } from '@/traffic/lanes/laneRules';
import type { ScheduledCar, TrafficKind } from '@/traffic/looks/trafficTypes';
import { allowedLane, pickTrafficKind, TRAFFIC_LENGTHS } from '@/traffic/trafficMix';
import {
  BLOCK_LENGTH,
  BlockCache,
  blockRandom,
  densityAt,
  IDS_PER_BLOCK,
  NO_LANE,
  roadAt,
  START_ZONE_END,
  scheduleCar,
  type TrafficSchedule,
} from './trafficSchedule';

/** For a road distance, the factors on the number of cars and on the trucks' share. */
export type ZoneLookup = (distance: number) => { mul: number; trucks: number };

/** The middle tier always leaves a gap that the player fits through with a truck on either side. */
const TIERS = [
  { lanes: [0], minGap: TRAFFIC_TUNING.sameLaneClear },
  { lanes: [1, 2], minGap: 2 * WALL_PAD + TRAFFIC_LENGTHS.truck + 1 },
  { lanes: [3], minGap: TRAFFIC_TUNING.sameLaneClear },
] as const;
const TIER_SALT = { offset: 101, factor: 40503 } as const;
/** The speed of the racer that the schedule is laid out for, and how fast that racer closes on the traffic. */
const RACER = { speed: 90, closing: 65 } as const;
const LAYOUT = { edgeMargin: WALL_PAD + 1, firstCarWithin: 20, emptyStep: 24, emptyBelow: 1e-4, rounds: 200 } as const;
const SEARCH = { steps: 40, fastestCar: 45, slack: 50 } as const;
const FIRST_ID = 5_000_000;
const CACHED_BLOCKS = 240;

export function zoneTierSpeed(tier: number, distance: number): number {
  const ramp = distanceRamp((Math.max(0, distance) * RACER.speed) / RACER.closing);
  const slow = lerp(TRAFFIC_TUNING.speedMinStart, TRAFFIC_TUNING.speedMinEnd, ramp);
  const fast = lerp(TRAFFIC_TUNING.speedMaxStart, TRAFFIC_TUNING.speedMaxEnd, ramp);
  return tier === 0 ? fast : tier === 1 ? (fast + slow) / 2 : slow;
}

function zoneCarKey(block: number, tier: number): number {
  return block * TIERS.length + tier;
}

/** The block in which a car of this tier started, if it is at `position` at the clock. */
function blockFor(tier: number, position: number, clock: number): number {
  let low = position - SEARCH.fastestCar * Math.max(0, clock) - SEARCH.slack;
  let high = position + SEARCH.fastestCar * Math.max(0, -clock) + SEARCH.slack;
  for (let step = 0; step < SEARCH.steps; step++) {
    const middle = (low + high) / 2;
    if (middle + zoneTierSpeed(tier, middle) * clock < position) low = middle;
    else high = middle;
  }
  return Math.floor((low + high) / 2 / BLOCK_LENGTH);
}

export class ZoneTraffic implements TrafficSchedule {
  private readonly blocks = new BlockCache(CACHED_BLOCKS, (key) =>
    buildBlock(this, Math.floor(key / TIERS.length), key % TIERS.length),
  );

  constructor(
    readonly seed: number,
    readonly zone: ZoneLookup,
  ) {}

  fixedLane(lane: number): boolean {
    return lane === 0 || lane === LANE_COUNT - 1;
  }

  carsAt(from: number, to: number, clock: number, out: ScheduledCar[]): ScheduledCar[] {
    out.length = 0;
    for (let tier = 0; tier < TIERS.length; tier++) {
      const last = blockFor(tier, to, clock) + 1;
      for (let block = Math.max(0, blockFor(tier, from, clock) - 1); block <= last; block++) {
        for (const car of this.blocks.get(zoneCarKey(block, tier))) {
          const at = roadAt(car, clock);
          if (at >= from && at <= to) out.push(car);
        }
      }
    }
    return out;
  }
}

/** The tier's cars per metre and its trucks' factor, read where the racer will catch a car that starts at `distance`. */
function zoneFor({ zone }: ZoneTraffic, tier: number, distance: number): { rate: number; trucks: number } {
  const metAt = (Math.max(0, distance) * RACER.speed) / Math.max(1, RACER.speed - zoneTierSpeed(tier, distance));
  const { mul, trucks } = zone(metAt);
  const perMetre = (densityAt(metAt) * Math.max(0, mul)) / TRAFFIC_TUNING.spawnDistance;
  return { rate: perMetre * (TIERS[tier].lanes.length / LANE_COUNT), trucks };
}

function pickKindAndLane(random: Random, lanes: readonly number[], trucks: number): [TrafficKind, number] {
  const kind = pickTrafficKind(random(), trucks);
  if (lanes.length === 1) return [allowedLane(kind, lanes[0]) ? kind : 'sedan', lanes[0]];
  const left = random() < 0.5;
  return [kind, left && kind !== 'truck' ? lanes[0] : lanes[1]];
}

function buildBlock(schedule: ZoneTraffic, block: number, tier: number): ScheduledCar[] {
  const random = blockRandom(schedule.seed, block, Math.imul(tier + TIER_SALT.offset, TIER_SALT.factor));
  const { lanes, minGap } = TIERS[tier];
  const { sameLaneClear } = TRAFFIC_TUNING;
  const firstId = FIRST_ID + zoneCarKey(block, tier) * IDS_PER_BLOCK;
  const end = block * BLOCK_LENGTH + BLOCK_LENGTH - LAYOUT.edgeMargin;
  const cars: ScheduledCar[] = [];
  const last = { lane: NO_LANE, nose: Number.NEGATIVE_INFINITY };
  let tail = block * BLOCK_LENGTH + LAYOUT.edgeMargin + random() * LAYOUT.firstCarWithin;

  for (let round = 0; round < LAYOUT.rounds && tail < end; round++) {
    const { rate, trucks } = zoneFor(schedule, tier, tail);
    if (rate < LAYOUT.emptyBelow) {
      tail += LAYOUT.emptyStep;
      continue;
    }
    let [kind, lane] = pickKindAndLane(random, lanes, trucks);
    if (lanes.length === 2 && lane === last.lane && tail - last.nose < sameLaneClear) {
      if (kind === 'truck') tail = last.nose + sameLaneClear;
      else lane = lanes[0] + lanes[1] - lane;
    }
    const length = TRAFFIC_LENGTHS[kind];
    if (tail + length > end) break;
    const s = tail + length / 2;
    if (s > START_ZONE_END) {
      cars.push(scheduleCar(random, { id: firstId + cars.length, kind, lane, s, v: zoneTierSpeed(tier, s) }));
      last.lane = lane;
      last.nose = tail + length;
    }
    tail += length + Math.max(minGap, (1 / rate) * (0.5 + random()));
  }
  return cars;
}
