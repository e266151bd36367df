/**
 * The "blitz": a police roadblock across the whole road. Parked cruisers and concrete blocks end the run; the only way
 * through is to break a barrier. One stands at a time.
 */
import { Group, type Mesh, type Object3D, type Sprite } from 'three';
import { lerp, randRange } from '@/base/maths';
import { animateSiren } from '@/cars/traffic/policeSiren';
import { makeTrafficCar, type TrafficCar } from '@/cars/traffic/trafficCars';
import { opposite, type Side } from '@/track/routeModel';
import { LANE_COUNT, laneX, ROAD_HALF_WIDTH } from '@/track/tuning';
import { laneOf } from '@/traffic/lanes/laneRules';
import {
  BARRIER_WIDTH,
  BlitzPiece,
  type BlitzPieceKind,
  breakApart,
  makeArrowSign,
  makeBarrier,
  makeBlock,
  makeCone,
  makeFogGlows,
  type Tumbler,
  tumble,
} from './blitzPieces';

/** What happened in one tick. The next tick clears it. */
export interface BlitzEvents {
  /** The player broke this roadblock's first barrier. */
  broke: boolean;
  breakX: number;
  /** What the player crashed into. */
  crash: BlitzPieceKind | null;
  crashX: number;
}

/** What a roadblock needs of the player's car. A barrier writes `speed`. */
export interface BlitzPlayer {
  readonly x: number;
  speed: number;
  readonly width: number;
  readonly length: number;
  readonly crashed: boolean;
}

const NONE = -1;
const POLICE_PAINT = 0x121316;
const POOLED_COPS = 3;
const GONE_BEHIND_M = 60;
const OUT_OF_REACH_X = 999;

/** What of a piece can be hit. */
const FOOTPRINT = {
  barrier: { width: BARRIER_WIDTH, length: 0.6 },
  cone: { width: 0.5, length: 0.5 },
  cop: { width: 2.6, length: 4.2 },
  tougeCop: { width: 2.8, length: 4.4 },
  sign: { width: 0.6, length: 0.4 },
} as const;
const BLOCK = { length: 1.2, overhang: 0.4, gap: 0.1 } as const;
/** Metres before the barrier and beside its middle; a cruiser's turn is in radians. */
const PLAIN = { cones: 3, coneNear: 8, coneFar: 26, coneSpread: 1.3, turnMin: 0.35, turnMax: 0.6, stagger: 2 } as const;
const TOUGE = {
  turnMin: 0.45,
  turnMax: 0.7,
  stagger: 1.5,
  secondCopBack: 2.5,
  shoulder: 1.4,
  /** The line of cones that leads from the far edge to the barrier. */
  taper: { cones: 10, from: 75, to: 7, edgeX: 6.6, pastLane: 1.2 },
  sign: { before: 12, x: 3.6 },
} as const;
const HIT = { boxShare: 0.9, barrierKeep: 0.9, rivalReach: 1.8, coneLift: 0.7 } as const;
const THROW = { outward: 3, sideways: 3, spin: 8, yaw: 6 } as const;
/** The speeds that a piece takes ahead and upwards: from another car, and from the player's as a share of its own. */
const KNOCK = { rivalAhead: [30, 45], rivalUp: [4, 7], playerShare: [0.8, 0.95], playerUp: [4, 8] } as const;
/** The parts of a barrier outfly it by these factors, so that they burst out in front of the car and not inside it. */
const SCATTER = { aheadMin: 1.1, aheadMax: 1.3, liftMin: 0.8, liftMax: 1.2 } as const;
const BLINK = { arrowPeriod: 0.8, arrowLit: 0.5, glowsPerSecond: 6 } as const;

