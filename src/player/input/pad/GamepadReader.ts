/**
 * Gamepads and steering wheels. Every step polls the browser's list, follows the device that was touched last, and
 * turns its axes and buttons into one `PadState` through that device's mapping.
 */
import { isOneOf } from '@/base/fields';
import { clamp } from '@/base/maths';
import { a11yState } from '@/shell/a11y/a11yState';
import { padSlots, watchPads, whenPadsWatched } from '@/shell/padWatch';
import {
  DEFAULT_PAD_CONFIG,
  loadGearMaps,
  loadPadConfigs,
  loadPadSettings,
  PAD_ACTIONS,
  type PadAction,
  type PadConfig,
  type PadSettings,
  pedalValue,
  savePadSettings,
  WHEEL_LOCK_ANGLES,
} from './padConfig';
import { guessWheelLock, hasKnownPaddles, isWheel, padDisplayName } from './padDevices';
import { HeldGears, isPressed, readGearButtons, releaseGearButtons } from './padGears';

/** Until a device has been seen, only one poll in so many asks the browser. */
const IDLE_POLLS = 60;
/** An axis this far from its rest makes its device the current one. */
const TAKES_OVER_AT = 0.35;
const IN_USE = { steer: 0.05, pedal: 0.1, throttleForManual: 0.2, forMs: 4000 } as const;
const WHEEL = { deadZone: 0.015, softLinear: 0.55, softSquare: 0.45 } as const;

const noButtons = (): Record<PadAction, boolean> => ({ boost: false, look: false, lights: false, pause: false });

export class PadState {
  connected = false;
  /** The browser's id of the device, which is the key of all that is stored about it, and the name to show. */
  id = '';
  name = '';
  wheel = false;
  /** The device has no mapping, and everything below stays at zero. */
  needsSetup = false;

  /** −1 to 1, after and before dead zone, range and curve. */
  steer = 0;
  steerRaw = 0;
  throttle = 0;
  brake = 0;
  readonly held = noButtons();
  /** These two tell what went down at this poll; `h` is the H-shifter's gear from 1, or 0. */
  readonly pressed = noButtons();
  readonly gear = { up: false, down: false, h: 0 };
}

export class GamepadReader {
  readonly state = new PadState();
  readonly settings = loadPadSettings();
  /** By device id: the stored mappings, the learned gear buttons, and the axes at rest. */
  readonly configs = loadPadConfigs();
  readonly gearCfg = loadGearMaps();
  readonly rest = new Map<string, readonly number[]>();

  /** The current device as of the last poll, and the place in the browser's list of the one touched last. */
  device: Gamepad | null = null;
  index = -1;
  /** Read from the device's name when it becomes the current one. */
  guessedLock = 0;
  knownPaddles = false;
  readonly prevGear = new HeldGears();
  /** These were pressed in a menu, and drive once they have been let go. */
  readonly spent = noButtons();

  activeAt = -Infinity;
  /** The throttle has been pressed since the game last cleared this. */
  pedalUsed = false;
  seen = false;
  idlePolls = 0;
  /** A device came, went or was replaced. */
  onChange: ((state: PadState) => void) | null = null;

  constructor() {
    whenPadsWatched(() => {
      for (const type of ['gamepadconnected', 'gamepaddisconnected']) addEventListener(type, () => pollPad(this, true));
    });
  }
}

export function pollPad(reader: GamepadReader, force = false): PadState {
  const { state } = reader;
  if (force) watchPads();
  else if (!reader.seen && ++reader.idlePolls % IDLE_POLLS !== 0) return state;

  const device = pickDevice(reader);
  const changed = device?.id !== reader.device?.id;
  reader.device = device;
  if (changed) meetDevice(reader, device);

  const config = device && configOf(reader, device);
  state.needsSetup = device !== null && config === null;
  if (device && config) readDevice(reader, device, config);
  else releaseAll(reader);
  if (changed || force) reader.onChange?.(state);
  return state;
}

function pickDevice(reader: GamepadReader): Gamepad | null {
  const slots = padSlots();
  let first: Gamepad | null = null;
  let current: Gamepad | null = null;
  for (let slot = 0; slot < slots.length; slot++) {
    const device = slots[slot];
    if (!device?.connected) continue;
    reader.seen = true;
    first ??= device;
    const rest = reader.rest.get(device.id);
    if (!rest) reader.rest.set(device.id, [...device.axes]);
    else if (isTouched(device, rest)) reader.index = device.index;
    if (device.index === reader.index) current = device;
  }
  return current ?? first;
}

function isTouched({ axes, buttons }: Gamepad, rest: readonly number[]): boolean {
  for (let i = 0; i < buttons.length; i++) if (buttons[i].pressed) return true;
  for (let i = 0; i < axes.length; i++) if (Math.abs(axes[i] - (rest[i] ?? 0)) > TAKES_OVER_AT) return true;
  return false;
}

function meetDevice(reader: GamepadReader, device: Gamepad | null): void {
  const { state } = reader;
  state.connected = device !== null;
  state.id = device?.id ?? '';
  state.name = device ? padDisplayName(device.id) : '';
  state.wheel = device !== null && isWheel(device);
  reader.guessedLock = guessWheelLock(state.id);
  reader.knownPaddles = hasKnownPaddles(state.id);
}

