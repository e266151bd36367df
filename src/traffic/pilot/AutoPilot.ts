/**
 * The driver of the run behind the menu. It never brakes: it picks the lane that stays free the longest, leaves its
 * own late, and brushes past what it overtakes, because that is what looks good.
 */
import { clamp } from '@/base/maths';
import { drawWithin, type Random, seededRandom } from '@/base/seededGenerators';
import { fullSteerSpeed } from '@/player/carPower';
import type { PlayerCar } from '@/player/PlayerCar';
import { LANE_COUNT, LANE_WIDTH, laneX, ROAD_HALF_WIDTH } from '@/track/tuning';
import { laneOf } from '@/traffic/lanes/laneRules';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import {
  blockedIn,
  collect,
  escapeRoom,
  FORECAST,
  Forecast,
  findWall,
  firstHit,
  type Obstacle,
  overlaps,
  type Spring,
  springPull,
} from './pilotForecast';

/** Times in seconds. */
const AUTOPILOT_TUNING = {
  baseCruise: 40,
  /** How long a lane change may be put off; the first that works is taken. */
  delays: [0, 0.12, 0.24, 0.36, 0.5, 0.65, 0.8, 1, 1.25],
  delayEndsBeforeHit: 0.45,
  planSpring: { omega: 3.9, zeta: 0.84 },
  laneReachM: 7.6,
  /** Another lane must put the contact off by `gain`, or `gainTrapped`, and to no sooner than `soonestHit`. */
  gain: 0.45,
  gainTrapped: 0.12,
  soonestHit: 0.9,
  trappedBelow: 0.6,
  /** A choice is reconsidered early for a contact this near, or when trapped with this little of it left. */
  urgentHit: 0.75,
  trappedCommit: 0.4,
  /** With no way out and a contact this near, the nitro is cut for `squeezeLasts`. */
  squeezeHit: 0.95,
  squeezeLasts: 1.2,
} as const;

const SCORE = { room: 0.6, perExtraLane: 0.6, perDelay: 0.4 } as const;
/** A whim for some lanes, so that no two runs weave alike. */
const BIAS = { every: [4, 9], range: [-0.25, 0.25], outerLane: 0.12 } as const;
const LATE_SWITCH = { leastWait: 0.05, slack: 0.1 } as const;
/** Drawn anew for every lane change. */
const MANNER = { commit: [0.6, 0.95], switchAt: [0.9, 1.5], omega: [3.9, 4.7], zeta: [0.72, 0.84] } as const;
const CLOSE_PASS = {
  settledM: 0.9,
  settledCommit: 0.3,
  entry: [0.25, 1.15],
  asideM: [2.6, 4.8],
  chance: 0.8,
  gapM: [0.3, 0.6],
  /** The way must be free by this much across the road, and for this long after the pass. */
  freeM: 0.3,
  freeAfter: 0.3,
  endsAfter: 0.15,
  mostOffCentreM: 1.3,
  edgeM: 0.15,
} as const;
const STEERING = { most: 0.7, planShare: 0.85, lineGain: 2.6, gain: 14, mostRate: 2.6, ease: 18 } as const;
/** On tyres of another grip, the first moments of nitro allow little steering. */
const LOOSE_TYRES = { most: 0.28, lasts: 1.1 } as const;
const NITRO = { firstPause: [10, 20], every: [12, 24], pause: [0.5, 1.1], laneFree: 2.2, straight: 0.2 } as const;
const NITRO_LONG_ON = 9;

export class AutoPilot implements Spring {
  /** For the game to read: the speed to hand to the car, and the front car of a row that closes the road. */
  cruise: number = AUTOPILOT_TUNING.baseCruise;
  wall: TrafficVehicle | null = null;
  readonly out = { steer: 0, brake: false, boost: true, throttle: true, direct: true };

  readonly rng: Random;
  readonly forecast = new Forecast();
  time = 0;

