/** Lets links and notices wait for the lobby, since they may open the page long before it stands. */
import { sleep } from '@/base/frames';
import type { Game } from './Game';
import { isMenuFree, isNewPlayer } from './gameQueries';

const WAIT = { everyMs: 1000, tries: 600 } as const;

let lastLink = 0;

/**
 * Answers whether the lobby is free, and no other link has come since. A new player is led to the first car instead.
 *
 * @param isKnown whether the server has told what the link is about
 */
export async function awaitLobby(game: Game, isKnown = () => true): Promise<boolean> {
  const link = ++lastLink;
  for (let tries = 0; !(isMenuFree(game) && !isNewPlayer(game) && isKnown()); tries++) {
    if (tries === WAIT.tries) return false;
    await sleep(WAIT.everyMs);
    if (link !== lastLink) return false;
  }
  return true;
}
