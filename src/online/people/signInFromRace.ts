/** A guest who wants to write signs in on the way, and goes on in the same room under the account's name. */
import type { Game } from '@/core/Game';
import { cancelMinQueue } from '@/online/queue/bar/minimisedQueue';
import { entrantOf } from '../queue/entrant';
import { reenterAs } from '../relay/link/freeRejoin';

export function signInFromRace({ commands }: Game): Promise<void> {
  commands.pause();
  return commands.openAccount();
}

/** After a change of the account. */
export function followIdentity(game: Game): void {
  const { mp, account } = game;
  // A search that is folded away would put the next player into a race of the last one.
  const searcher = mp.lastQueue?.token;
  if (searcher && searcher !== account.token) cancelMinQueue(game);
  reenterAs(mp, entrantOf(game));
}
