/** The profile's "Jeitos de entrar": linking Google or Apple, and a password for an account that has none. */
import { elById, onClick, setShown } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { inAppBrowser, inAppShell } from '@/shell/appShell';
import { siteUrl } from '@/shell/siteLinks';
import { tr, trHtml } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { AccountUser } from '../accountUser';
import { createPassword, linkGoogle } from '../api/otherWaysIn';
import { emptyFields, fieldById, isBusy, onEnter, say, sayOutcome, whileDisabled } from '../formControls';
import { hidePasswords, watchPasswordMatch } from '../password/passwordFields';
import { hasPasswordLength } from '../password/passwordRule';
import './signInTexts';

/**
 * renderLogins picks the rows of the profile from two sources: what the account has linked, and
 * which buttons could be built on this device. The flags for the latter start out false and are
 * raised by the Google and Apple setup, so the rows have to be rendered again after a flag
 * changes. Linking Google and saving a password both report on the one message line, where a newer
 * message replaces the older.
 */
const MESSAGE = 'acc-logins-msg';

export class SignInMethods {
  /** The server has Google sign-in. */
  googleOffered = false;
  /** Google's buttons are drawn. */
  googleReady = false;
  /** The Apple buttons were built. */
  appleOn = false;
  /**
   * Field initialisers run before the constructor's body, so the password fields, the notice and
   * the button must be in the page before an instance is made.
   */
  readonly pwConf = watchPasswordMatch({
    senha: fieldById('acc-pw-new'),
    confirma: fieldById('acc-pw-new2'),
    aviso: elById('acc-pw-match'),
    botao: elById('acc-pw-save'),
  });

  constructor(readonly account: AccountClient) {
    setHtml(elById('acc-glink-why'), trHtml('conta.glinkWhy'));
    setText(elById('acc-glink-note'), tr('conta.glinkBrowser', { site: new URL(siteUrl('')).host }));
    onClick('acc-glink-open', () => glinkConfirm(this, true));
    onClick('acc-glink-cancel', () => glinkConfirm(this, false));
    onClick('acc-pw-save', () => onSavePassword(this));
    onEnter('acc-pw-new', () => elById('acc-pw-new2').focus());
    onEnter('acc-pw-new2', () => onSavePassword(this));
  }
}

/** Google's own button works in a real browser only. */
export function webGoogleWorks(): boolean {
  return !inAppShell() && !inAppBrowser();
}

/**
 * Without a user the rows stay as they were last drawn; clearing the messages and fields is the
 * work of resetLogins.
 */
export function renderLogins(methods: SignInMethods, user: AccountUser | null): void {
  if (!user) return;
  // The link row needs a drawn button and the note needs a place where none can be drawn, so the
  // two do not appear together. An account with Google and no password gets acc-gdone and
  // acc-pwset. The Apple rows join only when appleOn is set, because their elements do not exist
  // before that.
  const rows = Object.entries({
    'acc-glink': !user.google && methods.googleReady,
    'acc-glink-note': !user.google && methods.googleOffered && !webGoogleWorks(),
    'acc-gdone': user.google,
    'acc-pwset': (user.google || user.apple) && !user.hasPassword,
    ...(methods.appleOn && { 'acc-alink': !user.apple, 'acc-adone': user.apple }),
  });
  for (const [id, shown] of rows) setShown(elById(id), shown);
  // With no row to show, the whole section goes, so no heading is left standing over nothing.
  setShown(
    elById('acc-logins'),
    rows.some(([, shown]) => shown),
  );

  const label = tr('conta.newPass');
  Object.assign(fieldById('acc-pw-new'), { placeholder: label, ariaLabel: label });

  const address = user.googleEmail && html` · <span translate="no">${user.googleEmail}</span>`;
  const either = user.hasPassword && html`<br><small>${tr('conta.googleOrPass')}</small>`;
  setHtml(elById('acc-gdone'), html`<b>${tr('conta.googleLinked')}</b>${address}${either}`);
}

/** For a change of account. */
export function resetLogins(methods: SignInMethods): void {
  glinkConfirm(methods, false);
  forgetNewPassword(methods);
  say(MESSAGE);
}

/**
 * The name is written on every call, closing included, so that after a change of account the
 * question does not still name the previous one.
 */
function glinkConfirm({ account }: SignInMethods, open: boolean): void {
  const nome = html`<b id="acc-glink-who" translate="no">${account.user?.name}</b>`;
  setHtml(elById('acc-glink-same'), trHtml('conta.glinkSame', { nome }));
  setShown(elById('acc-glink-confirm'), open);
  setShown(elById('acc-glink-open'), !open);
}

export async function onLink(methods: SignInMethods, credential: string): Promise<void> {
  say(MESSAGE, tr('conta.linking'));
  const error = await linkGoogle(methods.account, credential);
  sayOutcome(MESSAGE, error, tr('conta.googleLinkedMsg'));
  // Closes only on success. After an error the confirmation stays open and the player can try
  // again from there.
  if (error === null) glinkConfirm(methods, false);
}

async function onSavePassword(methods: SignInMethods): Promise<void> {
  const { account, pwConf } = methods;
  const field = fieldById('acc-pw-new');
  // Enter in the second field arrives here without the button, so disabling the button would not
  // by itself stop a second request.
  if (isBusy('acc-pw-save')) return;
  if (!hasPasswordLength(field.value)) {
    field.focus();
    return say(MESSAGE, tr('conta.pwLen'), 'bad');
  }
  if (!pwConf.checar()) return say(MESSAGE);

  say(MESSAGE, tr('conta.saving'));
  hidePasswords(elById('acc-pwset'));
  const { error } = await whileDisabled('acc-pw-save', createPassword(account, field.value));
  // The fields are emptied only once the password is saved; after an error the player finds the
  // typed text still there.
  if (error === null) forgetNewPassword(methods);
  sayOutcome(MESSAGE, error, tr('conta.pwCreated', { nome: account.user?.name ?? '' }));
}

function forgetNewPassword({ pwConf }: SignInMethods): void {
  emptyFields('acc-pw-new', 'acc-pw-new2');
  // Setting a field's value from code fires no input event, so the watcher has to be told to look
  // at the emptied fields.
  pwConf.atualizar();
}
