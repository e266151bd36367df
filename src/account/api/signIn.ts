/** Making an account, and signing in and out. Each answers null, or the text to show. */
import { pixelPurchase } from '@/site/ads/adsPixel';
import { trackOnce } from '@/site/ads/installAttribution';
import { funnelSegment } from '@/site/funnelSteps';
import type { AccountClient } from '../AccountClient';
import { deviceId, referralCode } from '../client/deviceId';
import { call } from '../client/serverCall';
import { afterLogin, clear } from '../client/session';
import { TERMS_VERSION } from '../terms/terms';

/** What every request that may make an account carries. */
export function signUpFields(termsAccepted: boolean) {
  const terms = termsAccepted ? TERMS_VERSION : undefined;
  return { ref: referralCode(), dev: deviceId(), seg: funnelSegment(), terms };
}

export async function register(account: AccountClient, name: string, password: string, termsAccepted = false) {
  const form = { name, password, ...signUpFields(termsAccepted) };
  const reply = await call(account, 'POST /api/register', form);
  const isRefused = !reply.ok && !reply.net;
  // Perhaps by this very player, who has pressed again after a lost answer.
  if (isRefused && account.unansweredSignUp === name && (await login(account, name, password)) === null) return null;
  if (reply.net) account.unansweredSignUp = name;
  if (reply.ok) {
    pixelPurchase('CompleteRegistration');
    trackOnce('registration');
  }
  return afterLogin(account, reply);
}

export async function login(account: AccountClient, name: string, password: string) {
  return afterLogin(account, await call(account, 'POST /api/login', { name, password, dev: deviceId() }));
}

/** At once on the device, however bad the line is. What is awaited is only that the server knows. */
export async function logout(account: AccountClient): Promise<void> {
  const ended = { token: account.token };
  clear(account);
  await import('../push/webPush').then(({ releaseWebPush }) => releaseWebPush(ended)).catch(() => {});
  await call(ended, 'POST /api/logout');
}
