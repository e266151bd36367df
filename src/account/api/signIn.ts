/** Making an account, and signing in and out. Each answers null, or the text to show. */
import type { AccountClient } from '../AccountClient';
import { deviceId, referralCode } from '../client/deviceId';
import { call } from '../client/serverCall';
import { afterLogin, clear } from '../client/session';
import { TERMS_VERSION } from '../terms/terms';

/** What every request that may make an account carries. */
export function signUpFields(termsAccepted: boolean) {
  return { ref: referralCode(), dev: deviceId(), terms: termsAccepted ? TERMS_VERSION : undefined };
}

export async function register(account: AccountClient, name: string, password: string, termsAccepted = false) {
  const form = { name, password, ...signUpFields(termsAccepted) };
  return afterLogin(account, await call(account, 'POST /api/register', form));
}

export async function login(account: AccountClient, name: string, password: string) {
  return afterLogin(account, await call(account, 'POST /api/login', { name, password, dev: deviceId() }));
}

/** Signs out on the device whatever the server says, unless somebody else has signed in meanwhile. */
export async function logout(account: AccountClient): Promise<void> {
  const { token } = account;
  await call(account, 'POST /api/logout');
  if (account.token === token) clear(account);
}
