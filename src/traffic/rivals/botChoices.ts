/** What a room's bot sees of the scheduled traffic, and what it decides a few times a second: its line and its nitro. */
import { randRange } from '@/base/maths';
import { LANE_WIDTH, laneX, NEAR_MISS_TUNING, NITRO_TUNING } from '@/track/tuning';
import type { ScheduledCar } from '@/traffic/looks/trafficTypes';
import { poseAt, roadAt, ScheduledPose } from '@/traffic/schedule/trafficSchedule';
import { TRAFFIC_WIDTHS } from '@/traffic/trafficMix';
import type { RaceBot } from './RaceBot';

/** A scheduled car as a bot sees it. Yields are not part of that. */
export class BotCar {
  id = 0;
  /** How far along the road it is, in metres. */
  p = 0;
  /** Metres to the right of the road's middle. */
  x = 0;
  /** Its `x` in a second. */
  xf = 0;
  len = 0;
  /** Its width. */
  w = 0;
  /** Its speed in m/s. */
  v = 0;
}

export interface BotRoad {
  /** Where a car that comes from `previousX` and wants to be at `x` may be, at road distance `d`. */
  lim(d: number, x: number, previousX: number): number;
  /** A scheduled car at this road position is not on the road. */
  hidden(p: number): boolean;
}

interface BotTarget {
  readonly x: number;
  /** On the line between two lanes. */
  readonly split: boolean;
}

const BOT_TARGETS: readonly BotTarget[] = [
  ...[0, 1, 2, 3].map((lane) => ({ x: laneX(lane), split: false })),
  ...[0, 1, 2].map((lane) => ({ x: laneX(lane) + LANE_WIDTH / 2, split: true })),
];

const BODY = { width: 1.9, length: 4.6, contactShare: 0.9 } as const;
const SIGHT = { behind: 30, ahead: 170, emptyRoad: 999 } as const;
/** Room kept at the side: in a lane, and when squeezing between two. */
const MARGIN = { lane: 0.35, tight: 0.06 } as const;
/** Chances for each decision: of looking away for a moment, and of changing line without looking. */
const MISTAKES = { lapse: 0.003, lapseMin: 0.8, lapseMax: 1.6, blind: 0.0025 } as const;
/** The free road needed to brake to the traffic's speed, and what a split line needs on top. */
const NEED = { decel: 21, reaction: 0.4, gap: 6, splitExtra: 25 } as const;
/** In metres of free road. */
const SCORE = { mostFree: 150, split: 3, perMetreAcross: 0.6, brush: 12, mostBrushes: 2, brushWithin: 70 } as const;
const CHANGE = { escapeGain: 2, scoreGain: 5, spareRoad: 10, rest: 0.3, sameLine: 0.01 } as const;
const SWERVE = { speed: 8, delay: 0.15, behind: 1, ahead: 3 } as const;
const NITRO = { reserve: 0.04, onGap: 12, onSeconds: 0.45, offGap: 9, offSeconds: 0.4, offErr: -5 } as const;

const scheduled: ScheduledCar[] = [];
const pose = new ScheduledPose();
/** Records that no bot's list holds at the moment. */
const spare: BotCar[] = [];
const best = { target: null as BotTarget | null, free: 0, score: 0, presentScore: 0 };

export function halfWidths(car: BotCar): number {
  return (car.w + BODY.width) / 2;
}

export function halfLengths(car: BotCar): number {
  return (car.len + BODY.length) / 2;
}

/** Closer than this across the road, the two touch. */
export function contactReach(car: BotCar): number {
  return BODY.contactShare * halfWidths(car);
}

/** Refills `bot.cars`, and answers it. */
export function lookAround({ cars, sch, road, d }: RaceBot, clock: number): readonly BotCar[] {
  for (const car of cars) spare.push(car);
  cars.length = 0;
  for (const entry of sch.carsAt(d - SIGHT.behind, d + SIGHT.ahead, clock, scheduled)) {
    const p = roadAt(entry, clock);
    if (road?.hidden(p)) continue;
    const car = spare.pop() ?? new BotCar();
    car.id = entry.id;
    car.p = p;
    car.x = poseAt(entry, clock, pose).x;
    car.xf = poseAt(entry, clock + 1, pose).x;
    car.len = entry.length;
    car.w = TRAFFIC_WIDTHS[entry.kind];
    car.v = entry.v;
    cars.push(car);
  }
  return cars;
}

/** Whether the car touches the band `left`..`right`, now or in a second. */
function crosses(car: BotCar, left: number, right: number, margin: number): boolean {
  const reach = contactReach(car) + margin;
  return (car.x >= left - reach && car.x <= right + reach) || (car.xf >= left - reach && car.xf <= right + reach);
}

