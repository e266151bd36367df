/**
 * The season pass: its levels over a night road, the day's reward and missions. Everything that is collected is the
 * server's to give, and the screen is drawn from the record that comes back. Where the second pass has taken over, its
 * screen opens in this one's place.
 */
import { shop } from '@/account/api/money/shop';
import { progress as fetchProgress } from '@/account/api/progression';
import { elById, elementCenter, isUnhidden, onClick, onClickIn } from '@/base/dom/elements';
import { html, type Markup, setHtml } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { scanThumbs } from '@/cars/thumbs/carThumbs';
import type { Game } from '@/core/Game';
import { flyToToast } from '@/economy/wallet/flyCoins';
import { addScreen, showScreen } from '@/hud/Hud';
import { switchOn } from '@/shell/launch/launchSwitches';
import { fillAfterSkeleton, offerRetry, skeletonHtml } from '@/shell/menu/skeletons';
import { onLangChange, tr } from '@/shell/text/texts';
import type { ShopEntry } from '@/shop/catalogue/shopEntry';
import { openShop } from '@/shop/shopEntrance';
import { CLAIMS, claimedCell } from './claimRewards';
import type { GoalDestination } from './goalDestination';
import markup from './pass.lazy.html?raw';
import { dayWaits } from './passClaims';
import type { Passe2Screen } from './passe2/passe2Host';
import { openPasse2 } from './passe2Door';
import type { ProgressState } from './passRecords';
import { goPlay } from './passWays';
import { RoadUnderTrack } from './road/RoadUnderTrack';
import { levelsHtml } from './tabs/levelsTab';
import { missionsHtml } from './tabs/missionsTab';
import { loginHtml, type PassTab, premiumItem, seasonHtml, tabsHtml } from './tabs/passHead';
import { TrackDrag } from './tabs/TrackDrag';
import { tellReward } from './tellReward';
import './passTexts';
import './pass.lazy.css';

const SKELETON_ROWS = 4;

/**
 * Drawing goes through render, which reads the account's progress record and keeps no copy of it.
 * Opening and claiming wait for the server and then call refresh; changing the tab only redraws.
 * Once the second pass is switched on, render stands back and openSecond fills the screen.
 */
export class PassUi {
  /**
   * Must stay ahead of `body`: fields are set in order, and the lookup below needs this markup in
   * the document.
   */
  readonly root = mountMarkup(markup);
  private readonly body = elById('pass-body');
  /**
   * Kept between openings. While it is empty, each opening of the first pass asks the shop again.
   */
  private catalog: readonly ShopEntry[] = [];
  /** Chosen by the first drawing after each opening. */
  private tab: PassTab | null = null;
  private readonly road: RoadUnderTrack;
  private readonly drag = new TrackDrag();
  /**
   * Kept once it has been downloaded; null makes the next opening try again.
   */
  private passe2: Passe2Screen | null = null;

  constructor(private readonly game: Game) {
    addScreen(game.hud, 'pass', this.root);
    this.road = new RoadUnderTrack(game);
    onClick('pass-back', () => showScreen(game.hud, 'menu'));
    // One listener on the body serves every button, also those that later redraws put there.
    onClickIn(this.body, '[data-act], [data-tab]', (button) => {
      if (!button.matches(':disabled')) this.press(button);
    });
    onLangChange(() => this.refresh());
  }

  /** The game's own scene is hidden behind this screen, and rests. */
  get coversScene(): boolean {
    // The road or the second pass may still count as covering, but that matters only while this
    // screen is shown.
    return isUnhidden(this.root) && (this.passe2?.covers === true || this.road.covers);
  }

  /** From the menu. */
  async open(): Promise<void> {
    const { account, hud, state } = this.game;
    if (state !== 'menu') return;
    showScreen(hud, 'pass');
    // Lets the first drawing choose the tab anew instead of keeping the one from the last visit.
    this.tab = null;
    this.road.startFresh();
    if (switchOn('passe2')) {
      await this.openSecond();
      return;
    }
    setHtml(this.body, skeletonHtml(SKELETON_ROWS));
    if (this.catalog.length === 0) {
      const view = await shop(account);
      // A string in place of the view leaves the catalogue empty, and the pass is drawn without
      // it.
      if (typeof view !== 'string') this.catalog = view.catalog;
    }
    await fetchProgress(account);
    // The player may have left during the waits; refresh draws only while the screen is shown.
    this.refresh();
  }

  /** After every new record of the player's progress. */
  refresh(): void {
    // Told even while this screen is hidden, unlike the first pass, which is drawn only when
    // visible.
    this.passe2?.refresh();
    if (isUnhidden(this.root)) this.render();
  }

