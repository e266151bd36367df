/** How the community asks the server for what does not come over its sockets. */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf, RouteName, ServerResult } from '@/account/accountUser';
import { NO_SUCH_ROUTE } from '@/account/client/missingRoute';
import { call } from '@/account/client/serverCall';
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'soc.net.cmSoon': 'A comunidade chega na próxima atualização do servidor.',
  'soc.net.noServer': 'Sem conexão com o servidor. Tente de novo.',
});

const TIMEOUT_MS = 15_000;

/** Never fails: a refusal and a lost connection are answers, with the text to show in `error`. */
export async function chatFetch<Name extends RouteName>(
  account: Pick<AccountClient, 'token'>,
  name: Name,
  body?: BodyOf<Name>,
): Promise<ServerResult<Name>> {
  const reply = await call(account, name, body, { timeoutMs: TIMEOUT_MS });
  if (reply.ok) return reply;
  if (reply.offline) reply.error = tr('soc.net.noServer');
  else if (reply.status === NO_SUCH_ROUTE) reply.error = tr('soc.net.cmSoon');
  return reply;
}
