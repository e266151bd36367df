// A bare player's car and a way to hold its controls for a while.
import { normalizePerf } from '@/cars/upgrades/carPerf';
import { updateCar } from '@/player/carPhysics';
import { setUpgrades } from '@/player/carPower';
import type { DriveInput } from '@/player/input/DriveInput';
import { PlayerCar } from '@/player/PlayerCar';

/** Shoulders so wide that no test drive finds a wall. */
const OPEN_FIELD_M = 1000;

export function carAt(speed: number, { driftTyres = false, walls = false } = {}): PlayerCar {
  const car = new PlayerCar();
  car.speed = speed;
  car.rules.manualThrottle = false;
  if (!walls) car.road.shoulderL = car.road.shoulderR = OPEN_FIELD_M;
  if (driftTyres) setUpgrades(car, normalizePerf({ tire: 'drift', tireOwn: ['drift'] }));
  return car;
}

interface HoldOptions {
  /** The cruise target; by default the speed that the car has. */
  target?: number;
  hz?: number;
  afterStep?: (dt: number) => void;
}

export function hold(car: PlayerCar, seconds: number, keys: Partial<DriveInput> = {}, options: HoldOptions = {}): void {
  const { target = car.speed, hz = 120, afterStep } = options;
  const input = { steer: 0, brake: false, boost: false, ...keys };
  for (let step = 0; step < Math.round(seconds * hz); step++) {
    updateCar(car, 1 / hz, input, target, true);
    afterStep?.(1 / hz);
  }
}
