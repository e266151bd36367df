/**
 * The records of the traffic. Everything is in the track frame: x across the road (0 in its middle, + to the right)
 * and z along it, with the player at 0 and negative ahead.
 */
import type { TrafficCar } from '@/cars/traffic/trafficCars';
import type { Side } from '@/track/routeModel';

export type TrafficKind = 'sedan' | 'hatch' | 'suv' | 'van' | 'truck' | 'police';

export type TrafficCarFactory = (kind: TrafficKind, paint: number, variant: number) => TrafficCar;

/** `forte`: the racer has been held up for so long that its way is cleared at any price. */
export type RivalYield = 'rival' | 'forte';

export interface LaneChange {
  /** A change can still be dropped while it is signalled; once the car moves, it completes. */
  phase: 'signal' | 'move';
  /** Seconds in the phase. */
  t: number;
  /** Length of the signal phase. */
  duration: number;
  from: number;
  dir: Side;
  /** Where the move began. */
  fromX: number;
  /** The car makes way for a racer behind it, and may cut it finer for that. */
  rival?: RivalYield;
}

/** One car on the road. Records are pooled with their models, so whoever keeps one checks that it is still in `cars`. */
export interface TrafficVehicle {
  readonly kind: TrafficKind;
  readonly build: TrafficCar;
  /** 0 to 3; during the move of a lane change, the lane that it moves into. */
  lane: number;
  x: number;
  z: number;
  speed: number;
  /** The speed that it would like to drive. */
  cruise: number;
  braking: boolean;
  /** The least room to the player while alongside; infinite otherwise. */
  minClear: number;
  alongside: boolean;
  /** Struck in a crash: it slides and spins, and decides nothing any more. */
  hit: boolean;
  /** Yaw rate and sideways speed after a hit. */
  spin: number;
  slide: number;
  /** Somebody else (the pursuit) sets its speed and x, and decides when it leaves. */
  controlled: boolean;
  laneChange: LaneChange | null;
  /** Seconds spent behind a slower car, counted in slow-truck mode. */
  stuck: number;
  /** The entry of a shared schedule that this car shows. Until it is hit, the schedule alone moves it. */
  sched: ScheduledCar | null;
  /** The car cannot be touched in this tick. */
  ghost: boolean;
  /** Keeps `ghost` as it is until the car is clear of the player. */
  ghostHold: boolean;
}

/** One car of a seeded schedule, the same on every device. */
export interface ScheduledCar {
  /** Unique in its schedule; yields name the car by it. */
  readonly id: number;
  readonly kind: TrafficKind;
  readonly color: number;
  readonly length: number;
  /** Its home lane. */
  readonly lane: number;
  /** Where its centre is on the road at clock 0, in metres. */
  readonly s: number;
  /** Its speed in m/s. */
  readonly v: number;
  /** The lane that it weaves to, or -1, with the seconds of a whole weave and how far into one it starts. */
  alt: number;
  period: number;
  phase: number;
  /** The phase of its small sway, in radians. */
  readonly wobble: number;
}

/** A racer that flashes its lights at whatever is in its way. */
export interface FlashRequest {
  readonly x: number;
  readonly z: number;
  readonly speed: number;
  readonly forte: boolean;
}

export interface NearMiss {
  car: TrafficVehicle;
  /** The least room at the side, never below 0. */
  clearance: number;
  /** +1 when the car was on the player's right. */
  side: Side;
}

/** What one tick did to the player. The next tick overwrites it. */
export interface TrafficResult {
  crashWith: TrafficVehicle | null;
  nearMisses: NearMiss[];
}

/** What the traffic needs of the player's car. */
export interface TrafficPlayer {
  readonly x: number;
  readonly speed: number;
  readonly width: number;
  readonly length: number;
  readonly crashed: boolean;
  readonly lights: { readonly flashing: boolean };
  /** Written by the traffic: the room to the nearest car on the left and on the right, for the steering assist. */
  readonly sideClear: { l: number; r: number };
}
