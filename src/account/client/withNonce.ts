/** A purchase whose answer was lost may have happened. Asked again under the same key, it is not paid twice. */
import { getOrMake } from '@/base/collections/getOrMake';
import type { AccountClient } from '../AccountClient';
import { randomId } from './deviceId';

const NONCE_LENGTH = 20;

const keyOf = ({ playerKey }: AccountClient, what: string) => `${playerKey} ${what}`;

/** It may have been paid already: what the wallet lacks now says nothing. */
export function isUnanswered(account: AccountClient, what: string): boolean {
  return account.openNonces.has(keyOf(account, what));
}

/** @param what names the player's purchase; it keeps its key until the server has said yes or no */
export async function withNonce<Reply extends { net?: boolean }>(
  account: AccountClient,
  what: string,
  send: (nonce: string) => Promise<Reply>,
): Promise<Reply> {
  const { openNonces } = account;
  const purchase = keyOf(account, what);
  const nonce = getOrMake(openNonces, purchase, () => randomId(NONCE_LENGTH));
  const reply = await send(nonce);
  if (!reply.net) openNonces.delete(purchase);
  return reply;
}
