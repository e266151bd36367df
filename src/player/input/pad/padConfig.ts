/** What the game remembers about pads and wheels: which input does what on each device, and how steering feels. */
import { asRecord, isFiniteNumber, isOneOf, isRecord, numberIn, oneOf } from '@/base/fields';
import { clamp } from '@/base/maths';
import { readRecord, writeJson } from '@/base/storage';

const KEYS = { configs: 'corvena.pad', settings: 'corvena.padSettings', gears: 'corvena.padGear' } as const;

export const PAD_ACTIONS = ['boost', 'look', 'lights', 'pause'] as const;
export type PadAction = (typeof PAD_ACTIONS)[number];

/** An axis pedal carries its values when released and when fully pressed. */
export type Pedal = { button: number } | { axis: number; rest: number; full: number };

export interface PadConfig {
  /** The axis's values at full right and at rest. */
  steer: { axis: number; right: number; center: number };
  throttle: Pedal;
  brake: Pedal;
  buttons: Partial<Record<PadAction, number>>;
}

export interface PadGearMap {
  up?: number;
  down?: number;
  /** The buttons of an H-shifter's gears, first gear first. */
  h?: number[];
}

export const H_GEARS = 7;
export const NO_BUTTON = -1;
/** No browser reports more axes or buttons than this. */
const MOST_INPUTS = 128;

/** Left stick, triggers, and A, B, Y and Start of the standard layout. */
export const DEFAULT_PAD_CONFIG: Readonly<PadConfig> = {
  steer: { axis: 0, right: 1, center: 0 },
  throttle: { button: 7 },
  brake: { button: 6 },
  buttons: { boost: 0, look: 1, lights: 3, pause: 9 },
};
/** What it leaves free: X, and the shoulder buttons, which also shift gears. */
export const FREE_PAD_BUTTONS = { radio: 2, horn: 4, handbrake: 5 } as const;

/** Degrees that the wheel is turned for full steering, and degrees that it can turn; both sides together. */
export const WHEEL_RANGES = [90, 135, 180, 270, 360] as const;
export const WHEEL_LOCK_ANGLES = [270, 360, 540, 900, 1080] as const;

export type PadSettings = ReturnType<typeof loadPadSettings>;

export function loadPadSettings() {
  const raw = readRecord(KEYS.settings);
  return {
    sensitivity: numberIn(raw.sensitivity, 0.4, 2, 1),
    deadzone: numberIn(raw.deadzone || undefined, 0, 0.3, 0.06),
    wheelRange: oneOf(raw.wheelRange, WHEEL_RANGES, 180),
    wheelCurve: oneOf(raw.wheelCurve, ['linear', 'soft'], 'linear'),
    wheelLocks: byDevice<number>(raw.wheelLocks, (angle) => (isOneOf(angle, WHEEL_LOCK_ANGLES) ? angle : null)),
  };
}

export function savePadSettings(settings: PadSettings): void {
  writeJson(KEYS.settings, { ...settings, wheelLocks: Object.fromEntries(settings.wheelLocks) });
}

export function loadPadConfigs(): Map<string, PadConfig> {
  return byDevice(readRecord(KEYS.configs), parseConfig);
}

export function savePadConfigs(configs: ReadonlyMap<string, PadConfig>): void {
  writeJson(KEYS.configs, Object.fromEntries(configs));
}

export function loadGearMaps(): Map<string, PadGearMap> {
  return byDevice(readRecord(KEYS.gears), parseGearMap);
}

export function saveGearMaps(maps: ReadonlyMap<string, PadGearMap>): void {
  writeJson(KEYS.gears, Object.fromEntries(maps));
}

/** A device whose entry is unfit counts as never set up, and harms no other. */
function byDevice<Entry>(stored: unknown, parse: (value: unknown) => Entry | null): Map<string, Entry> {
  const entries = new Map<string, Entry>();
  for (const [id, value] of Object.entries(asRecord(stored))) {
    const entry = parse(value);
    if (entry !== null) entries.set(id, entry);
  }
  return entries;
}

function isIndex(value: unknown): value is number {
  return isFiniteNumber(value) && Number.isInteger(value) && value >= 0 && value < MOST_INPUTS;
}

function parsePedal(value: unknown): Pedal | null {
  const { button, axis, rest, full } = asRecord(value);
  if (isIndex(button)) return { button };
  return isIndex(axis) && isFiniteNumber(rest) && isFiniteNumber(full) ? { axis, rest, full } : null;
}

function parseConfig(value: unknown): PadConfig | null {
  const raw = asRecord(value);
  const { axis, right, center } = asRecord(raw.steer);
  const [throttle, brake] = [parsePedal(raw.throttle), parsePedal(raw.brake)];
  if (!isIndex(axis) || !isFiniteNumber(right) || !isFiniteNumber(center) || !throttle || !brake) return null;

  const stored = asRecord(raw.buttons);
  const buttons: PadConfig['buttons'] = {};
  for (const action of PAD_ACTIONS) {
    const index = stored[action];
    if (isIndex(index)) buttons[action] = index;
  }
  return { steer: { axis, right, center }, throttle, brake, buttons };
}

function parseGearMap(value: unknown): PadGearMap | null {
  if (!isRecord(value)) return null;
  const { up, down, h } = value;
  const map: PadGearMap = {};
  if (isIndex(up)) map.up = up;
  if (isIndex(down)) map.down = down;
  if (Array.isArray(h) && h.some(isIndex)) map.h = h.slice(0, H_GEARS).map((at) => (isIndex(at) ? at : NO_BUTTON));
  return Object.keys(map).length > 0 ? map : null;
}

/** Whether the mapping has given this button a job, as a pedal or as an action. */
export function usesButton({ throttle, brake, buttons }: PadConfig, index: number): boolean {
  if (isPedalButton(throttle, index) || isPedalButton(brake, index)) return true;
  for (let i = 0; i < PAD_ACTIONS.length; i++) if (buttons[PAD_ACTIONS[i]] === index) return true;
  return false;
}

function isPedalButton(pedal: Pedal, index: number): boolean {
  return 'button' in pedal && pedal.button === index;
}

/** How far the pedal is pressed, 0 to 1. */
export function pedalValue(device: Gamepad, pedal: Pedal): number {
  if ('button' in pedal) return device.buttons[pedal.button]?.value ?? 0;
  const { axis, rest, full } = pedal;
  return clamp(((device.axes[axis] ?? rest) - rest) / (full - rest || 1), 0, 1);
}
