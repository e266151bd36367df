/** Puts creator support's questions to the player: in the menus, never over a race or another dialog. */
import type { ApoioView } from '@/account/api/money/creatorSupport';
import { awaitMoment } from '@/core/awaitLobby';
import type { Game } from '@/core/Game';
import { overlayOpen } from '@/core/gameQueries';
import { syncApoio } from './creatorLink';

async function askWhenFree(game: Game, player: string, view: ApoioView): Promise<void> {
  const { openApoioPick, openApoioSuggest } = await import('./apoioModals');
  const isFree = () => game.state === 'menu' && !overlayOpen();
  const isFor = () => game.account.playerKey === player;
  if (await awaitMoment(isFree, isFor)) (view.pick ? openApoioPick : openApoioSuggest)(game.account, view);
}

export function syncCreatorSupport(game: Game): void {
  // Dialogs that cannot be downloaded are no loss: the next start asks again.
  syncApoio(game.account, (view) => void askWhenFree(game, game.account.playerKey, view).catch(() => {}));
}