  /** The lane that it drives toward, the seconds until it may choose again, and how late it leaves a lane. */
  lane = 1;
  commitT = 0;
  switchAt = 1.4;
  readonly laneBias = new Float64Array(LANE_COUNT);
  biasT = 0;

  /** The smooth line that the car follows: its place, its velocity, its last target and the spring that pulls it. */
  xr = 0;
  vr = 0;
  xtLast = 0;
  omega = 4;
  zeta = 0.78;
  steer = 0;
  steerV = 0;

  /** The close pass: the car, the gap wanted in metres, and when it is over. */
  finaCar: TrafficVehicle | null = null;
  finaGap = 0.5;
  finaUntil = 0;

  nitro = true;
  /** Seconds since the nitro came on, until its next pause, left of the pause, and left of a squeeze. */
  nitroT = NITRO_LONG_ON;
  breathT: number;
  breathLeft = 0;
  squeezeT = 0;

  constructor(seed = 1) {
    this.rng = seededRandom(seed >>> 0 || 1);
    this.breathT = drawWithin(this.rng, NITRO.firstPause);
  }
}

export function resetPilot(pilot: AutoPilot, x: number): void {
  pilot.xr = pilot.xtLast = x;
  pilot.vr = pilot.steer = pilot.steerV = pilot.commitT = pilot.breathLeft = 0;
  pilot.lane = laneOf(x);
  pilot.finaCar = pilot.wall = null;
  pilot.nitro = true;
  pilot.nitroT = NITRO_LONG_ON;
  pilot.cruise = AUTOPILOT_TUNING.baseCruise;
}

/** One step. The answer is the pilot's own record. */
export function drivePilot(pilot: AutoPilot, dt: number, car: PlayerCar, cars: readonly TrafficVehicle[]) {
  if (dt <= 0) return pilot.out;
  pilot.time += dt;
  lookAhead(pilot, car, cars);
  redrawBias(pilot, dt);
  pilot.commitT -= dt;
  pilot.squeezeT = chooseLane(pilot) ? pilot.squeezeT - dt : AUTOPILOT_TUNING.squeezeLasts;
  followLine(pilot, dt, lateralTarget(pilot, cars));
  turnWheel(pilot, dt, car);
  paceNitro(pilot, dt);

  const { time, out } = pilot;
  pilot.cruise = AUTOPILOT_TUNING.baseCruise + 1.2 * Math.sin(0.37 * time) + 0.7 * Math.sin(0.91 * time + 1.3);
  out.steer = pilot.steer;
  out.boost = pilot.nitro;
  return out;
}

function lookAhead(pilot: AutoPilot, car: PlayerCar, cars: readonly TrafficVehicle[]): void {
  const { forecast } = pilot;
  collect(forecast, car, cars);
  forecast.velocity = pilot.vr;
  forecast.heldTarget = pilot.xtLast;
  forecast.vMax = STEERING.planShare * STEERING.most * fullSteerSpeed(car.perf, car.speed);
  pilot.wall = findWall(forecast, pilot.lane);
}

function redrawBias(pilot: AutoPilot, dt: number): void {
  pilot.biasT -= dt;
  if (pilot.biasT > 0) return;
  pilot.biasT = drawWithin(pilot.rng, BIAS.every);
  for (let lane = 0; lane < LANE_COUNT; lane++) {
    const outer = lane === 0 || lane === LANE_COUNT - 1;
    pilot.laneBias[lane] = drawWithin(pilot.rng, BIAS.range) - (outer ? BIAS.outerLane : 0);
  }
}

/** The best way out of this step. */
const option = { lane: 0, delay: 0, hit: 0, score: 0 };

