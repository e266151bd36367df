/** Frees the player for something else, or tells what is to be ended first. */
import { type Engagement, engagement } from '@/core/engagement';
import type { Game } from '@/core/Game';
import { isBetweenRuns } from '@/core/gameStates';
import { showToast } from '@/hud/race/Notices';
import { registerTexts, type TextKey, trHtml } from '@/shell/text/texts';
import { leaveMatch } from '../match/leaveMatch';

registerTexts({
  'race.q.inQueue': '<strong>Você está na fila</strong> · cancele a busca na barra do topo para fazer isso',
  'race.q.inRoom': '<strong>Você está numa sala</strong> · saia dela para fazer isso',
  'race.q.starting': '<strong>Partida encontrada</strong> · a largada é em instantes',
});

const TEXTS: Readonly<Record<Engagement, TextKey>> = {
  match: 'race.q.starting',
  watching: 'race.q.inRoom',
  hall: 'race.q.inRoom',
  lobby: 'race.q.inRoom',
  folded: 'race.q.inQueue',
  search: 'race.q.inQueue',
};

/** Another race takes their place. Anything else would end them without a word. */
const MAKE_WAY: readonly Engagement[] = ['search', 'hall'];

/** Whoever waits for a friend's race to begin, or looks at how it ended, is free for anything else. */
export function giveUpWatching(game: Game): void {
  if (isBetweenRuns(game.state) && engagement(game) === 'watching') leaveMatch(game);
}

/**
 * To be called before anything begins. Others may count on the player, who is then told what to end first. Answers
 * whether the player is free now. `strictly`: what begins is no race.
 */
export function releasePlayer(game: Game, { strictly = false } = {}): boolean {
  giveUpWatching(game);
  const by = engagement(game);
  if (!by || (!strictly && MAKE_WAY.includes(by))) return true;
  showToast(game.hud, trHtml(TEXTS[by]));
  return false;
}