  /** After every change of screen. */
  followScreen(): void {
    // Cleans up only when the screen that is now shown is another one.
    if (isUnhidden(this.root)) return;
    this.road.drop();
    this.passe2?.close();
  }

  /** Without its screen the player is told so, and the next opening tries again. */
  private async openSecond(): Promise<void> {
    this.road.drop();
    // The skeleton is for a download still to come; a second pass already at hand needs just an
    // empty body.
    setHtml(this.body, this.passe2 ? html`` : skeletonHtml(SKELETON_ROWS));
    this.passe2 ??= await openPasse2(this.game, this.root);
    // If the player left during the download, the second pass is kept but not opened.
    if (!isUnhidden(this.root)) return;
    if (!this.passe2) return this.tellOffline();
    setHtml(this.body, html``);
    // Overlapping openings can both arrive here, and the second must not open it again.
    if (!this.passe2.isOpen) this.passe2.open('levels');
  }

  private render(): void {
    const { game, body, road, drag } = this;
    const { progressState: progress, loggedIn } = game.account;
    // The body belongs to the second pass now, and drawing would put the first one's content into
    // it.
    if (switchOn('passe2')) return;
    if (!progress) {
      road.drop();
      this.tellOffline();
      return;
    }
    const hasReward = dayWaits(progress);
    // A waiting daily reward brings up the missions first. Later drawings keep the tab that is
    // set, so collecting the reward does not move the player.
    this.tab ??= hasReward ? 'missions' : 'pass';
    // Read before the body is filled, because the new track has to be put back at the old one's
    // place.
    const scroll = drag.scroll;
    fillAfterSkeleton(body, this.bodyHtml(progress, this.tab, hasReward, loggedIn));
    body.classList.toggle('rv-track', this.tab === 'pass');
    scanThumbs(body);
    if (this.tab === 'pass') {
      drag.take(elById('pass-track'), scroll);
      road.sync();
    } else road.drop();
  }

  private tellOffline(): void {
    setHtml(this.body, html`<p class="nothing" role="alert">${tr('passe.offline')}</p>`);
    // A retry goes through open from the start, so it serves both passes.
    offerRetry(this.body.firstElementChild, () => this.open());
  }

  private bodyHtml(progress: ProgressState, tab: PassTab, hasReward: boolean, isSignedIn: boolean): Markup {
    const { catalog } = this;
    const { pass } = progress;
    const content = tab === 'pass' ? levelsHtml(pass, catalog, isSignedIn) : missionsHtml(progress, isSignedIn);
    // Whoever is not signed in gets the login part on top; the false of the other case draws
    // nothing.
    return html`${!isSignedIn && loginHtml()}${seasonHtml(pass, catalog, isSignedIn, tab)}${tabsHtml(tab, hasReward)}${content}`;
  }

  private press(button: HTMLElement): void {
    const { game } = this;
    // A tab is looked at before any action. An action that is none of the named ones must be an
    // own key of CLAIMS, so inherited names such as toString are never called.
    const { act, tab, id = '', to } = button.dataset;
    const pass = game.account.progressState?.pass;
    if (tab) {
      this.tab = tab as PassTab;
      this.render();
    } else if (act === 'login') void game.commands.openAccount();
    else if (act === 'go') goPlay(game, to as GoalDestination);
    else if (act === 'buy' && pass) void openShop(game, premiumItem(pass));
    else if (act === 'skip') void openShop(game, id);
    else if (act && Object.hasOwn(CLAIMS, act)) void this.claim(button, act);
  }

  private async claim(button: HTMLElement, act: string): Promise<void> {
    const { game, body, road } = this;
    // The cells to celebrate on the road: the pressed one for a single tier, every collectable one
    // for all, and none for the day, a mission or the extra.
    const cells =
      act === 'tier' ? [button] : act === 'all' ? [...body.querySelectorAll<HTMLElement>('.cell-claim')] : [];
    // Tiers and tracks are read out before the request, since afterwards the redrawn body may no
    // longer hold these buttons.
    const claimed = cells.map(claimedCell);
    // The new record redraws the screen before the answer is here.
    const from = elementCenter(button) ?? undefined;
    // The body's listener passes over disabled buttons, so a second press sends nothing while the
    // claim is under way.
    button.toggleAttribute('disabled', true);
    const { ok, text, gold, gems } = await CLAIMS[act](game.account, button);
    tellReward(game, text, ok);
    if (!ok) {
      // After a refusal the same button can be pressed again.
      button.toggleAttribute('disabled', false);
      return;
    }
    // The cells are drawn as collected before the road celebrates them.
    this.refresh();
    road.celebrate(claimed);
    void flyToToast({ gold, gems }, from);
  }
}
