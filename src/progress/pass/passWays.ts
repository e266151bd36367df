/** From a mission to where it is played. */
import { elById } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { openMp } from '@/online/queue/queueEntry';
import type { GoalTarget } from './goalDestination';
import type { MissionStat } from './passe2/passe2Records';

const ONLINE_STATS: readonly MissionStat[] = ['online', 'duo', 'ranked', 'free'];

/** Only from the menu. */
export function goPlay(game: Game, target: GoalTarget): void {
  if (game.state !== 'menu') return;
  if (target === 'online') openMp(game);
  else if (target === 'daily') elById('mode-daily').click();
  else game.commands.startMode(target === 'chase' ? 'chase' : 'classic');
}

export function goPlayFor(game: Game, stat: MissionStat): void {
  goPlay(game, stat === 'chase' ? 'chase' : ONLINE_STATS.includes(stat) ? 'online' : 'record');
}
