/**
 * The guest's form: signing in, creating an account, and the last step of a first sign-in with Google or Apple. It is
 * one element that knows nothing of the screen around it, so that another screen can borrow it.
 */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { type TextKey, tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { hadAccount } from '../accountMarks';
import { login, register } from '../api/signIn';
import { emptyFields, fieldById, isBusy, onEnter, say, whileDisabled } from '../formControls';
import { guestName, ownChoiceOf } from '../guestName';
import { NICK_LENGTH } from '../nickname';
import {
  enhancePasswordFields,
  hidePasswords,
  type PasswordMatch,
  watchPasswordMatch,
} from '../password/passwordFields';
import { PASSWORD_LENGTH } from '../password/passwordRule';
import { termsConsentHtml } from '../terms/termsConsent';
import markup from './signInForm.lazy.html?raw';
import './signInTexts';
import '../accountForms.lazy.css';
import './signInForm.lazy.css';

type SignInMode = 'login' | 'register';

/** Google or Apple has vouched for somebody who has no account yet. */
interface NewAccountStep {
  /**
   * The label and the e-mail are shown above the nickname, and the e-mail may be empty. The given
   * name only serves to suggest a nickname.
   */
  label: string;
  email: string;
  givenName: string;
  /** Answers null once signed in, "needName", or an error. */
  create(name: string): Promise<string | null>;
}

/**
 * What the form does depends on two things together: the chosen tab and, while it is not null, the
 * step, which goes before the tab. Other modules start a step through `beginStep`. The parts are
 * found by fixed ids, so the parent must already be in the document and only one such form can be
 * there at a time.
 */
export class SignInForm {
  readonly root: HTMLElement;
  mode: SignInMode = 'login';
  step: NewAccountStep | null = null;
  readonly passConf: PasswordMatch;
  /** Told after every choice of a tab. */
  onMode: (mode: SignInMode) => void = () => undefined;

  constructor(
    readonly account: AccountClient,
    parent: HTMLElement,
  ) {
    // Comes first, because every lookup after it needs the markup in the page.
    this.root = mountMarkup(markup, parent);
    setHtml(elById('acc-terms-text'), termsConsentHtml());
    enhancePasswordFields(this.root);
    this.passConf = watchPasswordMatch({
      senha: fieldById('acc-pass'),
      confirma: fieldById('acc-pass2'),
      aviso: elById('acc-pass-match'),
      botao: elById('acc-submit'),
      // The repeat matters only where a password is being created. This is a function because both
      // the tab and the step change later.
      ativo: () => this.mode === 'register' && !this.step,
    });
    bindForm(this);
    // Whoever had an account on this device, or still has a session, starts at signing in; a
    // newcomer starts at creating. `onMode` is still the empty default here, so this first choice
    // is told to nobody.
    setMode(this, hadAccount() || account.hasSession ? 'login' : 'register');
  }
}

const tabsOf = (form: SignInForm) => form.root.querySelectorAll<HTMLElement>('#acc-mode [data-mode]');

function bindForm(form: SignInForm): void {
  for (const tab of tabsOf(form)) {
    tab.addEventListener('click', () => setMode(form, tab.dataset.mode === 'register' ? 'register' : 'login'));
  }
  onClick('acc-submit', () => submit(form));
  onClick('acc-gstep-cancel', () => leaveStep(form));
  // Outside a step the password is still to be typed, so Enter in the name does nothing.
  onEnter('acc-name', () => form.step && submit(form));
  onEnter('acc-pass', () => (form.mode === 'register' ? elById('acc-pass2').focus() : submit(form)));
  onEnter('acc-pass2', () => submit(form));
}

export function showError(text: string | null): void {
  say('acc-error', text, 'bad');
}

/** Shows or hides the button of Google or Apple, and their box while it holds any. */
export function offerProvider(button: HTMLElement, offered: boolean): void {
  setShown(button, offered);
  // Looks at both buttons after the change, so hiding one keeps the box while the other is still
  // offered.
  const anyOffered = elById('acc-providers').querySelector(':is(.acc-google, .acc-apple-btn):not(.hidden)') !== null;
  setShown(elById('acc-google-box'), anyOffered);
}

/**
 * Also puts back what a step has changed, such as the text of the button. The mode has to be set
 * before `syncTerms`, which reads it.
 */
export function setMode(form: SignInForm, mode: SignInMode): void {
  const registering = mode === 'register';
  const name = fieldById('acc-name');
  const password = fieldById('acc-pass');
  form.mode = mode;
  for (const tab of tabsOf(form)) tab.classList.toggle('active', tab.dataset.mode === mode);
  setText(elById('acc-submit'), tr(registering ? 'conta.create' : 'conta.enter'));
  // Tells password managers whether to suggest a new password or fill in the saved one.
  password.autocomplete = registering ? 'new-password' : 'current-password';
  password.placeholder = registering ? tr('conta.passRule') : '';
  name.placeholder = registering ? tr('conta.nickRule') : '';
  for (const row of form.root.querySelectorAll('.acc-pass2')) setShown(row, registering);
  // `||=` fills only an empty field: a name the player has typed survives a change of tab.
  if (registering) name.value ||= ownChoiceOf(guestName());
  else emptyFields('acc-pass2');
  syncTerms(form);
  form.onMode(mode);
}

function syncTerms(form: SignInForm): void {
  setShown(elById('acc-terms'), form.mode === 'register' || form.step !== null);
  // The check of the repeat depends on the mode and the step, so it is worked out again whenever
  // either changes.
  form.passConf.atualizar();
}

/**
 * Answers true when the form must stop, having already shown the error and marked the box;
 * `submit` takes the mark away at the next attempt.
 */
function termsMissing(): boolean {
  if (fieldById('acc-terms-ok').checked) return false;
  showError(tr('conta.termsNeed'));
  elById('acc-terms').classList.add('acc-terms-need');
  return true;
}

async function submit(form: SignInForm): Promise<void> {
  // Enter reaches this without the button, so a disabled button alone would not prevent a second
  // request.
  if (isBusy('acc-submit')) return;
  elById('acc-terms').classList.remove('acc-terms-need');
  const name = fieldById('acc-name').value.trim();
  await (form.step ? submitStep(form, form.step, name) : submitPassword(form, name, fieldById('acc-pass').value));
}

/**
 * On an error the step stays open, with the name still in its field, so that the player can try
 * another one.
 */
async function submitStep(form: SignInForm, step: NewAccountStep, name: string): Promise<void> {
  if (!name) return showError(tr('conta.pickNick'));
  if (termsMissing()) return;
  const answer = await whileDisabled('acc-submit', step.create(name));
  if (answer !== null) return showError(answer === 'needName' ? tr('conta.pickNick') : answer);
  // The step has to go first: while it is set, the `setMode` inside `forgetEntries` would leave
  // the terms showing.
  leaveStep(form);
  forgetEntries(form);
}

/**
 * The first check that fails ends the attempt, and the terms come last, so nobody is asked to
 * accept them for an entry that would be refused anyway. The length is checked only for a new
 * password; a login leaves that judgement to the server.
 */
async function submitPassword(form: SignInForm, name: string, password: string): Promise<void> {
  const registering = form.mode === 'register';
  if (!name || !password) return showError(tr('conta.fillBoth'));
  if (name.includes('@')) return refuseField('acc-name', 'conta.notEmail');
  if (registering && password.length < PASSWORD_LENGTH.min) return refuseField('acc-pass', 'conta.pwMin');
  // The repeat has a message line of its own, so the general error is cleared to avoid showing
  // two.
  if (!form.passConf.checar()) return showError(null);
  if (registering && termsMissing()) return;

  hidePasswords(form.root);
  const request = registering ? register(form.account, name, password, true) : login(form.account, name, password);
  const error = await whileDisabled('acc-submit', request);
  showError(error);
  // After an error the entries stay, to be corrected.
  if (error === null) forgetEntries(form);
}

function refuseField(id: string, key: TextKey): void {
  showError(tr(key));
  elById(id).focus();
}

/** The next person at this device finds no name and no password, and has not accepted anything. */
function forgetEntries(form: SignInForm): void {
  emptyFields('acc-name', 'acc-pass', 'acc-pass2');
  fieldById('acc-terms-ok').checked = false;
  setMode(form, 'login');
}

/**
 * The step is set before `syncTerms`, which then shows the terms even if the tab is at signing in.
 * The button's text changes here without `setMode`, which gives it back its usual text once the
 * step is left.
 */
export function beginStep(form: SignInForm, step: NewAccountStep): void {
  setStep(form, step);
  syncTerms(form);
  setText(elById('acc-gstep-label'), step.label);
  // An empty e-mail stays empty, without a lone dot.
  setText(elById('acc-gstep-mail'), step.email && `· ${step.email}`);
  setText(elById('acc-submit'), tr('conta.createMine'));
  const name = fieldById('acc-name');
  name.value = suggestNickname(step.givenName);
  name.focus();
  // The suggestion is selected whole, so typing replaces it.
  name.select();
}

/**
 * Clears the step before `setMode`, so that the terms are hidden again, and empties the name so
 * that the suggestion does not stay behind as a login.
 */
function leaveStep(form: SignInForm): void {
  setStep(form, null);
  setMode(form, 'login');
  emptyFields('acc-name');
}

function setStep(form: SignInForm, step: NewAccountStep | null): void {
  form.step = step;
  form.root.classList.toggle('g-step', step !== null);
  // An error from before belongs to the other state of the form.
  showError(null);
}

/** "João Vítor" becomes "JoaoVitor". */
function suggestNickname(givenName: string): string {
  // NFD splits "ã" into "a" and a separate accent, and `\W` then removes the accents along with
  // spaces and hyphens. A letter that cannot be split this way, such as "ø", disappears
  // altogether. What remains is cut to the longest nickname, and if it is too short nothing is
  // suggested.
  const plain = givenName.normalize('NFD').replace(/\W/g, '').slice(0, NICK_LENGTH.max);
  return plain.length >= NICK_LENGTH.min ? plain : '';
}
