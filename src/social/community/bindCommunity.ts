/** The ways into the community: its button in the menu, and the links of messages that were sent outside the game. */
import { onClick } from '@/base/dom/elements';
import { sleep } from '@/base/frames';
import type { Game } from '@/core/Game';
import { isNewPlayer } from '@/core/gameQueries';

const LINK = { parameter: 'comunidade', friends: 'amigos', waitMs: 2500 } as const;

export function bindCommunity(game: Game): void {
  onClick('btn-community', () => void game.screens.community.ui.open());
  void followLink(game);
}

async function followLink(game: Game): Promise<void> {
  const page = new URL(location.href);
  const place = page.searchParams.get(LINK.parameter);
  if (place === null) return;
  // The page may reload by itself, for a new version.
  page.searchParams.delete(LINK.parameter);
  history.replaceState(history.state, '', page);
  await sleep(LINK.waitMs);
  if (!isNewPlayer(game)) void game.screens.community.ui.open(place === LINK.friends ? 'dm' : 'clan');
}
