/**
 * A bot of a free-roam room. It has no model and no physics: it drives a copy of the room's schedule by the numbers,
 * a little ahead of the nearest human and with a human's mistakes, and its state is sent like a player's.
 */
import { approach, clamp, lerp, randPick, randRange } from '@/base/maths';
import { distanceRamp, laneX, NEAR_MISS_TUNING, NITRO_TUNING, PLAYER_CAR_TUNING } from '@/track/tuning';
import { SYNC_SPEED, SyncTraffic } from '@/traffic/schedule/SyncTraffic';
import { type BotCar, type BotRoad, contactReach, decide, halfLengths, halfWidths, lookAround } from './botChoices';

/** Another car of the room. */
export interface BotHuman {
  /** How far along the road it is, in metres. */
  readonly d: number;
  /** Its speed in m/s. */
  readonly v: number;
}

const LANE_XS: readonly number[] = [0, 1, 2, 3].map(laneX);
const START = { minSpeed: 20, usualSpeed: 30, ghostSeconds: 3, paceMax: 1.07 } as const;
/** In metres ahead of the nearest human. */
const LEAD = { wanted: 60, alone: 99, easeOff: 0.5, mostSlower: 14, hurryBelow: -10, hurry: 1.08 } as const;
const CATCH_UP = { behind: 110, after: 1.5, lost: 600, backMin: 45, backMax: 65, clear: 30, minSpeed: 35 } as const;
const RESPAWN = { after: 3, far: 250, backMin: 40, backMax: 70, clear: 25, clearAcross: 2.4 } as const;
const CRASH = { speedKeep: 0.45, slowing: 1.8, behindShare: 0.3, lengthShare: 0.93 } as const;
const THINK = { min: 0.2, max: 0.4 } as const;
const STEER = { sway: 0.15, swayRate: 0.8, gain: 5, fullAtSpeed: 55, least: 0.5, most: 1.15, lookAhead: 40 } as const;
const BRAKE = { margin: 0.1, decel: 25, reaction: 0.15, gap: 2.5, slower: 1 } as const;
const POWER = { boostShare: 0.8, base: 0.55, gain: 0.9, least: 0.3, most: 1.45, regain: 0.025 } as const;
const PASS = { countsWithin: 3, remembered: 60 } as const;

export class RaceBot {
  /** Metres to the right of the road's middle. */
  x: number;
  /** The speed in m/s. */
  v: number;
  /** Whether the bot still runs. */
  st: 'run' | 'crash' = 'run';
  boosting = false;
  boost: number = NITRO_TUNING.start;
  /** Its own copy of the room's schedule, and the cars of it that are near in this step. */
  readonly sch: SyncTraffic;
  readonly cars: BotCar[] = [];
  /** The limits of forks and mountain passes, in rooms that have them. */
  road: BotRoad | null = null;

  /** The line that it heads for; `split` when that is between two lanes. */
  tx: number;
  split = false;
  /** Seconds until its next decision, and since it last chose another line. */
  think = 0;
  sinceChange = 0;
  braking = false;
  brakeV = SYNC_SPEED;
  /** Seconds left of not looking at the road. */
  lapse = 0;
  crashT = 0;
  /** Seconds left of passing through traffic. */
  ghost: number = START.ghostSeconds;
  /** No two bots cruise or sway alike. */
  readonly pace = randRange(1, START.paceMax);
  wobble = randRange(0, 2 * Math.PI);
  /** The ids of the cars that it has overtaken lately. */
  readonly passed = new Set<number>();
  /** The metres that it lacks of its lead, and the seconds that it has been far behind. */
  err = 0;
  lagT = 0;

  constructor(
    seed: number,
    /** Road distance. */
    public d: number,
    x: number,
    v: number,
    slow: boolean,
  ) {
    this.sch = new SyncTraffic(seed, slow);
    this.x = this.tx = LANE_XS.reduce((best, lane) => (Math.abs(lane - x) < Math.abs(best - x) ? lane : best));
    this.v = Math.max(START.minSpeed, v || START.usualSpeed);
  }

