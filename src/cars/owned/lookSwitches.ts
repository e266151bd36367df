/** The switches of the server that decide what a look may hold. */
import { CARRIOLA_ID, CARRIOLA_ITEM } from '@/cars/catalogue/modelIds';
import { isS2Car, S2_CAR_IDS } from '@/cars/catalogue/passS2Cars';
import { serverHasAnswered, switchOn } from '@/shell/launch/launchSwitches';
import type { LookSwitches } from './lookRights';

/**
 * The switches as the rules of looks take them. A look is saved without what they take off it, so a car or a sound kit
 * that the device no longer trusts stays until the server has answered.
 */
export function lookSwitches(): LookSwitches {
  const keepsAll = !serverHasAnswered();
  return {
    s2Cars: keepsAll || switchOn('s2'),
    carriola: keepsAll || switchOn('carriola'),
    escapeKits: keepsAll || switchOn('escape2'),
    basicParts: switchOn('pecasBasicas'),
  };
}

export function s2CarUsable(id: string, owned: readonly string[]): boolean {
  return isS2Car(id) && lookSwitches().s2Cars && owned.includes(`car:${id}`);
}

export function ownedS2Cars(owned: readonly string[]): string[] {
  return S2_CAR_IDS.filter((id) => s2CarUsable(id, owned));
}

export function carriolaOwned(owned: readonly string[]): boolean {
  return lookSwitches().carriola && owned.includes(CARRIOLA_ITEM);
}

export function carriolaList(owned: readonly string[]): string[] {
  return carriolaOwned(owned) ? [CARRIOLA_ID] : [];
}
