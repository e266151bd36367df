/** Buying with gold or gems. */
import type { Currency } from '@/economy/currency';
import type { AccountClient } from '../AccountClient';
import { REPLY_FEATURES } from '../client/serverCall';
import { request } from '../client/session';
import { withNonce } from '../client/withNonce';

/** The server sets the price. A refusal for too little money tells `need` and `currency`. */
export function buyWithCoins(account: AccountClient, item: string, currency: Currency = 'gems') {
  return withNonce(account, `buy ${item} ${currency}`, (nonce) =>
    request(account, 'POST /api/shop/buy', { item, currency, nonce, ft: REPLY_FEATURES }),
  );
}

/** An account from before the basic parts were items keeps those that its car was wearing. */
export function basicKeep(account: AccountClient, items: string[]) {
  return request(account, 'POST /api/shop/basicKeep', { items });
}
