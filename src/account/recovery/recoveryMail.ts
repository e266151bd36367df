/**
 * The recovery e-mail. Adding an address takes a code sent to it. Removing or changing one takes a code sent to the
 * old address, or a week's wait for a player who can no longer read it.
 */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { timeParts } from '@/base/durations';
import { askToConfirm } from '@/shell/menu/confirmDialog';
import { DAY_MONTH, fmtTimeOfDay } from '@/shell/text/formats';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import { emptyFields, fieldById, onEnter, say, whileDisabled } from '../formControls';
import { enhancePasswordFields, hidePasswords } from '../password/passwordFields';
import { PASSWORD_LENGTH } from '../password/passwordRule';
import { MAIL_CODE } from './codeRules';
import type { RecoveryUi } from './RecoveryUi';
import { act, BOX_MESSAGE, currentPassword, type RecoveryStatus } from './recoveryBox';

/**
 * Draws the mail part of the recovery box from the server's status and sends each request through
 * act, which stores the new status before the caller paints. A fixed skeleton is bound once, while
 * the address line and the area for removing or changing are rebuilt with fresh handlers as the
 * state moves. The player's own choice lives in box.mailMode: remove, change, or empty when
 * neither is open. Gate is that choice without the empty case, and its value also forms the act
 * names sent to the server.
 */
type Gate = Exclude<RecoveryUi['mailMode'], ''>;

/** Shown only to an account that has a password. */
export function currentPasswordHtml(id: string): Markup {
  const label = tr('recup.curPass');
  return html`<span class="pw-wrap rc-pass"><input class="field" id="${id}" type="password" maxlength="${PASSWORD_LENGTH.max}" autocomplete="current-password" placeholder="${label}" aria-label="${label}"></span>`;
}

function sixDigitsHtml(id: string): Markup {
  const label = tr('recup.sixDigits');
  // The numeric input mode asks for a digit keypad but keeps the value as text, so a code such as
  // 012345 keeps its leading zero.
  return html`<input class="field" id="${id}" inputmode="numeric" maxlength="${MAIL_CODE.digits}" autocomplete="one-time-code" placeholder="${label}" aria-label="${label}">`;
}

const buttonHtml = (id: string, key: TextKey, look = 'btn') =>
  html`<button type="button" class="${look}" id="${id}">${tr(key)}</button>`;
const addressHtml = (address: string) => html`<b translate="no">${address}</b>`;

export function mailBlockHtml(): Markup {
  return html`<div class="acc-stack hidden" id="rc-mail">
    <h4 id="rc-mail-title" data-i18n="recup.mailTitle">${trHtml('recup.mailTitle')}</h4>
    <p id="rc-mail-st"></p>
    <div class="acc-stack hidden" id="rc-mail-x"></div>
    <div class="acc-stack" id="rc-mail-add">
      <input class="field" id="rc-mail-addr" type="email" maxlength="120" autocomplete="email" placeholder="${tr('recup.mailPh')}" aria-labelledby="rc-mail-title">
      <div class="acc-line">${currentPasswordHtml('rc-mail-pass')}${buttonHtml('rc-mail-go', 'recup.sendCode')}</div>
      <label class="check acc-check"><input type="checkbox" id="rc-mail-news"><span>${tr('recup.news')}</span></label>
    </div>
    <div class="acc-line hidden" id="rc-mail-ver">${sixDigitsHtml('rc-mail-code')}${buttonHtml('rc-mail-ok', 'recup.confirm')}</div>
    <p>${tr('recup.mailWhy')}</p>
  </div>`;
}

/**
 * Call once, after mailBlockHtml is in the page. These buttons outlive each paint, so binding them
 * again would send every request twice.
 */
export function bindMail(box: RecoveryUi): void {
  onClick('rc-mail-go', () => mailSet(box));
  onClick('rc-mail-ok', () => mailVerify(box));
  onEnter('rc-mail-code', () => mailVerify(box));
}

/**
 * A rmWaitUntil of 0 means no removal is pending. The time is not compared with now, so the wait
 * lasts until the server's status clears it.
 */
const isWaiting = ({ email, rmWaitUntil }: RecoveryStatus) => email !== '' && rmWaitUntil > 0;
/**
 * Both times come from the server, so the clock of the device has no say in whether the new
 * address may be typed.
 */
const isChanging = ({ email, changeOpen, now }: RecoveryStatus) => email !== '' && changeOpen > now;

