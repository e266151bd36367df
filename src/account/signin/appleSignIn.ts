/** Sign in with Apple, through the iPhone app's plugin. It is an option of the build, and off unless asked for. */
import { elById, onClick } from '@/base/dom/elements';
import { html } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { asRecord } from '@/base/fields';
import { callPlugin, hasPlugin } from '@/shell/shellBridge';
import { type TextKey, tr } from '@/shell/text/texts';
import { type AppleProof, apple, linkApple } from '../api/otherWaysIn';
import { say, sayOutcome } from '../formControls';
import { beginStep, offerProvider, type SignInForm, showError } from './SignInForm';
import { randomBytes, sha256, toHex } from './secrets';
import type { SignInMethods } from './signInMethods';

/**
 * Both Apple buttons lead into appleAuthorize, which asks the plugin for a proof. On the sign-in
 * form the proof goes to apple, which either settles the attempt or asks for a name first; in the
 * profile it goes to linkApple for the account already open. Each caller sorts the answer in the
 * same order: null ends quietly, a string is shown, and what is left is the proof. setupApple
 * mounts the markup of both places and then raises the flag that makes renderLogins show the
 * profile's part.
 */
const PLUGIN = 'CorvenaAppleSignIn';
const NONCE_BYTES = 24;

const APPLE_MARK = html`<svg viewBox="0 0 24 24" fill="currentColor" aria-hidden="true">
  <path d="M12 7.4c1.3 0 2.4-1.1 4.3-1 1.6.1 3.1.8 4.1 2.2-3.4 2.1-2.9 6.8.7 8.4-1 2.7-3.1 5.9-5.2 5.9-1.5 0-2.1-.9-3.7-.9s-2.4.9-3.7.9C5.9 22.9 3 17.8 3 13.6 3 9 5.8 6.5 8.5 6.4c1.5 0 2.6 1 3.5 1zM12 6c-.2-2.4 1.9-4.8 4.4-5 .3 2.6-2.1 5.1-4.4 5z"/>
</svg>`;

interface AppleAuth extends AppleProof {
  givenName: string;
  email: string;
}

export function appleSignInOn(): boolean {
  return import.meta.env?.VITE_APPLE_SIGN_IN === '1';
}

/** Answers the proof, an error to show, or null when the player cancelled. */
export async function appleAuthorize(): Promise<AppleAuth | string | null> {
  if (!hasPlugin(PLUGIN)) return tr('conta.appleNo');
  // Apple signs the digest and the server is shown the nonce itself, so a token alone is worth nothing.
  const nonce = toHex(randomBytes(NONCE_BYTES));
  // The digest is taken over the 48 hex characters as text, not over the 24 raw bytes, so a check
  // of the nonce has to hash that same text.
  const reply = await callPlugin(PLUGIN, 'authorize', { nonce: toHex(await sha256(nonce)) });
  if (!reply.ok) return asRecord(reply.error).code === 'CANCELLED' ? null : tr('conta.appleFail');

  const answer = asRecord(reply.answer);
  // A field that is missing or no string becomes ''. Only the identity token is required; without
  // a name or an address the naming step just starts with less filled in.
  const text = (field: string) => (typeof answer[field] === 'string' ? answer[field] : '');
  const identityToken = text('identityToken');
  if (!identityToken) return tr('conta.appleNoLogin');
  return { identityToken, nonce, code: text('authorizationCode'), givenName: text('givenName'), email: text('email') };
}

export function setupApple(form: SignInForm, methods: SignInMethods): void {
  const button = (id: string, key: TextKey) =>
    html`<button type="button" class="btn acc-apple-btn" id="${id}">${APPLE_MARK}${tr(key)}</button>`;
  const signInButton = mountMarkup(button('acc-apple', 'conta.appleGo'));
  elById('acc-providers').prepend(signInButton);
  offerProvider(signInButton, true);
  elById('acc-gdone').before(
    mountMarkup(
      html`<div class="acc-stack hidden" id="acc-alink"><p>${tr('conta.alinkWhy')}</p>${button('acc-alink-btn', 'conta.alinkGo')}</div>`,
    ),
    mountMarkup(html`<p class="acc-gdone hidden" id="acc-adone"><b>${tr('conta.appleDone')}</b></p>`),
  );
  // Raised after the mounting above: once it is true, renderLogins looks up acc-alink and
  // acc-adone, which exist only from here on.
  methods.appleOn = true;
  onClick('acc-apple', () => onApple(form));
  onClick('acc-alink-btn', () => onLinkApple(methods));
}

async function onApple(form: SignInForm): Promise<void> {
  const auth = await appleAuthorize();
  if (auth === null) return;
  if (typeof auth === 'string') return showError(auth);
  const answer = await apple(form.account, auth);
  // Nothing is lost while the player picks a name, since the whole proof is handed on to the
  // naming step.
  if (answer === 'needName') appleStep(form, auth);
  else showError(answer);
}

function appleStep(form: SignInForm, auth: AppleAuth): void {
  beginStep(form, {
    label: tr('conta.appleConnected'),
    // An address of Apple's relay is a string of letters that the player has never seen.
    email: /privaterelay/i.test(auth.email) ? '' : auth.email,
    givenName: auth.givenName,
    // Sends the same proof a second time, now with the chosen name, so the player does not pass
    // through Apple's dialog again.
    create: (name) => apple(form.account, auth, name, true),
  });
}

async function onLinkApple({ account }: SignInMethods): Promise<void> {
  const auth = await appleAuthorize();
  if (auth === null) return;
  if (typeof auth === 'string') return say('acc-logins-msg', auth, 'bad');
  say('acc-logins-msg', tr('conta.linking'));
  sayOutcome('acc-logins-msg', await linkApple(account, auth), tr('conta.appleLinked'));
}
