/** "Esqueci a senha": it takes the place of the sign-in form, and trades a code for a new password and a session. */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { html, type Markup } from '@/base/dom/html';
import { maskField } from '@/base/dom/maskedField';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { isStoreBuild } from '@/shell/appShell';
import { icon } from '@/shell/look/icon';
import { DISCORD_URL } from '@/shell/siteLinks';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { AccountUser } from '../accountUser';
import { recoverReset } from '../api/otherWaysIn';
import { call } from '../client/serverCall';
import { emptyFields, fieldById, isBusy, onEnter, say, whileDisabled } from '../formControls';
import {
  enhancePasswordFields,
  hidePasswords,
  type PasswordMatch,
  watchPasswordMatch,
} from '../password/passwordFields';
import { PASSWORD_LENGTH } from '../password/passwordRule';
import type { SignInForm } from '../signin/SignInForm';
import './recoveryTexts';
import './recovery.lazy.css';

/**
 * Builds a hidden reset card beside the sign-in form and swaps the two, so a guest sees one at a
 * time. Opening it copies the typed name over and asks the server whether a code can be mailed.
 * Sending a mail and submitting the reset both go through the form's account, and their answers
 * land in the card's own message lines. Closing empties the code and passwords, and the owner
 * hears of a successful reset through a callback.
 */
const LONG_CODE_LENGTH = 12;

/**
 * Store builds drop the Google paragraph and take their own support text. Without a DISCORD_URL
 * the name stays as plain text instead of a link.
 */
function helpHtml(): Markup {
  const name = tr('recup.discord');
  const discord = DISCORD_URL ? html`<a href="${DISCORD_URL}" target="_blank" rel="noopener">${name}</a>` : name;
  return html`${!isStoreBuild() && html`<p>${trHtml('recup.helpGoogle')}</p>`}
    <p>${trHtml(isStoreBuild() ? 'recup.helpSupportApp' : 'recup.helpSupportWeb', { discord })}</p>
    <p>${trHtml('recup.warn')}</p>`;
}

/**
 * The card and its send button both start hidden: open shows the first, and loadConfig the second
 * once the server reports that mail is available.
 */
function panelHtml(): Markup {
  const newPassword = (id: string, label: TextKey, placeholder: TextKey) =>
    html`<div class="acc-stack">
      <label class="acc-label" for="${id}">${tr(label)}</label>
      <input class="field" id="${id}" type="password" maxlength="${PASSWORD_LENGTH.max}" autocomplete="new-password" placeholder="${tr(placeholder)}">
    </div>`;
  return html`<div class="acc-card hidden" id="acc-recover">
    <h2>${tr('recup.forgot')}</h2>
    <p>${tr('recup.forgotSub')}</p>
    <label class="acc-label" for="rc-name">${tr('recup.nick')}<small>${tr('recup.nickHint')}</small></label>
    <input class="field" id="rc-name" maxlength="60" autocomplete="username" autocapitalize="off" autocorrect="off" spellcheck="false">
    <label class="acc-label" for="rc-code">${tr('recup.code')}<small>${tr('recup.codeHint')}</small></label>
    <input class="field" id="rc-code" maxlength="20" autocomplete="one-time-code" autocorrect="off" spellcheck="false" placeholder="${tr('recup.codePh')}">
    <button type="button" class="btn hidden" id="rc-send">${icon('mail')}${tr('recup.sendMail')}</button>
    <p class="acc-msg" id="rc-sent" role="status"></p>
    <div class="acc-fields">
      ${newPassword('rc-pass', 'recup.newPass', 'recup.passPh')}${newPassword('rc-pass2', 'recup.newPass2', 'recup.pass2Ph')}
    </div>
    <p id="rc-pass-match"></p>
    <button type="button" class="primary" id="rc-go">${tr('recup.go')}</button>
    <p class="acc-msg" id="rc-msg" role="alert"></p>
    <details><summary class="cv-sec">${tr('recup.noCode')}</summary><div class="acc-stack">${helpHtml()}</div></details>
    <button type="button" class="ghost" id="rc-back">${tr('recup.back')}</button>
  </div>`;
}

export class ResetPanel {
  readonly panel = mountMarkup(panelHtml());
  readonly passConf: PasswordMatch;

  /** @param onReset gets what to tell the player, who by then is signed in and looks at the profile */
  constructor(
    readonly form: SignInForm,
    readonly onReset: (text: string) => void,
  ) {
    // The card goes into the page first, since the steps after it look its parts up by id.
    form.root.after(this.panel);
    enhancePasswordFields(this.panel);
    this.passConf = watchPasswordMatch({
      senha: fieldById('rc-pass'),
      confirma: fieldById('rc-pass2'),
      aviso: elById('rc-pass-match'),
      botao: elById('rc-go'),
    });
    addForgotButton(this);
    bindPanel(this);
  }

  /** Shows a guest the form, and a signed-in player neither. */
  render(user: AccountUser | null): void {
    // Closing is the whole of rendering, so a repaint while the card is open also shuts it and
    // drops a half-typed code or password.
    close(this, user);
  }
}

