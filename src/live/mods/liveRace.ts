/** What the live layer asks about the race in many places. */
import type { Game } from '@/core/Game';
import { isPractice } from '@/core/gameQueries';

/** A race is being driven that modifiers apply to. */
export function modsApply(game: Game): boolean {
  const { state, onb } = game;
  return state === 'running' && !isPractice(game) && !(onb.active && onb.replay);
}

/** The player's own id in the room; 0 outside one. */
export const myPid = ({ online }: Game): number => online.match?.id ?? 0;
