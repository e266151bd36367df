/** What the lobby says about the apps: the offers to install one, the news of an update, and the wish for a rating. */
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { bindPcInstall } from '@/lobby/install/pcInstall';
import { bindUpdateBar } from '@/lobby/install/updateBar';
import { setRatingHost } from '@/shell/ratingPrompt';
import { funnel } from '@/site/funnelSteps';
import { racesStarted } from '@/site/raceCounter';

export function bindAppOffers(game: Game): void {
  bindPcInstall(game);
  bindUpdateBar(game);
  setRatingHost({ menuFree: () => isMenuFree(game), racesStarted, onAsked: () => funnel('av') });
  game.install.maybeShowCard(game.onb.popupsAllowed);
}
