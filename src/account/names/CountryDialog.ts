/** The dialog in which a player chooses a flag. A new country holds for a week, so it takes a second press. */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, isUnhidden, onClick, setShown } from '@/base/dom/elements';
import { html, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { redraw } from '@/base/dom/redraw';
import { OneAtATime } from '@/base/loading/OneAtATime';
import { icon } from '@/shell/look/icon';
import { tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { ServerResult } from '../accountUser';
import { request } from '../client/session';
import { fieldById, say } from '../formControls';
import { onAct } from '../screen/onAct';
import { countryName } from './countryFlags';
import { guessCountry } from './countryGuess';
import { type CountryRow, countryListHtml, countryRows, daysUntil, isAllowed, locks } from './countryRows';
import '../accountForms.lazy.css';
import './countryTexts';
import './namePickers.lazy.css';

/**
 * Leaves time to read the message of success before the dialog closes by itself.
 */
const CLOSE_AFTER_MS = 900;

export interface CountryOptions {
  /** The game asks, and the player may say "not now". */
  invite?: boolean;
  /**
   * Called once the server has accepted, even if the player closed the dialog while the request
   * ran.
   */
  onSaved?: () => void;
}

function failureText(reply: Extract<ServerResult<'POST /api/country'>, { ok: false }>): string {
  // The reply's next is the time from which a change is possible. A wait that comes out as 0, or
  // as no number at all, is told as 1 day.
  if (reply.code === 'cc_wait') return tr('pais.wait', { n: daysUntil(Number(reply.next)) || 1 });
  if (reply.code === 'cc_bad') return tr('pais.bad');
  // A reply marked net gets the picker's own text to try again; any other refusal shows the error
  // it came with.
  return reply.net ? tr('pais.fail') : reply.error;
}

/** One opening of the dialog; it leaves the page when it closes. */
export class CountryDialog {
  private readonly root: HTMLElement;
  /**
   * Built once for each opening, so that a keystroke in the search filters a ready list instead of
   * sorting all the names again.
   */
  private readonly rows: readonly CountryRow[] = countryRows();
  /** The chosen code; the empty one hides the flag, and null is no choice. */
  private pick: string | null = null;
  /**
   * True between the first and the second press on a choice that starts the wait. Choosing another
   * row takes it back.
   */
  private confirming = false;
  /**
   * While a save runs, choose and save return at once, so the pick can't change under a request.
   */
  private readonly saving = new OneAtATime();

  constructor(
    private readonly account: AccountClient,
    private readonly options: CountryOptions,
  ) {
    const { invite = false } = options;
    this.root = mountMarkup(html`<div class="support hidden${invite && ' cc-invite'}" id="cc-pick">
      <div class="dialog" role="dialog" aria-modal="true" aria-labelledby="cc-pick-title">
        <button type="button" class="ico-btn gift-close" id="cc-x" aria-label="${tr('pais.close')}">${icon('x')}</button>
        <div class="acc-stack cc-head">
          <span class="kicker">${tr('pais.kicker')}</span>
          <h2 id="cc-pick-title">${invite ? tr('pais.askTitle') : tr('pais.title')}</h2>
          <p>${invite ? tr('pais.askDesc') : tr('pais.desc')}</p>
          <input class="field" id="cc-search" type="search" maxlength="40" autocomplete="off" spellcheck="false" placeholder="${tr('pais.search')}" aria-label="${tr('pais.search')}">
        </div>
        <div id="cc-list" role="listbox" aria-labelledby="cc-pick-title"></div>
        <div class="acc-stack cc-foot">
          <p id="cc-rule"></p>
          <p id="cc-err" class="acc-msg" role="alert"></p>
          <div class="acts">
            <button type="button" class="primary" id="cc-go"></button>
            <button type="button" class="ghost${!invite && ' hidden'}" id="cc-later">${tr('pais.later')}</button>
          </div>
        </div>
      </div>
    </div>`);
    const guess = guessCountry();
    const { user } = account;
    // The guess is only marked, never sent from here: the player still has to press the button. It
    // is left out for a player who shows a flag already, and for a country that the wait would
    // refuse.
    if (invite && user && !user.cc && guess && isAllowed(user, guess)) this.pick = guess;

    const close = () => this.close();
    for (const id of ['cc-x', 'cc-later']) onClick(id, close);
    onClick('cc-go', () => void this.save());
    // The row without a flag has an empty data-cc, which choose takes as hiding the flag.
    onAct(elById('cc-list'), (_, row) => this.choose(row.dataset.cc ?? ''));
    elById('cc-search').addEventListener('input', () => this.paint());
    this.paint();
    // On a phone the search field's keyboard would hide the list.
    const closed = openDialog(this.root, { onEscape: close, onBackdrop: close, focus: elById('cc-x') });
    // Another opening mounts the same ids anew, so this markup has to leave the page when the
    // dialog closes.
    closed.addEventListener('abort', () => this.root.remove());
  }

  get isOpen(): boolean {
    return isUnhidden(this.root);
  }

  close(): void {
    closeDialog(this.root);
  }

  private choose(code: string): void {
    const { user } = this.account;
    if (!user || this.saving.busy) return;
    // Pressing the flag that is already shown clears the choice: with BR on show, a press on BR
    // gives null and sends nothing.
    this.pick = code === user.cc ? null : code;
    this.confirming = false;
    say('cc-err');
    // A choice that starts no wait is saved at once. A player whose home is BR and whose flag is
    // hidden gets BR back with one press, while PT is only marked until the button is pressed.
    if (this.pick !== null && !locks(user, code)) void this.save();
    else this.paint();
  }

  private async save(): Promise<void> {
    const { pick, account } = this;
    if (pick === null || this.saving.busy || !account.user) return;
    // The first press on the button only asks again and returns. The second finds confirming set
    // and goes on to the request.
    if (locks(account.user, pick) && !this.confirming) {
      this.confirming = true;
      say('cc-err', tr('pais.confirmHint'));
      return this.paint();
    }

    // The paint stands inside the task so that it reads saving.busy after the run has begun and
    // draws the button disabled.
    const reply = await this.saving.run(() => {
      this.paint();
      return request(account, 'POST /api/country', { cc: pick });
    });
    if (!reply) return;
    this.confirming = false;
    if (reply.ok) this.options.onSaved?.();
    // What follows finds its elements by id, and after a closing they are gone or belong to a
    // newer dialog.
    if (!this.isOpen) return;
    if (reply.ok) {
      // With no pick the button hides and the list marks the player's own flag. The message still
      // reads the local pick, where the empty code means that the flag was hidden.
      this.pick = null;
      say('cc-err', pick ? tr('pais.saved') : tr('pais.hidden'), 'ok');
      setTimeout(() => this.close(), CLOSE_AFTER_MS);
    } else {
      say('cc-err', failureText(reply), 'bad');
    }
    this.paint();
  }

  private paint(): void {
    const { pick } = this;
    const { user } = this.account;
    if (!user) return;
    const n = daysUntil(user.ccNext);
    setText(elById('cc-rule'), n > 0 ? tr('pais.wait', { n }) : tr('pais.rule'));
    // Only null falls back to the current flag. An empty pick has to stay empty, to mark the row
    // without a flag.
    redraw(elById('cc-list'), countryListHtml(user, this.rows, pick ?? user.cc, fieldById('cc-search').value));

    const go = elById<HTMLButtonElement>('cc-go');
    // Hidden for null and for the empty code alike, since hiding the flag is saved as soon as it
    // is chosen.
    setShown(go, Boolean(pick));
    if (!pick) return;
    go.disabled = this.saving.busy || !isAllowed(user, pick);
    setText(go, tr(this.confirming ? 'pais.confirm' : 'pais.use', { pais: countryName(pick) }));
  }
}
