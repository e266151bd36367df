/** One frame in the life of a doll: it feels the car, reacts to it or does as it likes, and takes its pose. */
import { applyPose } from './applyPose';
import type { PassengerSignals } from './dollRecords';
import { stepAim, stepBody, stepCamLook, stepSprings } from './life/dollDynamics';
import { stepBlink, stepIdle } from './life/idleLife';
import { feelRoad, runDelayed } from './life/reactions';
import type { Passenger } from './Passenger';
import { stepMode } from './poseModes';

const LONGEST_STEP_S = 0.05;

/** A doll whose animation has failed stays as it is: the others in the car, and the race, go on. */
export function updateDoll(doll: Passenger, dt: number, signals: PassengerSignals): void {
  if (doll.broken) return;
  try {
    step(doll, Math.min(dt, LONGEST_STEP_S), signals);
  } catch (error) {
    doll.broken = true;
    console.warn('passageiro: animação parou', error);
  }
}

function step(doll: Passenger, dt: number, signals: PassengerSignals): void {
  const { act, eject } = doll;
  doll.time += dt;
  if (eject.ejectCooldown > 0) eject.ejectCooldown -= dt;
  stepBody(doll, signals, dt);
  // Whoever sees with this body's eyes looks around by themselves.
  if (!doll.headless) {
    stepCamLook(doll, signals, dt);
    stepAim(doll, signals, dt);
    feelRoad(doll, signals);
    runDelayed(doll, dt);
    stepMode(doll, dt);
    if (act.mode === 'idle') stepIdle(doll, signals, dt);
    stepBlink(doll, dt);
  }
  stepSprings(doll, dt);
  applyPose(doll, signals, dt);
}
