// The rules of looks as the server asks them: with its own switches, and one account's items and loans.
import type { CarLook } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { carOwned } from '@/cars/owned/carOwnership';
import { clampLook } from '@/cars/owned/clampLook';
import type { LookRights, LookSwitches } from '@/cars/owned/lookRights';
import { filteredLook } from '@/garage/look/lettering';
import { type Account, isVip } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { installedPieces } from '../economy/trunk/pieces';
import { launchSwitches } from '../status/switches';
import { basicTrialLeft } from './basicParts';
import { ownedForGood } from './levelCars';
import { lentItems } from './loans';

export function lookSwitchesOf(backEnd: BackEnd): LookSwitches {
  const { s2, carriola, escape2, pecasBasicas } = launchSwitches(backEnd);
  return {
    s2Cars: s2 === true,
    carriola: carriola === true,
    escapeKits: escape2 === true,
    basicParts: pecasBasicas === true,
  };
}

/** What the account may use at this moment. */
export function lookRightsOf(backEnd: BackEnd, account: Account): LookRights {
  const owned = [...ownedForGood(backEnd, account), ...lentItems(backEnd, account.id)];
  return {
    switches: lookSwitchesOf(backEnd),
    vip: isVip(backEnd, account),
    basicTrialMs: basicTrialLeft(backEnd, account),
    owned,
    tk: installedPieces(backEnd, account.id),
  };
}

/** Not for a car that is only lent, locked by its level, or made up. */
export function ownsCar(backEnd: BackEnd, account: Account, model: string): boolean {
  const rights = { switches: lookSwitchesOf(backEnd), vip: false, owned: ownedForGood(backEnd, account) };
  return sanitizeLook({ model }, rights.switches).model === model && carOwned(model, rights);
}

/** A valid look from whatever was sent, without anything that the account may not use. */
export function allowedLook(backEnd: BackEnd, account: Account, sent: unknown): CarLook {
  const rights = lookRightsOf(backEnd, account);
  return clampLook(filteredLook(sent, rights.switches), rights);
}
