/**
 * Google refuses to sign in inside the Android app's web view. So the app opens the site's sign-in page in the phone's
 * browser with a challenge, and then fetches the session with the verifier that only it holds.
 */
import { toBase64Url } from '@/base/base64Url';
import { followLink } from '@/base/dom/handOver';
import { html, type Markup } from '@/base/dom/html';
import { isAndroidApp } from '@/shell/appShell';
import { switchOn } from '@/shell/launch/launchSwitches';
import { siteUrl } from '@/shell/siteLinks';
import { tr, trHtml } from '@/shell/text/texts';
import { funnelSegment } from '@/site/funnelSteps';
import type { AccountClient } from '../AccountClient';
import { googleAppPoll } from '../api/otherWaysIn';
import { deviceId, referralCode } from '../client/deviceId';
import { appSignInCode } from './appSignInCode';
import { randomBytes, sha256 } from './secrets';
import './signInTexts';

const POLL_EVERY_MS = 2000;
const GIVE_UP_AFTER_MS = 300_000;
const VERIFIER_BYTES = 32;

interface AppSignInPair {
  verifier: string;
  challenge: string;
}

let readyPair: AppSignInPair | null = null;
let pendingWait: AbortController | null = null;

export function googleAppAvailable(): boolean {
  return isAndroidApp() && switchOn('googleApp');
}

async function makePair(): Promise<AppSignInPair> {
  const verifier = toBase64Url(randomBytes(VERIFIER_BYTES));
  return { verifier, challenge: toBase64Url(await sha256(verifier)) };
}

/** With a pair at hand the browser opens within the player's tap, which is when a web view allows it. */
export async function prewarmGoogleApp(): Promise<void> {
  if (readyPair) return;
  const pair = await makePair();
  readyPair ??= pair;
}

/**
 * Answers null once signed in, "cancel", or an error to show.
 * @param showWait gets what the player has to read meanwhile, with the code that the page will ask about
 */
export async function signInGoogleApp(
  account: AccountClient,
  showWait: (note: Markup) => void,
): Promise<string | null> {
  cancelGoogleApp();
  const wait = new AbortController();
  pendingWait = wait;
  const { verifier, challenge } = readyPair ?? (await makePair());
  readyPair = null;
  void prewarmGoogleApp();
  if (wait.signal.aborted) return 'cancel';

  showWait(html`${tr('conta.gappWait')} ${trHtml('conta.gappCode', { code: appSignInCode(challenge) })}`);
  const [ref, dev, seg] = [referralCode(), deviceId(), funnelSegment()];
  const origin = { ...(ref && { ref }), ...(dev && { dev }), ...(seg && { seg: JSON.stringify(seg) }) };
  const query = new URLSearchParams({ c: challenge, ...origin });
  followLink({ href: siteUrl(`entrar-app.html?${query}`), target: '_blank', rel: 'noopener' });
  return waitForSession(account, verifier, wait);
}

export function cancelGoogleApp(): void {
  pendingWait?.abort();
}

function waitForSession(account: AccountClient, verifier: string, wait: AbortController): Promise<string | null> {
  const { signal } = wait;
  const startedAt = Date.now();
  let timer = setTimeout(poll, POLL_EVERY_MS);
  let polling = false;
  let outcome: string | null = 'cancel';

  async function poll(): Promise<void> {
    if (polling) return;
    clearTimeout(timer);
    polling = true;
    const answer = await googleAppPoll(account, verifier);
    polling = false;
    if (signal.aborted) return;
    if (answer === 'pending' && Date.now() - startedAt <= GIVE_UP_AFTER_MS) {
      timer = setTimeout(poll, POLL_EVERY_MS);
      return;
    }
    outcome = answer === 'pending' ? tr('conta.googleTimeout') : answer;
    wait.abort();
  }

  document.addEventListener('visibilitychange', () => document.hidden || poll(), { signal });
  return new Promise((resolve) => {
    signal.addEventListener('abort', () => {
      clearTimeout(timer);
      resolve(outcome);
    });
  });
}
