/**
 * Traffic that every device works out alike from a seed and the race clock, so that no car has to be sent. The road
 * is cut into blocks, each with a generator of its own. The order of the draws is a contract between all players and
 * with every saved replay.
 */
import { lerp, smoothstep } from '@/base/maths';
import { type Random, seededRandom } from '@/base/seededGenerators';
import { distanceRamp, LANE_CHANGE_TUNING, laneX } from '@/track/tuning';
import { TRAFFIC_PAINTS } from '@/traffic/looks/trafficPaints';
import type { ScheduledCar } from '@/traffic/looks/trafficTypes';
import { fullDensity, TRAFFIC_LENGTHS } from '@/traffic/trafficMix';

export interface TrafficSchedule {
  /** Refills `out` with the cars whose road position at the clock lies in `from`..`to`, and answers it. */
  carsAt(from: number, to: number, clock: number, out: ScheduledCar[]): ScheduledCar[];
  /** No car yields out of this lane or into it. */
  fixedLane(lane: number): boolean;
}

/** Where a scheduled car is across the road. */
export class ScheduledPose {
  x = 0;
  lane = 0;
  /** The side of the blinker that is on, or 0. */
  blink = 0;
}

export const BLOCK_LENGTH = 240;
/** A car's id is its block's key times this, plus its number in the block. */
export const IDS_PER_BLOCK = 1000;
export const NO_LANE = -1;
/** No car starts before this, so that the grid has room. */
export const START_ZONE_END = 90;

const BLOCK_SALT = { offset: 7919, factor: 0x9e3779b1 } as const;
const WOBBLE = { amplitude: 0.1, perSecond: 0.7, phases: 6.28 } as const;
const SIGNAL_SECONDS = 1.5;

export function blockRandom(seed: number, block: number, salt = 0): Random {
  return seededRandom((seed ^ Math.imul(block + BLOCK_SALT.offset, BLOCK_SALT.factor) ^ salt) >>> 0 || 1);
}

/** The cars over all lanes on 320 m of road, at this distance into a run. */
export function densityAt(distance: number): number {
  return fullDensity(distanceRamp(distance));
}

/** Takes two draws: the colour, then the wobble. */
export function scheduleCar(
  random: Random,
  place: Pick<ScheduledCar, 'id' | 'kind' | 'lane' | 's' | 'v'>,
): ScheduledCar {
  const color = TRAFFIC_PAINTS[Math.floor(random() * TRAFFIC_PAINTS.length)];
  const wobble = random() * WOBBLE.phases;
  return { ...place, length: TRAFFIC_LENGTHS[place.kind], color, wobble, alt: NO_LANE, period: 0, phase: 0 };
}

export function roadAt({ s, v }: ScheduledCar, clock: number): number {
  return s + v * clock;
}

export function usesLane({ lane, alt }: ScheduledCar, wanted: number): boolean {
  return lane === wanted || alt === wanted;
}

/** Writes the car's pose at the clock into `out`. A weaving car changes lane at the start of every half period. */
export function poseAt(car: ScheduledCar, clock: number, out: ScheduledPose): ScheduledPose {
  const wobble = WOBBLE.amplitude * Math.sin(WOBBLE.perSecond * clock + car.wobble);
  out.lane = car.lane;
  out.x = laneX(car.lane) + wobble;
  out.blink = 0;
  if (car.alt === NO_LANE) return out;

  const { moveTime } = LANE_CHANGE_TUNING;
  const half = car.period / 2;
  const halves = Math.floor((clock + car.phase) / half);
  const since = clock + car.phase - halves * half;
  const to = halves % 2 === 0 ? car.lane : car.alt;
  const from = car.lane + car.alt - to;
  const moving = since < moveTime;
  out.lane = since < moveTime / 2 ? from : to;
  out.x = moving ? lerp(laneX(from), laneX(to), smoothstep(0, 1, since / moveTime)) : laneX(to) + wobble;
  if (moving) out.blink = to - from;
  else if (since > half - SIGNAL_SECONDS) out.blink = from - to;
  return out;
}

/** Keeps the blocks built last. One that is dropped is built again, the same, when it is asked for. */
export class BlockCache {
  private readonly blocks = new Map<number, readonly ScheduledCar[]>();

  constructor(
    private readonly most: number,
    private readonly build: (key: number) => ScheduledCar[],
  ) {}

  get(key: number): readonly ScheduledCar[] {
    const cached = this.blocks.get(key);
    if (cached) return cached;
    const cars = this.build(key);
    this.blocks.set(key, cars);
    const [oldest] = this.blocks.keys();
    if (this.blocks.size > this.most) this.blocks.delete(oldest);
    return cars;
  }
}
