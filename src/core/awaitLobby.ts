/** Lets links and notices wait for the lobby, since they may open the page long before it stands. */
import { sleep } from '@/base/frames';
import type { Game } from './Game';
import { isMenuFree, isNewPlayer } from './gameQueries';

/** Often enough to come before the lobby's own popups, and not for so long that nobody remembers the link. */
const WAIT_MS = { every: 250, most: 600_000 } as const;

let lastLink = 0;

/**
 * Answers whether the lobby is free, and no other link has come since. A new player is led to the first car instead.
 *
 * @param isKnown whether the server has told what the link is about
 */
export async function awaitLobby(game: Game, isKnown = () => true): Promise<boolean> {
  const link = ++lastLink;
  if (!window.__corvenaBootDone) await bootDone();
  const { account } = game;
  const isReady = () => !isNewPlayer(game) && (!account.hasSession || account.loggedIn) && isKnown();
  // By the calendar: a phone may sleep meanwhile.
  const until = Date.now() + WAIT_MS.most;
  while (link === lastLink && Date.now() < until) {
    if (isMenuFree(game) && isReady()) return true;
    await sleep(WAIT_MS.every);
  }
  return false;
}

const bootDone = () => new Promise((goOn) => addEventListener('corvena:boot-done', goOn, { once: true }));
