/** The weekly meet: whether it is open, who leads, and where the next ones are. Guests may look. */
import type { AccountClient } from '@/account/AccountClient';
import { call } from '@/account/client/serverCall';

export function meetCard(account: AccountClient) {
  return call(account, 'POST /api/quinta', {});
}