export function paintMail(box: RecoveryUi, status: RecoveryStatus): void {
  const { mail, email, emailPending } = status;
  const changing = isChanging(status);
  const takesAddress = !email || changing;
  // Done before paintMailFlow reads the mode: with no address, or with a removal already waiting,
  // there is no gate to open.
  if (!email || isWaiting(status)) box.mailMode = '';
  setShown(elById('rc-mail'), mail);
  paintAddress(box, status);
  paintMailFlow(box, status);
  setShown(elById('rc-mail-add'), takesAddress);
  setText(elById('rc-mail-go'), tr(changing ? 'recup.sendCodeNew' : 'recup.sendCode'));
  // A pending code matters only while an address can be entered, so the code row follows the
  // address row.
  setShown(elById('rc-mail-ver'), takesAddress && emailPending);
}

function paintAddress(box: RecoveryUi, status: RecoveryStatus): void {
  const { email, googleEmail } = status;
  const line = elById('rc-mail-st');
  if (!email) {
    setHtml(
      line,
      googleEmail ? trHtml('recup.googleMail', { mail: addressHtml(googleEmail) }) : trHtml('recup.noMail'),
    );
    return;
  }
  // During a wait or a change the links are left out, and the flow area tells the player what is
  // going on instead.
  const settled = !isWaiting(status) && !isChanging(status);
  const links = [
    buttonHtml('rc-mail-rm', 'recup.remove', 'cv-sec'),
    buttonHtml('rc-mail-ch', 'recup.change', 'cv-sec'),
  ];
  setHtml(line, html`<span class="rc-address">✓ ${addressHtml(email)}</span>${settled && links}`);
  if (!settled) return;
  const toggle = (gate: Gate) => {
    // A second click on the same link closes its gate, and a click on the other one switches over.
    // Neither asks the server.
    box.mailMode = box.mailMode === gate ? '' : gate;
    paintMailFlow(box, status);
  };
  // Bound on every paint, since setHtml has just replaced the links and their old handlers went
  // with them.
  onClick('rc-mail-rm', () => toggle('remove'));
  onClick('rc-mail-ch', () => toggle('change'));
}

/**
 * Shows at most days and hours: 2 days and 3 hours give "2 dias e 3 horas", 1 day and 0 hours give
 * "1 dia", and less than an hour has its own text.
 */
function timeLeftText(leftMs: number): string {
  const { d, h } = timeParts(leftMs);
  const [a, b] = [tr('recup.days', { n: d }), tr('recup.hours', { n: h })];
  if (d > 0) return h > 0 ? tr('recup.and', { a, b }) : a;
  return h > 0 ? b : tr('recup.lessHour');
}

/**
 * A pending removal wins over an open change, and both win over the player's choice. Null means
 * there is nothing to show, and the area is hidden.
 */
function flowHtml({ mailMode }: RecoveryUi, status: RecoveryStatus): Markup | null {
  const { rmWaitUntil, now } = status;
  if (isWaiting(status)) {
    const when = { left: timeLeftText(rmWaitUntil - now), quando: fmtTimeOfDay(rmWaitUntil, DAY_MONTH) };
    return html`<p>${trHtml('recup.waitMsg', when)}</p>${buttonHtml('rc-wait-no', 'recup.waitCancel')}`;
  }
  if (isChanging(status)) return html`<p>${tr('recup.changing')}</p>`;
  return mailMode ? gateHtml(status, mailMode) : null;
}

function gateHtml({ email, gate, hasPassword }: RecoveryStatus, mode: Gate): Markup {
  // The status names the gate a code was sent for. If that is remove and the player switches to
  // change, the change gate still offers to send its own code.
  const sent = gate === mode;
  const [willSend, confirm]: TextKey[] =
    mode === 'remove' ? ['recup.willSendRemove', 'recup.remove'] : ['recup.willSendChange', 'recup.confirm'];
  return html`<p>${trHtml(sent ? 'recup.sentCode' : willSend, { mail: addressHtml(email) })}</p>
    <div class="acc-line">
      ${hasPassword && currentPasswordHtml('rc-x-pass')}${buttonHtml('rc-x-send', sent ? 'recup.sendAnother' : 'recup.sendToMail')}
    </div>
    ${sent && html`<div class="acc-line">${sixDigitsHtml('rc-x-code')}${buttonHtml('rc-x-ok', confirm)}</div>`}
    ${buttonHtml('rc-x-lost', 'recup.lostMail', 'cv-sec')}`;
}

