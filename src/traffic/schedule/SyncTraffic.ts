/**
 * The schedule of online rooms and the daily run: every car drives at one speed, and some weave between two lanes.
 * In slow mode the right lane falls behind the others and has all the trucks.
 */
import { lerp } from '@/base/maths';
import type { Random } from '@/base/seededGenerators';
import { distanceRamp, LANE_COUNT, TRAFFIC_TUNING } from '@/track/tuning';
import type { ScheduledCar, TrafficKind } from '@/traffic/looks/trafficTypes';
import { allowedLane, pickTrafficKind, SLOW_TRUCKS, TRAFFIC_LENGTHS } from '@/traffic/trafficMix';
import { removeWalls, SLOW_LANE } from './scheduleWalls';
import {
  BLOCK_LENGTH,
  BlockCache,
  blockRandom,
  densityAt,
  IDS_PER_BLOCK,
  roadAt,
  START_ZONE_END,
  scheduleCar,
  type TrafficSchedule,
  usesLane,
} from './trafficSchedule';

/** In m/s. */
export const SYNC_SPEED = 27;

/**
 * Blocks are built without knowledge of each other, so the margins at both sides of a border add
 * up: 16 m stay free in plain mode, 22 in slow mode.
 */
const MODES = {
  plain: { edgeMargin: 8, fastSpacing: 1, cachedBlocks: 80 },
  slow: { edgeMargin: 11, fastSpacing: 0.77, cachedBlocks: 160 },
} as const;
const LAYOUT = {
  /** The players are about twice as far along when they reach a block. */
  metAtFactor: 2,
  /** How far into its spacing a lane's first car may stand. */
  firstCarShare: 0.6,
  startZoneFrom: -45,
  slowLaneTrucks: 2.3,
} as const;
const WEAVE = { chanceStart: 0.22, chanceEnd: 0.4, periodMin: 26, periodSpread: 34, clearance: 16 } as const;

export class SyncTraffic implements TrafficSchedule {
  /** The speed of the right lane. */
  readonly slowest: number;
  private readonly blocks: BlockCache;

  constructor(
    readonly seed: number,
    readonly slow = false,
    /** On the number of cars. */
    readonly density = 1,
  ) {
    this.slowest = SYNC_SPEED - (slow ? SLOW_TRUCKS.syncSlow : 0);
    this.blocks = new BlockCache(modeOf(this).cachedBlocks, (block) => buildBlock(this, block));
  }

  fixedLane(lane: number): boolean {
    return this.slow && lane === SLOW_LANE;
  }

  /**
   * `out` is emptied and refilled, so a caller loses its previous answer. In slow mode the two
   * speeds read stretches of blocks that drift apart as the clock runs, hence two passes.
   */
  carsAt(from: number, to: number, clock: number, out: ScheduledCar[]): ScheduledCar[] {
    out.length = 0;
    this.gather(SYNC_SPEED, from, to, clock, out);
    if (this.slow) this.gather(this.slowest, from, to, clock, out);
    return out;
  }

  /**
   * Shifts the window back to where its cars stood at clock 0: at 27 m/s and clock 10, 5000 to
   * 6000 becomes 4730 to 5730. A car's centre lies inside its own block, so no neighbouring blocks
   * are needed.
   */
  private gather(speed: number, from: number, to: number, clock: number, out: ScheduledCar[]): void {
    const last = Math.floor((to - speed * clock) / BLOCK_LENGTH);
    for (let block = Math.floor((from - speed * clock) / BLOCK_LENGTH); block <= last; block++) {
      for (const car of this.blocks.get(block)) {
        const at = roadAt(car, clock);
        // A block holds cars of both speeds; without the test of `v` a car could be listed in both
        // passes. Exact equality works because fillLane copies these same two values.
        if (car.v === speed && at >= from && at <= to) out.push(car);
      }
    }
  }
}

function modeOf({ slow }: SyncTraffic) {
  return slow ? MODES.slow : MODES.plain;
}

/**
 * A kind that the lane does not admit becomes a sedan instead of being drawn again, so each car
 * costs one draw here.
 */
