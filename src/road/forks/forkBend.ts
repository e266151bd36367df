/**
 * A fork is modelled as one straight road; this tells the world bend where to pull its halves apart. Inside the fork
 * the player's half stays under the car, and the other half moves away by twice the opening.
 */
import type { Object3D } from 'three';
import { BEND, BEND_UNIFORMS } from '@/render/bend/worldBend';
import { FORK_RAMP_M, FORK_TUNING, forkEnvelope, type RoadFork } from './ForkPlanner';

/** The shader reads an origin this far off the centre as "all of it on that side". */
const FOLLOW_X = 0.001;

/** `side` is the car's; it holds the view only once the car is `inside`. Call it after the bend has been sampled. */
export function showFork(fork: RoadFork, d: number, carX: number, side: number, inside: boolean): void {
  const { uFork, uForkRef, uForkCar } = BEND_UNIFORMS;
  uFork.value.set(fork.a - d, fork.b - d, FORK_RAMP_M, FORK_TUNING.half);
  uForkRef.value.set(inside ? side : 0, 1 / FORK_TUNING.band);
  uForkCar.value.set(carX, side);
  if (inside) bendView(fork, d, side);
}

export function hideFork(): void {
  const { uFork, uForkRef, uForkCar } = BEND_UNIFORMS;
  uFork.value.set(1e6, 2e6, 1, 0);
  uForkRef.value.set(0, 1);
  uForkCar.value.set(0, 0);
}

/** Makes effects that lie around the car travel with its carriageway; side 0 lets them go. */
export function followSide(objects: readonly Object3D[], side: number): void {
  for (let nth = 0; nth < objects.length; nth++) objects[nth].position.x = side * FOLLOW_X;
}

/** The player's carriageway curves away from the centre line as seen from the car's own place and heading on it. */
function bendView(fork: RoadFork, d: number, side: number): void {
  const samples = BEND_UNIFORMS.uBendX.value;
  const here = forkEnvelope(fork, d);
  const slope = forkEnvelope(fork, d + 0.5) - forkEnvelope(fork, d - 0.5);
  for (let sample = 1; sample < BEND.samples; sample++) {
    const aheadM = sample * BEND.spacingM;
    samples[sample] += side * FORK_TUNING.half * (forkEnvelope(fork, d + aheadM) - here - aheadM * slope);
  }
}
