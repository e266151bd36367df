/** The Google buttons of the account screen: Google's own in a browser, and ours in the Android app. */
import { fromBase64Url } from '@/base/base64Url';
import { elById, onClick } from '@/base/dom/elements';
import { html, setHtml, setText } from '@/base/dom/html';
import { mountMarkup } from '@/base/dom/mountMarkup';
import { asRecord, type RawRecord, textOr } from '@/base/fields';
import { clamp } from '@/base/maths';
import { isAndroidApp } from '@/shell/appShell';
import { onLaunchFlags } from '@/shell/launch/launchSwitches';
import { localeTag } from '@/shell/text/formats';
import { tr } from '@/shell/text/texts';
import { google } from '../api/otherWaysIn';
import { whileDisabled } from '../formControls';
import { cancelGoogleApp, googleAppAvailable, prewarmGoogleApp, signInGoogleApp } from './googleApp';
import { drawGoogleButton, googleOffer, loadGoogle, receiveGoogleCredentials } from './googleScript';
import { beginStep, offerProvider, type SignInForm, showError } from './SignInForm';
import { onLink, renderLogins, type SignInMethods, webGoogleWorks } from './signInMethods';

/**
 * A browser and the Android app reach the account by different paths. In a browser, Google's
 * script hands a token to the receiver that setupGoogle registers, and the token either links or
 * signs in. In the app, our own button starts signInGoogleApp and waits for its outcome, with no
 * token passing through here. loadGsi draws the browser's buttons and sets the flags from which
 * renderLogins picks the profile's rows.
 */
const MAX_CLAIM_LENGTH = 254;

const GOOGLE_MARK = html`<svg viewBox="0 0 24 24" fill="none" stroke-width="4.4" aria-hidden="true">
  <path stroke="#ea4335" d="M18.8 5.2A9.6 9.6 0 0 0 3.4 7.7"/>
  <path stroke="#fbbc05" d="M3.4 7.7a9.6 9.6 0 0 0 0 8.6"/>
  <path stroke="#34a853" d="M3.4 16.3a9.6 9.6 0 0 0 14.8 3.1"/>
  <path stroke="#4285f4" d="M18.2 19.4a9.6 9.6 0 0 0 3.4-7.2H12"/>
</svg>`;

export function setupGoogle(form: SignInForm, methods: SignInMethods): void {
  // Whether somebody is signed in is asked when a token arrives, not at setup, so this one
  // receiver serves both buttons. It is registered without a signal and therefore yields to a
  // popup's receiver.
  receiveGoogleCredentials((credential) =>
    form.account.user ? onLink(methods, credential) : onGoogle(form, credential),
  );
  if (isAndroidApp()) setupGoogleApp(form);
}

/** Fetches Google's script and draws its buttons, unless they are there already. */
export async function loadGsi(form: SignInForm, methods: SignInMethods): Promise<void> {
  // googleReady is raised only after both buttons are drawn, so a script that failed to load is
  // tried again on the next call.
  if (methods.googleReady || !(await googleOffer())) return;
  methods.googleOffered = true;
  if (webGoogleWorks()) await drawButtons(methods);
  // Has to follow drawButtons, because the link row depends on googleReady. It also runs where no
  // button can be drawn, so that the note about opening the browser appears.
  renderLogins(methods, form.account.user);
}

async function drawButtons(methods: SignInMethods): Promise<void> {
  const host = elById('acc-google');
  setText(host, tr('conta.googleLoading'));
  offerProvider(host, true);
  const identity = await loadGoogle();
  offerProvider(host, identity !== null);
  if (!identity) return;
  const locale = localeTag();
  // The width follows the window within limits: 360 pixels give 270, 1280 give 300, and 280 give
  // 200 rather than 190.
  drawGoogleButton(identity, host, { text: 'continue_with', locale, width: clamp(innerWidth - 90, 200, 300) });
  const linkWidth = clamp(innerWidth - 120, 200, 280);
  drawGoogleButton(identity, elById('acc-glink-btn'), { text: 'signin_with', locale, width: linkWidth });
  methods.googleReady = true;
}

async function onGoogle(form: SignInForm, credential: string): Promise<void> {
  const answer = await google(form.account, credential);
  if (answer === 'needName') googleStep(form, credential);
  else showError(answer);
}

function googleStep(form: SignInForm, credential: string): void {
  const claims = claimsOf(credential);
  beginStep(form, {
    label: tr('conta.googleConnected'),
    email: textOr(claims.email, MAX_CLAIM_LENGTH, ''),
    givenName: textOr(claims.given_name || claims.name, MAX_CLAIM_LENGTH, ''),
    // The credential from the first attempt is sent again with the name, so it is kept in this
    // closure until the player has chosen.
    create: (name) => google(form.account, credential, name, true),
  });
}

/** Read without any check, and only to greet the player: it is the server that verifies the token. */
function claimsOf(token: string): RawRecord {
  try {
    // The claims are the middle part of the token. They are decoded as UTF-8, which keeps accented
    // names whole. If decoding or parsing throws, the empty record lets the naming step open with
    // blank fields instead of ending the sign-in.
    return asRecord(JSON.parse(new TextDecoder().decode(fromBase64Url(token.split('.')[1]))));
  } catch {
    return {};
  }
}

function setupGoogleApp(form: SignInForm): void {
  const button = mountMarkup(
    html`<button type="button" class="btn acc-apple-btn acc-gapp-btn hidden" id="acc-gapp">${GOOGLE_MARK}${tr('conta.googleApp')}</button>
      <p class="acc-msg acc-gapp-wait" id="acc-gapp-wait" role="status"></p>`,
    elById('acc-providers'),
  );
  onClick('acc-gapp', () => onGoogleApp(form));
  // Runs once now and again whenever the launch flags report, so the button follows the switch in
  // both directions. Repeated calls cost little, as prewarmGoogleApp returns at once when a pair
  // is ready.
  const followSwitch = () => {
    offerProvider(button, googleAppAvailable());
    if (googleAppAvailable()) void prewarmGoogleApp();
  };
  onLaunchFlags(followSwitch);
  followSwitch();
}

async function onGoogleApp({ account }: SignInForm): Promise<void> {
  const line = elById('acc-gapp-wait');
  showError(null);
  const signingIn = signInGoogleApp(account, (note) => {
    setHtml(
      line,
      html`${note}<button type="button" class="cv-sec" id="acc-gapp-cancel">${tr('conta.cancel')}</button>`,
    );
    // The cancel button is created with the note, so it can be bound only after setHtml.
    // Cancelling aborts the wait, which makes signInGoogleApp answer 'cancel'.
    onClick('acc-gapp-cancel', cancelGoogleApp);
  });
  const answer = await whileDisabled('acc-gapp', signingIn);
  line.replaceChildren();
  // A cancelled attempt leaves the form without a message. Null, the answer of success, goes
  // through showError as well, just as it does above to clear an old error.
  if (answer !== 'cancel') showError(answer);
}
