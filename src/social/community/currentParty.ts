/** The party to which the player may call others through the chat. */
import type { Game } from '@/core/Game';
import { loadPartySession } from '@/group/party/link/partySession';

export interface CallableParty {
  code: string;
  /** How many are in it, and how many fit: 0 while the party is only remembered from before a reload. */
  n: number;
  max: number;
}

export function currentParty({ party: { state } }: Game): CallableParty | null {
  if (state) return { code: state.code, n: state.members.length, max: state.max };
  const kept = loadPartySession();
  return kept && { code: kept.code, n: 0, max: 0 };
}