export class BlitzRoadblock {
  /** Holds the blocks and the sign; the owner adds it to the scene. */
  readonly group = new Group();
  /** Takes the barriers, cones and cruisers. The game hands in the traffic's group, whose batches then draw them. */
  batchParent: Object3D = this.group;
  readonly objs: BlitzPiece[] = [];
  /** Those of them that nobody can drive through. */
  readonly solids: BlitzPiece[] = [];
  /** What has come off the broken barriers. */
  readonly shards: Tumbler[] = [];
  readonly events: BlitzEvents = { broke: false, breakX: 0, crash: null, crashX: 0 };
  /** The x of every way through, as it was put up: the barriers, and the lane that a mountain pass leaves open. */
  readonly barrierXs: number[] = [];

  /** Its road distance in metres, or -1 while none stands. */
  at = NONE;
  /** Where it is, seen from the player; far behind while none stands. */
  z = Number.POSITIVE_INFINITY;
  /** Seconds; the time base of all blinking. */
  clock = 0;
  /** The player has broken a barrier already. */
  triggered = false;

  readonly cops: TrafficCar[] = [];
  readonly tougeCops: { car: TrafficCar; glows: Sprite[] }[] = [];
  /** What blinks on a mountain pass. */
  arrow: Mesh | null = null;
  readonly glows: Sprite[] = [];

  get distance(): number {
    return this.at;
  }
}

export function clearRoadblock(blitz: BlitzRoadblock): void {
  for (const { mesh } of [...blitz.objs, ...blitz.shards]) mesh.removeFromParent();
  for (const list of [blitz.objs, blitz.solids, blitz.shards, blitz.barrierXs, blitz.glows]) list.length = 0;
  blitz.at = NONE;
  blitz.z = Number.POSITIVE_INFINITY;
  blitz.triggered = false;
  blitz.arrow = null;
}

/** Builds one cruiser that the pool lacks. True once it is complete. */
export function warmRoadblock({ cops }: BlitzRoadblock): boolean {
  if (cops.length < POOLED_COPS) cops.push(makeTrafficCar('police', POLICE_PAINT));
  return cops.length >= POOLED_COPS;
}

function add(blitz: BlitzRoadblock, piece: BlitzPiece): void {
  // The road is bent in the vertex shader, so a piece may be in view although its true place is not.
  piece.mesh.traverse((node) => {
    node.frustumCulled = false;
  });
  (piece.kind === 'block' ? blitz.group : blitz.batchParent).add(piece.mesh);
  blitz.objs.push(piece);
  if (!isBreakable(piece)) blitz.solids.push(piece);
}

function addBarrier(blitz: BlitzRoadblock, lane: number): void {
  add(blitz, new BlitzPiece('barrier', makeBarrier(), blitz.at, laneX(lane), FOOTPRINT.barrier));
  blitz.barrierXs.push(laneX(lane));
}

function addCone(blitz: BlitzRoadblock, before: number, x: number): void {
  add(blitz, new BlitzPiece('cone', makeCone(), blitz.at - before, x, FOOTPRINT.cone));
}

function addShoulderBlock(blitz: BlitzRoadblock, side: Side, shoulder: number): void {
  const width = shoulder + BLOCK.overhang;
  const x = side * (ROAD_HALF_WIDTH + shoulder / 2 + BLOCK.gap);
  add(blitz, new BlitzPiece('block', makeBlock(width), blitz.at, x, { width, length: BLOCK.length }));
}

interface Parking {
  lane: number;
  turn: number;
  /** Metres beyond the line of the barriers. */
  beyond: number;
  footprint: BlitzPiece['build'];
}

function parkCop(blitz: BlitzRoadblock, car: TrafficCar, { lane, turn, beyond, footprint }: Parking): void {
  const piece = new BlitzPiece('police', car.group, blitz.at + beyond, laneX(lane), footprint);
  piece.car = car;
  car.group.rotation.set(0, turn, 0);
  car.group.visible = true;
  add(blitz, piece);
}

