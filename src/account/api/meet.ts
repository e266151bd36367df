/** The weekly meet: whether it is open, who leads, and where the next ones are. Guests may look. */
import type { AccountClient } from '../AccountClient';
import { call } from '../client/serverCall';

export function meetCard(account: AccountClient) {
  return call(account, 'POST /api/quinta', {});
}
