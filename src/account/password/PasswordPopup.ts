/**
 * The popup that asks for a first password. It has no way out but to give one; when the server wants a recent sign-in
 * first, it offers the way to Google that works on this device.
 */
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, onClick, onSubmit } from '@/base/dom/elements';
import { html, type Markup, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { clamp } from '@/base/maths';
import { mediaMatches } from '@/shell/device';
import { localeTag } from '@/shell/text/formats';
import { srvOriginal } from '@/shell/text/serverTexts';
import { type TextKey, tr, trHtml } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { createPassword, google } from '../api/otherWaysIn';
import { refresh } from '../client/session';
import { emptyFields, fieldById, isBusy, say, whileDisabled } from '../formControls';
import { cancelGoogleApp, googleAppAvailable, prewarmGoogleApp, signInGoogleApp } from '../signin/googleApp';
import { drawGoogleButton, loadGoogle, receiveGoogleCredentials } from '../signin/googleScript';
import { webGoogleWorks } from '../signin/signInMethods';
import { enhancePasswordFields, hidePasswords, type PasswordMatch, watchPasswordMatch } from './passwordFields';
import { hasPasswordLength, PASSWORD_LENGTH } from './passwordRule';
import '../accountForms.lazy.css';
import './passwordPopup.lazy.css';

/**
 * In ms, the time to read the success line before the popup closes by itself.
 */
const SHOW_SUCCESS_MS = 900;
const MESSAGE = 'so-err';

/**
 * The ids are fixed and looked up across the page, so only one popup may be mounted at a time.
 */
function popupHtml(name: string): Markup {
  const field = (id: string, label: TextKey, placeholder: TextKey) =>
    html`<input class="field" id="${id}" type="password" minlength="${PASSWORD_LENGTH.min}" maxlength="${PASSWORD_LENGTH.max}" autocomplete="new-password" aria-label="${tr(label)}" placeholder="${tr(placeholder)}">`;
  // The hidden nickname is for password managers, which store the pair.
  return html`<div class="support hidden" id="so-pop">
    <form class="dialog acc-stack" role="dialog" aria-modal="true" aria-labelledby="so-title" novalidate>
      <h2 id="so-title">${tr('conta.soTitle')}</h2>
      <p>${trHtml('conta.soSub')}</p>
      <input type="text" autocomplete="username" value="${name}" hidden>
      <div class="acc-stack so-fields">
        ${field('so-pw', 'conta.pass', 'conta.soPwPh')}${field('so-pw2', 'conta.pass2', 'conta.pass2')}
      </div>
      <p class="so-match" id="so-match"></p>
      <p class="acc-msg so-err" id="so-err" role="alert"></p>
      <div class="acc-google so-reauth" id="so-reauth"></div>
      <button type="submit" class="primary" id="so-save">${tr('conta.soSave')}</button>
    </form>
  </div>`;
}

/**
 * It opens as soon as it is constructed. A submit runs `save`; when the server wants a recent
 * sign-in, `askToSignInAgain` offers a button, and its outcome goes through `afterReauth` back
 * into `save`, with the password still in the fields. Every step that waits must look at `signal`
 * afterwards, since the popup may have closed meanwhile.
 */
export class PasswordPopup {
  /** Whose password this is. */
  readonly name: string;
  readonly root: HTMLElement;
  readonly match: PasswordMatch;
  /** Aborts when the popup closes. */
  readonly signal: AbortSignal;

  constructor(
    readonly account: AccountClient,
    readonly onPostponed: (name: string) => void,
  ) {
    // Without a user this is '', which no missing user's name equals, so `stillNeeded` is false
    // and the first `save` just closes the popup.
    this.name = account.user?.name ?? '';
    this.root = mountMarkup(popupHtml(this.name));
    // The name replaces the content of each bold part of the text. It goes in as plain text, and
    // `translate: false` keeps page translators from changing it.
    for (const bold of this.root.querySelectorAll('b')) setText(Object.assign(bold, { translate: false }), this.name);
    enhancePasswordFields(this.root);
    this.match = watchPasswordMatch({
      senha: fieldById('so-pw'),
      confirma: fieldById('so-pw2'),
      aviso: elById('so-match'),
      botao: elById('so-save'),
    });
    // Presses inside the popup must not bubble up to listeners that the page has further out.
    for (const type of ['pointerdown', 'click']) this.root.addEventListener(type, (event) => event.stopPropagation());
    onSubmit(this.root, () => save(this));

    // On a phone, a keyboard that opens by itself would cover what the popup asks for.
    this.signal = openDialog(this.root, { focus: elById(mediaMatches('(pointer: coarse)') ? 'so-save' : 'so-pw') });
    // Cleaning up hangs on the signal, so it is the same whichever code closes the dialog.
    // Removing the root also frees the fixed ids for a later popup.
    this.signal.addEventListener('abort', () => {
      cancelGoogleApp();
      this.root.remove();
    });
    receiveGoogleCredentials(async (credential) => afterReauth(this, await google(account, credential)), this.signal);
  }

  /**
   * For the regular check in `installSenhaObrig`: the popup goes away when the player has signed
   * out, changed accounts or got a password by another way.
   */
  closeIfSettled(): void {
    if (!stillNeeded(this)) closeDialog(this.root);
  }
}

/** Confirming with another Google account signs that account in, and it must not get this password. */
function stillNeeded({ account: { user }, name }: PasswordPopup): boolean {
  // Compared with `false` itself, so an account that does not say whether it has a password is not
  // asked for one.
  return user?.name === name && user.hasPassword === false;
}

async function save(popup: PasswordPopup): Promise<void> {
  const { account, root, match } = popup;
  const field = fieldById('so-pw');
  // `afterReauth` calls this too, not just the form, so a second run is turned away while a
  // request is under way.
  if (isBusy('so-save')) return;
  if (!stillNeeded(popup)) return closeDialog(root);
  // The form is `novalidate`, so the browser does not enforce `minlength`: five characters get
  // this far and are stopped here, six pass.
  if (!hasPasswordLength(field.value)) {
    field.focus();
    return say(MESSAGE, tr('conta.pwLen'), 'bad');
  }
  // `checar` has already written the reason on its own line and focused the confirmation, so no
  // second text is given here.
  if (!match.checar()) return say(MESSAGE);

  hidePasswords(root);
  say(MESSAGE, tr('conta.saving'));
  const { error, fresh } = await whileDisabled('so-save', createPassword(account, field.value));
  if (popup.signal.aborted) return;
  // The order matters. A password that exists already means that the account held here is out of
  // date; it is fetched again before closing, or the next check would open the popup anew. The
  // pattern is Portuguese, hence the test on `srvOriginal(error)` and not on the text to be shown.
  if (error === null) showSuccess(popup);
  else if (/já tem senha/i.test(srvOriginal(error))) await refresh(account).then(() => closeDialog(root));
  else if (fresh) await askToSignInAgain(popup);
  else say(MESSAGE, error, 'bad');
}

function showSuccess({ root, match }: PasswordPopup): void {
  emptyFields('so-pw', 'so-pw2');
  // Fields emptied by code fire no input event, so the match line has to be told.
  match.atualizar();
  say(MESSAGE, tr('conta.pwCreatedShort'), 'ok');
  setTimeout(() => closeDialog(root), SHOW_SUCCESS_MS);
}

async function askToSignInAgain(popup: PasswordPopup): Promise<void> {
  // Only an account already linked to Google can be confirmed with it; any other goes straight to
  // postponing.
  const linked = popup.account.user?.google === true;
  elById('so-reauth').replaceChildren();
  say(MESSAGE, tr('conta.reauthGoogle'));
  if (linked && googleAppAvailable()) return offerGoogleInBrowser(popup);
  const identity = linked && webGoogleWorks() ? await loadGoogle() : null;
  if (popup.signal.aborted) return;
  // Without Google's script too: the popup would otherwise lock the player out of the menu.
  if (!identity) return offerToPostpone(popup);
  // Follows the window within limits: 360 px wide gives 280, 1280 gives 300, and 260 gives 200.
  const width = clamp(innerWidth - 80, 200, 300);
  drawGoogleButton(identity, elById('so-reauth'), { text: 'continue_with', locale: localeTag(), width });
}

function offerButton(key: TextKey, onPress: () => void): void {
  setHtml(elById('so-reauth'), html`<button type="button" class="btn" id="so-reauth-go">${tr(key)}</button>`);
  // Bound after each drawing, because `setHtml` has just replaced the button that had the former
  // listener.
  onClick('so-reauth-go', onPress);
}

function offerGoogleInBrowser(popup: PasswordPopup): void {
  // Started before the press and not awaited, so that the button appears at once.
  void prewarmGoogleApp();
  offerButton('conta.confirmGoogle', async () => {
    const signingIn = signInGoogleApp(popup.account, (note) => {
      setHtml(elById(MESSAGE), html`<span class="acc-gapp-wait">${note}</span>`);
    });
    await afterReauth(popup, await whileDisabled('so-reauth-go', signingIn));
  });
}

function offerToPostpone(popup: PasswordPopup): void {
  say(MESSAGE, tr('conta.reauthLater'));
  offerButton('conta.notNow', () => {
    popup.onPostponed(popup.name);
    closeDialog(popup.root);
  });
}

/**
 * `null` means signed in and 'cancel' leaves everything as it was. 'needName' is answered with the
 * request to use the same Google account; any other answer is shown as it is.
 */
async function afterReauth(popup: PasswordPopup, answer: string | null): Promise<void> {
  if (popup.signal.aborted || answer === 'cancel') return;
  if (answer !== null) return say(MESSAGE, answer === 'needName' ? tr('conta.sameGoogle') : answer, 'bad');
  elById('so-reauth').replaceChildren();
  say(MESSAGE);
  // Runs all the checks again, among them whether the account now signed in is still the one that
  // the popup was opened for.
  await save(popup);
}
