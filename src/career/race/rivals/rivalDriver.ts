/**
 * One step of one rival: what it wants, what its plan and the cars around it allow, and where that takes it. The modules
 * beside this one hold the rules of each part.
 */
import { approach, clamp, kmhToMs } from '@/base/maths';
import { laneX, ROAD_HALF_WIDTH } from '@/track/tuning';
import { isLane, type LaneMover, laneChangeClear, laneOf } from '@/traffic/lanes/laneRules';
import { type PlanView, planLane } from './lanePlanner';
import type { RaceContext, RaceObstacle, Racer } from './racerRecord';
import { brakeForCars, type RoadAhead, type SpeedLimit } from './rivalBraking';
import { touchPlayer } from './rivalContact';
import { type FightView, fight, lanePreference } from './rivalFight';
import { leaveOverlaps } from './rivalOverlap';
import { Wish, wishSpeed } from './rivalPacing';

/** In metres behind and ahead of the player. Beyond, there is no traffic for a rival, and nobody to see it. */
const FAR = { behindM: 140, aheadM: 280, lateralSpeed: 9, coast: 1.2 } as const;
const FIGHT = { lastM: 250, withinM: 80 } as const;
const GHOST = { behindM: 10, aheadM: 420, lagM: 15, side: 0.2, end: 1, seesFromZ: 15 } as const;
const NEAR_PLAYER = { aheadM: 20, behindM: 90, over: 16 } as const;
const PLAN = { every: 0.1, settledM: 0.7, flashS: 1 } as const;
const FOLLOW = { nearestM: 2, farthestM: 45, over: 3, lagM: 25 } as const;
const BESIDE_PLAYER = { aheadM: 7, behindM: 9, across: 2.4 } as const;
const SPEED = { least: 10, leastBraking: 2, hardBraking: 10 } as const;
const DEFENCE = {
  levelM: 7,
  levelAcross: 3.4,
  away: 0.55,
  aheadFromM: 4,
  aheadToM: 18,
  acrossFrom: 0.9,
  acrossTo: 3.6,
  block: 0.7,
  reactS: 0.3,
  speed: 2.2,
} as const;
const LATERAL = { gain: 5, most: 9, accel: 32, wallM: 0.1, elbowM: 0.5 } as const;
/** Held up for longer than `patienceS` below `speed`, it has its way cleared at any price. */
const HELD_UP = { speed: kmhToMs(100), patienceS: 1 } as const;

/**
 * Refilled for each rival in each step, like the view below. Nothing may hold on to their values
 * once `stepRacer` has returned.
 */
const wish = new Wish();
const limit: SpeedLimit = { speed: 0, rate: 0 };
const probe: LaneMover = { x: 0, z: 0, speed: 0, build: { width: 0, length: 0 } };
/** What this rival sees of the road; for a ghost, less. The second list has the player too. */
const others: RaceObstacle[] = [];
const all: RaceObstacle[] = [];

/**
 * Fills the view until the first `gatherView`, so that its fields need no null.
 */
const none: RaceObstacle = { x: 0, z: 0, speed: 0, build: { width: 0, length: 0 } };

/** The record that all the rules read. There is one, since the rivals move one after the other. */
class View implements PlanView, FightView, RoadAhead {
  readonly probe = probe;
  readonly cars = others;
  readonly all = all;
  self: RaceObstacle = none;
  player: RaceObstacle = none;
  racer: Racer | null = null;
  narrow: RaceContext['narrow'] = null;
  following = false;
  accel = 0;
  lane = 0;
  wanted = 0;
  ghost = false;
  goal = 0;
  settled = false;
  t = 0;

  /**
   * Arrow functions, because the planner takes `prefers` out of the view and calls it without its
   * object; a plain method would lose `this`.
   */
  readonly allows = (lane: number): boolean => !this.narrow || Math.abs(laneX(lane)) <= this.narrow(probe.z);
  readonly prefers = (lane: number): number =>
    this.racer ? lanePreference(this.racer, probe.z, lane, this.player.x) : 0;
}
const view = new View();

/**
 * The order counts. `look` sets the gap that everything else reads, the ghost is judged before the
 * view leaves out cars for it, and the view is filled before anything is decided with it. Contacts
 * come last, when lane, speed and line are settled.
 */