function freeAhead({ cars, d }: RaceBot, x: number, margin: number): number {
  let free: number = SIGHT.emptyRoad;
  for (const car of cars) {
    if (car.p - d > -halfLengths(car) && crosses(car, x, x, margin))
      free = Math.min(free, car.p - d - halfLengths(car));
  }
  return free;
}

/** Near misses pay nitro, so a line that brushes past cars is worth more. */
function brushBonus({ cars, d }: RaceBot, x: number): number {
  let brushes = 0;
  for (const car of cars) {
    const across = Math.abs(car.x - x);
    const close = across >= contactReach(car) + MARGIN.tight && across - halfWidths(car) < NEAR_MISS_TUNING.clearance;
    if (close && car.p > d && car.p - d < SCORE.brushWithin) brushes++;
  }
  return SCORE.brush * Math.min(brushes, SCORE.mostBrushes);
}

function reachable(bot: RaceBot, x: number, closing: number): boolean {
  const left = Math.min(bot.x, x);
  const right = Math.max(bot.x, x);
  const gained = closing * ((right - left) / SWERVE.speed + SWERVE.delay);
  for (const car of bot.cars) {
    const ahead = car.p - bot.d;
    const level = ahead >= -halfLengths(car) - SWERVE.behind && ahead <= gained + halfLengths(car) + SWERVE.ahead;
    if (level && crosses(car, left, right, MARGIN.tight)) return false;
  }
  return true;
}

function isPresentLine({ tx }: RaceBot, { x }: BotTarget): boolean {
  return Math.abs(x - tx) < CHANGE.sameLine;
}

/** Fills `best`. */
function rateTargets(bot: RaceBot, closing: number, need: number, blind: boolean): void {
  best.target = null;
  best.score = best.presentScore = Number.NEGATIVE_INFINITY;
  for (const target of BOT_TARGETS) {
    const { x, split } = target;
    const free = freeAhead(bot, x, split ? MARGIN.tight : MARGIN.lane);
    if (split && free < need + NEED.splitExtra) continue;
    const effort = (split ? SCORE.split : 0) + SCORE.perMetreAcross * Math.abs(x - bot.x);
    const score = Math.min(free, SCORE.mostFree) + brushBonus(bot, x) - effort;
    if (isPresentLine(bot, target)) best.presentScore = score;
    if (score <= best.score || !(blind || reachable(bot, x, closing))) continue;
    best.target = target;
    best.free = free;
    best.score = score;
  }
}

function chooseLine(bot: RaceBot, freeNow: number, need: number): void {
  const { target, free, score, presentScore } = best;
  const mustAct = freeNow < need;
  const better =
    score > presentScore + CHANGE.scoreGain && free > need + CHANGE.spareRoad && bot.sinceChange > CHANGE.rest;
  const goes = target !== null && (mustAct ? free > freeNow + CHANGE.escapeGain : better);
  bot.braking = mustAct && !goes;
  if (bot.braking) bot.brakeV = bot.sch.slowest;
  if (!goes || isPresentLine(bot, target)) return;
  bot.tx = target.x;
  bot.split = target.split;
  bot.sinceChange = 0;
}

function chooseNitro(bot: RaceBot, freeNow: number, closing: number): void {
  if (bot.boosting) {
    bot.boosting = freeNow >= NITRO.offGap + NITRO.offSeconds * closing && bot.err >= NITRO.offErr;
    return;
  }
  const charged = bot.boost > NITRO_TUNING.minToActivate + NITRO.reserve;
  bot.boosting = charged && !bot.braking && bot.err > 0 && freeNow > NITRO.onGap + NITRO.onSeconds * closing;
}

/** One decision, which holds for `bot.think` seconds. */
export function decide(bot: RaceBot): void {
  if (bot.lapse > 0) {
    bot.lapse -= bot.think;
    bot.braking = false;
    return;
  }
  if (Math.random() < MISTAKES.lapse) {
    bot.lapse = randRange(MISTAKES.lapseMin, MISTAKES.lapseMax);
    return;
  }
  const closing = Math.max(0, bot.v - bot.sch.slowest);
  const freeNow = freeAhead(bot, bot.x, MARGIN.tight);
  const need = closing ** 2 / (2 * NEED.decel) + NEED.reaction * closing + NEED.gap;
  rateTargets(bot, closing, need, Math.random() < MISTAKES.blind);
  chooseLine(bot, freeNow, need);
  chooseNitro(bot, freeNow, closing);
}
