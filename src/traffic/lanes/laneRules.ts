/**
 * How computer-driven cars keep to lanes and out of each other's way. Every function works on the list that it is
 * given and takes, last, the mover's own entry to leave out. Smaller z is further ahead.
 */
import { clamp } from '@/base/maths';
import { LANE_COUNT, LANE_WIDTH, PLAYER_CAR_TUNING, ROAD_HALF_WIDTH, TRAFFIC_TUNING } from '@/track/tuning';

/** Whatever is on the road: traffic, a racer, a parked cruiser. Its speed is negative when it comes the other way. */
export interface LaneObstacle {
  readonly x: number;
  readonly z: number;
  readonly speed: number;
  readonly build: { readonly width: number; readonly length: number };
}

/** The car being planned. */
export type LaneMover = { -readonly [Field in keyof LaneObstacle]: LaneObstacle[Field] };

type Obstacles = readonly LaneObstacle[];
type Excluded = LaneObstacle | null;

/** Every car counts as this much longer at each end, so that an open gap is one that the player fits through. */
export const WALL_PAD = PLAYER_CAR_TUNING.length / 2 + TRAFFIC_TUNING.wallPad;

/** Room at the side within which another car counts as being in the same line. */
const SIDE_MARGIN = { following: 0.35, changing: 0.4 } as const;
const RIVAL_FOLLOW = { gap: 5, decel: 24, reactionTime: 0.2, dropBack: 2.5 } as const;
const LANE_CHANGE_ROOM = { level: 3.5, gap: 4, closingTime: 0.5 } as const;
const FREE_ROAD = { max: 120, behind: 2 } as const;
const OVERLAP = { sideSkin: 0.05, endSkin: 0.2, passes: 3 } as const;

/** A position on a lane line belongs to the lane on its right; beyond the road, to the outer lane. */
export function laneOf(x: number): number {
  return clamp(Math.floor((x + ROAD_HALF_WIDTH) / LANE_WIDTH), 0, LANE_COUNT - 1);
}

export function isLane(lane: number): boolean {
  return lane >= 0 && lane < LANE_COUNT;
}

function inLine(other: LaneObstacle, mover: LaneMover, x: number, margin: number): boolean {
  return Math.abs(other.x - x) <= (other.build.width + mover.build.width) / 2 + margin;
}

/** From the mover's nose to the other car's tail; negative when that car is level or behind. */
export function gapTo(ahead: LaneObstacle, mover: LaneMover): number {
  return mover.z - ahead.z - (ahead.build.length + mover.build.length) / 2;
}

/** The nearest car ahead that the mover would meet if it drove at `x`. */
export function carAheadInLane(list: Obstacles, mover: LaneMover, x: number, exclude?: Excluded): LaneObstacle | null {
  let nearest: LaneObstacle | null = null;
  for (const other of list) {
    if (other === exclude || other.z >= mover.z || !inLine(other, mover, x, SIDE_MARGIN.following)) continue;
    if (!nearest || other.z > nearest.z) nearest = other;
  }
  return nearest;
}

/** The wanted speed, cut to that of the car ahead once a racer would have to brake for it. */
export function rivalFollowSpeed(list: Obstacles, mover: LaneMover, wanted: number, exclude?: Excluded): number {
  const ahead = carAheadInLane(list, mover, mover.x, exclude);
  if (!ahead) return wanted;
  const gap = gapTo(ahead, mover);
  const closing = Math.max(0, mover.speed - ahead.speed);
  const needed = RIVAL_FOLLOW.gap + closing ** 2 / (2 * RIVAL_FOLLOW.decel) + RIVAL_FOLLOW.reactionTime * closing;
  if (gap >= needed) return wanted;
  return Math.min(wanted, gap < RIVAL_FOLLOW.gap ? ahead.speed - RIVAL_FOLLOW.dropBack : ahead.speed);
}

/** Whether the mover can go over to `x` without cutting anybody off or running into them. */
export function laneChangeClear(list: Obstacles, mover: LaneMover, x: number, exclude?: Excluded): boolean {
  for (const other of list) {
    if (other === exclude || !inLine(other, mover, x, SIDE_MARGIN.changing)) continue;
    const gap = Math.abs(other.z - mover.z) - (other.build.length + mover.build.length) / 2;
    if (gap < LANE_CHANGE_ROOM.level) return false;
    const closing = other.z < mover.z ? mover.speed - other.speed : other.speed - mover.speed;
    if (gap < LANE_CHANGE_ROOM.gap + LANE_CHANGE_ROOM.closingTime * Math.max(0, closing)) return false;
  }
  return true;
}

/** Metres of free road ahead at `x`, 120 at most; negative when a car is in the way right now. */
export function laneGapAhead(list: Obstacles, mover: LaneMover, x: number, exclude?: Excluded): number {
  let free: number = FREE_ROAD.max;
  for (const other of list) {
    if (other === exclude || other.z >= mover.z + FREE_ROAD.behind) continue;
    if (inLine(other, mover, x, SIDE_MARGIN.following)) free = Math.min(free, gapTo(other, mover));
  }
  return free;
}

function pushApartOnce(list: Obstacles, mover: LaneMover, previousX: number, exclude?: Excluded): boolean {
  let overlapped = false;
  for (const other of list) {
    const reachX = (other.build.width + mover.build.width) / 2 + OVERLAP.sideSkin;
    const reachZ = (other.build.length + mover.build.length) / 2 + OVERLAP.endSkin;
    if (other === exclude || Math.abs(other.x - mover.x) >= reachX || Math.abs(other.z - mover.z) >= reachZ) continue;
    overlapped = true;
    if (Math.abs(other.x - previousX) >= reachX) {
      mover.x = previousX;
    } else if (mover.z > other.z) {
      mover.z = other.z + reachZ;
      mover.speed = Math.max(0, Math.min(mover.speed, other.speed));
    } else {
      mover.z = other.z - reachZ;
      mover.speed = Math.max(mover.speed, other.speed);
    }
  }
  return overlapped;
}

/**
 * Moves the mover out of every car that it overlaps: by undoing its sideways move where that is enough, else along
 * the road. Answers whether there was an overlap.
 */
export function resolveOverlaps(list: Obstacles, mover: LaneMover, previousX: number, exclude?: Excluded): boolean {
  let passes = 0;
  while (passes < OVERLAP.passes && pushApartOnce(list, mover, previousX, exclude)) passes++;
  return passes > 0;
}
