/** One police car in pursuit: the role that it holds around the player, and when it takes the next one. */
import { randRange } from '@/base/maths';
import type { Side } from '@/track/routeModel';
import { LANE_COUNT } from '@/track/tuning';
import { laneOf } from '@/traffic/lanes/laneRules';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { POLICE_FORMATION, type PoliceRole, pickRole } from './policeFormation';

/** What the police need of the player's car. A contact writes `x` and `speed`. */
export interface PursuedPlayer {
  x: number;
  speed: number;
  readonly width: number;
  readonly length: number;
  readonly boosting: boolean;
  readonly crashed: boolean;
}

const ROLE_TIMING = { firstLead: 2.5, firstBackup: 3, afterBoostMin: 3, afterBoostMax: 5, forcedWithin: 1 } as const;
/** A unit this near, and this far to one side, stays on that side. */
const KEEP_SIDE = { along: 12, across: 1 } as const;
/** Further ahead of the player than this, a unit leads; nearer, it chases. */
export const LEADING_Z = -3;

export class PursuitUnit {
  phase: PoliceRole = 'tail';
  /** Seconds left in the role. */
  phaseTimer: number;
  /** The side of the player that the adjacent roles take. */
  side: Side = 1;
  /** Seconds spent out of sight without a break. */
  farTimer = 0;
  /** Seconds since it joined. */
  age = 0;
  /** Its own nitro, 0 to 1, which it burns while the player does. */
  burst = 1;
  bursting = false;
  /** The player was boosting last tick. */
  boostWas = false;
  /** Where the last lane plan wanted it. */
  planX: number;

  constructor(
    readonly car: TrafficVehicle,
    /** The unit joined a pursuit that another one leads. */
    readonly backup: boolean,
  ) {
    this.phaseTimer = backup ? ROLE_TIMING.firstBackup : ROLE_TIMING.firstLead;
    this.planX = car.x;
  }
}

function pickSide(car: TrafficVehicle, playerX: number): Side {
  const playerLane = laneOf(playerX);
  if (playerLane === 0) return 1;
  if (playerLane === LANE_COUNT - 1) return -1;
  if (Math.abs(car.z) < KEEP_SIDE.along && Math.abs(car.x - playerX) > KEEP_SIDE.across)
    return car.x > playerX ? 1 : -1;
  return Math.random() < 0.5 ? -1 : 1;
}

function nextPhase(unit: PursuitUnit, player: PursuedPlayer): void {
  const forced = unit.phaseTimer > -ROLE_TIMING.forcedWithin ? POLICE_FORMATION[unit.phase].then : undefined;
  unit.phase = forced ?? pickRole(Math.random(), unit.backup);
  const { time, adjacent } = POLICE_FORMATION[unit.phase];
  unit.phaseTimer = randRange(time[0], time[1]);
  if (adjacent) unit.side = pickSide(unit.car, player.x);
}

/** Counts the role down. When the player fires the nitro, a chasing unit gives up its role and just hangs on. */
export function updateRole(unit: PursuitUnit, player: PursuedPlayer, dt: number): void {
  unit.age += dt;
  unit.phaseTimer -= dt;
  const boostBegan = player.boosting && !unit.boostWas;
  unit.boostWas = player.boosting;
  if (boostBegan && unit.car.z > LEADING_Z && unit.phase !== 'tail' && unit.phase !== 'diag') {
    unit.phase = unit.backup ? 'diag' : 'tail';
    unit.phaseTimer = randRange(ROLE_TIMING.afterBoostMin, ROLE_TIMING.afterBoostMax);
  }
  if (unit.phaseTimer <= 0) nextPhase(unit, player);
}
