/** Bounces every car over the planned speed bumps; the player's also thumps and sparks. */
import { AdditiveBlending, Color, Group, Mesh, MeshBasicMaterial, type Object3D } from 'three';
import { msToKmh, randRange } from '@/base/maths';
import { radialSpriteStrip, type Stops } from '@/render/textures/byteImages';
import { dataTexture } from '@/render/textures/canvasTextures';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { flatPlane } from '@/scenery/kit/kitGeometry';
import { a11yState } from '@/shell/a11y/a11yState';
import { BumpPlanner } from './BumpPlanner';
import { bumpPose, lastAtOrBefore, levelRide, type Ride } from './bumpRide';
import { grown, IDLE, type RidingCar, RoadStrike, type StrikeHost, UNDERSIDE } from './RoadStrike';

const THUMP = { fromKmh: 40, rangeKmh: 260, most: 1.15 } as const;
const SCRAPE = { fromKmh: 170, rangeKmh: 130, most: 1 } as const;
const SPARKING = { fromKmh: 130, rangeKmh: 170, most: 1.2 } as const;
const FEEL = {
  shake: { least: 0.04, gain: 0.4, power: 1.5 },
  buzz: { fromKmh: 50, doubleFrom: 0.55, singleMs: 14, frontMs: 18, rearMs: 26 },
} as const;

/** In seconds after the strike: the nose grounds at once, the tail as it comes down. */
const PHASES = { frontUntil: 0.05, rearFrom: 0.16, rearFor: 0.14, over: 0.6 } as const;
const SPARKS_PER_SECOND = { front: 420, rear: 760 } as const;
const SPLITTER_AHEAD_M = 0.1;
/** Another car's axles lie this share of its length from its middle. */
const AXLE_SHARE = 0.31;
/** No car can be seen from farther away than this. */
const SIGHT_M = 1200;

const GLOW = {
  widthM: 2.6,
  lengthM: 4.8,
  y: 0.025,
  sizePx: 64,
  front: 0.45,
  full: 0.6,
  low: 0.35,
  faintest: 0.01,
  flicker: 0.2,
} as const;
const GLOW_STOPS: Stops = [
  [0, 1],
  [0.35, 0.55],
  [0.97, 0],
];

export class SpeedBumps {
  readonly strike = new RoadStrike();
  /** The light of the sparks on the road under the car. */
  readonly glow = buildGlow();
  readonly group = new Group().add(this.strike.sparks.group, this.glow);
  /** Null while the road has no bumps. */
  plan: BumpPlanner | null = null;

  /** The other cars that are off the ground: as of the last step, and so far in this one. */
  readonly lifted = new Set<Object3D>();
  readonly seen = new Set<Object3D>();
  readonly otherRide: Ride = { y: 0, pitch: 0 };
}

function buildGlow() {
  const { sizePx, widthM, lengthM } = GLOW;
  const material = new MeshBasicMaterial({
    map: dataTexture(radialSpriteStrip(sizePx, [GLOW_STOPS]), sizePx, sizePx),
    color: new Color(2.6, 1.45, 0.45),
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
  });
  const glow = new Mesh(flatPlane(widthM, lengthM), material);
  glow.renderOrder = 2;
  glow.frustumCulled = false;
  glow.visible = false;
  return glow;
}

export function setBumpRoute(bumps: SpeedBumps, route: RouteGenerator | null, radars: readonly number[] = []): void {
  bumps.plan = route && new BumpPlanner(route, radars);
  bumps.strike.reset();
  bumps.glow.visible = false;
}

/** One step of the player's car; writes its ride into `out`. */
export function rideBumps(bumps: SpeedBumps, dt: number, car: RidingCar, host: StrikeHost, out: Ride): void {
  const { plan, strike } = bumps;
  levelRide(out);
  if (!plan) return;
  plan.update();
  const front = car.wd - car.zf;
  bumpPose(plan.list, front, car.wd - car.zr, car.v, out);

  const from = strike.rollTo(front, car.live);
  if (lastAtOrBefore(plan.list, front) > lastAtOrBefore(plan.list, from)) hit(strike, car, host);
  if (strike.since !== IDLE && dt > 0) playAftermath(bumps, dt, car, host);
  strike.moveSparks(dt, car.v);
}

function hit(strike: RoadStrike, car: RidingCar, host: StrikeHost): void {
  const kmh = msToKmh(car.v);
  const strength = grown(kmh, THUMP);
  strike.begin(car, grown(kmh, SPARKING));
  host.playBump(strength, strike.rearDelay, grown(kmh, SCRAPE));
  strike.makeFelt(kmh, strength, FEEL, host);
}

function playAftermath({ strike, glow }: SpeedBumps, dt: number, car: RidingCar, { low }: StrikeHost): void {
  strike.since += dt;
  const frontShare = strike.since / PHASES.frontUntil;
  const rearShare = (strike.since - PHASES.rearFrom) / (PHASES.rearFor + strike.rearDelay);
  let light = 0;
  if (frontShare < 1) {
    strike.spray(car, UNDERSIDE, car.zf - SPLITTER_AHEAD_M, SPARKS_PER_SECOND.front, dt, low);
    light = GLOW.front * (1 - frontShare);
  } else if (rearShare > 0 && rearShare < 1) {
    strike.spray(car, UNDERSIDE, 'rear', SPARKS_PER_SECOND.rear, dt, low);
    light = Math.sin(Math.PI * rearShare);
  }
  if (strike.since > PHASES.over) strike.since = IDLE;

  light *= Math.min(1, strike.sparkK) * (low ? GLOW.low : GLOW.full);
  glow.visible = light > GLOW.faintest && strike.since !== IDLE && !a11yState.photo;
  glow.material.opacity = light * randRange(1 - GLOW.flicker, 1);
  glow.position.set(car.x, GLOW.y, (car.zf + car.zr) / 2);
}

/** Most roads have no bump in sight for miles, and then no car needs to be asked. */
export function bumpInSight({ plan }: SpeedBumps, wd: number): boolean {
  if (!plan) return false;
  const last = lastAtOrBefore(plan.list, wd + SIGHT_M);
  return last >= 0 && plan.list[last] > wd - SIGHT_M;
}

/**
 * Bounces another car's model, after it has been placed; `wd` is the road distance of the player. Call
 * `settleOtherCars` once all have had their turn.
 */
export function bounceOtherCar(bumps: SpeedBumps, model: Object3D, length: number, speed: number, wd: number): void {
  const { plan, otherRide } = bumps;
  const halfWheelbase = AXLE_SHARE * length;
  const d = wd - model.position.z;
  if (!plan || !bumpPose(plan.list, d + halfWheelbase, d - halfWheelbase, speed, otherRide)) return;
  model.position.y = otherRide.y;
  model.rotation.x = otherRide.pitch;
  bumps.lifted.add(model);
  bumps.seen.add(model);
}

/** Puts back on the ground the cars that did not bounce in this step. */
export function settleOtherCars({ lifted, seen }: SpeedBumps): void {
  if (lifted.size === 0) return;
  for (const model of lifted) {
    if (seen.delete(model)) continue;
    model.position.y = model.rotation.x = 0;
    lifted.delete(model);
  }
}