export function stepRacer(racer: Racer, ctx: RaceContext, dt: number): void {
  // `keepLine` and `touchPlayer` both change `x` before `leaveOverlaps` asks where the step began.
  const startX = racer.x;
  look(racer, ctx, dt);
  wishSpeed(racer, wish, ctx, dt);
  // The gap is positive behind the player. Out here the rival skips the view, the plan and all
  // contact.
  if (wish.gap >= FAR.behindM || wish.gap <= -FAR.aheadM) {
    coastFar(racer, dt);
    arrive(racer, ctx, racer.d);
    return;
  }
  judgeGhost(racer, ctx, dt);
  gatherView(racer, ctx);
  const gapX = ctx.gapAhead(racer.x, wish.gap);
  if (wish.mayFight && gapX === null) fight(racer, wish, view);
  view.following = followsPlayer(racer, ctx);
  // A way through a roadblock overrides the planner, as it does the fight above.
  if (gapX === null) plan(racer, ctx, dt);
  else headFor(racer, gapX);
  changeLane(racer);
  driveOn(racer, dt);
  keepLine(racer, ctx, dt);
  // From the inside out: the player's touch gives a distance, the traffic corrects it, and
  // `arrive` stores it. Until then `racer.d` is still that of the last step.
  arrive(racer, ctx, touchTraffic(racer, ctx, touch(racer, ctx, dt), startX));
}

function look(racer: Racer, ctx: RaceContext, dt: number): void {
  wish.gap = ctx.pd - racer.d;
  wish.left = ctx.meta - racer.d;
  const isNarrow = ctx.narrow !== null && ctx.narrow(wish.gap) < ROAD_HALF_WIDTH;
  // No fights once either has finished, where the road narrows, or on the rival's last 250 m.
  wish.mayFight = racer.fin < 0 && ctx.pd < ctx.meta && !isNarrow && wish.left > FIGHT.lastM;
  racer.modoT += dt;
  if (!wish.mayFight || Math.abs(wish.gap) > FIGHT.withinM) racer.modo = 'livre';
}

/** Out of sight it keeps to its lane and its pace, and that is all. */
function coastFar(racer: Racer, dt: number): void {
  racer.aperto = racer.fantasma = false;
  // It speeds up as its pace allows, but slows down only by rolling, at 1.2 m/s².
  racer.v = approach(racer.v, wish.speed, (racer.v < wish.speed ? wish.accel : FAR.coast) * dt);
  racer.d += racer.v * dt;
  racer.vx = 0;
  racer.x = approach(racer.x, laneX(racer.lane), FAR.lateralSpeed * dt);
}

function arrive(racer: Racer, { pd, meta, t }: RaceContext, d: number): void {
  racer.d = d;
  racer.z = pd - d;
  // The -1 guards the time: it is written in the step that crosses the line and not again.
  if (racer.fin < 0 && d >= meta) racer.fin = t;
  racer.obs.x = racer.x;
  racer.obs.z = racer.z;
  racer.obs.speed = racer.v;
}

function overlapsTraffic({ obs, x }: Racer, { cars }: RaceContext): boolean {
  for (let i = 0; i < cars.length; i++) {
    const car = cars[i];
    // The rival's own record is in the list, and would overlap with itself.
    if (car === obs) continue;
    const isBeside = Math.abs(car.x - x) < (car.build.width + obs.build.width) / 2 + GHOST.side;
    if (isBeside && Math.abs(car.z - wish.gap) < (car.build.length + obs.build.length) / 2 + GHOST.end) return true;
  }
  return false;
}

/** Late and unseen, it may take the short way. Until it is clear of the car that it passes through, it stays a ghost. */
function judgeGhost(racer: Racer, ctx: RaceContext, dt: number): void {
  const isAway = wish.gap > GHOST.behindM || wish.gap < -GHOST.aheadM;
  const isLate = wish.lag > GHOST.lagM || wish.band;
  // `fantasma` on the right is still the last step's answer. A rival that has caught up while
  // inside a truck stays a ghost until it is out, but being seen ends it at once.
  racer.fantasma = isAway && racer.oculto && (isLate || (racer.fantasma && overlapsTraffic(racer, ctx)));
  if (racer.fantasma) racer.stats.ghostS += dt;
}

