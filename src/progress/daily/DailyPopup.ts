/** The day's reward, offered once a day in the lobby. */
import type { AccountClient } from '@/account/AccountClient';
import { claimDaily } from '@/account/api/progression';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClick } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import type { Game } from '@/core/Game';
import { goldHtml } from '@/economy/currency';
import { vibrate } from '@/shell/device';
import { tr, trHtml } from '@/shell/text/texts';
import type { ProgressState } from '../pass/passRecords';
import { tellReward } from '../pass/tellReward';
import markup from './daily.lazy.html?raw';
import { dailyGotText, dailyWeekHtml, streakText } from './dailyWeek';

const BUZZ_MS = [20, 30, 40];

/**
 * Joins player and day, so that another account on the same device, or the next day, counts as a
 * new visit.
 */
const visitOf = ({ playerKey }: AccountClient, { day }: ProgressState) => `${playerKey} ${day}`;

export class DailyPopup {
  /**
   * Field initialisers run before the constructor's body, so the box is mounted by the time the
   * buttons are looked up by id.
   */
  private readonly box = mountMarkup(markup);
  /** The player and the day that it was last shown for. */
  private shown = '';

  constructor(private readonly game: Game) {
    onClick('daily-claim', () => void this.claim());
    onClick('daily-later', () => this.close());
    onClick('daily-pass', () => {
      this.close();
      void game.screens.pass.ui.open();
    });
  }

  /**
   * Needs a reward that can be claimed, a signed-in player and a visit not yet shown. `fill` notes
   * the visit, so putting the popup off keeps it away for the rest of that day.
   */
  maybeShow(progress: ProgressState | null): void {
    const { account } = this.game;
    if (!progress?.daily.can || !account.user || this.shown === visitOf(account, progress)) return;
    this.fill(progress);
    const close = () => this.close();
    openDialog(this.box, { focus: elById('daily-claim'), onEscape: close, onBackdrop: close, isOwn: true });
  }

  /** After every new record: at midnight the row of days may be broken, and the button names another reward. */
  follow(progress: ProgressState): void {
    // A box that is closed, or whose reward is taken, is left alone. Refilling an open one also
    // notes the new day, so `maybeShow` does not offer it a second time.
    if (isUnhidden(this.box) && progress.daily.can) this.fill(progress);
  }

  private fill(progress: ProgressState): void {
    const { daily } = progress;
    this.shown = visitOf(this.game.account, progress);
    const kicker = `${tr('passe.daily')} · ${streakText(daily, '')}`;
    setText(elById('daily-kicker'), daily.streak > 0 ? kicker : tr('passe.dailyKickNew'));
    // `pos` counts from zero: at 2 the title names day 3, two days are marked as taken, and the
    // button offers `week[2]`.
    setText(elById('daily-title'), tr('passe.dailyTitle', { n: daily.pos + 1 }));
    setHtml(elById('daily-week'), dailyWeekHtml(daily, { taken: daily.pos, spins: true }));
    setHtml(
      elById('daily-claim'),
      html`<span>${trHtml('passe.claimGold', { gold: goldHtml(daily.week[daily.pos]) })}</span>`,
    );
  }

  close(): void {
    closeDialog(this.box);
  }

  private async claim(): Promise<void> {
    const { account } = this.game;
    const button = elById<HTMLButtonElement>('daily-claim');
    // Stops a second click from sending another claim while the first is under way. The same
    // button serves later days, so it is enabled again after the reply.
    button.disabled = true;
    const reply = await claimDaily(account);
    button.disabled = false;
    if (reply.ok) vibrate(BUZZ_MS);
    tellReward(this.game, reply.ok ? dailyGotText(reply) : reply.error || tr('passe.claimFail'), reply.ok);
    // Closes after a refusal too, once the reason has been told. The visit stays noted, so
    // `maybeShow` does not bring it back that day.
    this.close();
  }
}
