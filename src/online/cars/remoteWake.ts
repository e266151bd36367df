/** What a remote car leaves behind it: the flames of its exhaust, and its trail. */
import type { BuiltCar } from '@/cars/build/builtCar';
import type { CarLook } from '@/cars/look/carLook';
import { flameKitOf } from '@/cars/look/fittedSoundKit';
import { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import { TrailFx, type TrailInput } from '@/render/trails/TrailFx';
import type { RemoteCar } from './RemoteCar';
import type { RemoteCars } from './RemoteCars';

const PIPE_SIDES = 12;
const NITRO_WITHIN_M = 90;
const USUAL_NITRO = 'blue';

const trailInput: TrailInput = { scroll: 0, boosting: false, throttle: false };

export function makeExhaust(look: CarLook, { pipes }: BuiltCar): ExhaustFx {
  const exhaust = new ExhaustFx(pipes, PIPE_SIDES);
  exhaust.others = true;
  exhaust.setFire(flameKitOf(look));
  exhaust.setNitroStyle(true, look.nc ?? USUAL_NITRO);
  return exhaust;
}

/** `scroll` is the speed at which the road passes the player. */
export function leaveWake(remotes: RemoteCars, car: RemoteCar, scroll: number, dt: number): void {
  const { exhaust, group, st, boosting } = car;
  const mayGlow = !remotes.lite || car.id === remotes.watchId;
  const running = st === 'run';
  exhaust.setNitro(running && boosting && mayGlow && Math.abs(group.position.z) < NITRO_WITHIN_M);
  exhaust.update(dt);

  if (mayGlow && !car.trail && !car.pending && car.look.trail !== 'off') hangTrail(remotes, car);
  if (!car.trail) return;
  car.trail.group.visible = mayGlow;
  if (!mayGlow) return;
  trailInput.scroll = scroll;
  trailInput.boosting = running && boosting;
  trailInput.throttle = running;
  car.trail.update(dt, trailInput);
}

function hangTrail({ group }: RemoteCars, car: RemoteCar): void {
  car.trail = new TrailFx();
  car.trail.others = true;
  car.trail.attach(car.look.trail, car.model);
  group.add(car.trail.group);
}
