/** What a rival does about the car right in front of it, whatever its plan says. */
import { laneX } from '@/track/tuning';
import { carAheadInLane, gapTo, type LaneMover } from '@/traffic/lanes/laneRules';
import { type RaceObstacle, type Racer, RacerObstacle } from './racerRecord';

/** The gap that a rival keeps, in metres and for each m/s of its speed. */
const KEEP = {
  player: { base: 3.5, perSpeed: 0 },
  racer: { base: 4, perSpeed: 0.1 },
  traffic: { base: 2.5, perSpeed: 0.06 },
} as const;
const NEED = { emergency: 24, ease: 3, closingIn: 0.5, level: -1 } as const;
const LOOK = { changingS: 0.8, usualS: 1.2, startS: 15, extraM: 1, offCentreM: 0.3 } as const;
const BRAKE = { fromNeed: 1.5, share: 1.2, most: 24, under: 0.5, dropBack: 1.5 } as const;
const TAIL = { across: 2.2, perMetre: 0.5 } as const;

/** What the speed may be, and how hard the rival brakes for it; 0 when it only lets the car roll. */
export interface SpeedLimit {
  speed: number;
  rate: number;
}

export interface RoadAhead {
  readonly probe: LaneMover;
  /** With the player among them. */
  readonly all: readonly RaceObstacle[];
  readonly player: RaceObstacle;
  readonly following: boolean;
  readonly t: number;
}

function gapKept(car: RaceObstacle, { player, probe }: RoadAhead): number {
  const { base, perSpeed } = car === player ? KEEP.player : car instanceof RacerObstacle ? KEEP.racer : KEEP.traffic;
  return base + perSpeed * probe.speed;
}

function brakingNeed(car: RaceObstacle, view: RoadAhead): number {
  const closing = view.probe.speed - car.speed;
  const room = gapTo(car, view.probe) - gapKept(car, view);
  if (room > 0) return closing > 0 ? closing ** 2 / (2 * room) : 0;
  if (closing > NEED.closingIn) return NEED.emergency;
  return closing > NEED.level ? NEED.ease : 0;
}

/** Null when the car in that line is too far away to matter. */
function blockerAt(racer: Racer, view: RoadAhead, x: number): RaceObstacle | null {
  const car = carAheadInLane(view.all, view.probe, x, racer.obs);
  if (!car || (car === view.player && view.following)) return car;
  const isChanging = racer.goal !== racer.lane || Math.abs(racer.x - laneX(racer.lane)) > LOOK.offCentreM;
  const horizon = isChanging && view.t > LOOK.startS ? LOOK.changingS : LOOK.usualS;
  const closing = Math.max(0, view.probe.speed - car.speed);
  return gapTo(car, view.probe) - gapKept(car, view) < closing * horizon + LOOK.extraM ? car : null;
}

/** Lowers `limit` to what the cars ahead allow. */
export function brakeForCars(racer: Racer, view: RoadAhead, limit: SpeedLimit): void {
  const { player, probe, following } = view;
  const centre = laneX(racer.lane);
  const here = blockerAt(racer, view, racer.x);
  const there = Math.abs(racer.x - centre) > LOOK.offCentreM ? blockerAt(racer, view, centre) : null;
  const needHere = here ? brakingNeed(here, view) : 0;
  const needThere = there ? brakingNeed(there, view) : 0;
  const blocker = needThere > needHere ? there : here;
  const need = Math.max(needHere, needThere);
  if (following && Math.abs(player.x - racer.x) < TAIL.across) {
    const atTail = player.speed + (gapTo(player, probe) - racer.folgaJog) * TAIL.perMetre;
    limit.speed = Math.min(limit.speed, atTail);
  }
  if (!blocker || need <= BRAKE.fromNeed || blocker.speed >= limit.speed + BRAKE.under) return;
  limit.speed = Math.min(limit.speed, blocker.speed - (need === NEED.ease ? BRAKE.dropBack : 0));
  limit.rate = Math.max(limit.rate, Math.min(BRAKE.most, need * BRAKE.share));
}
