/** The buttons that shift gears: the ones that the player taught the game, or those that such a device usually has. */
import type { GamepadReader } from './GamepadReader';
import { H_GEARS, type PadConfig, type PadGearMap, saveGearMaps, usesButton } from './padConfig';

const STANDARD_GEAR_BUTTONS: PadGearMap = { up: 12, down: 13 };
/** The shoulder buttons shift too, each as long as it has no other job. */
const BUMPER_GEAR_BUTTONS = { up: 5, down: 4 } as const;
const PADDLE_GEAR_BUTTONS = { up: 4, down: 5 } as const;

/** Which gear buttons were down at the last poll. */
export class HeldGears {
  up = false;
  down = false;
  readonly h = new Array<boolean>(H_GEARS).fill(false);
}

export function isPressed(device: Gamepad | null, index: number | undefined): boolean {
  return index !== undefined && index >= 0 && device?.buttons[index]?.pressed === true;
}

function isFree(device: Gamepad, config: PadConfig, index: number): boolean {
  return index < device.buttons.length && !usesButton(config, index);
}

function gearMapOf(reader: GamepadReader, device: Gamepad, config: PadConfig): PadGearMap | null {
  const learned = reader.gearCfg.get(device.id);
  if (learned) return learned;
  if (!reader.state.wheel) return device.mapping === 'standard' ? STANDARD_GEAR_BUTTONS : null;
  const { up, down } = PADDLE_GEAR_BUTTONS;
  return reader.knownPaddles && isFree(device, config, up) && isFree(device, config, down) ? PADDLE_GEAR_BUTTONS : null;
}

function isShifting(device: Gamepad, config: PadConfig, map: PadGearMap | null, way: 'up' | 'down'): boolean {
  if (isPressed(device, map?.[way])) return true;
  const bumper = BUMPER_GEAR_BUTTONS[way];
  return map === STANDARD_GEAR_BUTTONS && isFree(device, config, bumper) && isPressed(device, bumper);
}

export function readGearButtons(reader: GamepadReader, device: Gamepad, config: PadConfig): void {
  const { prevGear } = reader;
  const { gear } = reader.state;
  const map = gearMapOf(reader, device, config);
  const up = isShifting(device, config, map, 'up');
  const down = isShifting(device, config, map, 'down');
  gear.up = up && !prevGear.up;
  gear.down = down && !prevGear.down;
  prevGear.up = up;
  prevGear.down = down;

  gear.h = 0;
  for (let slot = 0; slot < H_GEARS; slot++) {
    const engaged = isPressed(device, map?.h?.[slot]);
    if (engaged && !prevGear.h[slot]) gear.h = slot + 1;
    prevGear.h[slot] = engaged;
  }
}

export function releaseGearButtons({ state: { gear }, prevGear }: GamepadReader): void {
  gear.up = gear.down = prevGear.up = prevGear.down = false;
  gear.h = 0;
  prevGear.h.fill(false);
}

export function hasLearnedGear(reader: GamepadReader, id = reader.state.id): boolean {
  return reader.gearCfg.has(id);
}

/** The current device goes back to its usual gear buttons. */
export function clearGearButtons({ gearCfg, state }: GamepadReader): void {
  gearCfg.delete(state.id);
  saveGearMaps(gearCfg);
}
