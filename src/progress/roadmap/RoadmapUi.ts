/**
 * "Próximas melhorias": what is coming, and what became of the player's own reports. It also brings the ways here:
 * a card in the lobby and one under the rankings, and the pause's button for a bug.
 */
import { call } from '@/account/client/serverCall';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, setShown, within } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { lazyUi } from '@/base/loading/lazyUi';
import type { Game } from '@/core/Game';
import { luckHidden } from '@/economy/luckGate';
import { startFpsSampler } from '@/render/perf/device/fpsSampler';
import { icon } from '@/shell/look/icon';
import { registerTexts, tr, trHtml } from '@/shell/text/texts';
import { addPauseButton } from './pauseBugButton';
import markup from './roadmap.lazy.html?raw';
import { ROADMAP_ITEMS, type RoadmapItem } from './roadmapItems';
import { beingMade, itemsHtml, reportsHtml, withoutLuck } from './roadmapLists';
import { TeamLine } from './TeamLine';
import './roadmap.lazy.css';

registerTexts({
  'roadmap.bugTitle': 'Relatar bug',
  'roadmap.reward': 'Se a sua dica ajudar de verdade, você ganha <b>diamantes</b> e a tag de <b>Tester</b>.',
  'roadmap.cardAria': 'Próximas melhorias: veja o que vem aí e mande sua ideia',
  'roadmap.cardTitle': '<span class="rmf-pre">Próximas </span>melhorias',
  'roadmap.cardSub': 'Veja o que vem aí e mande sua ideia',
  'roadmap.cardCount': 'em produção/testando',
  'roadmap.cardSend': 'Mandar ideia',
});

/** The page has just begun, and the board is seldom opened. */
const FIRST_LOOK_AFTER_MS = 6000;

/**
 * Shows what is at hand first and paints again as answers arrive. The items live here, while the
 * reports live in the `TeamLine` that the form shares, so a report sent there shows up here
 * through the callback.
 */
export class RoadmapUi {
  private readonly root = mountMarkup(markup);
  private readonly line: TeamLine;
  /**
   * Loaded separately from the board. Code that merely asks or informs goes through `inst`, which
   * may not exist yet, and code that opens the form goes through `ui`.
   */
  private readonly form = lazyUi(
    () => import('./FeedbackForm'),
    ({ FeedbackForm }) => new FeedbackForm(this.game, this.line, () => this.paintReports()),
  );
  /** As the server last told them. */
  private items: readonly RoadmapItem[] | null = null;
  /**
   * True after a request when no list has ever arrived, so the one shown is the bundled one.
   */
  private isOffline = false;

  constructor(private readonly game: Game) {
    startFpsSampler();
    this.line = new TeamLine(game.account);
    onClick('rm-close', () => closeDialog(this.root));
    onClick('rm-send', () => this.openForm());
    addPauseButton(game, () => this.form.ui.open({ from: 'pause', kind: 'bug', title: tr('roadmap.bugTitle') }));
    // The card has to be in the page before `paintItems`, which finds the counters by searching
    // the document.
    elById('lobby-side').prepend(this.makeCard('rm-card-menu'));
    this.paintItems();
    setTimeout(() => void this.reloadItems(), FIRST_LOOK_AFTER_MS);
  }

  /** The player is writing to the team. */
  get isReporting(): boolean {
    return this.form.inst?.isOpen ?? false;
  }

  /**
   * Paints the known items and reports before opening, then asks for both separately, so that a
   * slow answer to one does not hold up the other.
   */
  open(): void {
    const close = () => closeDialog(this.root);
    setHtml(elById('rm-reward'), trHtml('roadmap.reward'));
    this.paintItems();
    this.paintReports();
    openDialog(this.root, { focus: elById('rm-title'), onEscape: close, onBackdrop: close });
    void this.reloadItems();
    void this.line.reload().then(() => this.paintReports());
  }

  /** One player's reports, and the pictures for another, are not for the next. */
  followAccount(): void {
    // `ownReports` compares the current token with the one the list was fetched for, so painting
    // again is enough to empty it.
    this.paintReports();
    this.form.inst?.followGuest();
  }

  openForm(): void {
    this.form.ui.open();
  }

  openBugReport({ over = false } = {}): void {
    // With `over` the form counts as opened from the title and hides its sign-in button.
    this.form.ui.open({ from: over ? 'title' : undefined, kind: 'bug', title: tr('roadmap.bugTitle') });
  }

  /** The rankings load on their own first use. */
  addRankingCard(after: Element): void {
    after.after(this.makeCard('rm-card-rank'));
    // The new card starts with a count of 0, so the counters have to be filled once more.
    this.paintItems();
  }

  /**
   * Used for the lobby and for the rankings. The caller puts the card in its place, and the id
   * tells the two apart.
   */
  private makeCard(id: string): HTMLElement {
    const card = mountMarkup(cardHtml(id));
    card.querySelector('.rmf-main')?.addEventListener('click', () => this.open());
    card.querySelector('.rmf-send')?.addEventListener('click', () => this.form.ui.open({ kind: 'ideia' }));
    return card;
  }

  /**
   * Asked without a token, so guests get the list as well. If a later request fails, the list
   * received earlier stays and is not marked offline; if the first one fails, the bundled list is
   * shown as offline.
   */
  private async reloadItems(): Promise<void> {
    const reply = await call(this.game.account, 'GET /api/roadmap', undefined, { token: null });
    if (reply.ok && Array.isArray(reply.items)) this.items = reply.items;
    this.isOffline = this.items === null;
    this.paintItems();
  }

  private paintItems(): void {
    const items = this.items ?? ROADMAP_ITEMS;
    // Filtered before counting, so the number on the cards agrees with the list on the board.
    const shown = luckHidden() ? withoutLuck(items) : items;
    setHtml(elById('rm-list'), itemsHtml(shown, this.isOffline));
    const count = beingMade(shown);
    // There may be one counter or two, depending on whether the rankings have been opened. At zero
    // the whole line is hidden.
    for (const line of document.querySelectorAll('.rmf-count')) {
      setShown(line, count > 0);
      setText(within(line, '[data-rm-count]'), String(count));
    }
  }

  private paintReports(): void {
    const { ownReports } = this.line;
    // Without reports the section disappears, heading and all. This is also what a guest sees.
    setShown(elById('rm-mine'), ownReports.length > 0);
    setHtml(elById('rm-mine-list'), reportsHtml(ownReports));
  }
}

/**
 * The class names and `data-rm-count` are what `makeCard` and `paintItems` search for, so they
 * must change together.
 */
function cardHtml(id: string): Markup {
  return html`<div class="rm-feature" id="${id}">
    <button type="button" class="rmf-main" aria-label="${tr('roadmap.cardAria')}">
      ${icon('lamp')}
      <span><b data-i18n="roadmap.cardTitle">${trHtml('roadmap.cardTitle')}</b><small class="rmf-sub">${tr('roadmap.cardSub')}</small>
        <small class="rmf-count live"><b data-rm-count>0</b> ${tr('roadmap.cardCount')}</small></span>
    </button>
    <button type="button" class="cv-sec rmf-send">${tr('roadmap.cardSend')}</button>
  </div>`;
}
