/** How a street rival drives: the lane that it picks, the lead that it holds, and how it keeps off the player's car. */
import { approach, clamp, randPick, randRange } from '@/base/maths';
import { laneX, RIVALS_TUNING, ROAD_HALF_WIDTH } from '@/track/tuning';
import {
  isLane,
  type LaneMover,
  type LaneObstacle,
  laneChangeClear,
  laneGapAhead,
  laneOf,
  resolveOverlaps,
  rivalFollowSpeed,
} from '@/traffic/lanes/laneRules';
import { fitsRoad } from '@/traffic/roadLimits';
import { gapAhead } from '@/traffic/roadObstacles';
import type { TrafficManager } from '@/traffic/TrafficManager';
import type { RivalsPlayer, StreetRivals } from './StreetRivals';
import type { StreetRival } from './streetRivalCars';

/** A lane this near to the player's line is the player's. */
export const PLAYER_LANE_REACH = 2.7;

const PLAN = {
  every: 0.15,
  /** In metres of free road. */
  ownLaneBonus: 8,
  playerLanePenalty: 1000,
  /** The stretch in which it keeps out of the player's lane. */
  besideFrom: -14,
  besideTo: 22,
  settledWithin: 0.3,
} as const;
const SPEED = { min: 10, braking: 24, racingMin: 18, overtakeExtra: 3, leaveExtra: 12, fadeSlower: 18 } as const;
const LEAD = {
  raceFromZ: -6,
  choices: [-7, -11, -15, -20, -26],
  holdMin: 4,
  holdMax: 8,
  /** m/s for each metre that it is off its lead, and the most. */
  gain: 0.7,
  correction: 10,
} as const;
/** Where the player is in its wake. */
const IN_FRONT = { nearest: 3, farthest: 36, across: 1.6 } as const;
const ELBOW_ROOM = { along: 6, across: 2.3, overEdge: 0.3, dropBack: 6 } as const;
const NEXT_AFTER_LEAVING = { min: 8, max: 18 } as const;

/** The rival as it will be once it has reached its lane. */
const arrived: LaneMover = { x: 0, z: 0, speed: 0, build: { width: 0, length: 0 } };

function isSettled({ x, lane }: StreetRival): boolean {
  return Math.abs(x - laneX(lane)) <= PLAN.settledWithin;
}

function planLane(rivals: StreetRivals, rival: StreetRival, player: RivalsPlayer): void {
  const { obstacles } = rivals;
  const { lane: present, z } = rival;
  const nearPlayer = z > PLAN.besideFrom && z < PLAN.besideTo;
  let bestScore = Number.NEGATIVE_INFINITY;
  for (let lane = present - 1; lane <= present + 1; lane++) {
    const x = laneX(lane);
    if (!isLane(lane) || rivals.fork?.blocks(present, lane, z) || !fitsRoad(rivals, x, z)) continue;
    if (lane !== present && !laneChangeClear(obstacles, rival, x, rival)) continue;
    let score = laneGapAhead(obstacles, rival, x, rival) + (lane === present ? PLAN.ownLaneBonus : 0);
    if (nearPlayer && Math.abs(x - player.x) < PLAYER_LANE_REACH) score -= PLAN.playerLanePenalty;
    if (score <= bestScore) continue;
    bestScore = score;
    rival.lane = lane;
  }
}

/** One lane at a time, toward a way through the roadblock. */
function headForGap(rival: StreetRival, obstacles: readonly LaneObstacle[], goalX: number): void {
  const next = rival.lane + Math.sign(laneOf(goalX) - rival.lane);
  if (isSettled(rival) && laneChangeClear(obstacles, rival, laneX(next), rival)) rival.lane = next;
}

function beginRace(rivals: StreetRivals, rival: StreetRival): void {
  rival.mode = 'race';
  rival.raceTime = rival.zTimer = 0;
  rival.raceLen = randRange(RIVALS_TUNING.raceMin, RIVALS_TUNING.raceMax);
  rivals.raceStarted.push(rival);
}

function runRaceClocks(rivals: StreetRivals, rival: StreetRival, dt: number): void {
  rival.raceTime += dt;
  rival.zTimer -= dt;
  if (rival.zTimer <= 0) {
    rival.zTimer = randRange(LEAD.holdMin, LEAD.holdMax);
    rival.zTarget = randPick(LEAD.choices);
  }
  if (rival.raceTime <= rival.raceLen) return;
  rival.mode = 'leave';
  rivals.next = Math.max(rivals.next, randRange(NEXT_AFTER_LEAVING.min, NEXT_AFTER_LEAVING.max));
}

