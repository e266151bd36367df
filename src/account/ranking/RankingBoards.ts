/** The ranking screen: one board at a time, of the season or of the month, and where the player stands on it. */
import { fetchRankedTop } from '@/account/api/company/ranked';
import { elById, onClick, setShown } from '@/base/dom/elements';
import { hScroller } from '@/base/dom/hScroller';
import { html, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { DAY_MS } from '@/base/durations';
import { oneOf } from '@/base/fields';
import { serverNow } from '@/base/serverClock';
import type { Game } from '@/core/Game';
import { screenBetweenRuns } from '@/core/gameQueries';
import { isBetweenRuns } from '@/core/gameStates';
import { addScreen, showScreen } from '@/hud/Hud';
import { showToast } from '@/hud/race/Notices';
import { inAppShell } from '@/shell/appShell';
import { mediaMatches } from '@/shell/device';
import { switchOn } from '@/shell/launch/launchSwitches';
import { fillAfterSkeleton, offerRetry, skeletonHtml } from '@/shell/menu/skeletons';
import { fmtDate } from '@/shell/text/formats';
import { registerTexts, tr } from '@/shell/text/texts';
import { setPrivacy } from '../api/profileSettings';
import { type BoardRow, leaderboard, leaderboardMonth } from '../api/rankings';
import { boardRowsHtml, noteRowHtml, type Period } from './boardRows';
import { BOARDS, type Board } from './boards';
import { paintRankCountryTabs } from './countryFilter';
import { type DeviceRecord, myRankLine } from './myRankLine';
import { myRankedLine, rankedRowsHtml } from './rankedBoard';
import markup from './ranking.lazy.html?raw';
import { renderMonthCard, renderSeasonCard } from './seasonCard';
import './ranking.lazy.css';

registerTexts({
  'rank.acc.moMe': 'Você está em {pos}º no mês. ',
  'rank.acc.moResetOf': 'Ranking de {mes}: zera no dia 1º (horário de Brasília). O Geral continua valendo a temporada.',
  'rank.acc.moReset':
    'Ranking de este mês: zera no dia 1º (horário de Brasília). O Geral continua valendo a temporada.',
});

const SKELETON_ROWS = 6;
/** The ranked duel has a ranking of its own, which its points decide. */
const SHOWN_BOARDS = [...BOARDS, 'ranked'] as const;
type ShownBoard = (typeof SHOWN_BOARDS)[number];
/** Where the prizes fit beside the board, they are shown from the start. */
const ROOMY = '(orientation: landscape) and (min-height: 600px)';

/**
 * `open` and `choose` set the board and period, and `loadBoard` does the rest: it paints the tabs
 * and a skeleton, then hands over to one of three loaders. Each loader asks `isLatest` after its
 * wait, before it touches the page, and a new loader must do the same.
 */
export class RankingBoards {
  /**
   * Must stay the first field: the lookups below search for elements that this mounting puts on
   * the page, and fields are filled in the order they are written.
   */
  private readonly root = mountMarkup(markup);
  private readonly list = elById('rank-list');
  private readonly card = elById('rank-season');
  private readonly ownLine = elById('rank-me');
  private readonly publicBox = elById<HTMLInputElement>('rank-pub');
  private board: ShownBoard = 'solo';
  private period: Period = 'all';
  private backTo: 'modes' | ReturnType<typeof screenBetweenRuns> = 'menu';
  /** Counts the loads, so that only the answer to the last one is shown. */
  private loads = 0;
  /** For whom the board was loaded, and when its season or month ends. */
  private shownTo: string | undefined;
  /**
   * Infinity stands for no known end, so that `follow` never takes the board for expired.
   */
  private ends = Infinity;

  constructor(private readonly game: Game) {
    addScreen(game.hud, 'ranking', this.root);
    // Measured once, when the screen is built; turning the device later does not change it here.
    this.card.dataset.unfolded = String(mediaMatches(ROOMY));
    onClick('rank-back', () => showScreen(game.hud, this.backTo));
    hScroller(elById('rank-tabs'));
    void game.screens.roadmap.ui.addRankingCard(this.ownLine);
    this.publicBox.addEventListener('change', () => this.savePublic());
    for (const tab of this.tabs()) tab.addEventListener('click', () => this.choose(tab.dataset));
  }

  /**
   * Without an argument the board chosen last comes back. During a run the call does nothing.
   */
  open(board = this.board): void {
    const { hud, state } = this.game;
    if (!isBetweenRuns(state)) return;
    // Has to be read before `showScreen` below, which makes the ranking the current screen.
    this.backTo = hud.current === 'modes' ? 'modes' : screenBetweenRuns(this.game);
    this.board = board;
    showScreen(hud, 'ranking');
    elById('rank-back').focus({ preventScroll: true });
    void this.loadBoard();
  }

  /** After every answer for the account. Another player stands elsewhere, and what has ended begins anew. */
  follow(): void {
    // Before the first load there is nothing to renew. A signed-out viewer is remembered as
    // undefined, so signing in or out counts as another player too.
    const isOther = this.loads > 0 && this.game.account.user?.name !== this.shownTo;
    if (isOther || this.ends <= serverNow()) void this.loadBoard();
  }

  private tabs(): HTMLElement[] {
    return [...this.root.querySelectorAll<HTMLElement>('[data-board], [data-per]')];
  }

  /**
   * A tab that names only a board leaves the period as it was, and the other way round, since the
   * present value is the fallback.
   */
  private choose({ board, per }: DOMStringMap): void {
    this.board = oneOf(board, SHOWN_BOARDS, this.board);
    this.period = oneOf(per, ['all', 'month'], this.period);
    void this.loadBoard();
  }

  private loadBoard(): Promise<void> {
    // With the switch off there are neither months nor the ranked duel, so a choice made earlier
    // must not survive and load a board whose tab is hidden.
    if (!switchOn('rankMensal')) {
      this.period = 'all';
      if (this.board === 'ranked') this.board = 'solo';
    }
    this.paintTabs();
    this.paintRankPub();
    setText(this.ownLine, '');
    setHtml(this.list, skeletonHtml(SKELETON_ROWS, 'row', 'li'));
    this.list.scrollTop = 0;
    // Noted at the start, not when the answer comes, so that a player who changes meanwhile is
    // noticed by `follow`.
    this.shownTo = this.game.account.user?.name;
    // Forgets the old end while the new answer is under way; otherwise an end already past would
    // make each `follow` start one more load.
    this.ends = Infinity;
    // Pressing two tabs quickly gives loads 1 and 2. When the answer to 1 arrives, `loads` is
    // already 2, so it is dropped, whichever of them comes first.
    const load = ++this.loads;
    const isLatest = () => load === this.loads;
    const { board } = this;
    if (board === 'ranked') return this.loadRankedBoard(isLatest);
    return this.period === 'month' ? this.loadMonthBoard(board, isLatest) : this.loadSeasonBoard(board, isLatest);
  }

  private async loadRankedBoard(isLatest: () => boolean): Promise<void> {
    const { account } = this.game;
    setShown(this.card, false);
    const list = await fetchRankedTop(account);
    if (!isLatest()) return;
    fillAfterSkeleton(this.list, rankedRowsHtml(list, account.user));
    // Without a list, the first row put in just above carries the way to try again.
    if (!list) offerRetry(this.list.firstElementChild, () => this.loadBoard());
    setText(this.ownLine, myRankedLine(list, account.user));
  }

  private async loadSeasonBoard(board: Board, isLatest: () => boolean): Promise<void> {
    const { account } = this.game;
    const list = await leaderboard(account, board);
    if (!isLatest()) return;
    this.ends = account.season?.end ?? Infinity;
    // Drawn even when the list failed, as the season is read from the account and not from the
    // answer.
    renderSeasonCard(this.card, account.season, board);
    // A string in place of a list is the text of the failure.
    if (typeof list === 'string') return this.tellFailure(list);
    this.paintRows(board, list);
    setText(this.ownLine, myRankLine(board, list, account.user, this.deviceRecord(board)));
  }

  private async loadMonthBoard(board: Board, isLatest: () => boolean): Promise<void> {
    const { account } = this.game;
    // Hidden first, so that a season's prizes do not stand beside a month; shown again below only
    // if the month has prizes.
    setShown(this.card, false);
    const month = await leaderboardMonth(account, board);
    if (!isLatest()) return;
    if (typeof month === 'string') return this.tellFailure(month);
    // A missing end, or 0, becomes Infinity; 0 itself would look expired at every `follow`.
    this.ends = month.end || Infinity;
    // The end is the first moment of the next month, so a day is taken off to name the right one:
    // an end at midnight on 1 March in São Paulo falls on 28 or 29 February. The fixed time zone
    // keeps the viewer's own from shifting it.
    const mes = month.end ? fmtDate(month.end - DAY_MS, { month: 'long', timeZone: 'America/Sao_Paulo' }) : '';
    if (month.prizes.length > 0) renderMonthCard(this.card, month.prizes, mes);
    this.paintRows(board, month.list);
    // Not being listed gives -1 + 1 = 0, which leaves the place out of the line below; the first
    // row gives 1.
    const pos = month.list.findIndex(({ name }) => name === account.user?.name) + 1;
    const reset = mes ? tr('rank.acc.moResetOf', { mes }) : tr('rank.acc.moReset');
    setText(this.ownLine, (pos > 0 ? tr('rank.acc.moMe', { pos }) : '') + reset);
  }

  /**
   * The note goes in first, because the retry is attached to the row that it creates.
   */
  private tellFailure(text: string): void {
    setHtml(this.list, noteRowHtml(text));
    offerRetry(this.list.firstElementChild, () => this.loadBoard());
  }

  private paintRows(board: Board, list: readonly BoardRow[]): void {
    const { period, game } = this;
    fillAfterSkeleton(this.list, boardRowsHtml(list, { board, period, user: game.account.user }));
  }

  private paintTabs(): void {
    setShown(elById('rank-period'), switchOn('rankMensal') && this.board !== 'ranked');
    setShown(elById('rank-tab-rk'), switchOn('rankMensal'));
    for (const tab of this.tabs()) {
      // One loop serves both kinds of tab: a period tab has no board to match and a board tab no
      // period, so one of each is marked.
      const chosen = tab.dataset.board === this.board || tab.dataset.per === this.period;
      tab.classList.toggle('active', chosen);
      tab.setAttribute('aria-pressed', String(chosen));
    }
    paintRankCountryTabs(this.game.account.user?.cc, () => this.loadBoard());
  }

  private deviceRecord(board: Board): DeviceRecord {
    const { best, bestChase } = this.game.bests;
    // Only these two boards have a best kept on the device; for the others the record is 0.
    const localBests: Partial<Record<Board, number>> = { solo: best, chase: bestChase };
    // `standalone` is Safari's own property on iOS, absent from other browsers, hence the test for
    // its presence first.
    const standalone = 'standalone' in navigator && navigator.standalone === true;
    return { localBest: localBests[board] ?? 0, homeScreenApp: standalone && !inAppShell() };
  }

  private paintRankPub(): void {
    const { user } = this.game.account;
    setShown(elById('rank-pub-row'), user !== null && !user.nameBlocked);
    // The box says "public" and the account says "hidden", so the value is turned round here and
    // again when saving.
    this.publicBox.checked = user !== null && !user.hideRank;
  }

  /** The box shows what the server holds, so it goes back when the change was not saved. */
  private async savePublic(): Promise<void> {
    // By the time of the change event the browser has already flipped the box, so it holds the
    // wish and the account still the old value.
    const error = await setPrivacy(this.game.account, { hideRank: !this.publicBox.checked });
    if (error) showToast(this.game.hud, html`${error}`);
    this.paintRankPub();
  }
}
