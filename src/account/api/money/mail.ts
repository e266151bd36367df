/** The player's letters. */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf, ReplyOf } from '@/account/accountUser';
import { request } from '@/account/client/session';

/**
 * Reads the player's letters and acts on them through the session's `request`; its types come from
 * the route definitions, so a changed route surfaces here when types are checked.
 */
export type Letter = ReplyOf<'GET /api/mail'>['mail'][number];

type MailAction = BodyOf<'POST /api/mail'>;

export function mail(account: AccountClient) {
  return request(account, 'GET /api/mail');
}

/** The id "*" means every letter. */
export function mailAct(account: AccountClient, act: MailAction['act'], id: MailAction['id']) {
  return request(account, 'POST /api/mail', { act, id });
}
