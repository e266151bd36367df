/**
 * How the ghost drives: up beside the player, level with them at the start, and then three kilometres through the same
 * traffic. It never stays far ahead: whoever races it sees it all the way.
 */
import { clamp, damp, lerp, smoothstep } from '@/base/maths';
import { LANE_COUNT, laneX, PLAYER_CAR_TUNING, ROAD_HALF_WIDTH } from '@/track/tuning';
import { laneOf } from '@/traffic/lanes/laneRules';
import type { TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { DUEL } from './duelView';
import { LaneScan } from './LaneScan';

/** In m/s over the cruise speed: what it starts with, and the most that it can reach. */
export const GHOST_EDGE = 6;
const GHOST_BONUS_MAX = 0.91 * PLAYER_CAR_TUNING.boostExtra;
const GHOST_LEAD_MAX = 7;

const APPROACH = {
  from: -26,
  by: 33.5,
  seconds: 2.2,
  rangeM: 120,
  besideM: 8.5,
  /** The ghost drops back when its lane has less time ahead than this. */
  shortSeconds: 1.1,
  dropM: 5,
  rate: 4,
  dropRate: 2.2,
  sideRate: 3.5,
} as const;
const RACE = {
  range: { least: 60, perSpeed: 1.6 },
  leadPerSecond: 1.2,
  edgeSeconds: 4,
  blendSeconds: 5,
  /** How it slows when it is further ahead than it wants, and hurries when it is not. */
  ahead: 0.5,
  behind: 0.45,
  mood: { speed: 2.5, period: 0.75 },
  slowestShare: 0.88,
  slowest: 8,
  rate: 1.6,
  sideRate: 3.6,
  weave: { metres: 0.18, period: 0.9 },
} as const;
const FOLLOW = { withinSeconds: 2, gapM: 6, share: 0.7, rate: 4.5, touchM: 5, leastM: 0.8 } as const;
/** The player counts in the next lane too when they lean into it this far. */
const PLAYER = { straddleM: 0.9, besideM: 3.5 } as const;
const CRASH = { rate: 2.2, sideRate: 4, beyondRoadM: 2.4 } as const;

/** The player's car, as the duel sees it. */
export interface DuelPlayer {
  x: number;
  /** Metres since the start of the run. */
  d: number;
  speed: number;
  cruise: number;
}

type Cars = readonly TrafficVehicle[];

export class GhostDriver {
  /** On its way to the start: metres in front of the player. */
  ahead = 0;
  /** In the race: where it is on the road, and how fast. */
  d = 0;
  v = 0;
  x = 0;
  lane = -1;
  crashing = false;
  private length = 0;
  private readonly lanes = new LaneScan();

  /** The ghost comes from behind, out of the dark. `length` is its car's. */
  appear(length: number): void {
    this.length = length;
    this.ahead = APPROACH.from;
    this.lane = -1;
    this.x = 0;
    this.crashing = false;
    this.lanes.reset();
  }

  /** `since` the offer, and `toStart` until the race, in seconds; infinite while nobody has accepted. */
  approach(dt: number, me: DuelPlayer, cars: Cars, since: number, toStart: number): void {
    const counting = Number.isFinite(toStart);
    const level = counting ? smoothstep(0, 1, 1 - toStart / DUEL.countdownS) : 0;
    const target = (APPROACH.from + APPROACH.by * smoothstep(0, APPROACH.seconds, since)) * (1 - level);
    const { lanes } = this;
    const mine = laneOf(me.x);
    if (this.lane < 0) this.lane = mine > 1 ? mine - 1 : mine + 1;
    lanes.scan(cars, -this.ahead, APPROACH.rangeM, me.speed, this.length);
    const beside = Math.abs(this.ahead) < APPROACH.besideM;
    if (beside) lanes.block(mine);
    const next = Math.min(LANE_COUNT - 1, mine + 1);
    if (beside && this.lane === mine) this.lane = mine > 0 && !lanes.isBlocked(mine - 1) ? mine - 1 : next;
    const [lo, hi] = counting ? [Math.max(0, mine - 1), next] : [0, LANE_COUNT - 1];
    this.lane = lanes.pickLane(this.lane, lo, hi, me.speed, dt);
    if (beside && this.lane === mine) this.lane = mine > 0 ? mine - 1 : next;

    const short = lanes.headway(this.lane, me.speed) < APPROACH.shortSeconds || lanes.isBlocked(this.lane);
    const rate = short ? APPROACH.dropRate : APPROACH.rate;
    this.ahead = damp(this.ahead, short ? target - APPROACH.dropM : target, rate, dt);
    this.x = damp(this.x || laneX(this.lane), laneX(this.lane), APPROACH.sideRate, dt);
  }

  /** Level with the player, and as fast. */
  start(me: DuelPlayer): void {
    this.ahead = 0;
    this.d = me.d;
    this.v = me.speed;
    this.x ||= laneX(Math.max(0, this.lane));
  }

  /** `since` the start; `clock` sets its moods and its weave. */
  race(dt: number, me: DuelPlayer, cars: Cars, since: number, clock: number): void {
    const lead = this.d - me.d;
    const { lanes } = this;
    lanes.scan(cars, -lead, RACE.range.least + RACE.range.perSpeed * this.v, this.v, this.length);
    this.seePlayer(me, lead, (PLAYER_CAR_TUNING.length + this.length) / 2);
    this.lane = lanes.pickLane(this.lane, 0, LANE_COUNT - 1, this.v, dt);
    this.keepOff(this.lane);

    const wanted = wantedSpeed(me, lead, since, clock);
    const follows = lanes.hasLead(this.lane) && lanes.headway(this.lane, this.v) < FOLLOW.withinSeconds;
    const behind = lanes.lead(this.lane) + FOLLOW.share * (lanes.gap(this.lane) - FOLLOW.gapM);
    const target = follows ? Math.min(wanted, behind) : wanted;
    this.v = damp(this.v, Math.max(RACE.slowest, target), follows ? FOLLOW.rate : RACE.rate, dt);
    this.d += this.v * dt;
    const weave = RACE.weave.metres * Math.sin(clock / RACE.weave.period);
    this.x = damp(this.x, laneX(this.lane) + weave, RACE.sideRate, dt);
  }

  /** Off the road on its own side, and to a stop. */
  crash(dt: number): void {
    this.crashing = true;
    this.v = damp(this.v, 0, CRASH.rate, dt);
    this.d += this.v * dt;
    this.x = damp(this.x, Math.sign(this.x || 1) * (ROAD_HALF_WIDTH + CRASH.beyondRoadM), CRASH.sideRate, dt);
  }

  private seePlayer(me: DuelPlayer, lead: number, halfLengths: number): void {
    const lane = laneOf(me.x);
    const off = me.x - laneX(lane);
    this.seePlayerIn(lane, me, lead, halfLengths);
    if (Math.abs(off) <= PLAYER.straddleM) return;
    this.seePlayerIn(clamp(lane + Math.sign(off), 0, LANE_COUNT - 1), me, lead, halfLengths);
  }

  /** Side by side, the player is in the way but not ahead: there is nobody to brake for. */
  private seePlayerIn(lane: number, { speed }: DuelPlayer, lead: number, halfLengths: number): void {
    if (Math.abs(lead) < halfLengths + PLAYER.besideM) this.lanes.block(lane);
    else this.lanes.meet(lane, -lead, halfLengths, speed, PLAYER.besideM);
  }

  /** Bumper to bumper it brakes at once, and never drives into the car ahead. */
  private keepOff(lane: number): void {
    const { lanes } = this;
    const gap = lanes.gap(lane);
    if (!lanes.hasLead(lane) || gap >= FOLLOW.touchM) return;
    this.v = Math.min(this.v, lanes.lead(lane));
    this.d -= Math.max(0, FOLLOW.leastM - gap);
  }
}

/** The ghost hurries after whoever is ahead, and lets whoever is behind come near again. */
function wantedSpeed({ speed, cruise }: DuelPlayer, lead: number, since: number, clock: number): number {
  const wantedLead = Math.min(GHOST_LEAD_MAX, RACE.leadPerSecond * since);
  const off = wantedLead - lead;
  const edge = GHOST_EDGE * Math.min(1, since / RACE.edgeSeconds);
  const bonus = clamp(edge + (off < 0 ? RACE.ahead : RACE.behind) * off, -GHOST_EDGE, GHOST_BONUS_MAX);
  const mood = RACE.mood.speed * Math.sin(clock / RACE.mood.period);
  const wanted = Math.max(RACE.slowestShare * cruise, cruise + Math.min(bonus + mood, GHOST_BONUS_MAX));
  return lerp(speed, wanted, clamp(since / RACE.blendSeconds, 0, 1));
}
