/**
 * The profile's recovery box, and the card that asks an unprotected player to use it. New codes are shown once and
 * live only in this object, never on the device.
 */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { copyText } from '@/base/dom/handOver';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { readText, writeText } from '@/base/storage';
import { keepFile } from '@/shell/keepFile';
import { icon } from '@/shell/look/icon';
import { askToConfirm } from '@/shell/menu/confirmDialog';
import { fmtDate } from '@/shell/text/formats';
import { onLangChange, type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import { emptyFields, fieldById, say, whileDisabled } from '../formControls';
import { enhancePasswordFields, hidePasswords } from '../password/passwordFields';
import { act, BOX_MESSAGE, currentPassword, type RecoveryStatus } from './recoveryBox';
import { bindMail, currentPasswordHtml, mailBlockHtml, paintMail } from './recoveryMail';
import './recoveryTexts';
import './recovery.lazy.css';

/**
 * Puts the recovery box and its reminder into the profile and keeps both in step with the
 * account's status. `render` asks for the status when it is due, and `paint` draws from what is
 * held, so it can run at any time, as it does after a change of language. The state lives on the
 * `RecoveryUi` object, which the functions below the class read and write through their `ui`
 * argument. `forget` has to run when the account changes, or the codes and status of the last one
 * would remain.
 */
const STATUS_KEPT_MS = 60_000;
/** With no more than these left, the player is told to make new ones. */
const FEW_CODES = 2;

function boxHtml(): Markup {
  return html`<section class="acc-block acc-logins rc-box" id="acc-recovery">
    <h3 class="kicker">${tr('recup.title')}</h3>
    <p class="rc-st" id="rc-st"></p>
    <p data-i18n="recup.boxSub">${trHtml('recup.boxSub')}</p>
    <div class="acc-line" id="rc-mk">
      ${currentPasswordHtml('rc-mk-pass')}
      <button type="button" class="btn" id="rc-mk-go">${tr('recup.make')}</button>
    </div>
    <div class="acc-stack hidden" id="rc-codes">
      <h4>${tr('recup.yourCodes')}</h4>
      <ol id="rc-list" translate="no"></ol>
      <p data-i18n="recup.codesHint">${trHtml('recup.codesHint')}</p>
      <div class="acts">
        <button type="button" class="btn" id="rc-copy">${tr('recup.copy')}</button>
        <button type="button" class="btn" id="rc-dl">${tr('recup.dl')}</button>
        <button type="button" class="ghost" id="rc-done">${tr('recup.done')}</button>
      </div>
    </div>
    ${mailBlockHtml()}
    <p class="acc-msg" id="rc-box-msg" role="status"></p>
  </section>`;
}

/**
 * Starts hidden; `paint` reveals it once the status shows that the account has no way back in.
 */
function nudgeHtml(): Markup {
  return html`<section class="acc-block hidden" id="acc-rc-nudge">
    <h3>${icon('lock')}${tr('recup.protect')}</h3>
    <p data-i18n="recup.protectSub">${trHtml('recup.protectSub')}</p>
    <div class="acc-line">
      <button type="button" class="btn" id="rc-nudge-go">${tr('recup.make')}</button>
      <button type="button" class="cv-sec" id="rc-nudge-no">${tr('recup.notNow')}</button>
    </div>
  </section>`;
}

export class RecoveryUi {
  readonly box = mountMarkup(boxHtml());
  readonly nudge = mountMarkup(nudgeHtml());
  /** Null until the server has told it. */
  status: RecoveryStatus | null = null;
  /** The e-mail flow that is open. */
  mailMode: '' | 'remove' | 'change' = '';
  /** The codes on screen. */
  codes: readonly string[] = [];
  /** When the status was asked for, and of an account with which ways in. */
  statusAt = 0;
  /**
   * Empty means "ask at the next render": the text it is compared with contains a space and so is
   * never empty.
   */
  statusFor = '';
  /**
   * Already resolved at the start, so whoever awaits it before the first request goes straight on.
   */
  loading: Promise<void> = Promise.resolve();

  /**
   * The box and the nudge go into the page first, because the binders name their buttons by id.
   * `acc-logins` and `acc-invite` must therefore exist before this object is made.
   */
  constructor(readonly account: AccountClient) {
    elById('acc-logins').after(this.box);
    elById('acc-invite').before(this.nudge);
    enhancePasswordFields(this.box);
    bindCodes(this);
    bindNudge(this);
    bindMail(this);
    onLangChange(() => this.paint());
  }

  /**
   * Without a user nothing is cleared here; that is the work of `forget`.
   */
  render(user: AccountUser | null): void {
    if (!user) return;
    this.paint();
    // A first password, or a linked Google, changes what the box asks for.
    const waysIn = `${user.hasPassword} ${user.google}`;
    if (waysIn === this.statusFor && Date.now() - this.statusAt <= STATUS_KEPT_MS) return;
    // Noted before the reply arrives, so further renders in the meantime do not send the same
    // question again.
    this.statusFor = waysIn;
    this.statusAt = Date.now();
    this.loading = act(this, { act: 'status' }).then((reply) => {
      // The next look asks again.
      if (!reply?.ok) this.statusFor = '';
      this.paint();
    });
  }

  /**
   * Does nothing until both status and user are there, so a reply that lands after signing out
   * paints nothing.
   */
  paint(): void {
    const { status, account } = this;
    if (!status || !account.user) return;
    paintCodes(this, status);
    paintMail(this, status);
    // Whatever is stored under the key counts as dismissed; the time written there is not compared
    // with anything.
    setShown(this.nudge, isUnprotected(account.user, status) && readText(nudgeKey(this)) === null);
  }

  /** For a change of account. */
  forget(): void {
    this.status = null;
    this.statusFor = '';
    this.mailMode = '';
    // Empties the list in the page as well as the field, and brings back the line for making
    // codes.
    showCodes(this, []);
    fieldById('rc-mail-news').checked = false;
    for (const id of ['rc-st', 'rc-mail-st', 'rc-mail-x']) elById(id).replaceChildren();
    for (const id of ['rc-mail', this.nudge.id]) setShown(elById(id), false);
  }

  /** Shows how a password reset went, where the player can act on it. */
  async tellOnce(text: string): Promise<void> {
    // Lets a status request under way finish first, so the box has its final content before it is
    // scrolled to.
    await this.loading;
    say(BOX_MESSAGE, text, 'ok');
    bringIntoView(this.box);
  }

  async focusEmail(): Promise<void> {
    await this.loading;
    bringIntoView(this.box, 'rc-mail-addr');
  }
}

function bringIntoView(element: HTMLElement, focusId?: string): void {
  element.scrollIntoView({ behavior: 'smooth', block: 'center' });
  // A plain focus would make the browser jump to the field at once and spoil the smooth scroll.
  if (focusId) elById(focusId).focus({ preventScroll: true });
}

// The nudge

const nickOf = ({ account }: RecoveryUi) => account.user?.name ?? '';
/**
 * The key carries the player's own, so a dismissal on a shared device does not silence the nudge
 * for another account.
 */
const nudgeKey = ({ account }: RecoveryUi) => `corvena.recNudge.${account.playerKey}`;

/**
 * One way back is enough: a linked Google or Apple, a single unused code, or an e-mail.
 */
function isUnprotected({ google, apple }: AccountUser, { codesLeft, email }: RecoveryStatus): boolean {
  return !google && !apple && codesLeft === 0 && !email;
}

function dismissNudge(ui: RecoveryUi): void {
  writeText(nudgeKey(ui), String(Date.now()));
  setShown(ui.nudge, false);
}

function bindNudge(ui: RecoveryUi): void {
  onClick('rc-nudge-no', () => dismissNudge(ui));
  onClick('rc-nudge-go', () => {
    dismissNudge(ui);
    // Without a password the field is hidden and cannot take the focus, so the button gets it.
    bringIntoView(ui.box, ui.status?.hasPassword ? 'rc-mk-pass' : 'rc-mk-go');
  });
}

// The codes

function countLine({ codesLeft: left, codesTotal: total, codesAt }: RecoveryStatus): Markup {
  // With 3 codes left the line gets its tick, with 1 or 2 the warning, and with none a text of its
  // own. A `codesAt` of 0 leaves the date out.
  if (left === 0) return trHtml('recup.stNone');
  const since = codesAt > 0 && tr('recup.stAt', { data: fmtDate(codesAt) });
  const enough = left > FEW_CODES;
  return html`${enough && '✓ '}${trHtml('recup.stCount', { left, total })}${since}${!enough && tr('recup.stLow')}`;
}

function paintCodes({ box }: RecoveryUi, status: RecoveryStatus): void {
  const { codesLeft, hasPassword } = status;
  const line = elById('rc-st');
  // The three classes exclude one another, so each count sets one of them and takes off what the
  // last paint left.
  line.classList.toggle('is-ok', codesLeft > FEW_CODES);
  line.classList.toggle('is-low', codesLeft > 0 && codesLeft <= FEW_CODES);
  line.classList.toggle('is-none', codesLeft === 0);
  setHtml(line, countLine(status));
  setText(elById('rc-mk-go'), tr(codesLeft > 0 ? 'recup.makeNew' : 'recup.make'));
  for (const field of box.querySelectorAll('.rc-pass')) setShown(field, hasPassword);
}

/**
 * The list of codes and the line for making them take turns: one is shown exactly when the other
 * is hidden.
 */
function showCodes(ui: RecoveryUi, codes: readonly string[]): void {
  ui.codes = codes;
  setHtml(elById('rc-list'), html`${codes.map((code) => html`<li><code>${code}</code></li>`)}`);
  setShown(elById('rc-codes'), codes.length > 0);
  setShown(elById('rc-mk'), codes.length === 0);
}

/**
 * Copying and downloading share this text, with the codes numbered from 1, one to a line. It reads
 * `ui.codes`, so it has to run before "done" empties them.
 */
function codesFile(ui: RecoveryUi): string {
  const head = tr('recup.file', {
    nome: nickOf(ui),
    data: fmtDate(Date.now(), { dateStyle: 'short', timeStyle: 'short' }),
  });
  return head + ui.codes.map((code, i) => `${i + 1}. ${code}\n`).join('');
}

function bindCodes(ui: RecoveryUi): void {
  const sayHanded = (done: boolean, doneKey: TextKey, failKey: TextKey) =>
    say(BOX_MESSAGE, tr(done ? doneKey : failKey), done ? 'ok' : 'bad');
  onClick('rc-mk-go', () => makeCodes(ui));
  onClick('rc-done', () => showCodes(ui, []));
  onClick('rc-copy', async () => sayHanded(await copyText(codesFile(ui)), 'recup.copied', 'recup.noCopy'));
  onClick('rc-dl', async () => {
    // A nick that is empty gives "corvena-codigos-conta.txt".
    const fileName = `corvena-codigos-${nickOf(ui).toLowerCase() || 'conta'}.txt`;
    const file = new File([codesFile(ui)], fileName, { type: 'text/plain;charset=utf-8' });
    const outcome = await keepFile(file, tr('recup.yourCodes'));
    // A player who declined needs no message; otherwise "taken" is reported as success and the
    // rest as failure.
    if (outcome !== 'declined') sayHanded(outcome === 'taken', 'recup.downloaded', 'recup.noDl');
  });
}

async function makeCodes(ui: RecoveryUi): Promise<void> {
  // Null ends the attempt before a question is asked or a request sent.
  const password = currentPassword(ui, 'rc-mk-pass', 'recup.passToMake');
  if (password === null) return;
  // Asked only when the status shows codes left; with none, or with no status yet, the request
  // goes out directly.
  if (ui.status?.codesLeft && !(await askToConfirm(tr('recup.confirmNew')))) return;

  say(BOX_MESSAGE, tr('recup.creating'));
  const reply = await whileDisabled('rc-mk-go', act(ui, { act: 'codes', password }, 'recup.fail'));
  // On failure the typed password and the page stay as they are, ready for another try.
  if (!reply?.ok) return;
  emptyFields('rc-mk-pass');
  hidePasswords(ui.box);
  // Making codes answers the nudge, and storing that before `paint` below keeps it from being
  // shown again.
  dismissNudge(ui);
  showCodes(ui, reply.codes ?? []);
  // Both times come from the reply, so a wrong device clock does not matter. A missing `codesFrom`
  // counts as 0 and brings no message.
  if ((reply.codesFrom ?? 0) > reply.now) say(BOX_MESSAGE, tr('recup.delay'));
  ui.paint();
  // Comes after `showCodes`, since a block that is still hidden cannot be scrolled to.
  bringIntoView(elById('rc-codes'));
}
