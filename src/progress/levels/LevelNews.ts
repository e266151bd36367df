/**
 * What a new level brings is told once the player is back from the road: as one of the lobby's popups, or as a toast
 * when another popup has come first, or when friends are around.
 */
import type { Game } from '@/core/Game';
import { isMenuFree } from '@/core/gameQueries';
import { showToast } from '@/hud/race/Notices';
import { claimNotice, noticeShowing, queueNotice } from '@/lobby/noticeQueue';
import { registerTexts, type TextKey, trHtml } from '@/shell/text/texts';
import type { LevelTable } from './levelRecords';
import type { LevelRise } from './popups/levelUpDialog';

registerTexts({
  'nivel.toast': '<strong>Você subiu de nível!</strong> · veja o seu nível no menu',
  'nivel.pc.toast': '<strong>Novo carro liberado!</strong> · veja na Garagem',
});

const RETRY_MS = 1500;

interface News<What> {
  /** Whom it is for, by the device's key. */
  player: string;
  what: What;
  /** Notes on the device that it has been told. Called before it shows, so that it never comes twice. */
  keep(): void;
  show(what: What): void;
}

/** No popup opens in a party's lobby, where one may stay all evening. */
const isWithParty = ({ state, siege, hud }: Game) => state === 'menu' && siege.squadOpen && hud.current === 'menu';

class NewsNotice<What> {
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** Offered to the lobby, and not shown yet. */
  private waiting: Pick<News<What>, 'player' | 'what'> | null = null;

  constructor(
    private readonly notice: { id: string; prio: number; toast: TextKey },
    private readonly join: (earlier: What, later: What) => What,
  ) {}

  /** What is newer takes the place of what still waits for a free lobby, and joins what the lobby was offered. */
  tell(game: Game, news: News<What>): void {
    clearTimeout(this.timer);
    const joins = this.waiting !== null && !noticeShowing();
    const canBeTold = isMenuFree(game) || isWithParty(game) || joins;
    if (!canBeTold) this.timer = setTimeout(() => this.tell(game, news), RETRY_MS);
    else if (game.account.playerKey === news.player) {
      news.keep();
      this.offer(game, news);
    }
  }

  private offer(game: Game, { player, what, show }: News<What>): void {
    const { id, prio, toast } = this.notice;
    if (isWithParty(game) || (noticeShowing() && !claimNotice(id))) {
      showToast(game.hud, trHtml(toast));
      return;
    }
    const all = this.waiting?.player === player ? this.join(this.waiting.what, what) : what;
    this.waiting = { player, what: all };
    queueNotice({
      id,
      prio,
      canShow: () => isMenuFree(game) && game.account.playerKey === player,
      show: () => {
        this.waiting = null;
        show(all);
      },
    });
  }
}

export class LevelNews {
  readonly level = new NewsNotice<LevelRise>({ id: 'nivel', prio: 50, toast: 'nivel.toast' }, ({ from }, later) => ({
    ...later,
    from,
  }));
  /** By their models. */
  readonly cars = new NewsNotice<string[]>({ id: 'progcar', prio: 55, toast: 'nivel.pc.toast' }, (earlier, later) => [
    ...earlier,
    ...later,
  ]);
  /** The trail as the last summary needed it, and the player and level that it was fetched for. */
  trail: { of: string; table: LevelTable } | null = null;
}
