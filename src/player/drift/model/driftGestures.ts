/** Reads the driver's hands for the tyre model: taps, flicks, handbrake pulls, and which of them start a drift. */
import type { DriftModelFrame } from '../DriftModel';
import { DRIFT_MODEL_TUNING as T } from '../driftModelTuning';

/** Longer than every window below. */
const LONG_AGO = 9;

export class DriftGestures {
  /** The car has already run the tap filter in this step. */
  tapped = false;
  /** Seconds that the brake has been held, and since brake and nitro were released. */
  brakeT = LONG_AGO;
  brakeUpT = LONG_AGO;
  nitroUpT = LONG_AGO;
  brakeWas = false;
  nitroWas = false;
  /** This brake press stands for the handbrake. */
  hbTap = false;
  /** Seconds left of a clutch kick. */
  clutchT = 0;

  /** The side last steered to, and the seconds since the steer left it. */
  steerSide = 0;
  steerSideT = LONG_AGO;
  flick = false;

  hbHeld = false;
  hbPressed = false;
  hbDoubleTap = false;
  hbAgo = LONG_AGO;
  /** After a spin the handbrake starts nothing until it is released. */
  hbLock = false;
  /** Brake and nitro together: the touch screen's stand-in for the handbrake. */
  combo = false;
  comboPressed = false;
}

export function filterTaps(gestures: DriftGestures, brake: boolean, nitroKey: boolean, dt: number): boolean {
  if (brake && !gestures.brakeWas) {
    gestures.brakeT = 0;
    gestures.hbTap = T.freioDeMaoCelular && gestures.brakeUpT < T.toqueDuplo;
  }
  if (brake) gestures.brakeT += dt;
  else gestures.hbTap = false;
  gestures.brakeUpT = brake ? 0 : gestures.brakeUpT + dt;
  gestures.brakeWas = brake;

  const nitroDoubleTap = nitroKey && !gestures.nitroWas && gestures.nitroUpT < T.toqueDuplo;
  if (T.clutchKick && nitroDoubleTap) gestures.clutchT = T.tracao.clutchTempo;
  gestures.nitroUpT = nitroKey ? 0 : gestures.nitroUpT + dt;
  gestures.nitroWas = nitroKey;
  return gestures.hbTap;
}

export function readGestures(gestures: DriftGestures, frame: DriftModelFrame): void {
  if (!gestures.tapped) filterTaps(gestures, frame.brake, frame.nitroKey, frame.dt);
  gestures.tapped = false;
  gestures.clutchT = Math.max(0, gestures.clutchT - frame.dt);
  readFlick(gestures, frame);
  readHandbrake(gestures, frame);
  const combo = frame.brake && frame.nitroKey && !gestures.hbHeld;
  gestures.comboPressed = combo && !gestures.combo;
  gestures.combo = combo;
}

function readFlick(gestures: DriftGestures, { steer, dt }: DriftModelFrame): void {
  const side = Math.abs(steer) > T.entrada.flickVolante ? Math.sign(steer) : 0;
  gestures.flick = side * gestures.steerSide < 0 && gestures.steerSideT <= T.entrada.flickTempo;
  gestures.steerSideT = side === 0 ? gestures.steerSideT + dt : 0;
  if (side !== 0) gestures.steerSide = side;
}

function readHandbrake(gestures: DriftGestures, frame: DriftModelFrame): void {
  const held = frame.controls && (frame.handbrake || gestures.hbTap);
  gestures.hbAgo += frame.dt;
  gestures.hbPressed = held && !gestures.hbHeld;
  gestures.hbDoubleTap = gestures.hbPressed && gestures.hbAgo <= T.giro360.toqueDuplo;
  if (gestures.hbPressed) gestures.hbAgo = 0;
  if (!held) gestures.hbLock = false;
  gestures.hbHeld = held;
}

export function wantsDrift(gestures: DriftGestures, frame: DriftModelFrame): boolean {
  if (!frame.controls || frame.speed < T.entrada.velMin) return false;
  const steering = Math.abs(frame.steer) > T.entrada.volante;
  if (frame.boosting && steering) return true;
  if (!T.semNitro) return false;
  const brakeStab = frame.brake && !gestures.hbTap && gestures.brakeT <= T.entrada.toqueFreio;
  return (
    (gestures.hbHeld && !gestures.hbLock) ||
    (steering && (brakeStab || gestures.clutchT > 0)) ||
    (gestures.flick && frame.speed >= T.entrada.flickVelMin)
  );
}
