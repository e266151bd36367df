/** From a mission to where it is played. */
import type { Game } from '@/core/Game';
import { openMp } from '@/online/queue/queueEntry';
import type { GoalDestination } from './goalDestination';

/** Only from the menu. */
export function goPlay(game: Game, destination: GoalDestination): void {
  if (game.state !== 'menu') return;
  if (destination === 'online') openMp(game);
  else game.commands.startMode(destination === 'chase' ? 'chase' : 'classic');
}
