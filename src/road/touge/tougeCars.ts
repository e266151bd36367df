/** The few cars that are met in a mountain pass: single ones in either direction, and a trio that comes down sideways. */
import { AdditiveBlending, Color, Group, Sprite, SpriteMaterial } from 'three';
import { once } from '@/base/loading/once';
import { randRange } from '@/base/maths';
import { applyTrafficShade } from '@/cars/traffic/fogThinning';
import { makeTrafficCar, type TrafficCar } from '@/cars/traffic/trafficCars';
import { updateTrafficLod } from '@/cars/traffic/trafficLod';
import { glowTexture } from '@/render/textures/glowTextures';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import type { TougePass } from '@/track/routeModel';
import { LANE_WIDTH } from '@/track/tuning';
import type { LaneObstacle } from '@/traffic/lanes/laneRules';
import { TRAFFIC_PAINTS } from '@/traffic/looks/trafficPaints';
import type { TrafficPlayer } from '@/traffic/looks/trafficTypes';
import { DriftSmoke } from './DriftSmoke';

/** Each with its entry of the traffic's paints. */
const POOL = [
  ['sedan', 0],
  ['hatch', 3],
  ['suv', 6],
  ['sedan', 9],
  ['hatch', 2],
  ['sedan', 5],
] as const;
const LANE_X = LANE_WIDTH / 2 + 0.5;
const START_AHEAD_M = 300;
const SINGLE = { jitterM: 40, sameWaySpeed: [13, 16], oncomingSpeed: [15, 21] } as const;
const TRIO = { cars: 3, aheadM: 320, gapM: [11, 15], speed: [12.5, 14.5], phaseStep: 1.7 } as const;
/** Angles in radians. A drifter's corner reaches `overLineM` into the player's half at most. */
const DRIFT = {
  yaw: 0.55,
  wag: 0.12,
  wagRate: 1.9,
  curveGain: 18,
  mostCurveYaw: 0.12,
  ease: 2.2,
  weave: 0.25,
  weaveRate: 1.3,
  overLineM: 0.15,
  puffsPerSecond: 16,
} as const;
/** Shares of the car's width and length. */
const REAR_WHEEL = { across: 0.45, back: 0.4 } as const;
const HEADLIGHT = { across: 0.36, y: 0.75, aheadM: 0.2, widthM: 2.2 } as const;
const RETIRED = { behindM: 40, aheadM: 700, beforeExitM: 30 } as const;
const HIT_BOX_SHARE = 0.92;

const headlightGlow = once(
  () =>
    new SpriteMaterial({
      map: glowTexture(),
      color: new Color(1.6, 1.55, 1.35),
      blending: AdditiveBlending,
      depthWrite: false,
    }),
);

export class ScriptedCar implements LaneObstacle {
  readonly glows = new Group();
  active = false;
  /** Along the route, and its speed that way: negative when oncoming. */
  dist = 0;
  speed = 0;
  x = 0;
  z = Number.POSITIVE_INFINITY;
  drift = false;
  yaw = 0;
  phase = 0;
  /** Half of the road that it covers, turned as it is. */
  across = 0;
  along = 0;

  constructor(readonly build: TrafficCar) {
    for (const side of [-1, 1]) {
      const glow = new Sprite(headlightGlow());
      glow.position.set(side * HEADLIGHT.across * build.width, HEADLIGHT.y, -build.length / 2 - HEADLIGHT.aheadM);
      // Any taller, and the road would cut it off with a straight edge.
      glow.scale.set(HEADLIGHT.widthM, 2 * HEADLIGHT.y, 1);
      this.glows.add(glow);
    }
    build.group.add(this.glows);
  }
}

export class TougeCars {
  readonly cars = POOL.map(([kind, paint]) => new ScriptedCar(makeTrafficCar(kind, TRAFFIC_PAINTS[paint])));
  readonly smoke = new DriftSmoke();
  /** The pass whose script is being played, and how far it has come. */
  pass: TougePass | null = null;
  nextCar = 0;
  trioSent = false;
}

/** Takes every car off the road; with a pass, begins its script. */
export function armTougeCars(pool: TougeCars, pass: TougePass | null, low: boolean): void {
  pool.pass = pass;
  pool.nextCar = 0;
  pool.trioSent = false;
  pool.smoke.reset(low);
  for (const car of pool.cars) retire(car);
}

export function retireNear(pool: TougeCars, from: number, to: number): void {
  for (const car of pool.cars) if (car.z > from && car.z < to) retire(car);
}