function gatherView(racer: Racer, ctx: RaceContext): void {
  const { obs } = racer;
  probe.x = racer.x;
  probe.z = wish.gap;
  probe.speed = racer.v;
  probe.build = obs.build;
  let count = 0;
  for (let i = 0; i < ctx.cars.length; i++) {
    const car = ctx.cars[i];
    // A ghost sees a car only from 15 m behind the player onwards. The rival's own record stays
    // in, which is why later calls pass `racer.obs`.
    if (!racer.fantasma || car.z <= GHOST.seesFromZ) others[count++] = car;
  }
  // Cuts off what a rival with more cars in view has left in the list.
  others.length = count;
  for (let i = 0; i < count; i++) all[i] = others[i];
  all[count] = ctx.playerObs;
  all.length = count + 1;

  const isNearPlayer = wish.gap > -NEAR_PLAYER.aheadM && wish.gap < NEAR_PLAYER.behindM;
  if (isNearPlayer && !wish.closing) {
    // Close to the player it may be 16 m/s faster, or as fast as its own pace asks. With the
    // player at 50, a target of 55 and a wish of 80, it gets 66.
    wish.speed = Math.min(wish.speed, Math.max(ctx.player.speed + NEAR_PLAYER.over, racer.ia.alvo));
  }
  view.racer = racer;
  view.self = obs;
  view.player = ctx.playerObs;
  view.narrow = ctx.narrow;
  view.accel = wish.accel;
  view.lane = racer.lane;
  // Not below the present speed, so that a rival at 50 that wishes for 40 is planned for at 50.
  // Coming down to the wish is left to `limit`.
  view.wanted = Math.max(racer.v, wish.speed);
  view.ghost = racer.fantasma;
  view.settled = Math.abs(racer.x - laneX(racer.lane)) < PLAN.settledM;
  view.t = ctx.t;
  limit.speed = wish.speed;
  limit.rate = 0;
}

function followsPlayer({ modo }: Racer, { player }: RaceContext): boolean {
  const isBehind = wish.gap > FOLLOW.nearestM && wish.gap < FOLLOW.farthestM;
  return modo !== 'ataque' && isBehind && wish.plain <= player.speed + FOLLOW.over && wish.lag < FOLLOW.lagM;
}

/**
 * The infinite speed lifts what the last plan imposed. `aPlan` can stay, since `driveOn` reads it
 * only together with a finite `wPlan`.
 */
function headFor(racer: Racer, gapX: number): void {
  racer.goal = laneOf(gapX);
  racer.wPlan = Number.POSITIVE_INFINITY;
}

function plan(racer: Racer, ctx: RaceContext, dt: number): void {
  racer.planT -= dt;
  racer.lentoT = racer.v < HELD_UP.speed ? racer.lentoT + dt : 0;
  if (racer.lentoT > 0) racer.stats.slowS += dt;
  if (racer.aperto) racer.stats.squeezedS += dt;
  // Goal, speed and braking hold between plans, for about six steps at sixty a second.
  if (racer.planT <= 0) {
    racer.planT = PLAN.every;
    racer.flashAte = ctx.t + PLAN.flashS;
    // The planner favours the goal it is given, so handing back the last one keeps the rival from
    // wavering between lanes that are nearly as good.
    view.goal = racer.goal;
    const { goal, speed, rate, squeezed } = planLane(view);
    racer.goal = goal;
    racer.wPlan = speed;
    racer.aPlan = rate;
    racer.aperto = squeezed;
  }
  if (ctx.t >= racer.flashAte || racer.fin >= 0) return;
  const { flashlight } = racer;
  flashlight.x = racer.x;
  flashlight.z = wish.gap;
  flashlight.speed = view.wanted;
  // Stronger once it has been below 100 km/h for more than a second on end.
  flashlight.forte = racer.lentoT > HELD_UP.patienceS;
  ctx.flash.push(flashlight);
}

function changeLane(racer: Racer): void {
  if (racer.goal === racer.lane || !view.settled) return;
  // One lane at a time: from 0 to 3 it passes through 1 and 2, and has to settle in each before it
  // goes on.
  const next = racer.lane + Math.sign(racer.goal - racer.lane);
  // Checked again here, because the plan may be a tenth of a second old and a roadblock's goal has
  // not been checked against traffic.
  if (!isLane(next) || !view.allows(next) || !laneChangeClear(all, probe, laneX(next), racer.obs)) return;
  const isBeside = wish.gap > -BESIDE_PLAYER.aheadM && wish.gap < BESIDE_PLAYER.behindM;
  if (isBeside && Math.abs(laneX(next) - view.player.x) < BESIDE_PLAYER.across) return;
  racer.lane = next;
}