function addForgotButton(reset: ResetPanel): void {
  const { form } = reset;
  const button = mountMarkup(
    html`<button type="button" class="cv-sec acc-forgot" id="acc-forgot">${tr('recup.forgot')}</button>`,
  );
  elById('acc-error').after(button);
  onClick(button.id, () => open(reset));
  // The form has one onMode slot, filled here. It is then called once by hand, because the form's
  // current mode was set before this handler existed and the button would otherwise wait for the
  // next switch.
  form.onMode = (mode) => setShown(button, mode === 'login');
  form.onMode(form.mode);
}

function bindPanel(reset: ResetPanel): void {
  maskField(fieldById('rc-code'), maskCode);
  onClick('rc-send', () => sendMail(reset));
  onClick('rc-go', () => submitReset(reset));
  // The user is read at the click, not when binding, so the sign-in form comes back only if nobody
  // is signed in by then.
  onClick('rc-back', () => close(reset, reset.form.account.user));
  onEnter('rc-pass', () => elById('rc-pass2').focus());
  onEnter('rc-pass2', () => submitReset(reset));
}

/** A mailed code stays six digits; any other is written in groups of four, as it was shown. */
function maskCode(typed: string): string {
  // Dashes are stripped before the cut to twelve, so masking an already grouped code gives the
  // same result: ABCD-EFGH becomes ABCDEFGH and is grouped again.
  const bare = typed
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, LONG_CODE_LENGTH);
  // Up to six digits pass unchanged, so 123456 stays whole while 1234567 turns into 1234-567. The
  // lookahead asks for a further character, so ABCD gets no trailing dash but ABCDE becomes
  // ABCD-E.
  return /^\d{0,6}$/.test(bare) ? bare : bare.replace(/(.{4})(?=.)/g, '$1-');
}

function open(reset: ResetPanel): void {
  const name = fieldById('acc-name').value.trim();
  fieldById('rc-name').value = name;
  showError(null);
  say('rc-sent');
  setShown(reset.form.root, false);
  setShown(reset.panel, true);
  elById(name ? 'rc-code' : 'rc-name').focus();
  // Not awaited, so the card is usable at once and the mail button may appear a moment later.
  void loadConfig(reset);
}

function close({ panel, form, passConf }: ResetPanel, user: AccountUser | null): void {
  setShown(panel, false);
  emptyFields('rc-code', 'rc-pass', 'rc-pass2');
  hidePasswords(panel);
  // Runs after the fields are emptied, so that the match line reflects the empty pair and not the
  // last one typed.
  passConf.atualizar();
  setShown(form.root, user === null);
}

async function loadConfig({ form }: ResetPanel): Promise<void> {
  const reply = await call(form.account, 'POST /api/recovery/config');
  // A failed request leaves the button as it was, and the player can still type a code they
  // already have.
  if (reply.ok) setShown(elById('rc-send'), reply.mail);
}

function showError(text: string | null): void {
  say('rc-msg', text, 'bad');
}

async function sendMail({ form }: ResetPanel): Promise<void> {
  const name = fieldById('rc-name').value.trim();
  if (!name) return showError(tr('recup.nickFirst'));
  if (name.includes('@')) return showError(tr('recup.notEmail'));

  showError(null);
  const reply = await whileDisabled('rc-send', call(form.account, 'POST /api/recovery/send', { name }));
  if (!reply.ok) {
    // The server can report mail as off even after the config said otherwise. The button then
    // stays hidden until a later loadConfig shows it.
    if (reply.off) setShown(elById('rc-send'), false);
    return showError(reply.error || tr('recup.fail'));
  }
  say('rc-sent', reply.msg, 'ok');
  elById('rc-code').focus();
}

async function submitReset({ form, panel, passConf, onReset }: ResetPanel): Promise<void> {
  const [name, code] = ['rc-name', 'rc-code'].map((id) => fieldById(id).value.trim());
  const password = fieldById('rc-pass').value;
  // Enter in the second password field gets here without the button, so disabling the button alone
  // would not stop a second request.
  if (isBusy('rc-go')) return;
  if (!name || !code) return showError(tr('recup.fill'));
  if (name.includes('@')) return showError(tr('recup.notEmail'));
  if (password.length < PASSWORD_LENGTH.min) return showError(tr('recup.pwMin'));
  if (!passConf.checar()) return showError(null);

  hidePasswords(panel);
  // The name and code go out trimmed, but the password exactly as typed. A reply without codesLeft
  // counts as 0.
  const { error, via, codesLeft = 0 } = await whileDisabled('rc-go', recoverReset(form.account, name, code, password));
  showError(error);
  // A null error is the sign of success. Only 'self' spent one of the player's own codes, so only
  // that text tells how many remain.
  if (error === null) onReset(via === 'self' ? tr('recup.resetSelf', { n: codesLeft }) : tr('recup.resetSupport'));
}