/** One step. Answers the car that the player hit, if `collide` lets it. */
export function updateTougeCars(
  pool: TougeCars,
  dt: number,
  d: number,
  player: TrafficPlayer,
  route: RouteGenerator,
  collide: boolean,
): ScriptedCar | null {
  const { pass, smoke } = pool;
  if (!pass) return null;
  // After a jump past the narrow road, the rest of its script would come against one-way traffic.
  if (d < pass.narrowTo) sendCars(pool, pass, d);
  let hit: ScriptedCar | null = null;
  for (const car of pool.cars) {
    if (!car.active) continue;
    car.dist += car.speed * dt;
    car.z = d - car.dist;
    if (isDone(car, pass)) {
      retire(car);
      continue;
    }
    if (car.drift) drift(car, route.curvatureAt(car.dist), smoke, dt);
    pose(car);
    if (collide && !player.crashed && touches(car, player)) hit ??= car;
  }
  smoke.update(dt, player.speed);
  return hit;
}

function sendCars(pool: TougeCars, pass: TougePass, d: number): void {
  while (pool.nextCar < pass.cars.length && pass.cars[pool.nextCar].d - START_AHEAD_M <= d) {
    const { same } = pass.cars[pool.nextCar++];
    const dist = d + START_AHEAD_M + randRange(0, SINGLE.jitterM);
    if (!start(pool, dist, same ? randRange(...SINGLE.sameWaySpeed) : -randRange(...SINGLE.oncomingSpeed))) break;
  }
  if (pool.trioSent || d < pass.drift - START_AHEAD_M) return;
  pool.trioSent = true;
  const v = -randRange(...TRIO.speed);
  for (let n = 0; n < TRIO.cars; n++) {
    const car = start(pool, d + TRIO.aheadM + n * randRange(...TRIO.gapM), v);
    if (car) {
      car.drift = true;
      car.yaw = DRIFT.yaw;
      car.phase = n * TRIO.phaseStep;
    }
  }
}

function start({ cars }: TougeCars, dist: number, speed: number): ScriptedCar | undefined {
  const car = cars.find(({ active }) => !active);
  if (!car) return undefined;
  const { width, length } = car.build;
  car.active = true;
  car.dist = dist;
  car.speed = speed;
  car.x = Math.sign(speed) * LANE_X;
  car.drift = false;
  car.yaw = 0;
  car.across = width / 2;
  car.along = length / 2;
  car.glows.visible = speed < 0;
  applyTrafficShade(car.build);
  return car;
}

function isDone({ z, speed, dist }: ScriptedCar, pass: TougePass): boolean {
  return z > RETIRED.behindM || z < -RETIRED.aheadM || (speed > 0 && dist > pass.narrowTo - RETIRED.beforeExitM);
}

function retire(car: ScriptedCar): void {
  car.active = car.build.group.visible = false;
  car.z = Number.POSITIVE_INFINITY;
}

function drift(car: ScriptedCar, curvature: number, smoke: DriftSmoke, dt: number): void {
  const { width, length } = car.build;
  car.phase += dt;
  const angle =
    DRIFT.yaw +
    DRIFT.wag * Math.sin(DRIFT.wagRate * car.phase) +
    Math.min(DRIFT.mostCurveYaw, DRIFT.curveGain * Math.abs(curvature));
  car.yaw += ((curvature > 0 ? -angle : angle) - car.yaw) * Math.min(1, DRIFT.ease * dt);
  const sin = Math.sin(car.yaw);
  const cos = Math.cos(car.yaw);
  car.across = (Math.abs(sin) * length + cos * width) / 2;
  car.along = (cos * length + Math.abs(sin) * width) / 2;
  car.x = Math.min(DRIFT.weave * Math.sin(DRIFT.weaveRate * car.phase) - LANE_X, DRIFT.overLineM - car.across);

  if (Math.random() >= DRIFT.puffsPerSecond * dt) return;
  const wheelX = (Math.random() < 0.5 ? -1 : 1) * REAR_WHEEL.across * width;
  const wheelZ = REAR_WHEEL.back * length;
  // The car faces the player, so its own axes are turned half round.
  smoke.puff(car.x - wheelX * cos - wheelZ * sin, car.z + wheelX * sin - wheelZ * cos, car.speed);
}

function pose({ build, x, z, speed, yaw }: ScriptedCar): void {
  build.group.position.set(x, 0, z);
  build.group.rotation.y = (speed < 0 ? Math.PI : 0) + yaw;
  updateTrafficLod(build, z);
}

function touches(car: ScriptedCar, player: TrafficPlayer): boolean {
  const level = Math.abs(car.z) < HIT_BOX_SHARE * (car.along + player.length / 2);
  return level && Math.abs(car.x - player.x) < HIT_BOX_SHARE * (car.across + player.width / 2);
}
