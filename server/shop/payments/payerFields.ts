// What the user record tells of an account's purchases: bonuses that are due, the club, and its personal offers.
import type { Account } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { clubRecord } from '../club/clubs';
import { testerDiscount } from './products';
import { topUpFields } from './topUps';

export function payerFields(backEnd: BackEnd, { id, offerStart }: Account) {
  return {
    ...topUpFields(backEnd, id),
    testerDisc: testerDiscount(backEnd, id),
    clube: clubRecord(backEnd, id) ?? undefined,
    offerStart: offerStart ?? undefined,
  };
}