function paintMailFlow(box: RecoveryUi, status: RecoveryStatus): void {
  const area = elById('rc-mail-x');
  const flow = flowHtml(box, status);
  setShown(area, flow !== null);
  // Any answer of the server repaints the box, and must not wipe a code that is being typed.
  const painted = `${box.mailMode} ${flow}`;
  // The key holds the mode as well as the markup, because the handlers below keep the gate they
  // were bound with.
  if (area.dataset.k === painted && area.hasChildNodes()) return;
  area.dataset.k = painted;
  setHtml(area, flow ?? html``);
  enhancePasswordFields(area);

  // Which buttons exist depends on the state, so a missing one is skipped.
  const bind = (id: string, action: () => void) => area.querySelector(`#${id}`)?.addEventListener('click', action);
  const gate = box.mailMode;
  bind('rc-wait-no', () => waitCancel(box));
  if (!gate) return;
  bind('rc-x-send', () => gateAsk(box, gate));
  bind('rc-x-ok', () => gateOk(box, gate));
  bind('rc-x-lost', () => waitAsk(box, gate));
}

/**
 * Painting comes first because the field may be created or revealed by it, and a hidden field
 * can't take focus.
 */
function paintAndFocus(box: RecoveryUi, fieldId: string): void {
  box.paint();
  document.getElementById(fieldId)?.focus();
}

async function mailSet(box: RecoveryUi): Promise<void> {
  const email = fieldById('rc-mail-addr').value.trim();
  if (!email) return say(BOX_MESSAGE, tr('recup.typeMail'), 'bad');
  const password = currentPassword(box, 'rc-mail-pass');
  // Compared with null because an empty string is a valid result: it stands for an account that
  // has no password.
  if (password === null) return;

  const news = fieldById('rc-mail-news').checked || undefined;
  say(BOX_MESSAGE, tr('recup.sending'));
  const reply = await whileDisabled('rc-mail-go', act(box, { act: 'email-set', email, password, news }));
  if (reply?.ok) {
    emptyFields('rc-mail-pass');
    hidePasswords(elById('rc-mail'));
    paintAndFocus(box, 'rc-mail-code');
  } else if (reply?.needCode) {
    // The server wants a code sent to the old address first. The status is fetched again so that
    // paint knows that address and opens the change gate. A status act writes no message, so the
    // refusal stays readable.
    box.mailMode = 'change';
    await act(box, { act: 'status' });
    box.paint();
  }
}

/**
 * A wrong code leaves both fields filled, so the player can correct it. They are emptied only on
 * success.
 */
async function mailVerify(box: RecoveryUi): Promise<void> {
  const reply = await act(box, { act: 'email-verify', code: fieldById('rc-mail-code').value });
  if (!reply?.ok) return;
  emptyFields('rc-mail-code', 'rc-mail-addr');
  box.paint();
}

async function gateAsk(box: RecoveryUi, gate: Gate): Promise<void> {
  const password = currentPassword(box, 'rc-x-pass');
  if (password === null) return;
  say(BOX_MESSAGE, tr('recup.sending'));
  const reply = await whileDisabled('rc-x-send', act(box, { act: `email-${gate}-ask`, password }));
  if (reply?.ok) paintAndFocus(box, 'rc-x-code');
}

async function gateOk(box: RecoveryUi, gate: Gate): Promise<void> {
  const field = fieldById('rc-x-code');
  if (!field.value.trim()) {
    field.focus();
    return say(BOX_MESSAGE, tr('recup.typeCode'), 'bad');
  }
  // On failure, or when the player has left, the gate and the typed code stay as they are.
  if (!(await act(box, { act: `email-${gate}-ok`, code: field.value }))?.ok) return;
  box.mailMode = '';
  // A confirmed change leads on to typing the new address, so focus moves to that field once it is
  // painted.
  if (gate === 'change') paintAndFocus(box, 'rc-mail-addr');
  else box.paint();
}

async function waitAsk(box: RecoveryUi, gate: Gate): Promise<void> {
  const password = currentPassword(box, 'rc-x-pass');
  const after = gate === 'change' ? tr('recup.waitAskChange') : '';
  // A missing password ends this before the dialog opens. The password was read beforehand, so a
  // repaint behind the dialog can't lose it.
  if (password === null || !(await askToConfirm(tr('recup.waitAsk', { after })))) return;
  await act(box, { act: 'email-wait', password, kind: gate });
  box.paint();
}

async function waitCancel(box: RecoveryUi): Promise<void> {
  if (!(await askToConfirm(tr('recup.cancelAsk')))) return;
  await act(box, { act: 'email-wait-cancel' });
  box.paint();
}