  /** What the room is told. */
  get state() {
    return { d: this.d, x: this.x, v: this.st === 'crash' ? 0 : this.v, b: this.boosting, st: this.st };
  }
}

function nearestByD(humans: readonly BotHuman[], d: number): BotHuman | null {
  let nearest: BotHuman | null = null;
  for (const human of humans) if (!nearest || Math.abs(human.d - d) < Math.abs(nearest.d - d)) nearest = human;
  return nearest;
}

function clearLanes(bot: RaceBot, clock: number, along: number): number[] {
  const cars = lookAround(bot, clock);
  return LANE_XS.filter(
    (x) => !cars.some((car) => Math.abs(car.x - x) < RESPAWN.clearAcross && Math.abs(car.p - bot.d) < along),
  );
}

function putBack(bot: RaceBot, x: number, speed: number): void {
  bot.x = bot.tx = x;
  bot.v = speed;
  bot.st = 'run';
  bot.split = bot.braking = bot.boosting = false;
  bot.lapse = bot.lagT = 0;
  bot.ghost = START.ghostSeconds;
}

function respawn(bot: RaceBot, clock: number, near: BotHuman | null): void {
  if (near && Math.abs(near.d - bot.d) > RESPAWN.far)
    bot.d = Math.max(0, near.d - randRange(RESPAWN.backMin, RESPAWN.backMax));
  const clear = clearLanes(bot, clock, RESPAWN.clear);
  putBack(bot, randPick(clear.length > 0 ? clear : LANE_XS), START.usualSpeed);
}

function catchUp(bot: RaceBot, clock: number, near: BotHuman): void {
  bot.d = Math.max(0, near.d - randRange(CATCH_UP.backMin, CATCH_UP.backMax));
  const clear = clearLanes(bot, clock, CATCH_UP.clear);
  putBack(bot, clear.length > 0 ? randPick(clear) : bot.tx, Math.max(CATCH_UP.minSpeed, near.v));
}

function hasLostTouch(bot: RaceBot, near: BotHuman, dt: number): boolean {
  const lead = bot.d - near.d;
  bot.lagT = lead < -CATCH_UP.behind ? bot.lagT + dt : 0;
  return bot.lagT > CATCH_UP.after || Math.abs(lead) > CATCH_UP.lost;
}

/** The speed that a player's car keeps by itself, this far into a run. */
export function plainCruise(d: number): number {
  return lerp(PLAYER_CAR_TUNING.cruiseStart, PLAYER_CAR_TUNING.cruiseEnd, distanceRamp(d));
}

function cruiseSpeed({ d, pace, err }: RaceBot, near: BotHuman | null): number {
  const cruise = plainCruise(d) * pace;
  if (!near) return cruise;
  if (err < 0) return Math.max(SYNC_SPEED, Math.min(cruise, near.v + Math.max(LEAD.easeOff * err, -LEAD.mostSlower)));
  return d - near.d < LEAD.hurryBelow ? cruise * LEAD.hurry : cruise;
}

function steer(bot: RaceBot, dt: number): void {
  const previousX = bot.x;
  bot.wobble += STEER.swayRate * dt;
  const aim = bot.tx + (bot.split ? 0 : STEER.sway * Math.sin(bot.wobble));
  const most = PLAYER_CAR_TUNING.lateralSpeed * clamp(STEER.least + bot.v / STEER.fullAtSpeed, STEER.least, STEER.most);
  bot.x += clamp(STEER.gain * (aim - bot.x), -most, most) * dt;
  if (!bot.road) return;
  bot.x = bot.road.lim(bot.d, bot.x, previousX);
  bot.tx = bot.road.lim(bot.d + STEER.lookAhead, bot.tx, bot.x);
}

/** The reflex between two decisions. */
function brakeForCarAhead(bot: RaceBot): void {
  for (const car of bot.cars) {
    const closing = bot.v - car.v;
    const ahead = car.p - bot.d;
    const across = Math.min(Math.abs(car.x - bot.x), Math.abs(car.x - bot.tx));
    if (ahead <= 0 || closing <= 0 || across > contactReach(car) + BRAKE.margin) continue;
    if (ahead - halfLengths(car) >= closing ** 2 / (2 * BRAKE.decel) + BRAKE.reaction * closing + BRAKE.gap) continue;
    bot.braking = true;
    bot.brakeV = car.v;
    return;
  }
}