function configOf({ configs, state }: GamepadReader, device: Gamepad): PadConfig | null {
  return configs.get(device.id) ?? (device.mapping === 'standard' && !state.wheel ? DEFAULT_PAD_CONFIG : null);
}

function releaseAll(reader: GamepadReader): void {
  const { state } = reader;
  state.steer = state.steerRaw = state.throttle = state.brake = 0;
  for (let i = 0; i < PAD_ACTIONS.length; i++) state.held[PAD_ACTIONS[i]] = state.pressed[PAD_ACTIONS[i]] = false;
  releaseGearButtons(reader);
}

function readDevice(reader: GamepadReader, device: Gamepad, config: PadConfig): void {
  const { state } = reader;
  readSteering(reader, device, config);
  state.throttle = pedalValue(device, config.throttle);
  state.brake = pedalValue(device, config.brake);
  const anyHeld = readButtons(reader, device, config);
  readGearButtons(reader, device, config);

  const driven = Math.abs(state.steer) > IN_USE.steer || Math.max(state.throttle, state.brake) > IN_USE.pedal;
  if (driven || anyHeld) reader.activeAt = performance.now();
  if (state.throttle > IN_USE.throttleForManual) reader.pedalUsed = true;
}

function readSteering(reader: GamepadReader, device: Gamepad, { steer }: PadConfig): void {
  const { state, settings } = reader;
  const raw = ((device.axes[steer.axis] ?? 0) - steer.center) / (steer.right - steer.center || 1);
  state.steerRaw = clamp(raw, -1, 1);
  state.steer = state.wheel
    ? wheelSteering(state.steerRaw, settings.wheelLocks.get(device.id) ?? reader.guessedLock, settings)
    : clamp(pastDeadZone(raw, settings.deadzone) * settings.sensitivity, -1, 1);
}

function wheelSteering(turned: number, lockDeg: number, { wheelRange, wheelCurve }: PadSettings): number {
  const steer = pastDeadZone(clamp((turned * lockDeg) / wheelRange, -1, 1), WHEEL.deadZone);
  return wheelCurve === 'soft' ? steer * (WHEEL.softLinear + WHEEL.softSquare * Math.abs(steer)) : steer;
}

function pastDeadZone(value: number, deadZone: number): number {
  return Math.abs(value) < deadZone ? 0 : (value - Math.sign(value) * deadZone) / (1 - deadZone);
}

/** Answers whether any is down. */
function readButtons({ state, spent }: GamepadReader, device: Gamepad, { buttons }: PadConfig): boolean {
  const { held, pressed } = state;
  let anyHeld = false;
  for (let i = 0; i < PAD_ACTIONS.length; i++) {
    const action = PAD_ACTIONS[i];
    const down = isPressed(device, buttons[action]);
    anyHeld ||= down;
    spent[action] &&= down;
    pressed[action] = down && !spent[action] && !held[action];
    held[action] = down && !spent[action];
  }
  return anyHeld;
}

/** A menu has taken them. The B that ends a pause must not look back too, nor an A fire the nitro or start a run. */
export function spendPresses({ state: { held, pressed }, spent }: GamepadReader): void {
  for (let i = 0; i < PAD_ACTIONS.length; i++) {
    const action = PAD_ACTIONS[i];
    spent[action] ||= held[action];
    held[action] = pressed[action] = false;
  }
}

export function isPadReady({ state }: GamepadReader): boolean {
  return state.connected && !state.needsSetup;
}

/** The player has the device in hand. One that was put down leaves the steering to touch again. */
export function isPadLive(reader: GamepadReader): boolean {
  return isPadReady(reader) && performance.now() - reader.activeAt < IN_USE.forMs;
}

/** A button that the default mapping leaves free. On any other mapping nobody knows what it is for. */
export function heldFree({ device, state, configs }: GamepadReader, index: number): boolean {
  return device?.mapping === 'standard' && !state.wheel && !configs.has(device.id) && isPressed(device, index);
}

export interface Rumble {
  /** The two motors, 0 to 1. */
  strong: number;
  weak: number;
  ms: number;
}

/** A crash, whether it happens now or is played again. */
export const CRASH_RUMBLE: Readonly<Rumble> = { strong: 1, weak: 1, ms: 450 };

export function rumble({ device }: GamepadReader, { strong, weak, ms }: Rumble): void {
  if (a11yState.vibration === 'off') return;
  const effect = { duration: ms, strongMagnitude: clamp(strong, 0, 1), weakMagnitude: clamp(weak, 0, 1) };
  device?.vibrationActuator?.playEffect?.('dual-rumble', effect).catch(() => {
    // A device without motors, or one pulled out just now.
  });
}

/** Degrees that this wheel turns from lock to lock. */
export function wheelLock({ settings }: GamepadReader, id: string): number {
  return settings.wheelLocks.get(id) ?? guessWheelLock(id);
}

export function wheelLockGuessed({ settings }: GamepadReader, id: string): boolean {
  return !settings.wheelLocks.has(id);
}

export function setWheelLock({ settings }: GamepadReader, id: string, degrees: number): void {
  if (!id || !isOneOf(degrees, WHEEL_LOCK_ANGLES)) return;
  settings.wheelLocks.set(id, degrees);
  savePadSettings(settings);
}
