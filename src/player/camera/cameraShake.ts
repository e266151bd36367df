/** Shakes, kicks and rumble. They move the camera after it has been placed and never feed back into its smoothing. */
import { damp } from '@/base/maths';
import { a11yState } from '@/shell/a11y/a11yState';
import type { CameraRig } from './CameraRig';

/** Rates are radians per second; no two share a factor, so that the pattern does not repeat. */
const SHAKE = {
  most: 1.5,
  metres: 0.35,
  roll: 0.03,
  fade: 4,
  xRates: [71, 37],
  yRates: [83, 29],
  rollRate: 53,
} as const;
const KICK = { mostDeg: 6, fade: 5 } as const;
const BOOST_RUMBLE = { xShare: 0.5, xRate: 61, yRate: 47, yPhase: 1.3, fromM: 0 } as const;
const SPEED_RUMBLE = { xShare: 0.4, xRate: 57, yRate: 43, yPhase: 0.7, fromM: 0.0005, metres: 0.03 } as const;
const NEGLIGIBLE = 0.001;

export function addShake(rig: CameraRig, amount: number): void {
  const scale = rig.active.shake;
  rig.shake = Math.min(SHAKE.most * scale, rig.shake + amount * scale);
}

/** Widens the view by some degrees for a moment. */
export function addKick(rig: CameraRig, degrees: number): void {
  const scale = a11yState.photo ? 0 : rig.active.kick;
  rig.kick = Math.min(KICK.mostDeg * scale, rig.kick + degrees * scale);
}

export function fadeKick(rig: CameraRig, dt: number): void {
  rig.kick = damp(rig.kick, 0, KICK.fade, dt);
}

export function shakeCamera(rig: CameraRig, dt: number): void {
  const { chase, custom } = rig;
  fadeKick(rig, dt);
  rumble(rig, BOOST_RUMBLE, chase.profile.boostRumble * chase.boost);
  if (custom && !rig.showroom.on && !a11yState.reduceMotion) {
    rumble(rig, SPEED_RUMBLE, (custom.speed / 100 - 1) * SPEED_RUMBLE.metres * chase.speedK ** 2);
  }
  jolt(rig, dt);
}

function rumble({ camera, time }: CameraRig, kind: typeof BOOST_RUMBLE | typeof SPEED_RUMBLE, metres: number): void {
  if (metres <= kind.fromM) return;
  camera.position.x += kind.xShare * metres * Math.sin(kind.xRate * time);
  camera.position.y += metres * Math.sin(kind.yRate * time + kind.yPhase);
}

/** `share` is how much of the shake this camera feels, and `roll` how far that turns it. */
export function jolt(rig: CameraRig, dt: number, share = 1, roll: number = SHAKE.roll): void {
  const { camera, time } = rig;
  if (rig.shake <= NEGLIGIBLE) return;
  const metres = SHAKE.metres * rig.shake ** 2 * share;
  camera.position.x += (metres * (Math.sin(SHAKE.xRates[0] * time) + Math.sin(SHAKE.xRates[1] * time))) / 2;
  camera.position.y += (metres * (Math.sin(SHAKE.yRates[0] * time) + Math.sin(SHAKE.yRates[1] * time))) / 2;
  camera.rotateZ(roll * metres * Math.sin(SHAKE.rollRate * time));
  rig.shake = damp(rig.shake, 0, SHAKE.fade, dt);
}
