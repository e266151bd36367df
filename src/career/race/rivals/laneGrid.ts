/**
 * Where the road will be free: four lanes by fifteen moments of the next four seconds, for one way of driving. A rival
 * that follows free cells touches nobody, for as long as the others keep their speed.
 */
import { LANE_COUNT, laneX } from '@/track/tuning';
import type { LaneMover } from '@/traffic/lanes/laneRules';
import type { RaceObstacle } from './racerRecord';

export const GRID = { steps: 15, stepS: 0.3 } as const;
const HORIZON = GRID.steps - 1;
const COAST = 1.2;

/** Room in metres: at the sides; ahead, and more by its speed; behind, and more for each m/s that the other gains. */
const ROOM = { side: 0.35, ahead: 1.5, perSpeed: 0.03, behind: 1, perClosing: 0.35, leaving: 0.6 } as const;
const SAFE_AT_END = { base: 2.5, perSpeed: 0.06 } as const;

/** A way of driving: towards this speed, with this braking where that is lower than the present one. */
export interface SpeedOption {
  speed: number;
  rate: number;
}

/** What is looked at, as it stands now. */
export interface GridView {
  readonly probe: LaneMover;
  readonly cars: readonly RaceObstacle[];
  readonly self: RaceObstacle;
  readonly player: RaceObstacle;
  /** The rival keeps behind the player on purpose, so the player's tail is no obstacle in its own lane. */
  readonly following: boolean;
  readonly accel: number;
  /** Its own lane. */
  readonly lane: number;
}

export class LaneGrid {
  /** By lane and step. */
  readonly blocked = new Uint8Array(LANE_COUNT * GRID.steps);
  /** The way out of its own lane is closed: it would clip a car while it still leaves. */
  leavingBlocked = false;
  /** For each lane, the braking that is needed where the view ends. */
  readonly need = new Float64Array(LANE_COUNT);

  /** Metres driven at the borders between the steps, and the speed there. */
  private readonly driven = new Float64Array(GRID.steps + 1);
  private readonly speeds = new Float64Array(GRID.steps + 1);

  isFree(lane: number, step: number): boolean {
    return this.blocked[lane * GRID.steps + step] === 0;
  }

  fill(view: GridView, option: SpeedOption): void {
    this.blocked.fill(0);
    this.need.fill(0);
    this.leavingBlocked = false;
    this.drive(view, option);
    for (let i = 0; i < view.cars.length; i++) if (view.cars[i] !== view.self) this.mark(view, view.cars[i], false);
    this.mark(view, view.player, view.following);
  }

  /** A step stands for the time around its moment, so that between two steps nobody slips through. */
  private drive({ probe, accel }: GridView, { speed, rate }: SpeedOption): void {
    let v = probe.speed;
    let metres = 0;
    this.driven[0] = 0;
    this.speeds[0] = v;
    for (let border = 1; border <= GRID.steps; border++) {
      const dt = border === 1 || border === GRID.steps ? GRID.stepS / 2 : GRID.stepS;
      const change = (v < speed ? accel : Math.max(COAST, rate)) * dt;
      const next = v < speed ? Math.min(speed, v + change) : Math.max(speed, v - change);
      metres += ((v + next) / 2) * dt;
      v = next;
      this.driven[border] = metres;
      this.speeds[border] = v;
    }
  }

  private mark(view: GridView, car: RaceObstacle, behindOnPurpose: boolean): void {
    const { probe, lane: own } = view;
    const { laneChange } = car;
    const headsFor = laneChange ? laneChange.from + laneChange.dir : -1;
    const reachX = (car.build.width + probe.build.width) / 2 + ROOM.side;
    for (let lane = 0; lane < LANE_COUNT; lane++) {
      if (lane !== headsFor && Math.abs(car.x - laneX(lane)) >= reachX) continue;
      const isOwn = lane === own;
      // Whoever comes up behind in the same lane has to mind for himself.
      if (isOwn && (behindOnPurpose || car.z > probe.z)) continue;
      this.markLane(view, car, lane);
    }
  }

  private markLane({ probe, lane: own }: GridView, car: RaceObstacle, lane: number): void {
    const lengths = (car.build.length + probe.build.length) / 2;
    const ahead = probe.z - car.z;
    const at = lane * GRID.steps;
    for (let step = 0; step < GRID.steps; step++) {
      const from = this.offset(ahead, car.speed, step);
      const to = this.offset(ahead, car.speed, step + 1);
      const v = this.speeds[step + 1];
      const front = lengths + ROOM.ahead + ROOM.perSpeed * v;
      const back = lengths + ROOM.behind + ROOM.perClosing * Math.max(0, car.speed - v);
      if (Math.min(from, to) < front && Math.max(from, to) > -back) this.blocked[at + step] = 1;
      const clips = Math.min(from, to) < lengths + ROOM.leaving && Math.max(from, to) > -lengths;
      if (lane === own && step <= 1 && clips) this.leavingBlocked = true;
    }
    const end = this.offset(ahead, car.speed, GRID.steps);
    if (end > 0) this.need[lane] = Math.max(this.need[lane], this.brakingAtEnd(end - lengths, car.speed));
  }

  /** How far ahead the car will be at a border between two steps. */
  private offset(ahead: number, speed: number, border: number): number {
    const seconds = border === 0 ? 0 : border === GRID.steps ? HORIZON * GRID.stepS : (border - 0.5) * GRID.stepS;
    return ahead + speed * seconds - this.driven[border];
  }

  private brakingAtEnd(gap: number, speed: number): number {
    const v = this.speeds[GRID.steps];
    const closing = v - speed;
    const room = gap - SAFE_AT_END.base - SAFE_AT_END.perSpeed * v;
    if (closing <= 0) return 0;
    return room <= 0 ? Number.POSITIVE_INFINITY : closing ** 2 / (2 * room);
  }
}
