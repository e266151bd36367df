// The car that each account shows.
import { restoreLook } from '@/cars/owned/clampLook';
import { layCar, type ProfileCar } from '@/cars/sync/layCar';
import { filteredLook } from '@/garage/look/lettering';
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { allowedLook, lookRightsOf } from './lookRights';

/** `own` is there while something on the car is lent: what the player goes back to. */
interface SentCar {
  look: unknown;
  own?: unknown;
}

function allowedCar(backEnd: BackEnd, account: Account, sent: SentCar): ProfileCar {
  const rights = lookRightsOf(backEnd, account);
  const own = sent.own ? allowedLook(backEnd, account, sent.own) : undefined;
  return { look: restoreLook(filteredLook(sent.look, rights.switches), own ?? null, rights), own };
}

/** Judged again on the way out: a loan or a membership may have ended since it was stored. */
export function profileCarOf(backEnd: BackEnd, account: Account): ProfileCar | null {
  const row = backEnd.store.get<SentCar>`SELECT look, own FROM profile_cars WHERE account_id = ${account.id}`;
  return row ? allowedCar(backEnd, account, row) : null;
}

/**
 * Answers the car that the profile then shows.
 * @param was as the sender knew it before; without it, the car is taken whole
 */
export function setProfileCar(backEnd: BackEnd, account: Account, sent: SentCar, was?: SentCar): ProfileCar {
  const allowed = allowedCar(backEnd, account, sent);
  const now = was && profileCarOf(backEnd, account);
  const car = now ? layCar(now, allowedCar(backEnd, account, was), allowed) : allowed;
  backEnd.store.run`
    INSERT OR REPLACE INTO profile_cars (account_id, look, own) VALUES (${account.id}, ${car.look}, ${car.own ?? null})`;
  return car;
}