/** Answers false when a contact is near and no lane avoids it. */
function chooseLane(pilot: AutoPilot): boolean {
  const { forecast, commitT } = pilot;
  const tuning = AUTOPILOT_TUNING;
  const hit = firstHit(forecast, pilot.xtLast, 0, pilot);
  if (hit >= FORECAST.horizon) return true;
  const trapped = escapeRoom(forecast, pilot.lane, hit) < tuning.trappedBelow;
  if (commitT > 0 && hit >= tuning.urgentHit && !(trapped && commitT < tuning.trappedCommit)) return true;

  const needed = Math.max(tuning.soonestHit, hit + (trapped ? tuning.gainTrapped : tuning.gain));
  option.score = Number.NEGATIVE_INFINITY;
  for (let lane = 0; lane < LANE_COUNT; lane++) if (lane !== pilot.lane) weighLane(pilot, lane, hit, needed);
  if (option.score === Number.NEGATIVE_INFINITY) return hit >= tuning.squeezeHit;
  if (option.delay === 0 && !canWait(pilot, hit)) commit(pilot, option.lane);
  return true;
}

function weighLane({ forecast, laneBias }: AutoPilot, lane: number, hit: number, needed: number): void {
  const { delays, delayEndsBeforeHit, laneReachM, planSpring } = AUTOPILOT_TUNING;
  const awayM = Math.abs(laneX(lane) - forecast.x);
  if (awayM > laneReachM) return;
  for (const delay of delays) {
    if (delay > 0 && delay > hit - delayEndsBeforeHit) return;
    const hitThere = firstHit(forecast, laneX(lane), delay, planSpring);
    if (hitThere < needed) continue;
    const room = hitThere > FORECAST.horizon ? FORECAST.horizon : escapeRoom(forecast, lane, hitThere);
    const effort = SCORE.perExtraLane * Math.max(0, awayM / LANE_WIDTH - 1) + SCORE.perDelay * delay;
    const score = Math.min(hitThere, FORECAST.horizon) + SCORE.room * room + laneBias[lane] - effort;
    if (score <= option.score) return;
    option.lane = lane;
    option.delay = delay;
    option.hit = hitThere;
    option.score = score;
    return;
  }
}

/** Whether the chosen lane will be as good at the last moment as it is now. */
function canWait({ forecast, switchAt }: AutoPilot, hit: number): boolean {
  const wait = hit - switchAt;
  if (wait <= LATE_SWITCH.leastWait) return false;
  const later = firstHit(forecast, laneX(option.lane), wait + LATE_SWITCH.slack, AUTOPILOT_TUNING.planSpring);
  return later >= Math.min(option.hit, FORECAST.horizon) - LATE_SWITCH.slack;
}

function commit(pilot: AutoPilot, lane: number): void {
  const { rng } = pilot;
  pilot.lane = lane;
  pilot.commitT = drawWithin(rng, MANNER.commit);
  pilot.switchAt = drawWithin(rng, MANNER.switchAt);
  pilot.omega = drawWithin(rng, MANNER.omega);
  pilot.zeta = drawWithin(rng, MANNER.zeta);
  pilot.finaCar = null;
}

function lateralTarget(pilot: AutoPilot, cars: readonly TrafficVehicle[]): number {
  const { forecast } = pilot;
  const centre = laneX(pilot.lane);
  const over = pilot.time > pilot.finaUntil;
  if (pilot.finaCar && (over || !cars.includes(pilot.finaCar))) pilot.finaCar = null;
  const settled = Math.abs(forecast.x - centre) < CLOSE_PASS.settledM && pilot.commitT < CLOSE_PASS.settledCommit;
  if (over && settled) pickFina(pilot, centre);
  if (!pilot.finaCar) return centre;

  const offset = passingLine(forecast, pilot.finaCar, centre, pilot.finaGap) - centre;
  if (offset * (pilot.finaCar.x - centre) <= 0) return centre;
  const edge = ROAD_HALF_WIDTH - forecast.halfWidth - CLOSE_PASS.edgeM;
  return clamp(centre + clamp(offset, -CLOSE_PASS.mostOffCentreM, CLOSE_PASS.mostOffCentreM), -edge, edge);
}

