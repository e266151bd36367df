/** Lets what comes at its own time, such as a link, a medal or a gift, wait until it disturbs nobody. */
import { sleep } from '@/base/frames';
import type { Game } from './Game';
import { isMenuFree, isNewPlayer } from './gameQueries';

/** Often enough to come before the lobby's own popups, and not for so long that nobody remembers a link. */
const WAIT_MS = { every: 250, mostForLink: 600_000 } as const;

let lastLink = 0;

/** Answers true once the player `isFree`, or false as soon as what waits is no longer wanted. */
export async function awaitMoment(isFree: () => boolean, isWanted: () => boolean): Promise<boolean> {
  while (isWanted()) {
    if (isFree()) return true;
    await sleep(WAIT_MS.every);
  }
  return false;
}

/**
 * For links and notices, which may open the page long before the lobby stands. Answers whether it is free, and no other
 * link has come since. A new player is led to the first car instead.
 *
 * @param isKnown whether the server has told what the link is about
 */
export async function awaitLobby(game: Game, isKnown = () => true): Promise<boolean> {
  const link = ++lastLink;
  if (!window.__corvenaBootDone) await bootDone();
  const { account } = game;
  const isReady = () => !isNewPlayer(game) && (!account.hasSession || account.loggedIn) && isKnown();
  // By the calendar: a phone may sleep meanwhile.
  const until = Date.now() + WAIT_MS.mostForLink;
  const isWanted = () => link === lastLink && Date.now() < until;
  return awaitMoment(() => isMenuFree(game) && isReady(), isWanted);
}

const bootDone = () => new Promise((goOn) => addEventListener('corvena:boot-done', goOn, { once: true }));
