/**
 * The ranked duel's own screens: the hub with the player's standing, the search, and the moment when a duel is found.
 * It also hears what the relay says of a duel, during the race and after it.
 */
import { fetchRankedTop } from '@/account/api/company/ranked';
import { progress } from '@/account/api/progression';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, markActive, onClickIn, setShown } from '@/base/dom/elements';
import { html, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { isOneOf } from '@/base/fields';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { clamp } from '@/base/maths';
import { serverNow } from '@/base/serverClock';
import { readText, writeText } from '@/base/storage';
import { freshTap } from '@/base/TapGesture';
import type { Game } from '@/core/Game';
import { leaveSearch } from '@/group/party/partyLaunch';
import { showToast } from '@/hud/race/Notices';
import { MarkBanner } from '@/online/MarkBanner';
import { minimizeQueue } from '@/online/queue/bar/minimisedQueue';
import type { MatchRecord } from '@/online/relay/relayRecords';
import { switchOn } from '@/shell/launch/launchSwitches';
import { fmtInt } from '@/shell/text/formats';
import { onLangChange, registerTexts, tr, trHtml } from '@/shell/text/texts';
import { applyOtaNow } from '@/shell/update/overTheAir';
import { markHtml } from '../duel/duelMark';
import { foundHtml } from '../duel/foundView';
import { ResultBox } from '../duel/ResultBox';
import { SearchView } from '../duel/SearchView';
import { refreshRanked } from '../RankedState';
import { partyOf, playCasual, queueForDuel } from '../rankedQueue';
import type { RankedMsg, RankedTopEntry } from '../rankedRecords';
import type { HubError, HubView } from './hubView';
import { RankedCard } from './RankedCard';
import markup from './ranked.lazy.html?raw';
import { heroHtml, ladderHtml, playHtml, prizeHtml, seasonHtml } from './rankedHome';
import { HUB_TABS, type HubTab, tabHtml } from './rankedTabs';
import './ranked.lazy.css';

// Runs the ranked hub, one dialog with three views of which `part` names the current one: home,
// search and found. Presses come in through `press`, relay messages through `onMessage`, `found`
// and `netError`, and both end in `open`, `close` or `endSearch`. The home view is always rebuilt
// from the shared game state by `hubView`, so changes there need only a `paint`. A folded search
// keeps `part` at "search" with the dialog closed, and several methods rely on that to tell it
// from a hub that was closed.
registerTexts({
  'rk.t.prefix': '<strong>Duelo Ranqueado</strong> · {msg}',
  'rk.t.later': '<strong>Duelo Ranqueado</strong> · chega depois do lançamento nas lojas. Fique ligado!',
  'rk.t.soon': 'As partidas abrem em breve.',
  'rk.t.loginConfirm': '<strong>Duelo Ranqueado</strong> · entre na sua conta para confirmar',
  'rk.t.unlocked': '<strong>O Duelo Ranqueado já está liberado!</strong> Busque sua partida',
  'rk.t.repeat': '<strong>Você já confirmou ✓</strong>',
  'rk.t.confirmed': '<strong>Você confirmou ✓</strong> · {n} / {goal} pilotos',
  'rk.t.confirmFail': 'Não deu para confirmar agora.',
});

/**
 * The size last chosen is kept under this key, and read back when the hub is made.
 */
const SIZE_KEY = 'corvena.rk.size';
const MOST_A_SIDE = 4;
const MS = {
  top: 30_000,
  error: 120_000,
  /** How often the open hub looks at the clock. */
  look: 15_000,
  /** By then the hub has faded in over the scene. */
  covers: 400,
} as const;
/** The hub makes way before the countdown, but stays long enough to be read. */
const FOUND_MS = { least: 1500, beforeStart: 3300 } as const;

type ViewName = 'home' | 'search' | 'found';

export class RankedUi {
  private readonly root = mountMarkup(markup);
  private readonly card: RankedCard;
  private readonly searchView: SearchView;
  private readonly mark = new MarkBanner();
  private readonly result: ResultBox;
  private part: ViewName = 'home';
  /**
   * Saved text may be missing or odd: what gives 0 or NaN becomes 1, "2.6" becomes 3, and "7" is
   * held to 4.
   */
  private size = clamp(Math.round(Number(readText(SIZE_KEY))) || 1, 1, MOST_A_SIDE);
  private tab: HubTab = 'top';
  private top: RankedTopEntry[] | null = null;
  /**
   * Lets the first load through. With 0, a hub opened within 30 seconds of the page's start would
   * count as freshly loaded.
   */
  private topAt = -Infinity;
  private readonly pledging = new OneAtATime();
  private shownAt = 0;
  /** When the home view came on, in place of another one too. */
  private homeAt = 0;
  private error: HubError | null = null;
  private foundTimer: ReturnType<typeof setTimeout> | undefined;
  /** Of the last duel: this player's side, and the players a side. */
  private duel = { team: -1, T: 1 };

  /** What the buttons do, by their `data-rk`. */
  private readonly acts: Readonly<Record<string, () => unknown>> = {
    close: () => this.close(),
    login: () => this.signIn(),
    pledge: () => this.pledge(),
    prize: () => this.openTab('rewards'),
    // `freshTap` gets the time when the home view came on, and a true answer from it stops the
    // search from starting.
    go: () => freshTap(this.homeAt) || this.search(this.size),
    min: () => minimizeQueue(this.game),
    cancel: () => this.cancelSearch(),
    casual: () => this.leaveFor(() => playCasual(this.game)),
    update: () => this.leaveFor(() => applyOtaNow()),
  };

  /**
   * The listeners and the interval added here are not removed by this class, so it is meant to be
   * made once for a game.
   */
  constructor(private readonly game: Game) {
    const { ranked } = game;
    this.card = new RankedCard(ranked, (press) => (press === 'pledge' ? void this.pledge() : this.showReady()));
    this.searchView = new SearchView(game, () => this.endSearch());
    this.result = new ResultBox(game);
    // Listens on the root because the views redraw their buttons.
    onClickIn(this.root, '[data-rk], [data-size], [data-tab]', (button) => this.press(button.dataset));
    ranked.changes.add(() => this.follow());
    ranked.pledges.changes.add(() => this.paint());
    onLangChange(() => this.paint());
    setInterval(() => this.followClock(), MS.look);
  }

  /** While it covers the scene, that need not be drawn. */
  get coversScene(): boolean {
    // False during the first 400 ms, when the scene still shows through and has to be drawn.
    return this.isOpen && performance.now() - this.shownAt > MS.covers;
  }

  /** The card belongs to the online screen, which calls this once it is made. */
  placeCard(): void {
    this.card.place();
    this.paint();
  }

  /** From outside: waits for the first answer of the server. */
  async showReady(): Promise<void> {
    if (!this.game.ranked.view) await refreshRanked(this.game);
    // The player may have begun a race during the wait, and the hub must not open over it.
    if (this.game.state !== 'menu') return;
    if (this.game.ranked.view) this.show();
    else showToast(this.game.hud, trHtml('rk.t.later'));
  }

  /**
   * Stopping the timer matters: one left from a found duel would shut a hub that was opened again
   * in the meantime. With `part` back at "home", `restoreSearch` and `netError` do nothing.
   */
  close(): void {
    clearTimeout(this.foundTimer);
    this.searchView.stop();
    this.part = 'home';
    this.error = null;
    closeDialog(this.root);
  }

  /** @param withParty the party's order has brought the player here, and queues by itself */
  search(size: number, { withParty = false } = {}): void {
    const { ranked, hud } = this.game;
    const { inParty, leader } = partyOf(this.game);
    // Both refusals come before any change, so they leave the chosen size, an old error and the
    // open view as they were.
    if (ranked.view?.preview) {
      showToast(hud, trHtml('rk.t.prefix', { msg: ranked.view.text || tr('rk.t.soon') }));
      return;
    }
    // Only the leader searches for a party. `withParty` lets a member through when the order came
    // from the party.
    if (inParty && !leader && !withParty) {
      showToast(hud, html`${tr('rk.party.member')}`);
      return;
    }
    this.error = null;
    // `choose` limits the size and saves it, so the lines below use `this.size` and not the
    // argument.
    this.choose(size);
    this.searchView.start(this.size);
    // Meanwhile the search may have been folded away.
    if (this.game.queue.queueMin) {
      // The part is set although nothing is shown, since `restoreSearch` refuses to act on any
      // other.
      this.part = 'search';
      this.searchView.stop();
    } else this.open('search');
    // A party's order queues by itself, so only a search started here asks for a place.
    if (!withParty) queueForDuel(this.game, this.size);
  }

  /** The search is folded into the queue bar. */
  minimize(): void {
    // Unlike `close`, this leaves `part` at "search", so that the bar can bring the view back.
    if (this.part !== 'search') return;
    this.searchView.stop();
    closeDialog(this.root);
  }

  restoreSearch(): void {
    if (this.part !== 'search') return;
    this.open('search');
    this.searchView.resume();
  }

  onMessage(msg: Exclude<RankedMsg, { a: 'back' }>): void {
    if (msg.a === 'q') this.searchView.hear(msg);
    else if (msg.a === 'err') this.refuse(msg.code, msg.text);
    else if (msg.a === 'mark') this.showMark(msg);
    else {
      // What remains here is the duel's result. It uses the `duel` noted by `found`, and the
      // standing is fetched anew because the result may have changed it.
      this.mark.clear();
      void this.result.show(msg, this.duel.T);
      void refreshRanked(this.game);
      // It counts for missions and achievements too.
      void progress(this.game.account);
    }
  }

  /** The relay cannot be reached, or was lost. */
  netError(text: string): void {
    // A lost link matters to the hub only while it searches, folded away or not. The error is set
    // before `endSearch`, whose repaint shows it.
    if (this.part !== 'search') return;
    this.error = { text, code: 'net', at: Date.now() };
    this.endSearch();
  }

  found(match: MatchRecord): void {
    const { rk } = match;
    // A match without `rk` is no ranked duel and leaves the hub alone.
    if (!rk) return;
    // Kept for later messages: `showMark` compares the team, and the result needs the size.
    this.duel = { team: rk.team, T: rk.T };
    this.mark.clear();
    this.searchView.stop();
    this.result.clear(rk.id);
    setHtml(elById('rk-found'), foundHtml(match, rk));
    this.open('found');
    clearTimeout(this.foundTimer);
    // With 6000 ms to the start the view stays 2700 ms; with 4000 ms only 700 would be left, so
    // the least of 1500 applies.
    this.foundTimer = setTimeout(() => this.close(), Math.max(FOUND_MS.least, match.startIn - FOUND_MS.beforeStart));
  }

  /** A race of another kind begins. */
  clearResult(): void {
    this.mark.clear();
    this.result.clear();
  }

  private get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  /**
   * Opens at once with what is known, while fresh data is on its way; the answers repaint through
   * the change listeners and `loadTop`.
   */
  private show(): void {
    this.open('home');
    void refreshRanked(this.game);
    void this.game.ranked.pledges.load();
    if (this.tab === 'top') void this.loadTop();
  }

  private open(part: ViewName): void {
    const wasOpen = this.isOpen;
    // Set only when home newly appears, so that opening it again while it is on does not restart
    // the time given to `freshTap`.
    if (part === 'home' && !(wasOpen && this.part === 'home')) this.homeAt = performance.now();
    this.part = part;
    for (const name of ['home', 'search', 'found'] as const) setShown(elById(`rk-${name}`), name === part);
    // Painted ahead of the dialog, because `paint` skips the home view while the root is hidden.
    if (part === 'home') this.paintHome();
    if (!wasOpen) {
      this.shownAt = performance.now();
      // The view is looked up when Escape is pressed, since it can change while the dialog stays
      // open. During a search, Escape must leave the queue as well.
      openDialog(this.root, { onEscape: () => (this.part === 'search' ? this.cancelSearch() : this.close()) });
    }
    this.paint();
  }

  private follow(): void {
    // Without a view there is nothing to paint on the home screen, so it closes.
    if (!this.game.ranked.view && this.isOpen && this.part === 'home') this.close();
    else this.paint();
  }

  /** Whoever waits in the hub sees the queue open to them again, and the next season begin. */
  private followClock(): void {
    if (!this.isOpen || this.part !== 'home') return;
    // A missing season counts as endless and only repaints. If the end has passed but the view
    // does not say `over`, the server is asked at every look until the view changes.
    const { end = Infinity, over } = this.game.ranked.view?.season ?? {};
    if (!over && end <= serverNow()) void refreshRanked(this.game);
    else this.paint();
  }

  /**
   * The card is painted even when the hub is closed, as it stands on another screen.
   */
  private paint(): void {
    this.card.paint(this.pledging.busy);
    if (this.isOpen && this.part === 'home') this.paintHome();
  }

  private paintHome(): void {
    const hub = this.hubView();
    if (!hub) return;
    redraw(elById('rk-season'), seasonHtml(hub.view));
    redraw(elById('rk-ladder'), ladderHtml(hub.view));
    redraw(elById('rk-hero'), heroHtml(hub.view));
    redraw(elById('rk-next'), prizeHtml(hub.view));
    redraw(elById('rk-play'), playHtml(hub));
    this.paintTab(hub.view);
  }

  private paintTab(view: HubView['view']): void {
    for (const button of elById('rk-tabs').querySelectorAll('button')) {
      markActive(button, button.dataset.tab === this.tab);
    }
    redraw(elById('rk-panel'), tabHtml(this.tab, view, this.top));
  }

  /**
   * Gathers what the markup needs, and on the way adjusts `size` to the party and drops an old
   * error. The size set here is not saved; only `choose` writes it.
   */
  private hubView(): HubView | null {
    const { ranked, account } = this.game;
    const { view, pledges } = ranked;
    if (!view) return null;
    const party = partyOf(this.game);
    const isSizeFixed = switchOn('squad');
    if (isSizeFixed) this.size = clamp(party.n, 1, MOST_A_SIDE);
    else if (party.inParty) this.size = clamp(party.n, this.size, MOST_A_SIDE);
    // An error goes with the first home paint after two minutes, which the clock's look brings
    // about in an open hub.
    if (this.error && Date.now() - this.error.at > MS.error) this.error = null;
    const { pledging, size, error } = this;
    return { view, pledges, pledging: pledging.busy, isSignedIn: account.loggedIn, size, isSizeFixed, party, error };
  }

  /**
   * The kind of button is told by which data attribute it has. Every `data-rk` in the markup needs
   * an entry in `acts`, or the call throws.
   */
  private press({ rk, size, tab }: DOMStringMap): void {
    if (size) {
      this.choose(Number(size));
      this.paint();
    } else if (isOneOf(tab, HUB_TABS)) this.openTab(tab);
    else if (rk) void this.acts[rk]();
  }

  private cancelSearch(): void {
    // Read before leaving, so that the choice rests on how the search was begun and not on what
    // leaving does to the party.
    const isWithParty = this.game.party.partyGo !== null;
    leaveSearch(this.game);
    if (isWithParty) this.close();
    else this.endSearch();
  }

  private leaveFor(go: () => unknown): void {
    // Closing first keeps the dialog from covering whatever `go` opens.
    this.close();
    void go();
  }

  private choose(size: number): void {
    this.size = clamp(size, 1, MOST_A_SIDE);
    writeText(SIZE_KEY, String(this.size));
  }

  private openTab(tab: HubTab): void {
    this.tab = tab;
    // Shows the tab at once with the list at hand, perhaps none; `loadTop` paints again when a
    // newer one arrives.
    this.paint();
    elById('rk-panel').scrollTop = 0;
    elById('rk-board').scrollIntoView({ behavior: 'smooth', block: 'nearest' });
    if (tab === 'top') void this.loadTop();
  }

  private async loadTop(): Promise<void> {
    if (performance.now() - this.topAt < MS.top) return;
    const top = await fetchRankedTop(this.game.account);
    // A failed fetch keeps the old list and does not move `topAt`, so the next call may try again
    // at once.
    if (!top) return;
    this.top = top;
    this.topAt = performance.now();
    this.paint();
  }

  private signIn(): void {
    this.leaveFor(() => this.game.commands.openAccount());
  }

  /** Back to the home view, which says what went wrong: at once, or when the hub is opened again. */
  private endSearch(): void {
    this.searchView.stop();
    // A folded search stays folded and only becomes "home", with the error waiting for the next
    // opening. Without a view the hub closes, since home could not be drawn.
    if (!this.isOpen) this.part = 'home';
    else if (this.game.ranked.view) this.open('home');
    else this.close();
  }

  private refuse(code: string, text: string): void {
    const { hud } = this.game;
    // These two codes close the hub and speak in a toast. Any other refusal stays on the home view
    // as an error, with a toast too if the hub is hidden.
    if (code === 'off' || code === 'guest') {
      this.close();
      showToast(hud, code === 'off' ? trHtml('rk.t.prefix', { msg: text }) : html`${text}`);
    } else {
      this.error = { text, code, at: Date.now() };
      if (!this.isOpen) showToast(hud, html`${text}`);
      this.endSearch();
    }
    void refreshRanked(this.game);
  }

  private showMark({ team, in: inMs, d }: Extract<RankedMsg, { a: 'mark' }>): void {
    // The banner is shown for both sides, the toast only when the mark is the own team's. An `in`
    // of 8400 ms is told as 8 seconds.
    const isOurs = team === this.duel.team;
    const inTeams = this.duel.T > 1;
    this.mark.show(inMs, !isOurs, (seconds) => markHtml(d, isOurs, inTeams, seconds));
    if (!isOurs) return;
    const params = { d: fmtInt(Math.round(d)), s: Math.round(inMs / 1000) };
    showToast(this.game.hud, trHtml('rk.m.toast', params));
  }

  private async pledge(): Promise<void> {
    const { account, ranked, hud } = this.game;
    if (!account.loggedIn) {
      showToast(hud, trHtml('rk.t.loginConfirm'));
      this.signIn();
      return;
    }
    const answer = await this.pledging.run(() => {
      // Painted inside the task, so that the card and the hub can show `pledging.busy` during the
      // wait; the paint at the end shows the outcome.
      this.paint();
      return ranked.pledges.pledge();
    });
    if (!answer) return;
    // The order counts: a failure first, then a mode that is already open, then a repeated pledge,
    // and only what remains is a new confirmation.
    if (!answer.ok) showToast(hud, trHtml('rk.t.prefix', { msg: answer.error || tr('rk.t.confirmFail') }));
    else if (answer.unlocked) {
      showToast(hud, trHtml('rk.t.unlocked'));
      // The view at hand may still be the preview, so a new one is fetched.
      void refreshRanked(this.game);
    } else if (answer.repeat) showToast(hud, trHtml('rk.t.repeat'));
    else {
      // Read after the answer, so that the toast uses the count the store holds by then.
      const { n, goal } = ranked.pledges;
      showToast(hud, trHtml('rk.t.confirmed', { n: fmtInt(n), goal: fmtInt(goal) }));
    }
    this.paint();
  }
}
