/** The ranked duel: the player's standing, the ranking, and the drive that opens the mode. */
import type { AccountClient } from '@/account/AccountClient';
import { call } from '@/account/client/serverCall';
import type { PledgeView, RankedTopEntry, RankedView } from '@/group/ranked/rankedRecords';

const TIMEOUT_MS = 8000;

/** Null while the mode is off, and when the server cannot be asked. */
export async function fetchRanked(account: AccountClient): Promise<RankedView | null> {
  const reply = await call(account, 'GET /api/ranked', undefined, { timeoutMs: TIMEOUT_MS });
  return reply.ok && reply.on ? reply : null;
}

export async function fetchRankedTop(account: AccountClient): Promise<RankedTopEntry[] | null> {
  const reply = await call(account, 'GET /api/ranked/top', undefined, { timeoutMs: TIMEOUT_MS, token: null });
  return reply.ok ? reply.list : null;
}

export async function fetchPledge(account: AccountClient): Promise<PledgeView | null> {
  const reply = await call(account, 'GET /api/ranked/pledge', undefined, { timeoutMs: TIMEOUT_MS });
  return reply.ok ? reply : null;
}

/** The player wants to play ranked duels. */
export function postPledge(account: AccountClient) {
  return call(account, 'POST /api/ranked/pledge', undefined, { timeoutMs: TIMEOUT_MS });
}
