/** How a remote car stands on the road: it leans into a change of lane, slides, sways under nitro and spins in a crash. */
import type { RemoteCar } from '@/online/cars/RemoteCar';
import { DriftSway } from '@/player/drift/DriftSway';

const YAW = { share: 0.8, leastSpeed: 8 } as const;
const SPIN = { most: 2.4, rate: 2.2 } as const;
/** `w` counts burning rubber in its lower digits, and with these steps says how the car slides. */
const BAND = { size: 20, drifting: 1, driftTyres: 2 } as const;
const STILL_RAD = 0.004;

const pivot = { x: 0, z: 0 };

/** `z` is where it is from the player, and `previousX` where it was across the road in the last frame. */
export function poseCar(car: RemoteCar, z: number, previousX: number, dt: number, clock: number): void {
  const { group, vis, model } = car;
  group.position.set(vis.x, 0, z);
  if (dt > 0) turnBody(car, (vis.x - previousX) / dt, dt, clock);
  if (!car.drift) return;
  DriftSway.pivot(car.drift.ang, DriftSway.frontAxle(model.wheels), pivot);
  group.position.x += pivot.x;
  group.position.z += pivot.z;
}

function turnBody(car: RemoteCar, vx: number, dt: number, clock: number): void {
  const { group, model, showV } = car;
  group.rotation.y = slides(car, vx, dt)?.ang ?? -YAW.share * Math.atan2(vx, Math.max(showV, YAW.leastSpeed));
  if (car.st === 'crash') {
    group.rotation.y = (car.id % 2 ? 1 : -1) * SPIN.most * (1 - Math.exp(-SPIN.rate * (clock - car.outAt)));
  }
  for (let i = 0; i < model.wheels.length; i++) model.wheels[i].rotation.x -= (showV / model.wheelR) * dt;
}

/** Answers the slide under way. It lasts until the body has swung back. */
function slides(car: RemoteCar, vx: number, dt: number): DriftSway | null {
  const { boosting, model, showV, st } = car;
  const band = Math.floor(car.w / BAND.size);
  const running = st === 'run';
  const drifting = running && band === BAND.drifting;
  const kicked = running && band === BAND.driftTyres && boosting && !car.wasBoosting;
  car.wasBoosting = boosting;
  if (drifting || kicked) car.drift ??= new DriftSway();
  if (kicked) car.drift?.sway();

  const { drift } = car;
  if (!drift) return null;
  if (drifting || (running && (drift.swaying || Math.abs(drift.ang) > STILL_RAD))) {
    DriftSway.steerFront(model.wheels, drift.update(dt, showV, vx, vx, boosting, Number(drifting)));
    return drift;
  }
  DriftSway.turnFront(model.wheels, 0);
  car.drift = null;
  return null;
}
