/**
 * The screen of the second season pass: a track of a hundred levels, the missions and the day, before a 3D stage that shows
 * the selected reward. Everything on it is the server's: each opening asks, and each act brings the new state back.
 */

import { progress as fetchProgress, type Passe2Order, passe2 } from '@/account/api/progression';
import { isHexColour } from '@/base/cssColor';
import { isUnhidden, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { drawAgain } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { stageOptions } from '@/scenery/stages/stageOptions';
import { eventNow } from '@/shell/launch/currentEvent';
import { icon } from '@/shell/look/icon';
import { offerRetry } from '@/shell/menu/skeletons';
import { dataText } from '@/shell/text/dataTexts';
import { fmtDayMonth } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { passStageWeak } from '../road/RoadUnderTrack';
import { PassBackdrop } from './PassBackdrop';
import { CONTROLS, press } from './passe2Actions';
import type { Passe2Screen } from './passe2Host';
import type { Passe2State } from './passe2Records';
import { PASSE2_SEASONS } from './passe2Seasons';
import { closeSheet } from './passe2Sheets';
import { rewardIcon } from './rewards/rewardIcons';
import { rewardLook, type Selection } from './rewards/rewardLook';
import { stageSeason } from './stage/stageAmbience';
import { dailyDot, dailyHtml } from './tabs/dailyTab';
import { LevelTrack } from './tabs/LevelTrack';
import { type CaptionView, captionHtml, defaultSelection, isSelected, levelsHtml } from './tabs/levelsTab';
import { missionsHtml, missionsReady } from './tabs/missionsTab';
import './passe2Texts';
import './passe2.lazy.css';

export type Passe2Tab = 'levels' | 'missions' | 'daily';

const COVERS_AFTER_MS = 320;
/**
 * Exactly 5:4 is wide already, such as 1280 by 1024. It is read at each drawing of the levels, not
 * listened to.
 */
const WIDE = '(min-aspect-ratio: 5/4)';
/** For a season that brings none of its own. */
const COLOURS = PASSE2_SEASONS.sakura.colors;
const TABS = [
  ['levels', 'passe.tabLevels'],
  ['missions', 'passe.tabMissions'],
  ['daily', 'p2.tabDaily'],
] as const;
/**
 * `join()` puts commas between the names, which makes one selector list. A button whose data
 * attribute is not in `CONTROLS` gets no answer to a click.
 */
const CONTROL_SELECTOR = CONTROLS.map((name) => `[data-${name}]`).join();

/**
 * The constructor picks the 3D host and the page by their position among these three children, so
 * their order counts.
 */
const frameHtml = () => html`<section class="p2 hidden" aria-label="${tr('p2.title')}">
  <div class="p2-3d" aria-hidden="true"></div><div class="p2-scrim"></div><div class="p2-ui"></div></section>`;

/**
 * `open` shows the frame at once and `load` fetches the state into `v`; `render` draws from it,
 * and `raiseStage` then brings up the 3D. Later changes come in through `refresh`, which loads
 * again or merely redraws. Answers may arrive after the screen was closed or the player changed,
 * so code behind an `await` checks for that before it touches the page.
 */
export class Passe2Ui implements Passe2Screen {
  /** Null while there is nothing to show. */
  v: Passe2State | null = null;
  /**
   * Null until a season is first drawn. It outlives redraws and closing, but not a change of
   * player.
   */
  sel: Selection | null = null;
  /**
   * While it is busy, `refresh` leaves the page of the same player alone.
   */
  readonly request = new OneAtATime();
  sheet: HTMLElement | null = null;
  pendingBuy: Passe2Order | null = null;
  /** Whose pass it is. */
  owner = '';
  private tab: Passe2Tab = 'levels';
  /** The day, or the number of a week. */
  private mtab = 'd';
  private openAt = 0;
  private readonly root: HTMLElement;
  private readonly ui: HTMLElement;
  private readonly backdrop: PassBackdrop;
  private readonly track = new LevelTrack();

  constructor(
    private readonly element: HTMLElement,
    readonly game: Game,
  ) {
    this.root = mountMarkup(frameHtml(), element);
    const [stage, , ui] = [...this.root.children] as HTMLElement[];
    this.ui = ui;
    this.backdrop = new PassBackdrop(stage, ui);
    // One listener on the frame serves whatever is drawn inside it later, so redraws need not bind
    // their buttons.
    this.root.addEventListener('click', this.onClick);
    // A phone that is turned has other columns, and the car another place.
    new ResizeObserver(() => this.isOpen && this.v && this.render()).observe(ui);
  }

  get account() {
    return this.game.account;
  }

  get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  /**
   * False for the first 320 ms after each opening, and whenever the screen is closed.
   */
  get covers(): boolean {
    return this.isOpen && performance.now() - this.openAt > COVERS_AFTER_MS;
  }

  get stats() {
    return this.backdrop.stage?.stats ?? null;
  }

  readonly onClick = ({ target }: Event): void => {
    // The click may land on an icon inside the button, so the search climbs from there to the
    // nearest control.
    const control = target instanceof Element ? target.closest<HTMLElement>(CONTROL_SELECTOR) : null;
    if (control) press(this, control);
  };

  open(tab: Passe2Tab = 'levels'): void {
    this.tab = tab;
    this.openAt = performance.now();
    // Before anything is shown, or the last player's pass would be seen until the answer comes.
    // The same player's earlier state does stay on show meanwhile.
    this.forgetOther();
    setShown(this.root, true);
    this.element.classList.add('p2-on');
    // After the root is shown, as a hidden list cannot be scrolled. `close` notes the place before
    // hiding for the same reason.
    this.track.restore();
    if (!this.v) setHtml(this.ui, html`<p class="p2-wait" role="status">${tr('p2.title')}</p>`);
    void this.load();
  }

  close(): void {
    if (!this.isOpen) return;
    this.track.remember();
    closeSheet(this);
    setShown(this.root, false);
    this.element.classList.remove('p2-on');
    this.backdrop.close();
  }

  /** After every change of the account, of its progress or of the language. */
  refresh(): void {
    // Runs even while closed, so that nothing of another player is kept. A new player is loaded
    // for even during a request, because that request belonged to the last one.
    const isOther = this.forgetOther();
    if (!this.isOpen) return;
    if (isOther) void this.load();
    else if (this.request.busy) return;
    else if (this.isDayOver) void this.load();
    else this.render();
  }

  /** The missions on show are yesterday's. */
  private get isDayOver(): boolean {
    const { missions } = this.v ?? {};
    return missions !== undefined && missions.daily.resetAt <= eventNow();
  }

  async load(): Promise<void> {
    const { owner } = this;
    const state = await passe2(this.account);
    // The player changed during the wait: this answer is the former one's and is dropped.
    if (owner !== this.owner) return;
    // What a sheet offers goes with its season.
    if (state.season !== this.v?.season) closeSheet(this);
    this.v = state.on ? state : null;
    // Closed meanwhile: the state is kept for the next opening, but nothing is drawn and no 3D is
    // started.
    if (!this.isOpen) return;
    this.render();
    void this.raiseStage();
  }

  showTab(tab: Passe2Tab): void {
    this.tab = tab;
    this.track.forget();
    this.render();
    // A day may have ended since the last record. The new one comes back through `refresh`.
    if (tab === 'daily') void fetchProgress(this.account);
  }

  showMissions(mtab: string): void {
    this.mtab = mtab;
    this.render();
  }

  /**
   * Changes only the marks, the caption and the car instead of calling `render`, so the list stays
   * as it is under the smooth scroll.
   */
  select(sel: Selection): void {
    const { v, ui, track } = this;
    if (!v) return;
    this.sel = sel;
    track.select(sel);
    for (const button of ui.querySelectorAll<HTMLElement>('[data-p2sel]')) {
      const { p2sel, side } = button.dataset;
      // Both sides of a level carry the same number, so the side has to match as well.
      button.classList.toggle('on', isSelected(sel, Number(p2sel), side === 'free' ? 'free' : 'prem'));
    }
    const stage = ui.querySelector('.p2-levels .p2-stage');
    const caption = captionHtml(v, this.captionView(sel));
    if (stage && caption) {
      setHtml(stage, caption);
      scanThumbs(stage);
    }
    track.centre(sel.t, 'smooth');
    this.showSelection();
    this.frameSoon();
  }

  render(): void {
    const { v, ui, root, track } = this;
    // Before the redraw, which may replace the list and lose its place.
    track.remember();
    root.dataset.tab = this.tab;
    if (v?.active) this.renderSeason(v);
    else drawAgain(ui, this.headHtml(v ? tr('p2.none') : tr('passe.offline'), v && html`<p>${nextText(v)}</p>`));
    // Only for a missing state. Between two seasons the server did answer, and asking again would
    // bring nothing new.
    if (!v) offerRetry(ui.querySelector('.p2-name'), () => this.load());
    // This one asks for the day's progress, not for the pass; its answer returns through
    // `refresh`.
    offerRetry(ui.querySelector('.p2-note[role="alert"]'), () => fetchProgress(this.account));
    scanThumbs(ui);
    this.frameSoon();
  }

  private renderSeason(v: Passe2State): void {
    const { root, ui, track } = this;
    root.dataset.stage = stageSeason(v.stage);
    for (const [name, fallback] of Object.entries(COLOURS)) {
      // The server's colours end up in a style, so one that is absent or no hex colour gives way
      // to the fallback of the same name.
      const colour = v.colors?.[name as keyof typeof COLOURS];
      root.style.setProperty(`--p2-${name}`, isHexColour(colour) ? colour : fallback);
    }
    // Only the first drawing picks a default; after a claim the player's own choice stays.
    this.sel ??= defaultSelection(v);
    const left = html`<p>${rewardIcon('clock')}${tr('p2.left', { n: v.daysLeft ?? 0 })}</p>`;
    drawAgain(ui, html`${this.headHtml(dataText(v.name ?? ''), left, this.tabsHtml(v))}${this.bodyHtml(v, this.sel)}`);
    const list = ui.querySelector<HTMLElement>('.p2-track');
    if (list) track.mount(list, v, this.sel);
    this.showSelection();
  }

  /**
   * Missions and levels are drawn from the pass, the daily tab from the account's progress, which
   * is fetched separately.
   */
  private bodyHtml(v: Passe2State, sel: Selection): Markup | null {
    const { tab, account } = this;
    if (tab === 'missions') return missionsHtml(v, this.mtab, eventNow());
    if (tab === 'daily') return dailyHtml(account.progressState, account.loggedIn);
    return levelsHtml(v, { ...this.captionView(sel), isWide: matchMedia(WIDE).matches });
  }

  private captionView(sel: Selection): CaptionView {
    // Flat pictures stand in for the car on a weak device, and after the 3D failed to come up.
    return { sel, isSignedIn: this.account.loggedIn, isFlat: passStageWeak(this.game) || this.backdrop.hasFailed };
  }

  private headHtml(title: string, line: Markup | null, tabs?: Markup): Markup {
    return html`<header class="p2-top"><button type="button" class="ico-btn" id="p2-back" data-p2act="back" aria-label="${tr('p2.back')}"
      >${icon('left')}</button>
      <div class="p2-name"><small class="kicker">${tr('p2.title')}</small><h1>${title}</h1>${line}</div>${tabs}</header>`;
  }

  private tabsHtml(v: Passe2State): Markup {
    const { progressState, loggedIn } = this.account;
    const dots = { levels: false, missions: missionsReady(v), daily: dailyDot(progressState, loggedIn) };
    const button = ([tab, key]: (typeof TABS)[number]) =>
      html`<button type="button" role="tab" data-p2tab="${tab}" aria-selected="${String(tab === this.tab)}">${tr(key)}${
        dots[tab] && html`<i class="p2-dot"><span class="sr">${tr('passe.hasReward')}</span></i>`
      }</button>`;
    return html`<div class="tabs" role="tablist">${TABS.map(button)}</div>`;
  }

  /** One player's pass is not the next one's. Answers whether it was another's. */
  private forgetOther(): boolean {
    const { playerKey } = this.account;
    if (playerKey === this.owner) return false;
    this.owner = playerKey;
    // The selection was made in the other's pass; the next drawing picks one anew.
    this.v = this.sel = null;
    this.mtab = 'd';
    this.track.forget();
    closeSheet(this);
    return true;
  }

  private async raiseStage(): Promise<void> {
    const { v, game, backdrop } = this;
    if (!v?.active || passStageWeak(game)) return;
    const main = isHexColour(v.colors?.main) ? v.colors.main : COLOURS.main;
    const options = { ...stageOptions(), stage: stageSeason(v.stage) };
    // Noted before the attempt, because the caption depends on it: the page is drawn again only if
    // the outcome differs, be it a new failure or a recovery.
    const { hasFailed } = backdrop;
    // The stage takes the colour as a number: "#ff8800" loses its first character and becomes
    // 0xff8800, which is 16746496.
    await backdrop.open({ ...options, main: Number.parseInt(main.slice(1), 16) });
    if (backdrop.hasFailed !== hasFailed && this.isOpen) this.render();
  }

  private showSelection(): void {
    const { v, sel, game } = this;
    // May come before the stage is up: the backdrop keeps the look and shows it then. Without a
    // state or selection it is told null.
    this.backdrop.show(v && sel && rewardLook(v, sel, game.look));
  }

  private frameSoon(): void {
    // Waits for the next frame, when the new page can be measured for the car's free place.
    requestAnimationFrame(() => this.backdrop.frame());
  }
}

function nextText({ next }: Passe2State): string {
  return next ? tr('p2.next', { name: dataText(next.name), date: fmtDayMonth(next.start) }) : tr('p2.none');
}
