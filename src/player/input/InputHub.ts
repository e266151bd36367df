/**
 * Every way of driving in one place. Keys, touch buttons, the drag rail and tilt report whenever they like; once per
 * step `readInput` merges them into the one record that the car understands.
 */
import { a11yState } from '@/shell/a11y/a11yState';
import type { DriveInput } from './DriveInput';
import { DragRail, listenToDragRail, listenToTilt, releaseDragRail, Tilt } from './dragAndTilt';
import { listenToKeys } from './driveKeys';
import { forgetTaps, HeldActions, isDown, refreshHeld } from './heldActions';
import { listenToTouches, reacquireFingers, releaseFingers, TouchButtons } from './touchButtons';

export type SteerMode = 'buttons' | 'drag' | 'tilt' | 'wheel';

/** Display frames to wait for the controls to be laid out again after a pause. */
const REARM_TRIES = 20;

export class InputHub {
  mode: SteerMode = 'buttons';
  /** Steering of the drag rail or the tilt, −1 to 1. */
  analog = 0;
  /** The handbrake exists only while the tyre model is armed. */
  handbrakeOn = false;
  lookBlocked = false;
  /** With the nitro toggle: the nitro is latched on, and its button was down at the last read. */
  boostLatch = false;
  boostWas = false;
  /** Three fingers were taken away at once, most likely by a gesture of the phone's own. */
  onMultiCancel: (() => void) | null = null;

  readonly actions = new HeldActions();
  readonly touch: TouchButtons;
  readonly rail: DragRail;
  readonly tilt = new Tilt();
  readonly input: DriveInput = { steer: 0, throttle: false, brake: false, boost: false, handbrake: false };

  /** The hub lives as long as the page, so its listeners are never removed. */
  constructor(readonly controls: HTMLElement) {
    this.touch = new TouchButtons(controls);
    this.rail = new DragRail(controls);
    listenToTouches(this);
    listenToKeys(this);
    listenToDragRail(this);
    listenToTilt(this);
    window.addEventListener('blur', () => clearInput(this));
  }

  get lookBack(): boolean {
    return !this.lookBlocked && isDown(this.actions, 'look');
  }
}

/** The record is refilled by every read; the caller may overwrite its fields but not keep it. */
export function readInput(hub: InputHub): DriveInput {
  const { actions, input } = hub;
  const digital = Number(isDown(actions, 'right')) - Number(isDown(actions, 'left'));
  input.steer = digital || hub.analog;
  input.direct = false;
  input.throttle = isDown(actions, 'throttle');
  input.throttleAmount = undefined;
  input.brake = isDown(actions, 'brake');
  input.boost = nitroRequest(hub, isDown(actions, 'boost'));
  input.handbrake = hub.handbrakeOn && isDown(actions, 'handbrake');
  forgetTaps(actions);
  return input;
}

function nitroRequest(hub: InputHub, down: boolean): boolean {
  const pressed = down && !hub.boostWas;
  hub.boostWas = down;
  latchBoost(hub, a11yState.nitroToggle && hub.boostLatch !== pressed);
  return a11yState.nitroToggle ? hub.boostLatch : down;
}

function latchBoost(hub: InputHub, latched: boolean): void {
  if (hub.boostLatch === latched) return;
  hub.boostLatch = latched;
  hub.touch.buttons.get('boost')?.classList.toggle('latched', latched);
}

export function resetBoost(hub: InputHub): void {
  hub.boostWas = false;
  latchBoost(hub, false);
}

/** After each step of the car: a latch lets go when the nitro ran out or was refused. */
export function settleBoost(hub: InputHub, carBoosting: boolean): void {
  if (!carBoosting) latchBoost(hub, false);
}

export function setSteerMode(hub: InputHub, mode: SteerMode): void {
  releaseDragRail(hub);
  hub.mode = mode;
  hub.analog = 0;
  hub.tilt.tiltZero = null;
}

/** The way the phone is held now becomes straight ahead. */
export function calibrateTilt({ tilt }: InputHub): void {
  tilt.tiltZero = tilt.tiltOn ? tilt.tiltRaw : null;
}

/** Lets go of everything. Kept pointers press nothing until they move or `rearmInput` finds them again. */
export function clearInput(hub: InputHub, keepPointers = false): void {
  releaseFingers(hub.touch, keepPointers);
  releaseDragRail(hub);
  hub.actions.keys.clear();
  forgetTaps(hub.actions);
  refreshHeld(hub);
}

/** Gives fingers that stayed down through a pause their buttons back. */
export function rearmInput(hub: InputHub, tries = REARM_TRIES): void {
  if (hub.touch.fingers.size === 0) return;
  if (reacquireFingers(hub.touch)) refreshHeld(hub);
  else if (tries > 0) requestAnimationFrame(() => rearmInput(hub, tries - 1));
}
