/** The calls by which a player supports a partner creator, for the card, the dialogs and the creator's link. */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf, ReplyOf } from '@/account/accountUser';
import { deviceId } from '@/account/client/deviceId';
import { call } from '@/account/client/serverCall';
import { request } from '@/account/client/session';

export type ApoioView = ReplyOf<'GET /api/c2'>['apoio'];

export async function apoio(account: AccountClient): Promise<ApoioView | null> {
  const reply = await call(account, 'GET /api/c2');
  return reply.ok ? reply.apoio : null;
}

export function apoioApply(account: AccountClient, code: string, via: BodyOf<'POST /api/c2/apply'>['via']) {
  return request(account, 'POST /api/c2/apply', { code, via, dev: deviceId() });
}
