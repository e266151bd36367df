/** Puts creator support's questions to the player: in the menus, never over a race or another dialog. */
import type { ApoioView } from '@/account/api/money/creatorSupport';
import type { Game } from '@/core/Game';
import { overlayOpen } from '@/core/gameQueries';
import { syncApoio } from './creatorLink';

const RETRY_MS = 2000;

async function askWhenFree(game: Game, player: string, view: ApoioView): Promise<void> {
  const { openApoioPick, openApoioSuggest } = await import('./apoioModals');
  if (game.account.playerKey !== player) return;
  if (game.state !== 'menu' || overlayOpen()) {
    setTimeout(() => void askWhenFree(game, player, view), RETRY_MS);
  } else {
    (view.pick ? openApoioPick : openApoioSuggest)(game.account, view);
  }
}

export function syncCreatorSupport(game: Game): void {
  // Dialogs that cannot be downloaded are no loss: the next start asks again.
  syncApoio(game.account, (view) => void askWhenFree(game, game.account.playerKey, view).catch(() => {}));
}