/** Barriers in one lane or two next to each other, cruisers in the rest, and both shoulders closed. */
export function spawnRoadblock(blitz: BlitzRoadblock, distance: number, shoulder: number): void {
  clearRoadblock(blitz);
  blitz.at = distance;
  const first = Math.floor(randRange(0, LANE_COUNT - 1));
  const last = Math.random() < 0.5 ? first : first + 1;
  let parked = 0;
  for (let lane = 0; lane < LANE_COUNT; lane++) {
    if (lane >= first && lane <= last) {
      addBarrier(blitz, lane);
      for (let cone = 0; cone < PLAIN.cones; cone++) {
        const before = randRange(PLAIN.coneNear, PLAIN.coneFar);
        addCone(blitz, before, laneX(lane) + randRange(-PLAIN.coneSpread, PLAIN.coneSpread));
      }
      continue;
    }
    if (parked >= blitz.cops.length) warmRoadblock(blitz);
    const turn = randRange(PLAIN.turnMin, PLAIN.turnMax) * (lane < LANE_COUNT / 2 ? 1 : -1);
    const beyond = randRange(-PLAIN.stagger, PLAIN.stagger);
    parkCop(blitz, blitz.cops[parked++], { lane, turn, beyond, footprint: FOOTPRINT.cop });
  }
  addShoulderBlock(blitz, -1, shoulder);
  addShoulderBlock(blitz, 1, shoulder);
}

function tougeCop({ tougeCops }: BlitzRoadblock, index: number) {
  if (index >= tougeCops.length) {
    const car = makeTrafficCar('police', POLICE_PAINT);
    const glows = makeFogGlows();
    car.group.add(...glows);
    tougeCops.push({ car, glows });
  }
  return tougeCops[index];
}

/** The roadblock at the end of a mountain pass: the outer lane on `side` stays open, and cones and an arrow lead to it. */
export function spawnTouge(blitz: BlitzRoadblock, distance: number, side: Side): void {
  clearRoadblock(blitz);
  blitz.at = distance;
  const barrierLane = side > 0 ? LANE_COUNT - 2 : 1;
  addBarrier(blitz, barrierLane);
  blitz.barrierXs.push(laneX(barrierLane + side));
  for (let index = 0; index < LANE_COUNT - 2; index++) {
    const { car, glows } = tougeCop(blitz, index);
    const turn = randRange(TOUGE.turnMin, TOUGE.turnMax) * side;
    const beyond = randRange(-TOUGE.stagger, TOUGE.stagger) + index * TOUGE.secondCopBack;
    parkCop(blitz, car, { lane: barrierLane - side * (index + 1), turn, beyond, footprint: FOOTPRINT.tougeCop });
    blitz.glows.push(...glows);
  }
  addShoulderBlock(blitz, opposite(side), TOUGE.shoulder);

  const { cones, from, to, edgeX, pastLane } = TOUGE.taper;
  for (let cone = 0; cone < cones; cone++) {
    const along = cone / (cones - 1);
    addCone(blitz, lerp(from, to, along), lerp(-side * edgeX, laneX(barrierLane) + side * pastLane, along));
  }
  const { sign, arrow } = makeArrowSign(side);
  add(blitz, new BlitzPiece('block', sign, distance - TOUGE.sign.before, -side * TOUGE.sign.x, FOOTPRINT.sign));
  blitz.arrow = arrow;
}

function launch(body: Tumbler, fromX: number, ahead: number, up: number): void {
  body.vd = ahead;
  body.vy = up;
  body.vx = (body.x - fromX) * THROW.outward + randRange(-THROW.sideways, THROW.sideways);
  const { spin, yaw } = THROW;
  body.spin.set(randRange(-spin, spin), randRange(-yaw, yaw), randRange(-spin, spin));
}

/** `ahead` and `up` are the speeds that a car at `fromX` gives the piece. */
function knockDown(blitz: BlitzRoadblock, piece: BlitzPiece, fromX: number, ahead: number, up: number): void {
  piece.broken = true;
  launch(piece, fromX, ahead, up);
  for (const shard of breakApart(piece)) {
    const lift = up * randRange(SCATTER.liftMin, SCATTER.liftMax);
    launch(shard, fromX, ahead * randRange(SCATTER.aheadMin, SCATTER.aheadMax), lift);
    shard.mesh.position.set(shard.x, shard.y, piece.mesh.position.z);
    blitz.batchParent.add(shard.mesh);
    blitz.shards.push(shard);
  }
}

