/**
 * What a new level brings is told once the player is back from the road: as one of the lobby's popups, or as a toast
 * when another popup has come first.
 */
import type { Game } from '@/core/Game';
import { type GameState, RUN_STATES } from '@/core/gameStates';
import { showToast } from '@/hud/race/Notices';
import { claimNotice, noticeShowing, queueNotice } from '@/lobby/noticeQueue';
import { registerTexts, trHtml } from '@/shell/text/texts';
import type { LevelTable } from './levelRecords';

registerTexts({
  'nivel.toast': '<strong>Você subiu de nível!</strong> · veja o seu nível no menu',
  'nivel.pc.toast': '<strong>Novo carro liberado!</strong> · veja na Garagem',
});

/** Nothing covers a race, nor its result. */
const BUSY: readonly GameState[] = [...RUN_STATES, 'gameover', 'replay'];
const RETRY_MS = 1500;

export const isOnTheRoad = ({ state }: Game): boolean => BUSY.includes(state);

interface News {
  /** The player that it is for. */
  name: string;
  /** Notes on the device that it has been told. Called before it shows, so that it never comes twice. */
  keep(): void;
  show(): void;
}

class NewsNotice {
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly notice: { id: string; prio: number; toast: string }) {}

  /** What is newer takes the place of what still waits for the end of a run. */
  tell(game: Game, news: News): void {
    clearTimeout(this.timer);
    if (isOnTheRoad(game)) this.timer = setTimeout(() => this.tell(game, news), RETRY_MS);
    else if (game.account.user?.name === news.name) {
      news.keep();
      this.offer(game, news);
    }
  }

  private offer(game: Game, { show }: News): void {
    const { id, prio, toast } = this.notice;
    if (noticeShowing() && !claimNotice(id)) showToast(game.hud, trHtml(toast));
    else queueNotice({ id, prio, canShow: () => !isOnTheRoad(game), show });
  }
}

export class LevelNews {
  readonly level = new NewsNotice({ id: 'nivel', prio: 50, toast: 'nivel.toast' });
  readonly cars = new NewsNotice({ id: 'progcar', prio: 55, toast: 'nivel.pc.toast' });
  /** The trail as the last summary needed it, and the player and level that it was fetched for. */
  trail: { of: string; table: LevelTable } | null = null;
}
