// What the staff decide about a creator, through `npm run admin -- role`.
import { isCreatorCode, maskCode } from '@/account/creator/creatorCode';
import type { Account } from '../account/accounts';
import { AdminError, oneOfArgument } from '../admin/adminCommand';
import type { BackEnd } from '../BackEnd';
import { giveItem } from '../wallet/items';
import { creatorByCode, creatorOf, saveCode, setStanding } from './creators';
import { PARTNER_GIFTS, USUAL_GIFTS } from './partnerGifts';
import { SIGNABLE_CARS } from './signedCars';

/** A partner, a creator like any other, or one whose code is switched off. */
export const STANDINGS = ['partner', 'creator', 'no-creator'] as const;

/**
 * A player without a code gets the nickname for one. Answers the code.
 * @param items a partner's gifts, and the car that the partner signs
 */
export function giveStanding(
  backEnd: BackEnd,
  account: Account,
  standing: (typeof STANDINGS)[number],
  items: readonly string[],
): string {
  const car = items.find((item) => SIGNABLE_CARS.some(({ id }) => id === item)) ?? null;
  const allowed = PARTNER_GIFTS.map(({ key }) => key);
  const chosen = items.filter((item) => item !== car).map((item) => oneOfArgument(item, allowed));
  const gifts = chosen.length > 0 ? chosen : USUAL_GIFTS;
  const known = creatorOf(backEnd, account.id);
  const code = known?.code ?? maskCode(account.name.normalize('NFD')).toUpperCase();
  if (!known && (!isCreatorCode(code) || creatorByCode(backEnd, code))) {
    throw new AdminError(`${account.name} must first make a code on the account screen.`);
  }
  backEnd.store.transaction(() => {
    if (!known) saveCode(backEnd, account.id, code);
    const rights = standing === 'partner' ? { gifts, car } : { gifts: null, car: null };
    setStanding(backEnd, account.id, { ...rights, off: standing === 'no-creator' });
    if (standing === 'partner') giveItem(backEnd, account.id, 'tag:verif', 'admin:role');
  });
  return code;
}
