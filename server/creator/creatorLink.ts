// Where a creator's link, /c/<code>, leads.
import { accountById } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { creatorByCode } from './creators';

/** The game opens with the code, and the link counts as an invitation of the code's owner. */
export function creatorLinkQuery(backEnd: BackEnd, code: string): URLSearchParams {
  const query = new URLSearchParams({ apoio: code });
  const creator = creatorByCode(backEnd, code);
  if (creator && !creator.off) query.set('ref', accountById(backEnd, creator.accountId).name);
  return query;
}
