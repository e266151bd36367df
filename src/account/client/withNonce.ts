/** A purchase whose answer was lost may have happened. Asked again under the same key, it is not paid twice. */
import { getOrMake } from '@/base/collections/getOrMake';
import type { AccountClient } from '../AccountClient';
import { randomId } from './deviceId';

const NONCE_LENGTH = 20;

/** @param what names the player's purchase; it keeps its key until the server has said yes or no */
export async function withNonce<Reply extends { net?: boolean }>(
  { openNonces, playerKey }: AccountClient,
  what: string,
  send: (nonce: string) => Promise<Reply>,
): Promise<Reply> {
  const purchase = `${playerKey} ${what}`;
  const nonce = getOrMake(openNonces, purchase, () => randomId(NONCE_LENGTH));
  const reply = await send(nonce);
  if (!reply.net) openNonces.delete(purchase);
  return reply;
}
