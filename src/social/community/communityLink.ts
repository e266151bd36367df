/** The way into the community from a message that was sent outside the game. */
import { awaitLobby } from '@/core/awaitLobby';
import type { Game } from '@/core/Game';

const LINK = { parameter: 'comunidade', friends: 'amigos' } as const;

/** Once, at the start. */
export async function followCommunityLink(game: Game): Promise<void> {
  const page = new URL(location.href);
  const place = page.searchParams.get(LINK.parameter);
  if (place === null) return;
  // The page may reload by itself, for a new version.
  page.searchParams.delete(LINK.parameter);
  history.replaceState(history.state, '', page);
  if (await awaitLobby(game)) void game.screens.community.ui.open(place === LINK.friends ? 'dm' : 'clan');
}
