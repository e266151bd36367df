/** What the lobby says about the apps: the offers to install one, the news of an update, and the wish for a rating. */

import type { Game } from '@/core/Game';
import { isIdle } from '@/core/gameQueries';
import { bindPcInstall } from '@/lobby/install/pcInstall';
import { bindUpdateBar } from '@/lobby/install/updateBar';
import { popupsAllowed } from '@/lobby/noticeQueue';
import { setRatingHost } from '@/shell/ratingPrompt';
import { racesStarted } from '@/site/raceCounter';

export function bindAppOffers(game: Game): void {
  bindPcInstall(game);
  bindUpdateBar(game);
  setRatingHost({ menuFree: () => game.state === 'menu' && isIdle(game), racesStarted });
  game.install.maybeShowCard(popupsAllowed(game));
}
