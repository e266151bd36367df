/** Players meeting players. */
import type { CarLook } from '@/cars/look/carLook';
import { srvOriginal } from '@/shell/text/serverTexts';
import { registerTexts, tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { BodyOf } from '../accountUser';
import { call } from '../client/serverCall';

// The text is registered as the module loads, so it is there before `profile` can ask `tr` for it.
registerTexts({ 'conta.profilesSoon': 'Perfis chegam na próxima atualização do servidor.' });

/**
 * Status and words have to match together. A 404 with other words, as for a name that nobody has,
 * keeps its own error.
 */
const NO_SUCH_ROUTE = { status: 404, error: 'Rota inexistente.' } as const;

/** Anybody's public profile. */
export async function profile(account: AccountClient, name: string) {
  const reply = await call(account, 'GET /api/profile', { name });
  if (!reply.ok && reply.status === NO_SUCH_ROUTE.status && srvOriginal(reply.error) === NO_SUCH_ROUTE.error) {
    // Only the words change. The reply stays a failure with status 404, so callers handle it as
    // before.
    reply.error = tr('conta.profilesSoon');
  }
  return reply;
}

/** To the game's staff. Guests may report too. */
export function report(account: AccountClient, target: string, reason: BodyOf<'POST /api/report'>['reason']) {
  return call(account, 'POST /api/report', { target, reason });
}

/** Answers whether the profile took it. */
export async function saveProfileCar(account: AccountClient, look: CarLook): Promise<boolean> {
  // Without a session nothing is sent, and the answer is the same false as for a refusal.
  return account.hasSession && (await call(account, 'POST /api/profile/car', { look })).ok;
}
