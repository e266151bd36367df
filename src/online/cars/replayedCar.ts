/** Drives another player's car from a recording, in place of what the relay reports. */
import type { RemoteCar, RemoteRunState } from './RemoteCar';

export interface RecordedCar {
  /** The car is in the race at this time. */
  on: boolean;
  /** How far the car is, in metres. */
  d: number;
  /** Metres to the right of the road's middle. */
  x: number;
  /** The speed in m/s. */
  v: number;
  boosting: boolean;
  flash: boolean;
  /** Whether the car still runs, or how its race ended. */
  st: RemoteRunState;
  /** How the car drifts and burns its tyres, packed by `burnWire`. */
  w: number;
}

const NOWHERE_D = -1e6;
/** A car that was out before the picture jumped there is gone at once. */
const LONG_GONE_S = 2;

/** `clock` is the cars' own, and `jumped` says that nothing is to glide here from where it was. */
export function replaySet(car: RemoteCar, recorded: RecordedCar, clock: number, jumped: boolean): void {
  const { on, boosting, flash, w } = recorded;
  car.d = car.showD = on ? recorded.d : NOWHERE_D;
  car.x = recorded.x;
  car.v = car.showV = recorded.v;
  if (jumped || !on) car.showX = recorded.x;
  car.at = clock;
  car.lead = 0;
  car.boosting = on && boosting;
  car.flash = on && flash;
  car.w = w;
  const st = on ? recorded.st : 'out';
  if (st === 'run') car.outAt = -1;
  else if (car.st === 'run' || jumped) car.outAt = jumped ? clock - LONG_GONE_S : clock;
  car.st = st;
}
