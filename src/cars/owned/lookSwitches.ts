/** The look features that the server switches on. The device remembers them, so a start does not wait for it. */
import { asRecord } from '@/base/fields';
import { CAR_SWITCH_TRUST_MS } from '@/cars/catalogue/passS2Cars';
import { devOverride, FlagCache, readTrusted } from '@/shell/launch/flagCache';

export const CARRIOLA_ID = 'carriola';
const CARRIOLA_ITEM = 'xc:carriola';

const nitroSwitch = new FlagCache('corvena.corNitro');
const carriolaSwitch = new FlagCache('corvena.carriola', CAR_SWITCH_TRUST_MS);
/** Has no record of its own: until the server answers, the common record of the switches tells. */
let escapeKits: boolean | undefined;

/** Whether a player's nitro colour travels with the look. */
export function nitroColorsOn(): boolean {
  return devOverride('corNitro') ?? nitroSwitch.get('on');
}

export function setNitroColorFlag(launch: unknown): void {
  nitroSwitch.set({ on: asRecord(launch).corNitro === true });
}

export function carriolaOn(): boolean {
  return carriolaSwitch.get('on');
}

export function setCarriolaFlag(on: boolean): void {
  if (on) carriolaSwitch.set({ on });
  else carriolaSwitch.clear();
}

export function isCarriola(id: unknown): boolean {
  return id === CARRIOLA_ID;
}

export function carriolaOwned(owned: readonly string[]): boolean {
  return carriolaOn() && owned.includes(CARRIOLA_ITEM);
}

export function carriolaList(owned: readonly string[]): string[] {
  return carriolaOwned(owned) ? [CARRIOLA_ID] : [];
}

/** Whether looks keep their exhaust sound kit. */
export function escapeKitsOn(): boolean {
  escapeKits ??= asRecord(readTrusted('corvena.launch').v).escape2 === true;
  return escapeKits;
}

export function setEscapeKitsFlag(on: boolean): void {
  escapeKits = on;
}
