/** All that shows the account's level outside a race: the lobby's chip, the trail of levels and the news of another. */
import { accountLevel } from '@/account/accountLevel';
import { levels, levelsBoost } from '@/account/api/progression';
import { say, whileDisabled } from '@/account/formControls';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClickIn } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { screenBox } from '@/base/dom/screenBox';
import type { Game } from '@/core/Game';
import { fillAfterSkeleton, skeletonHtml } from '@/shell/menu/skeletons';
import { onLangChange, tr } from '@/shell/text/texts';
import { nextLevelCar } from './levelCars';
import { paintLevelChip } from './levelChip';
import type { LevelTable } from './levelRecords';
import { trailHtml } from './levelTrail';
import markup from './levelTrail.lazy.html?raw';
import { type LevelRise, showLevelUp } from './popups/levelUpDialog';
import { showNewCarsByLevel } from './popups/newCarDialog';
import './levelTexts';
import '@/account/accountForms.lazy.css';
import './levelTrail.lazy.css';

const SKELETON_ROWS = 5;
/** Shares of the column: a marker further down than `from` is brought up to `to`. */
const OWN_PLACE = { from: 0.6, to: 0.3, slackPx: 4 } as const;

/**
 * The dialog is built at the first opening and kept for later ones. Each opening shows a skeleton,
 * fetches the table anew and then fills it in, so nothing of an earlier visit stays on show.
 */
export class LevelScreens {
  private root: HTMLElement | undefined;

  /**
   * The chip's words are drawn once and do not follow the language by themselves, so a change of
   * language paints it again.
   */
  constructor(private readonly game: Game) {
    onLangChange(() => this.paintChip());
  }

  paintChip(): void {
    paintLevelChip(accountLevel(this.game.account.user), () => void this.open());
  }

  showLevelUp(rise: LevelRise): Promise<void> {
    return showLevelUp(this.game, rise, () => void this.open());
  }

  showNewCars(models: readonly string[]): void {
    showNewCarsByLevel(this.game, models);
  }

  async open(): Promise<void> {
    // Mounted once, or the click listener would be attached to a second copy with the same ids.
    this.root ??= this.mount();
    const close = () => this.close();
    const visit = openDialog(this.root, {
      focus: elById('nvl-close'),
      onEscape: close,
      onBackdrop: close,
      isOwn: true,
    });
    setText(elById('nvl-title'), tr('nivel.title'));
    setHtml(elById('nvl-body'), skeletonHtml(SKELETON_ROWS));
    const table = await levels(this.game.account);
    // The dialog may have been closed while the table was on its way, and a late answer must not
    // be painted into it.
    if (!visit.aborted) this.fill(table);
  }

  private mount(): HTMLElement {
    const root = mountMarkup(markup);
    // Listens on the root, because the boost button comes with the filled body and is replaced at
    // each opening.
    onClickIn(root, 'button', ({ id }) => {
      if (id === 'nvl-close') this.close();
      else if (id === 'nvl-boost') void this.boost();
    });
    return root;
  }

  close(): void {
    if (this.root) closeDialog(this.root);
  }

  private fill(table: LevelTable | null): void {
    const body = elById('nvl-body');
    // No table at all means that the request failed; a table without `me` means that nobody is
    // signed in.
    if (!table?.me) {
      fillAfterSkeleton(body, html`<p class="nvl-none">${tr(table ? 'nivel.login' : 'nivel.fail')}</p>`);
      return;
    }
    setText(elById('nvl-title'), tr('nivel.title2'));
    fillAfterSkeleton(body, trailHtml(table, table.me, nextLevelCar(this.game.account.user?.pc)));
    elById('nvl-sheet').scrollTop = 0;
    // Has to come after the fill, since it measures the marker that the fill has just put in.
    showOwnPlace();
  }

  private async boost(): Promise<void> {
    const { root } = this;
    const reply = await whileDisabled('nvl-boost', levelsBoost(this.game.account));
    // If the dialog was hidden while the request ran, opening it again would bring it back
    // unasked.
    if (!root || root.classList.contains('hidden')) return;
    // Opening again fetches the table, so the time left and the saved boosts come from the server
    // and are not worked out here.
    if (reply.ok) await this.open();
    else say('nvl-msg', reply.error || tr('nivel.boostFail'), 'bad');
  }
}

/** Where the trail scrolls by itself, and not with the whole sheet. */
function showOwnPlace(): void {
  const column = elById('nvl-main');
  const { clientHeight: height, scrollHeight } = column;
  // Without overflow, or where the column is not its own scroller, there is nothing to move here.
  if (scrollHeight <= height + OWN_PLACE.slackPx || getComputedStyle(column).overflowY !== 'auto') return;
  const top = screenBox(elById('nvl-you')).top - screenBox(column).top;
  // In a column 500 px high, a marker at 400 px is past the limit of 300, so the column scrolls by
  // 400 - 150 = 250 and the marker lands at 150. A marker at 280 px stays where it is.
  if (top > OWN_PLACE.from * height) column.scrollTop = Math.max(0, top - OWN_PLACE.to * height);
}
