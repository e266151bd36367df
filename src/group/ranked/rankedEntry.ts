/** The ways from the menu to the ranked hub. */
import type { Game } from '@/core/Game';
import { restoreQueue } from '@/online/queue/bar/minimisedQueue';
import { openMp } from '@/online/queue/queueEntry';

/** The hub stands over the online screen. A search that is folded away comes back instead. */
export function openRankedHub(game: Game): void {
  if (game.state !== 'menu') return;
  if (game.queue.queueMin) restoreQueue(game);
  else if (openMp(game)) void game.screens.ranked.ui.showReady();
}

/** From the results: the same duel once more. */
export function duelAgain(game: Game, size: number): void {
  game.commands.toMenu();
  if (openMp(game)) game.screens.ranked.ui.search(size);
}