function pickKind(schedule: SyncTraffic, lane: number, draw: number): TrafficKind {
  if (schedule.fixedLane(lane)) return pickTrafficKind(draw, LAYOUT.slowLaneTrucks);
  const kind = pickTrafficKind(draw);
  return allowedLane(kind, lane) && !(schedule.slow && kind === 'truck') ? kind : 'sedan';
}

function fillLane(schedule: SyncTraffic, random: Random, block: number, lane: number, cars: ScheduledCar[]): void {
  const { edgeMargin, fastSpacing } = modeOf(schedule);
  const slowLane = schedule.fixedLane(lane);
  const start = block * BLOCK_LENGTH;
  // A block that starts at 3000 is as dense as the road at 6000; blocks before the start count as
  // 0.
  const perLane = (schedule.density * densityAt(LAYOUT.metAtFactor * Math.max(0, start))) / LANE_COUNT;
  const spacing = (TRAFFIC_TUNING.spawnDistance / perLane) * (slowLane ? 1 : fastSpacing);
  const v = slowLane ? schedule.slowest : SYNC_SPEED;
  let tail = start + edgeMargin + random() * spacing * LAYOUT.firstCarShare;
  for (;;) {
    const kind = pickKind(schedule, lane, random());
    const length = TRAFFIC_LENGTHS[kind];
    if (tail + length > start + BLOCK_LENGTH - edgeMargin) return;
    const s = tail + length / 2;
    const onGrid = s > LAYOUT.startZoneFrom && s < START_ZONE_END;
    // Cars on the grid are left out, but `tail` still moves past them. `cars` is shared by the
    // lanes, so its length numbers the cars through the whole block.
    if (!onGrid) cars.push(scheduleCar(random, { id: block * IDS_PER_BLOCK + cars.length, kind, lane, s, v }));
    tail += length + Math.max(TRAFFIC_TUNING.sameLaneClear, spacing * (0.5 + random()));
  }
}

/**
 * `usesLane` counts the second lane of cars that already weave, so two weavers cannot claim the
 * same spot. Two cars 4.6 m long need centres more than 20.6 m apart.
 */
function canWeaveTo(schedule: SyncTraffic, cars: readonly ScheduledCar[], car: ScheduledCar, lane: number): boolean {
  const isClear = (other: ScheduledCar) =>
    !usesLane(other, lane) || Math.abs(other.s - car.s) - (other.length + car.length) / 2 > WEAVE.clearance;
  return allowedLane(car.kind, lane) && !schedule.fixedLane(lane) && cars.every(isClear);
}

function addWeaves(schedule: SyncTraffic, random: Random, block: number, cars: readonly ScheduledCar[]): void {
  const ramp = distanceRamp(LAYOUT.metAtFactor * Math.max(0, block * BLOCK_LENGTH));
  const chance = lerp(WEAVE.chanceStart, WEAVE.chanceEnd, ramp);
  for (const car of cars) {
    if (car.kind === 'truck' || schedule.fixedLane(car.lane) || random() > chance) continue;
    const first = random() < 0.5 ? -1 : 1;
    // The drawn side is tried first, then the other. At the outer lanes this also proposes -1 or
    // LANE_COUNT, which `allowedLane` has to refuse.
    const alt = [car.lane + first, car.lane - first].find((lane) => canWeaveTo(schedule, cars, car, lane));
    if (alt === undefined) continue;
    car.alt = alt;
    car.period = WEAVE.periodMin + random() * WEAVE.periodSpread;
    car.phase = random() * car.period;
  }
}

/**
 * All steps share one generator, so an added or reordered draw changes the cars after it on every
 * device. The lanes are filled one by one, hence the sort before weaves are drawn and walls
 * removed. Walls come last because a weaver counts in both of its lanes.
 */
function buildBlock(schedule: SyncTraffic, block: number): ScheduledCar[] {
  const random = blockRandom(schedule.seed, block);
  const cars: ScheduledCar[] = [];
  for (let lane = 0; lane < LANE_COUNT; lane++) fillLane(schedule, random, block, lane, cars);
  cars.sort((a, b) => a.s - b.s);
  addWeaves(schedule, random, block, cars);
  removeWalls(cars, schedule.slow);
  return cars;
}
