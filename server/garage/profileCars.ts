// The car that each account shows.
import type { CarLook } from '@/cars/look/carLook';
import { restoreLook } from '@/cars/owned/clampLook';
import { filteredLook } from '@/garage/look/lettering';
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { allowedLook, lookRightsOf } from './lookRights';

/** `own` is there while something on the car is lent: what the player goes back to. */
type ProfileCar<Look> = { look: Look; own?: Look | null };

function allowedCar(backEnd: BackEnd, account: Account, sent: ProfileCar<unknown>): ProfileCar<CarLook> {
  const rights = lookRightsOf(backEnd, account);
  const own = sent.own ? allowedLook(backEnd, account, sent.own) : null;
  return { look: restoreLook(filteredLook(sent.look, rights.switches), own, rights), own };
}

/** Judged again on the way out: a loan or a membership may have ended since it was stored. */
export function profileCarOf(backEnd: BackEnd, account: Account): ProfileCar<CarLook> | null {
  const row = backEnd.store.get<ProfileCar<unknown>>`
    SELECT look, own FROM profile_cars WHERE account_id = ${account.id}`;
  return row ? allowedCar(backEnd, account, row) : null;
}

export function setProfileCar(backEnd: BackEnd, account: Account, sent: ProfileCar<unknown>): void {
  const { look, own } = allowedCar(backEnd, account, sent);
  backEnd.store.run`
    INSERT OR REPLACE INTO profile_cars (account_id, look, own) VALUES (${account.id}, ${look}, ${own})`;
}
