// The car that each account shows.
import type { CarLook } from '@/cars/look/carLook';
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { allowedLook } from './lookRights';

/** Judged again on the way out: a loan or a membership may have ended since it was stored. */
export function profileCarOf(backEnd: BackEnd, account: Account): CarLook | undefined {
  const row = backEnd.store.get<{ look: unknown }>`SELECT look FROM profile_cars WHERE account_id = ${account.id}`;
  return row && allowedLook(backEnd, account, row.look);
}

export function setProfileCar(backEnd: BackEnd, account: Account, sent: unknown): void {
  const look = allowedLook(backEnd, account, sent);
  backEnd.store.run`INSERT OR REPLACE INTO profile_cars VALUES (${account.id}, ${look})`;
}
