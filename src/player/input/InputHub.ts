/**
 * Every way of driving in one place. Keys, touch buttons, the drag rail, tilt, the touch wheel and pads report whenever
 * they like; once per step `readInput` merges them into the one record that the car understands.
 */
import { a11yState } from '@/shell/a11y/a11yState';
import { mediaMatches } from '@/shell/device';
import type { DriveInput } from './DriveInput';
import { DragRail, dragOn, listenToDragRail, listenToTilt, releaseDragRail, Tilt } from './dragAndTilt';
import { listenToKeys } from './driveKeys';
import { forgetTaps, HeldActions, isDown, refreshHeld } from './heldActions';
import { onLetGo } from './letGo';
import { GamepadReader, heldFree, isPadLive } from './pad/GamepadReader';
import { FREE_PAD_BUTTONS } from './pad/padConfig';
import { SteerFeel } from './SteerFeel';
import { TouchWheel } from './TouchWheel';
import { listenToTouches, reacquireFingers, releaseFingers, TouchButtons } from './touchButtons';

export type SteerMode = 'buttons' | 'drag' | 'tilt' | 'wheel';

/** Display frames to wait for the controls to be laid out again after a pause. */
const REARM_TRIES = 20;
/** How far a pedal must be down to count, to accelerate and to brake. */
const PAD = { pedalFrom: 0.04, throttleFrom: 0.15, brakeFrom: 0.25 } as const;

export class InputHub {
  mode: SteerMode = 'buttons';
  /** Steering of the drag rail or the tilt, −1 to 1. */
  analog = 0;
  /** The handbrake exists only while the tyre model is armed. */
  handbrakeOn = false;
  lookBlocked = false;
  /** With the nitro toggle: the nitro is latched on. */
  boostLatch = false;
  /** Its button was down at the last read, or may be down still from the press that began or resumed the run. */
  boostWas = false;
  /** Three fingers were taken away at once, most likely by a gesture of the phone's own. */
  onMultiCancel: (() => void) | null = null;

  readonly actions = new HeldActions();
  readonly touch: TouchButtons;
  readonly rail: DragRail;
  readonly tilt = new Tilt();
  readonly wheel = new TouchWheel();
  readonly feel = new SteerFeel();
  readonly pad = new GamepadReader();
  readonly coarsePointer = mediaMatches('(pointer: coarse)');
  /** When the last read was; the touch wheel's spring and the feel keep real time. */
  readAt = 0;
  readonly input: DriveInput = { steer: 0, throttle: false, brake: false, boost: false, handbrake: false };

  /** The hub lives as long as the page, so its listeners are never removed. */
  constructor(readonly controls: HTMLElement) {
    this.touch = new TouchButtons(controls);
    this.rail = new DragRail(controls);
    const wheelElement = controls.querySelector<HTMLElement>('.steer-wheel');
    if (wheelElement) this.wheel.attach(wheelElement);
    listenToTouches(this);
    listenToKeys(this);
    listenToDragRail(this);
    listenToTilt(this);
    onLetGo(() => suspendInput(this));
    // Out of this window, fingers are lifted unheard as well.
    window.addEventListener('blur', () => clearInput(this));
  }

  /** Only as long as it is held: unlike a touch of the brake, a glance that is over needs no step to see it. */
  get lookBack(): boolean {
    return !this.lookBlocked && (this.actions.held.has('look') || this.pad.state.held.look);
  }
}

/** The record is refilled by every read; the caller may overwrite its fields but not keep it. */
export function readInput(hub: InputHub): DriveInput {
  const { actions, input, pad } = hub;
  const live = isPadLive(pad);
  const { throttle, brake, held } = pad.state;
  input.throttle = isDown(actions, 'throttle') || (live && throttle > PAD.throttleFrom);
  input.brake = isDown(actions, 'brake') || (live && brake > PAD.brakeFrom);
  input.boost = nitroRequest(hub, isDown(actions, 'boost') || (live && held.boost));
  input.handbrake =
    hub.handbrakeOn && (isDown(actions, 'handbrake') || (live && heldFree(pad, FREE_PAD_BUTTONS.handbrake)));
  readSteering(hub, live);
  forgetTaps(actions);
  return input;
}

/** Keys and arrows always win; then a touch wheel in use; then a pad in hand; then the mode's own way. */
function readSteering(hub: InputHub, padLive: boolean): void {
  const { actions, input, wheel, feel, mode } = hub;
  const now = performance.now();
  const dt = hub.readAt > 0 ? (now - hub.readAt) / 1000 : 0;
  hub.readAt = now;
  const digital = Number(isDown(actions, 'right')) - Number(isDown(actions, 'left'));
  const byWheel = mode === 'wheel' && digital === 0 && (wheel.touching || wheel.angle !== 0 || !padLive);
  const byPad = padLive && digital === 0 && !byWheel;
  input.direct = byWheel || byPad;
  input.throttleAmount = undefined;
  if (byPad) {
    const { steer, throttle } = hub.pad.state;
    input.steer = steer;
    input.throttleAmount = throttle > PAD.pedalFrom ? throttle : Number(isDown(actions, 'throttle'));
  } else if (byWheel) {
    input.steer = feel.step(wheel.step(dt), dt, false);
  } else {
    input.steer = feel.step(digital || hub.analog, dt, digital !== 0 || mode === 'buttons');
  }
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
  hub.boostWas = true;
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
  hub.wheel.angle = 0;
  hub.wheel.release();
}

/** Both in percent. */
export function setSteerFeel({ feel, wheel }: InputHub, sensitivity: number, smoothing: number): void {
  feel.sens = sensitivity;
  feel.smooth = smoothing;
  wheel.sensScale = feel.scale;
  wheel.paintLocks();
}

/** The way the phone is held now becomes straight ahead. */
export function calibrateTilt({ tilt }: InputHub): void {
  tilt.tiltZero = tilt.tiltOn ? tilt.tiltRaw : null;
}

/** Lets go of everything. */
export function clearInput(hub: InputHub): void {
  hub.touch.fingers.clear();
  releaseDragRail(hub);
  hub.wheel.release();
  suspendInput(hub);
}

/** Releases all input. Fingers are still followed, but do nothing until they move or `rearmInput` finds them. */
export function suspendInput(hub: InputHub): void {
  releaseFingers(hub.touch);
  if (hub.mode === 'drag') hub.analog = 0;
  hub.wheel.rest();
  hub.actions.keys.clear();
  forgetTaps(hub.actions);
  refreshHeld(hub);
  hub.boostWas = true;
}

/** Gives fingers that stayed down through a pause back what they hold: a button, the rail, the wheel. */
export function rearmInput(hub: InputHub, tries = REARM_TRIES): void {
  dragOn(hub);
  hub.wheel.wake();
  if (hub.touch.fingers.size === 0) return;
  if (reacquireFingers(hub.touch)) refreshHeld(hub);
  else if (tries > 0) requestAnimationFrame(() => rearmInput(hub, tries - 1));
}
