/** The way into the community from a message that was sent outside the game. */
import { sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import { isNewPlayer } from '@/core/gameQueries';

const LINK = { parameter: 'comunidade', friends: 'amigos', waitMs: 2500 } as const;

/** Once, at the start. */
export async function followCommunityLink(game: Game): Promise<void> {
  const page = new URL(location.href);
  const place = page.searchParams.get(LINK.parameter);
  if (place === null) return;
  // The page may reload by itself, for a new version.
  page.searchParams.delete(LINK.parameter);
  history.replaceState(history.state, '', page);
  await sleep(LINK.waitMs);
  if (!isNewPlayer(game)) void game.screens.community.ui.open(place === LINK.friends ? 'dm' : 'clan');
}
