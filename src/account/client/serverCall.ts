/** The one place where the game fetches from its API. Nothing here throws: a failure is an answer too. */
import { isRecord } from '@/base/fields';
import { withTimeout } from '@/base/withTimeout';
import { httpBase } from '@/shell/buildSettings';
import { trServerPayload } from '@/shell/text/serverTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import { type BodyOf, type RouteName, readUser, type ServerResult } from '../accountUser';
import { WALLET_HEADER } from '../walletHeader';
import { addressed } from './routeAddress';

registerTexts({ 'conta.noServer': 'Sem conexão com o servidor. Tente de novo.' });

/** The optional parts of an answer that this client understands. */
export const REPLY_FEATURES = 'odo,likes,pgold,pcar,j10';

const DEFAULT_TIMEOUT_MS = 20_000;
const FIRST_SERVER_FAULT = 500;

export interface CallOptions {
  /** Another token than the held one; null sends none. */
  token?: string | null;
  timeoutMs?: number;
}

/**
 * Asks the server and installs nothing. An answer to a token that is no longer held comes without its user, so that it
 * cannot bring back a player who has signed out meanwhile.
 */
export async function call<Name extends RouteName>(
  account: Pick<AccountClient, 'token'> & Partial<Pick<AccountClient, 'onWallet'>>,
  name: Name,
  body?: BodyOf<Name>,
  { token = account.token, timeoutMs = DEFAULT_TIMEOUT_MS }: CallOptions = {},
): Promise<ServerResult<Name>> {
  const answer = await fetchReply(addressed(name, body, token), timeoutMs);
  if (!answer) return { ok: false, net: true, offline: true, error: tr('conta.noServer') };
  const { reply, wallet } = answer;
  if (wallet && token === account.token) account.onWallet?.(wallet);

  const user = token === account.token || 'token' in reply ? readUser(reply.user) : null;
  if (user) reply.user = user;
  else delete reply.user;
  return trServerPayload(reply) as ServerResult<Name>;
}

async function fetchReply({ path, ...request }: ReturnType<typeof addressed>, timeoutMs: number) {
  try {
    return await withTimeout(timeoutMs, async (signal) => {
      const response = await fetch(httpBase() + path, { ...request, signal });
      const sent: unknown = await response.json();
      if (!isRecord(sent)) return null;
      const reply: Record<string, unknown> = { ...sent, ok: sent.ok === true };
      if (!reply.ok && typeof reply.error !== 'string') reply.error = '';
      if (response.status >= FIRST_SERVER_FAULT) reply.net = true;
      return { reply, wallet: response.headers.get(WALLET_HEADER) };
    });
  } catch {
    return null;
  }
}
