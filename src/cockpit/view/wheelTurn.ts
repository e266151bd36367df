/** The steering wheel of the cabin: it follows the car, or the real wheel that the player holds, turn for turn. */
import { MathUtils } from 'three';
import { damp } from '@/base/maths';
import { followSideKeys } from '@/player/input/heldKeys';
import * as pad from '@/player/input/pad/GamepadReader';
import type { CockpitDirector } from '../director/CockpitDirector';
import type { SteeringWheel } from '../steeringWheel/wheelRecords';

const EASE_S = 0.035;
/** For the settings, while no controller tells its own. */
const USUAL_LOCK_DEG = 900;

export class WheelTurn {
  /** Radians, as shown. */
  spinVis = 0;
  /** The wheel has just come into view, and takes its place at once. */
  spinFresh = true;
  /** While these keys steer, a real wheel that lies there untouched says nothing. */
  readonly keys = { l: false, r: false };
}

export function installSteerKeys({ wheel }: CockpitDirector): void {
  followSideKeys(wheel.keys, 'left', 'right');
}

export function turnWheel(
  director: CockpitDirector,
  { spin, maxTurn }: SteeringWheel,
  steer: number,
  dt: number,
): void {
  const { wheel } = director;
  const held = heldTurn(director);
  const target = held ?? -steer * maxTurn;
  const atOnce = held !== null || wheel.spinFresh || dt <= 0;
  wheel.spinVis = atOnce ? target : damp(wheel.spinVis, target, 1 / EASE_S, dt);
  wheel.spinFresh = false;
  spin.rotation.z = wheel.spinVis;
}

/** How far the player's own wheel is turned; null when there is none, or it is not what steers. */
function heldTurn({ wheel: { keys }, replay, watched, game }: CockpitDirector): number | null {
  const { connected, needsSetup, wheel, steerRaw, id } = game.input.pad.state;
  const steers = connected && wheel && !needsSetup && !keys.l && !keys.r && !replay.active && !watched.spec;
  return steers ? (-steerRaw * pad.wheelLock(game.input.pad, id) * MathUtils.DEG2RAD) / 2 : null;
}

/** The connected wheel controller, or null. */
export function wheelId({ game }: CockpitDirector): string | null {
  const { connected, wheel, id } = game.input.pad.state;
  return connected && wheel ? id : null;
}

/** Degrees from lock to lock. */
export function wheelLock(director: CockpitDirector): number {
  const id = wheelId(director);
  return id === null ? USUAL_LOCK_DEG : pad.wheelLock(director.game.input.pad, id);
}

export function wheelLockGuessed(director: CockpitDirector): boolean {
  const id = wheelId(director);
  return id !== null && pad.wheelLockGuessed(director.game.input.pad, id);
}

export function setWheelLock(director: CockpitDirector, degrees: number): void {
  const id = wheelId(director);
  if (id !== null) pad.setWheelLock(director.game.input.pad, id, degrees);
}
