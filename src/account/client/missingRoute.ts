/** What an older server answers for a feature that it has not heard of yet. */
import { srvOriginal } from '@/shell/text/serverTexts';

export const NO_SUCH_ROUTE = 404;
const ROUTE_FAULT = 'Rota inexistente.';

/** For a route that also answers 404 when what was asked for is gone. */
export function lacksRoute(reply: { ok: boolean; status?: number; error?: string }): boolean {
  return !reply.ok && reply.status === NO_SUCH_ROUTE && srvOriginal(reply.error) === ROUTE_FAULT;
}
