/** The end of a party's way to a queue or a room. The online screens tell it, whoever has opened them. */
import type { Game } from '@/core/Game';
import { send } from './link/partyLink';

type Traveller = Pick<Game, 'party'>;

/** The player no longer wants to go, so the others need not wait. */
export function callOffTrip({ party }: Traveller): void {
  if (!party.partyGo) return;
  party.pastGo = party.partyGo.key;
  party.partyGo = null;
  send(party, { t: 'cancel' });
}

/** The player is on the road, or in the lobby of a private race. The others can follow the leader there. */
export function arriveWithParty({ party }: Traveller, room = 0, pw?: string): void {
  const { partyGo } = party;
  if (!partyGo) return;
  party.pastGo = partyGo.key;
  party.partyGo = null;
  if (partyGo.role === 'lead' && room > 0) send(party, { t: 'at', key: partyGo.key, room, pw });
}
