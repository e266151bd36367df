/** The end of a party's way to a queue or a room. The online screens tell it, whoever has opened them. */
import type { Game } from '@/core/Game';
import type { PartyGo } from './link/PartyClient';
import { send } from './link/partyLink';

type Traveller = Pick<Game, 'party'>;

/** The player is on the way no more. Answers where to. */
export function endTrip({ party }: Traveller): PartyGo | null {
  const { partyGo } = party;
  if (partyGo) party.pastGo = partyGo.key;
  party.partyGo = null;
  return partyGo;
}

/** The player no longer wants to go, so the others need not wait. */
export function callOffTrip(game: Traveller): void {
  if (endTrip(game)) send(game.party, { t: 'cancel' });
}

/** A room has turned the player away. Nobody waits for them there, unless they lead. */
export function missTrip(game: Traveller): void {
  if (game.party.partyGo?.role === 'lead') callOffTrip(game);
  else endTrip(game);
}

/** The player is on the road, or in the lobby of a private race. The others can follow the leader there. */
export function arriveWithParty(game: Traveller, room = 0, pw?: string): void {
  const go = endTrip(game);
  if (go?.role === 'lead' && room > 0) send(game.party, { t: 'at', key: go.key, room, pw });
}
