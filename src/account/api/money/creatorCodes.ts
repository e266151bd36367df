/** What a creator's code changes about a top-up. */
import type { AccountClient } from '@/account/AccountClient';
import { request } from '@/account/client/session';

/** An empty code is quoted too: the answer may tell whom the account supports. */
export function creatorQuote(account: AccountClient, item: string, code: string) {
  return request(account, 'POST /api/creator/quote', { item, code });
}