function isBreakable({ kind }: BlitzPiece): boolean {
  return kind === 'barrier' || kind === 'cone';
}

/** Another car breaks through at `x`. It costs the player nothing and raises no event. */
export function smashAt(blitz: BlitzRoadblock, x: number): void {
  for (const piece of blitz.objs) {
    if (piece.broken || !isBreakable(piece) || Math.abs(piece.x - x) >= HIT.rivalReach) continue;
    knockDown(blitz, piece, x, randRange(...KNOCK.rivalAhead), randRange(...KNOCK.rivalUp));
  }
}

/** `travelled` is how far the player came in this step: a barrier is thin enough to skip. */
function touches(piece: BlitzPiece, travelled: number, player: BlitzPlayer): boolean {
  const { z } = piece;
  const reach = ((piece.build.length + player.length) / 2) * HIT.boxShare;
  const level = Math.abs(z) < reach || (z > 0 && z - travelled <= -reach);
  return level && Math.abs(piece.x - player.x) < ((piece.build.width + player.width) / 2) * HIT.boxShare;
}

function collide(blitz: BlitzRoadblock, piece: BlitzPiece, player: BlitzPlayer): void {
  const { events } = blitz;
  if (!isBreakable(piece)) {
    events.crash = piece.kind;
    events.crashX = piece.x;
    return;
  }
  const ahead = player.speed * randRange(...KNOCK.playerShare);
  const up = randRange(...KNOCK.playerUp) * (piece.kind === 'cone' ? HIT.coneLift : 1);
  knockDown(blitz, piece, player.x, ahead, up);
  if (piece.kind === 'cone') return;
  player.speed *= HIT.barrierKeep;
  if (blitz.triggered) return;
  blitz.triggered = events.broke = true;
  events.breakX = piece.x;
}

function blink({ arrow, glows, clock }: BlitzRoadblock): void {
  if (arrow) arrow.visible = clock % BLINK.arrowPeriod < BLINK.arrowLit;
  const beat = Math.floor(clock * BLINK.glowsPerSecond);
  for (let i = 0; i < glows.length; i++) glows[i].visible = (beat + i) % 2 === 0;
}

/** One tick. Unless `live`, pieces fall and lights blink but nothing is hit. The answer is the roadblock's own record. */
export function updateRoadblock(
  blitz: BlitzRoadblock,
  dt: number,
  worldDistance: number,
  player: BlitzPlayer,
  live: boolean,
): BlitzEvents {
  const { events } = blitz;
  events.broke = false;
  events.crash = null;
  if (blitz.at < 0) return events;
  blitz.clock += dt;
  blitz.z = worldDistance - blitz.at;

  const travelled = player.speed * dt;
  for (let i = 0; i < blitz.objs.length; i++) {
    const piece = blitz.objs[i];
    piece.z = worldDistance - piece.dist;
    if (piece.broken) tumble(piece, dt);
    else if (live && !player.crashed && touches(piece, travelled, player)) collide(blitz, piece, player);
    piece.mesh.position.set(piece.x, piece.y, worldDistance - piece.dist);
    if (piece.car?.siren) animateSiren(piece.car.siren, true, blitz.clock);
  }
  for (let i = 0; i < blitz.shards.length; i++) {
    const shard = blitz.shards[i];
    tumble(shard, dt);
    shard.mesh.position.set(shard.x, shard.y, worldDistance - shard.dist);
  }
  blink(blitz);
  if (worldDistance - blitz.at > GONE_BEHIND_M) clearRoadblock(blitz);
  return events;
}

/** Takes a parked cruiser away, so that a driving one can take its place. Answers the centre of its lane. */
export function releaseChaser({ objs }: BlitzRoadblock): { x: number } | null {
  const parked = objs.find(({ kind, mesh }) => kind === 'police' && mesh.visible);
  if (!parked) return null;
  const x = laneX(laneOf(parked.x));
  parked.mesh.visible = false;
  parked.x = OUT_OF_REACH_X;
  return { x };
}