/** With the player in its wake it never slows of its own accord. */
function leadingSpeed({ x, z, speed, cruise, zTarget }: StreetRival, player: RivalsPlayer): number {
  const top = Math.max(cruise, player.speed + RIVALS_TUNING.keepUp);
  if (-z < IN_FRONT.nearest) return player.speed + RIVALS_TUNING.keepUp + SPEED.overtakeExtra;
  const followed = -z < IN_FRONT.farthest && Math.abs(x - player.x) < IN_FRONT.across;
  const correction = clamp(LEAD.gain * (z - zTarget), -LEAD.correction, LEAD.correction);
  return Math.min(top, Math.max(SPEED.racingMin, followed ? speed : player.speed + correction));
}

/** The speed that it wants on an empty road. */
function raceSpeed(rivals: StreetRivals, rival: StreetRival, player: RivalsPlayer, dt: number): number {
  if (rivals.fading) return player.speed - SPEED.fadeSlower;
  if (rival.mode === 'leave') return Math.max(rival.cruise, player.speed) + SPEED.leaveExtra;
  if (rival.mode === 'race') {
    runRaceClocks(rivals, rival, dt);
    return leadingSpeed(rival, player);
  }
  if (rival.z < LEAD.raceFromZ) beginRace(rivals, rival);
  return rival.cruise;
}

/** Between two lanes it minds the cars in both. */
function speedInTraffic(rival: StreetRival, obstacles: readonly LaneObstacle[], wanted: number): number {
  const here = rivalFollowSpeed(obstacles, rival, wanted, rival);
  if (isSettled(rival)) return here;
  arrived.x = laneX(rival.lane);
  arrived.z = rival.z;
  arrived.speed = rival.speed;
  arrived.build = rival.build;
  return rivalFollowSpeed(obstacles, arrived, here, rival);
}

/** The player can push a rival aside; against the edge of the road it drops back instead. */
function keepOffPlayer(rival: StreetRival, player: RivalsPlayer): void {
  if (Math.abs(rival.z) >= ELBOW_ROOM.along || Math.abs(rival.x - player.x) >= ELBOW_ROOM.across) return;
  const beside = player.x + (rival.x < player.x ? -ELBOW_ROOM.across : ELBOW_ROOM.across);
  const edge = ROAD_HALF_WIDTH - rival.build.width / 2 + ELBOW_ROOM.overEdge;
  rival.x = clamp(beside, -edge, edge);
  if (rival.x !== beside) rival.speed = Math.min(rival.speed, Math.max(SPEED.min, player.speed - ELBOW_ROOM.dropBack));
}

/** One tick of one rival. Answers whether it brakes. */
export function driveRival(
  rivals: StreetRivals,
  rival: StreetRival,
  dt: number,
  player: RivalsPlayer,
  traffic: TrafficManager,
): boolean {
  const { obstacles } = rivals;
  const previousX = rival.x;
  const gapX = gapAhead(traffic, rival.x, rival.z);
  rival.planTimer -= dt;
  if (gapX !== null) {
    headForGap(rival, obstacles, gapX);
  } else if (rival.planTimer <= 0) {
    rival.planTimer = PLAN.every;
    planLane(rivals, rival, player);
  }

  const wanted = speedInTraffic(rival, obstacles, raceSpeed(rivals, rival, player, dt));
  const braking = wanted < rival.speed;
  rival.speed = approach(
    rival.speed,
    Math.max(SPEED.min, wanted),
    (braking ? SPEED.braking : RIVALS_TUNING.accel) * dt,
  );
  rival.x = approach(rival.x, laneX(rival.lane), RIVALS_TUNING.lateralSpeed * dt);
  keepOffPlayer(rival, player);
  const halfWidth = rivals.narrow?.(rival.z) ?? Number.POSITIVE_INFINITY;
  rival.x = clamp(rival.x, -halfWidth, halfWidth);
  rival.z += (player.speed - rival.speed) * dt;
  if (resolveOverlaps(obstacles, rival, previousX, rival) && rival.x === previousX) rival.lane = laneOf(rival.x);
  return braking;
}
