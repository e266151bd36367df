/** Smoke and rubber from the other players' tyres, by what their cars report. */
import type { RemoteCar } from '@/online/cars/RemoteCar';
import { SkiddingWheel, type SkidSample } from '@/render/effects/smoke/SkidMarks';
import type { Game } from '../Game';
import { remoteBurn } from '../race/carStateCodes';
import { burnoutSmoke, nitroMarks, nitroSpin, STRAIGHT_MARKS } from './wheelspin';

/** From this speed on, a car that loses speed so fast has its wheels locked. */
const LOCK_UP = { deceleration: 14, fromSpeed: 20, mark: 0.6, smoke: 0.8 } as const;
/** Fainter than this leaves nothing. */
const LEAST = { smoke: 0.02, mark: 0.05 } as const;
/** From the middle of the car. */
const TYRE = { besideM: 0.75, behindM: 1.4 } as const;

class RemoteTyres {
  /** The left one first. */
  readonly wheels = [new SkiddingWheel(), new SkiddingWheel()];

  constructor(public speed: number) {}
}

const tyresOf = new WeakMap<RemoteCar, RemoteTyres>();
const burn = { hold: 0, launch: 0 };
const sample: Required<SkidSample> = { x: 0, z: 0, smoke: 0, mark: 0, life: STRAIGHT_MARKS.life };

/** `scroll` is the speed at which the road passes. */
export function markRemoteTyres({ remotes, effects: { skid } }: Game, dt: number, scroll: number): void {
  for (let i = 0; i < remotes.cars.length; i++) {
    const car = remotes.cars[i];
    let tyres = tyresOf.get(car);
    if (!tyres) {
      tyres = new RemoteTyres(car.showV);
      tyresOf.set(car, tyres);
    }
    measure(car, (tyres.speed - car.showV) / dt);
    tyres.speed = car.showV;
    const { x, z } = car.group.position;
    const works = car.group.visible && car.outAt < 0 && (sample.smoke > LEAST.smoke || sample.mark > LEAST.mark);
    for (let side = 0; side < tyres.wheels.length; side++) {
      sample.x = x + (side === 0 ? -TYRE.besideM : TYRE.besideM);
      sample.z = z + TYRE.behindM;
      if (works) skid.emit(tyres.wheels[side], sample, dt, scroll, true);
      else tyres.wheels[side].on = false;
    }
  }
}

function measure({ boosting, showV, w }: RemoteCar, deceleration: number): void {
  const nitro = boosting ? nitroSpin(showV) : 0;
  const lock = deceleration > LOCK_UP.deceleration && showV > LOCK_UP.fromSpeed ? LOCK_UP.mark : 0;
  remoteBurn(w, burn);
  sample.smoke = Math.max(nitro, LOCK_UP.smoke * lock, burnoutSmoke(burn.hold, burn.launch));
  sample.mark = STRAIGHT_MARKS.darkness * Math.max(nitroMarks(nitro), lock, burn.hold, burn.launch);
}
