/** Invitations into a party, and requests to be let into one. */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf, ReplyOf } from '@/account/accountUser';
import { call } from '@/account/client/serverCall';

/** The server holds the request until there is something to tell. */
const HELD_TIMEOUT_MS = 35_000;

export type PartyNews = Pick<ReplyOf<'POST /api/party/wait'>, 'invites' | 'asks' | 'nos' | 'sq' | 'si' | 'nx'>;
export type PartyInvite = PartyNews['invites'][number];
export type PartyAsk = PartyNews['asks'][number];

/** Null when the server does not let the game wait; "net" when it cannot be reached. */
export async function partyWait(
  account: AccountClient,
  readUpTo: BodyOf<'POST /api/party/wait'>,
): Promise<PartyNews | 'net' | null> {
  const reply = await call(account, 'POST /api/party/wait', readUpTo, { timeoutMs: HELD_TIMEOUT_MS });
  if (reply.ok) return reply.w === 1 ? reply : null;
  return reply.net ? 'net' : null;
}

/** All that still stand. Asked for now and then where `partyWait` does not work. */
export async function partyInbox(account: AccountClient): Promise<PartyInvite[]> {
  const reply = await call(account, 'GET /api/party/inbox');
  return reply.ok ? reply.invites : [];
}

export function partyInvite(account: AccountClient, to: string, code: string) {
  return call(account, 'POST /api/party/invite', { to, code });
}

/** The player has seen the invitation. Nothing depends on the server's hearing of it. */
export function partyAnswer(account: AccountClient, { code, from }: PartyInvite) {
  return call(account, 'POST /api/party/answer', { code, from });
}

export function partyAsk(account: AccountClient, to: string) {
  return call(account, 'POST /api/party/ask', { to });
}

/** With the code of the party that lets the asker in, or without one. */
export function partyAskAnswer(account: AccountClient, from: string, code?: string) {
  return call(account, 'POST /api/party/askAnswer', { from, ok: code !== undefined, code });
}
