/** The crash: the car spins, hops and slides to a halt, until the run ends or it is revived. */
import { clamp, randRange } from '@/base/maths';
import { placeCar, resetBody } from './carBody';
import { clearWall, laneLimitAt, sideOf } from './carWalls';
import { loseDrift } from './drift/driftAssist';
import { crashDriftLink } from './drift/driftModelLink';
import type { PlayerCar } from './PlayerCar';
import { curveWallLimit, laneLimit } from './wallLimits';

const IMPACT = { speedKept: 0.45, spinMin: 4, spinMax: 6.5, lazySpin: 0.6, slideMin: 3, slideMax: 6 } as const;
/** Fades are rates per second. */
const TUMBLE = { speedFade: 1.8, slideFade: 1.6, spinFade: 1.4, intoWallM: 0.3, bounce: -0.4 } as const;
const HOP = { heightM: 0.3, rate: 10, fade: 3.5 } as const;
const ROCK = { roll: 0.06, rate: 14, fade: 3 } as const;
const REVIVE_CURVE_GAP_M = 0.5;

export class CrashTumble {
  crashTime = 0;
  spinVel = 0;
  slideVel = 0;
}

/** `side` is the side that was hit, −1 or 1; the car is thrown the other way. */
export function crashCar(car: PlayerCar, side: number): void {
  const { tumble } = car;
  car.crashed = true;
  car.boosting = false;
  car.speed *= IMPACT.speedKept;
  crashDriftLink(car);
  loseDrift(car);
  tumble.crashTime = 0;
  tumble.spinVel = -side * randRange(IMPACT.spinMin, IMPACT.spinMax) * (Math.random() < 0.5 ? 1 : IMPACT.lazySpin);
  tumble.slideVel = -side * randRange(IMPACT.slideMin, IMPACT.slideMax);
}

export function updateTumble(car: PlayerCar, dt: number): void {
  const { body, tumble, visual } = car;
  car.throttle = car.scraping = false;
  tumble.crashTime += dt;
  car.speed *= Math.exp(-TUMBLE.speedFade * dt);

  car.x += tumble.slideVel * dt;
  const limit = laneLimitAt(car.road, car.x) + TUMBLE.intoWallM;
  if (Math.abs(car.x) > limit) {
    car.x = sideOf(car.x) * limit;
    tumble.slideVel *= TUMBLE.bounce;
  }
  tumble.slideVel *= Math.exp(-TUMBLE.slideFade * dt);
  body.yaw += tumble.spinVel * dt;
  tumble.spinVel *= Math.exp(-TUMBLE.spinFade * dt);

  const t = tumble.crashTime;
  visual.position.y = Math.abs(Math.sin(HOP.rate * t)) * HOP.heightM * Math.exp(-HOP.fade * t);
  visual.rotation.set(0, body.yaw, Math.sin(ROCK.rate * t) * ROCK.roll * Math.exp(-ROCK.fade * t));
  placeCar(car);
}

export function resetTumble(car: PlayerCar): void {
  car.crashed = false;
  car.tumble.crashTime = car.tumble.spinVel = car.tumble.slideVel = 0;
}

/** Sets the car straight and rolling again, far enough from a curve wall not to hit it at once. */
export function reviveCar(car: PlayerCar, speed: number): void {
  const { road } = car;
  clearWall(car);
  resetTumble(car);
  car.steer = car.vx = 0;
  car.boosting = false;
  car.speed = speed;
  car.x = clamp(car.x, -laneLimit(road.shoulderL), laneLimit(road.shoulderR));
  if (road.wallCurve > 0) {
    const limit = curveWallLimit(laneLimitAt(road, car.x), road.wallCurve) - REVIVE_CURVE_GAP_M;
    car.x = clamp(car.x, -limit, limit);
  }
  resetBody(car);
}
