/** What surrounds a remote car and stays behind it: the flames of its exhaust, the smoke of its engine kit, its trail. */
import type { BuiltCar } from '@/cars/build/builtCar';
import { nitroColorOfLook } from '@/cars/cosmetics/nitroChoice';
import type { CarLook } from '@/cars/look/carLook';
import { flameKitOf } from '@/cars/look/fittedSoundKit';
import { trafficTierLow } from '@/cars/traffic/trafficLod';
import { engineKitFromLook } from '@/cars/upgrades/engineKit';
import { OPAQUE } from '@/online/cars/fades/fadedMaterials';
import type { RemoteCar } from '@/online/cars/RemoteCar';
import type { RemoteCars } from '@/online/cars/RemoteCars';
import { KitSmoke } from '@/render/effects/smoke/KitSmoke';
import { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import { TrailFx, type TrailInput } from '@/render/trails/TrailFx';
import { a11yState } from '@/shell/a11y/a11yState';

const PIPE_SIDES = 12;
const NITRO_WITHIN_M = 90;
const USUAL_NITRO = 'blue';
const SMOKE_LENGTH_M = 4.4;

/**
 * Shared by the cars: leaveWake refills it just before each trail's update, so between calls it
 * holds the values of the car that came last.
 */
const trailInput: TrailInput = { scroll: 0, boosting: false, throttle: false };

/**
 * The caller adds its group to the scene and has to dispose of it, as wearWhenCompiled does when
 * the car left during compiling.
 */
export function makeExhaust(look: CarLook, { pipes }: BuiltCar): ExhaustFx {
  const exhaust = new ExhaustFx(pipes, PIPE_SIDES);
  exhaust.others = true;
  exhaust.setFire(flameKitOf(look));
  exhaust.setNitroStyle(true, nitroColorOfLook(look, USUAL_NITRO));
  return exhaust;
}

/**
 * Meant to run once for a car, since a second call would hang another smoke beside the first.
 */
export function lightKitSmoke(car: RemoteCar): void {
  if (!engineKitFromLook(car.look).fx) return;
  car.smoke = new KitSmoke(SMOKE_LENGTH_M, trafficTierLow());
  car.group.add(car.smoke.group);
}

/** `scroll` is the speed at which the road passes the player. */
export function leaveWake(remotes: RemoteCars, car: RemoteCar, scroll: number, dt: number): void {
  const { exhaust, group, st, boosting } = car;
  const mayGlow = !remotes.lite || car.id === remotes.watchId;
  const running = st === 'run';
  // The distance counts ahead and behind alike: at z = -89 the nitro may burn, at z = 90 it may
  // not.
  exhaust.setNitro(running && boosting && mayGlow && Math.abs(group.position.z) < NITRO_WITHIN_M);
  exhaust.update(dt);
  showSmoke(car, mayGlow, dt);

  // Waits until the build is settled, because the trail is attached to the model worn at that
  // moment, and wearModel would hide a quick one. After the last failed try `pending` is cleared
  // too, and the quick model gets the trail.
  if (mayGlow && !car.trail && !car.pending && car.look.trail !== 'off') hangTrail(remotes, car);
  if (!car.trail) return;
  car.trail.group.visible = mayGlow;
  if (!mayGlow) return;
  trailInput.scroll = scroll;
  trailInput.boosting = running && boosting;
  trailInput.throttle = running;
  car.trail.update(dt, trailInput);
}

/** A car that is seen through hides nothing of the road, and neither may its smoke. */
function showSmoke({ smoke, fade }: RemoteCar, allowed: boolean, dt: number): void {
  if (!smoke) return;
  smoke.group.visible = allowed && fade.step === OPAQUE;
  if (smoke.group.visible) smoke.update(dt, a11yState.photo || a11yState.reduceMotion);
}

function hangTrail({ group }: RemoteCars, car: RemoteCar): void {
  car.trail = new TrailFx();
  car.trail.others = true;
  car.trail.attach(car.look.trail, car.model);
  // It hangs in the group of all the cars, not in this car's, so it does not move or turn with the
  // car, and wearStep has to fade it separately.
  group.add(car.trail.group);
}
