/** The look features that the server switches on. The device remembers them, so a start does not wait for it. */
import { DAY_MS } from '@/base/durations';
import type { LaunchAnswer } from '@/base/launchTable';
import { CARRIOLA_ID, CARRIOLA_ITEM } from '@/cars/catalogue/modelIds';
import { isS2Car, S2_CAR_IDS } from '@/cars/catalogue/passS2Cars';
import { basicPartsOn } from '@/cars/parts/basicParts';
import { devOverride, FlagCache } from '@/shell/launch/flagCache';
import { switchOn } from '@/shell/launch/launchSwitches';
import type { LookSwitches } from './lookRights';

/** Trusted for a month, so that a player who comes back offline still finds the car in the garage. */
const CAR_SWITCH_TRUST_MS = 30 * DAY_MS;

const s2Switch = new FlagCache('corvena.s2cars', CAR_SWITCH_TRUST_MS);
const nitroSwitch = new FlagCache('corvena.corNitro');
const carriolaSwitch = new FlagCache('corvena.carriola', CAR_SWITCH_TRUST_MS);
/** Has no record of its own: until the server answers, the common record of the switches tells. */
let escapeKits: boolean | undefined;
/** What the server has told this page about. */
const told = new Set<keyof LookSwitches>();

/**
 * The switches as the rules of looks take them. A look is saved without what they take off it, so one that the device
 * no longer trusts takes nothing off before the server has answered.
 */
export function lookSwitches(): LookSwitches {
  return {
    s2Cars: s2CarsOn() || !told.has('s2Cars'),
    carriola: carriolaOn() || !told.has('carriola'),
    escapeKits: escapeKitsOn() || !told.has('escapeKits'),
    basicParts: basicPartsOn(),
  };
}

function s2CarsOn(): boolean {
  return s2Switch.get('on');
}

export function setS2Cars(on: boolean): void {
  told.add('s2Cars');
  if (on) s2Switch.set({ on });
  else s2Switch.clear();
}

export function s2CarUsable(id: string, owned: readonly string[]): boolean {
  return isS2Car(id) && lookSwitches().s2Cars && owned.includes(`car:${id}`);
}

export function ownedS2Cars(owned: readonly string[]): string[] {
  return S2_CAR_IDS.filter((id) => s2CarUsable(id, owned));
}

/** Whether a player's nitro colour travels with the look. */
export function nitroColorsOn(): boolean {
  return devOverride('corNitro') ?? nitroSwitch.get('on');
}

export function setNitroColorFlag({ corNitro }: LaunchAnswer): void {
  nitroSwitch.set({ on: corNitro === true });
}

export function carriolaOn(): boolean {
  return carriolaSwitch.get('on');
}

export function setCarriolaFlag(on: boolean): void {
  told.add('carriola');
  if (on) carriolaSwitch.set({ on });
  else carriolaSwitch.clear();
}

export function carriolaOwned(owned: readonly string[]): boolean {
  return lookSwitches().carriola && owned.includes(CARRIOLA_ITEM);
}

export function carriolaList(owned: readonly string[]): string[] {
  return carriolaOwned(owned) ? [CARRIOLA_ID] : [];
}

/** Whether exhaust sound kits are heard, seen and sold. */
export function escapeKitsOn(): boolean {
  return escapeKits ?? switchOn('escape2');
}

export function setEscapeKitsFlag(on: boolean): void {
  told.add('escapeKits');
  escapeKits = on;
}
