/** A guest who wants to write signs in on the way, and goes on in the same room under the account's name. */
import type { Game } from '@/core/Game';
import { entrantOf } from '../queue/entrant';
import { reenterAs } from '../relay/freeRejoin';

export function signInFromRace({ commands }: Game): Promise<void> {
  commands.pause();
  return commands.openAccount();
}

/** After a change of the account. */
export function followIdentity(game: Game): void {
  reenterAs(game.mp, entrantOf(game));
}
