/** The one place where the game fetches from its API. Nothing here throws: a failure is an answer too. */
import { isRecord } from '@/base/fields';
import { sleep } from '@/base/frames';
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
/** Says that the session is over, and nothing else. */
export const SESSION_OVER = 401;
const AGAIN = { tries: 3, pauseMs: 1500 } as const;

export interface CallOptions {
  /** Another token than the held one; null sends none. */
  token?: string | null;
  timeoutMs?: number;
}

/**
 * Asks the server and installs nothing. Whoever learns that the session is over ends it here. An answer to a token that
 * is no longer held comes without its user, so that it cannot bring back a player who has signed out meanwhile.
 */
export async function call<Name extends RouteName>(
  account: Pick<AccountClient, 'token'> & Partial<Pick<AccountClient, 'onWallet' | 'endSession'>>,
  name: Name,
  body?: BodyOf<Name>,
  { token = account.token, timeoutMs = DEFAULT_TIMEOUT_MS }: CallOptions = {},
): Promise<ServerResult<Name>> {
  const answer = await fetchReply(addressed(name, body, token), timeoutMs);
  if (!answer) return { ok: false, net: true, offline: true, error: tr('conta.noServer') };
  const { reply, wallet } = answer;
  const isOwn = token === account.token;
  if (wallet && isOwn) account.onWallet?.(wallet);

  const user = isOwn || 'token' in reply ? readUser(reply.user) : null;
  if (user) reply.user = user;
  else delete reply.user;
  if (reply.status === SESSION_OVER && token && isOwn) account.endSession?.();
  return trServerPayload(reply) as ServerResult<Name>;
}

/** For what a run waits for: while the line is bad it is asked for again. It has to be something that may be asked twice. */
export async function askAgain<Reply extends { net?: boolean }>(
  ask: () => Promise<Reply>,
  mostTries: number = AGAIN.tries,
): Promise<Reply> {
  for (let tries = 1; ; tries++) {
    const reply = await ask();
    if (!reply.net || tries === mostTries) return reply;
    await sleep(AGAIN.pauseMs);
  }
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
