/** The way from the ranked hub into the queue, alone or with the party. */
import type { Game } from '@/core/Game';
import { entrantOf } from '@/online/queue/entrant';
import { cancelSearch, enterQueue } from '@/online/queue/queueEntry';
import { queueRanked } from '@/online/relay/requests';
import { send } from '../party/link/partyLink';
import { squadRoomSize } from '../squad/squadModes';

/** The party as far as a duel cares; `n` counts the players who are there. */
export function partyOf({ party }: Pick<Game, 'party'>): { inParty: boolean; leader: boolean; n: number } {
  return { inParty: party.inParty, leader: party.isLeader, n: Math.max(1, party.online.length) };
}

/** In a party the leader's order brings everybody into the queue, the leader too. */
export function queueForDuel(game: Game, size: number): void {
  const { inParty, leader } = partyOf(game);
  if (!inParty) queueRanked(game.mp, entrantOf(game), size);
  else if (leader) send(game.party, { t: 'start', mode: 'ranked', size });
}

/** A party turns to another queue together, when its leader says so. */
export function mayPlayCasual(game: Game): boolean {
  const { leader, n } = partyOf(game);
  return leader || n === 1;
}

/** Nobody of the player's level is there: a race to the line against whoever comes. */
export function playCasual(game: Game): void {
  const { n } = partyOf(game);
  if (n > 1) {
    send(game.party, { t: 'start', mode: 'finish', size: squadRoomSize('finish', n) });
    return;
  }
  cancelSearch(game);
  game.screens.online.ui.choose('finish', 2);
  enterQueue(game, { mode: 'finish', size: 2 });
}
