/** The ways into an account beside its nickname and password: Google, Apple and a recovery code. */
import { registerTexts, type TextKey } from '@/shell/text/texts';
import { trackOnce } from '@/site/ads/installAttribution';
import type { AccountClient } from '../AccountClient';
import type { ServerResult } from '../accountUser';
import { deviceId } from '../client/deviceId';
import { errorOf } from '../client/errorOf';
import { call } from '../client/serverCall';
import { afterLogin, request } from '../client/session';
import { signUpFields } from './signIn';

registerTexts({
  'conta.googleFail': 'Não foi possível entrar com Google.',
  'conta.appleFail2': 'Não foi possível entrar com a Apple.',
  'conta.linkGoogleFail': 'Não foi possível vincular o Google.',
  'conta.linkAppleFail': 'Não foi possível vincular a Apple.',
  'conta.pwSaveFail': 'Não foi possível salvar a senha.',
});

export interface AppleProof {
  identityToken: string;
  /** The nonce itself; the token holds its digest. */
  nonce: string;
  code: string;
}

/** Answers null once signed in, an error to show, or "needName": there is no account yet, call again with a name. */
export async function google(account: AccountClient, credential: string, name?: string, termsAccepted = false) {
  const reply = await call(account, 'POST /api/google', { credential, name, ...signUpFields(termsAccepted) });
  return afterProvider(account, reply, 'conta.googleFail', name);
}

/** Answers as `google` does. */
export async function apple(account: AccountClient, proof: AppleProof, name?: string, termsAccepted = false) {
  const reply = await call(account, 'POST /api/apple', { ...proofOnly(proof), name, ...signUpFields(termsAccepted) });
  return afterProvider(account, reply, 'conta.appleFail2', name);
}

/** What else Apple said about the person stays on the device. */
const proofOnly = ({ identityToken, nonce, code }: AppleProof): AppleProof => ({ identityToken, nonce, code });

/** Only a new account is given a `name`. */
function afterProvider(
  account: AccountClient,
  reply: ServerResult<'POST /api/google'>,
  fallback: TextKey,
  name?: string,
): string | null {
  if ('needName' in reply) return 'needName';
  if (reply.ok && name) trackOnce('registration');
  return errorOf(reply, fallback) ?? afterLogin(account, reply);
}

/** Answers "pending" while there is nothing yet or the server is away, else null or an error. */
export async function googleAppPoll(account: AccountClient, verifier: string): Promise<string | null> {
  const reply = await call(account, 'POST /api/google/app/poll', { v: verifier }, { token: null });
  return 'pending' in reply || reply.net ? 'pending' : afterLogin(account, reply);
}

export async function linkGoogle(account: AccountClient, credential: string): Promise<string | null> {
  return errorOf(await request(account, 'POST /api/google/link', { credential }), 'conta.linkGoogleFail');
}

export async function linkApple(account: AccountClient, proof: AppleProof): Promise<string | null> {
  return errorOf(await request(account, 'POST /api/apple/link', proofOnly(proof)), 'conta.linkAppleFail');
}

/** `fresh`: the server wants a recent sign-in first. */
export async function createPassword(account: AccountClient, password: string) {
  const reply = await request(account, 'POST /api/password/set', { password });
  return { error: errorOf(reply, 'conta.pwSaveFail'), fresh: !reply.ok && reply.fresh === true };
}

/** Sets a new password with a code, and signs in. `via` is "self" for one of the player's own recovery codes. */
export async function recoverReset(account: AccountClient, name: string, code: string, password: string) {
  const reply = await call(account, 'POST /api/recovery/reset', { name, code, password, dev: deviceId() });
  const error = afterLogin(account, reply);
  return reply.ok ? { error, via: reply.via, codesLeft: reply.codesLeft } : { error };
}