function moveOn(bot: RaceBot, cruise: number, dt: number): void {
  const { boostExtra, boostAccel, accel, brakeDecel, coastDecel } = PLAYER_CAR_TUNING;
  bot.boosting &&= bot.boost > 0 && !bot.braking;
  const free = bot.boosting ? cruise + POWER.boostShare * boostExtra : cruise;
  const target = bot.braking ? Math.min(free, bot.brakeV - BRAKE.slower) : free;
  const pull = bot.boosting
    ? boostAccel
    : accel * clamp(POWER.base + POWER.gain * (1 - bot.v / target), POWER.least, POWER.most);
  const drag = bot.braking ? brakeDecel : coastDecel;
  bot.v = approach(bot.v, target, (bot.v < target ? pull : drag) * dt);
  bot.boost = clamp(bot.boost + (bot.boosting ? -NITRO_TUNING.drainPerSec : POWER.regain) * dt, 0, 1);
  bot.d += bot.v * dt;
}

function hits(bot: RaceBot, car: BotCar): boolean {
  const ahead = (car.p - bot.d) / halfLengths(car);
  return (
    bot.ghost <= 0 &&
    ahead >= -CRASH.behindShare &&
    ahead < CRASH.lengthShare &&
    Math.abs(car.x - bot.x) < contactReach(car)
  );
}

function scorePass(bot: RaceBot, car: BotCar): void {
  const behind = bot.d - car.p - halfLengths(car);
  if (behind <= 0 || behind >= PASS.countsWithin || bot.passed.has(car.id)) return;
  if (bot.passed.size >= PASS.remembered) bot.passed.clear();
  bot.passed.add(car.id);
  const close = Math.abs(car.x - bot.x) - halfWidths(car) < NEAR_MISS_TUNING.clearance;
  if (close && bot.v - car.v > NEAR_MISS_TUNING.minRelativeSpeed)
    bot.boost = Math.min(1, bot.boost + NITRO_TUNING.nearMissGain);
}

function meetTraffic(bot: RaceBot): void {
  for (const car of bot.cars) {
    if (hits(bot, car)) {
      bot.st = 'crash';
      bot.crashT = 0;
      bot.boosting = false;
      bot.v *= CRASH.speedKeep;
      return;
    }
    scorePass(bot, car);
  }
}

function slideOn(bot: RaceBot, dt: number, clock: number, near: BotHuman | null): void {
  bot.crashT += dt;
  bot.v *= Math.exp(-CRASH.slowing * dt);
  bot.d += bot.v * dt;
  if (bot.crashT > RESPAWN.after) respawn(bot, clock, near);
}

function drive(bot: RaceBot, dt: number, clock: number, near: BotHuman | null): void {
  bot.ghost -= dt;
  bot.sinceChange += dt;
  bot.err = near ? LEAD.wanted - (bot.d - near.d) : LEAD.alone;
  lookAround(bot, clock);
  bot.think -= dt;
  if (bot.think <= 0) {
    bot.think = randRange(THINK.min, THINK.max);
    decide(bot);
  }
  steer(bot, dt);
  if (bot.lapse <= 0) brakeForCarAhead(bot);
  moveOn(bot, cruiseSpeed(bot, near), dt);
  meetTraffic(bot);
}

/** One step. `clock` is the room's race clock at its end; `humans` are the cars that this client does not drive as bots. */
export function updateBot(bot: RaceBot, dt: number, clock: number, humans: readonly BotHuman[]): void {
  if (dt <= 0) return;
  const near = nearestByD(humans, bot.d);
  if (bot.st === 'crash') slideOn(bot, dt, clock, near);
  else if (near && hasLostTouch(bot, near, dt)) catchUp(bot, clock, near);
  else drive(bot, dt, clock, near);
}