function driveOn(racer: Racer, dt: number): void {
  // The plan counts only where it asks for less than the wish, and then brakes with at least 2
  // m/s².
  if (racer.wPlan < limit.speed) {
    limit.speed = racer.wPlan;
    limit.rate = Math.max(SPEED.leastBraking, racer.aPlan);
  }
  brakeForCars(racer, view, limit);
  if (racer.v < limit.speed) {
    racer.v = Math.min(limit.speed, racer.v + wish.accel * dt);
    return;
  }
  // A rate of 0 means rolling at 1.2 m/s². The speed stops at the limit, and here at 10 m/s even
  // if the limit is lower.
  racer.v = Math.max(SPEED.least, limit.speed, racer.v - (limit.rate || FAR.coast) * dt);
  if (limit.rate > 0) racer.stats.brakings += dt;
  if (limit.rate > SPEED.hardBraking) racer.stats.hardBrakings += dt;
}

/** Beside the player it makes room; just ahead it closes the door. */
function defend(racer: Racer, dt: number): void {
  const aside = view.player.x - racer.x;
  const distance = Math.abs(aside);
  const side = aside < 0 ? -1 : 1;
  let wanted = 0;
  if (Math.abs(wish.gap) < DEFENCE.levelM && distance < DEFENCE.levelAcross) wanted = -side * DEFENCE.away;
  else if (-wish.gap > DEFENCE.aheadFromM && -wish.gap < DEFENCE.aheadToM) {
    if (distance > DEFENCE.acrossFrom && distance < DEFENCE.acrossTo) wanted = side * DEFENCE.block;
  }
  // A new intention restarts the 0.3 s of reaction, during which the old offset stays as it is.
  if (wanted !== racer.defPedido) {
    racer.defPedido = wanted;
    racer.defT = DEFENCE.reactS;
  }
  racer.defT -= dt;
  if (racer.defT <= 0) racer.defX = approach(racer.defX, racer.defPedido, DEFENCE.speed * dt);
}

const edgeOf = ({ obs }: Racer): number => ROAD_HALF_WIDTH - obs.build.width / 2 - LATERAL.wallM;

function keepLine(racer: Racer, { playerObs, narrow }: RaceContext, dt: number): void {
  defend(racer, dt);
  const { build } = racer.obs;
  const edge = edgeOf(racer);
  const target = clamp(laneX(racer.lane) + racer.defX, -edge, edge);
  // Five times the distance, capped at 9 m/s: 1 m off gives 5, and from 1.8 m on it is the cap.
  const wanted = clamp((target - racer.x) * LATERAL.gain, -LATERAL.most, LATERAL.most);
  racer.vx = approach(racer.vx, wanted, LATERAL.accel * dt);
  const aside = playerObs.x - racer.x;
  const isBeside =
    Math.abs(wish.gap) < (build.length + playerObs.build.length) / 2 + LATERAL.elbowM &&
    Math.abs(aside) < (build.width + playerObs.build.width) / 2 + LATERAL.elbowM;
  // A product above 0 means that it moves towards the player beside it.
  if (isBeside && racer.vx * aside > 0) racer.vx = 0;
  const widest = Math.min(edge, narrow?.(wish.gap) ?? edge);
  racer.x = clamp(racer.x + racer.vx * dt, -widest, widest);
}

/** Answers how far it has come. */
function touch(racer: Racer, ctx: RaceContext, dt: number): number {
  const d = racer.d + racer.v * dt;
  // Over the line it no longer touches the player.
  return racer.fin < 0 ? touchPlayer(racer, ctx, d, edgeOf(racer)) : d;
}

function touchTraffic(racer: Racer, { pd }: RaceContext, d: number, startX: number): number {
  // The probe still holds the start of the step, while `x`, speed and distance have changed since.
  // `leaveOverlaps` corrects the probe itself, and the results are read back from it.
  probe.x = racer.x;
  probe.z = pd - d;
  probe.speed = racer.v;
  if (!leaveOverlaps(others, probe, startX, racer.obs)) return d;
  racer.stats.blocked++;
  racer.v = probe.speed;
  if (probe.x !== racer.x) {
    racer.x = probe.x;
    racer.vx = 0;
    // Moved sideways, it takes the lane in which it ended up; with the old one `keepLine` would
    // steer it back.
    racer.lane = laneOf(racer.x);
  }
  return pd - probe.z;
}