function passingLine({ halfWidth }: Forecast, car: TrafficVehicle, centre: number, gapM: number): number {
  return car.x - (car.x > centre ? 1 : -1) * (car.build.width / 2 + halfWidth + gapM);
}

function isWithin(value: number, range: readonly [number, number]): boolean {
  return value >= range[0] && value <= range[1];
}

/** The slow car in a neighbouring lane that is met next. */
function nextToBrush({ obstacles, count }: Forecast, centre: number): Obstacle | null {
  let next: Obstacle | null = null;
  for (let i = 0; i < count; i++) {
    const { car, slow, entry } = obstacles[i];
    const fits =
      car && slow && isWithin(entry, CLOSE_PASS.entry) && isWithin(Math.abs(car.x - centre), CLOSE_PASS.asideM);
    if (fits && (!next || entry < next.entry)) next = obstacles[i];
  }
  return next;
}

function pickFina(pilot: AutoPilot, centre: number): void {
  const { forecast, rng, time } = pilot;
  const brushed = nextToBrush(forecast, centre);
  if (!brushed?.car) return;
  if (rng() > CLOSE_PASS.chance) {
    pilot.finaUntil = time + brushed.exit;
    return;
  }
  const gapM = drawWithin(rng, CLOSE_PASS.gapM);
  const line = passingLine(forecast, brushed.car, centre, gapM);
  const half = forecast.halfWidth + CLOSE_PASS.freeM;
  for (let i = 0; i < forecast.count; i++) {
    const other = forecast.obstacles[i];
    if (other === brushed || other.entry >= brushed.exit + CLOSE_PASS.freeAfter) continue;
    if (overlaps(other, Math.min(line, centre) - half, Math.max(line, centre) + half)) return;
  }
  pilot.finaCar = brushed.car;
  pilot.finaGap = gapM;
  pilot.finaUntil = time + brushed.exit + CLOSE_PASS.endsAfter;
}

function followLine(pilot: AutoPilot, dt: number, target: number): void {
  const { vMax } = pilot.forecast;
  pilot.xtLast = target;
  pilot.vr = clamp(pilot.vr + springPull(pilot, target - pilot.xr, pilot.vr) * dt, -vMax, vMax);
  pilot.xr += pilot.vr * dt;
}

function turnWheel(pilot: AutoPilot, dt: number, car: PlayerCar): void {
  const most = car.perf.grip !== 1 && pilot.nitroT < LOOSE_TYRES.lasts ? LOOSE_TYRES.most : STEERING.most;
  const sideways = pilot.vr + STEERING.lineGain * (pilot.xr - car.x) - car.road.curveDrift;
  const wanted = clamp(sideways / fullSteerSpeed(car.perf, car.speed), -most, most);
  const rate = clamp(STEERING.gain * (wanted - pilot.steer), -STEERING.mostRate, STEERING.mostRate);
  pilot.steerV += (rate - pilot.steerV) * Math.min(1, STEERING.ease * dt);
  pilot.steer = clamp(pilot.steer + pilot.steerV * dt, -most, most);
}

/** The nitro rests now and then, so that its flame is seen to light again. */
function paceNitro(pilot: AutoPilot, dt: number): void {
  pilot.breathT -= dt;
  if (pilot.breathT <= 0 && pilot.breathLeft <= 0) {
    pilot.breathT = drawWithin(pilot.rng, NITRO.every);
    if (blockedIn(pilot.forecast, pilot.lane) > NITRO.laneFree) pilot.breathLeft = drawWithin(pilot.rng, NITRO.pause);
  }
  pilot.breathLeft -= dt;
  if (pilot.breathLeft > 0 || pilot.squeezeT > 0) {
    pilot.nitro = false;
  } else if (!pilot.nitro && Math.abs(pilot.steer) < NITRO.straight) {
    pilot.nitro = true;
    pilot.nitroT = 0;
  }
  pilot.nitroT += dt;
}
