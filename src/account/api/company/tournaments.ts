/** The tournaments: who may see and enter them, and the creators' form. What happens in a room comes from the relay. */
import type { AccountClient } from '@/account/AccountClient';
import type { BodyOf } from '@/account/accountUser';
import { call } from '@/account/client/serverCall';
import { withNonce } from '@/account/client/withNonce';

export type NewTournament = BodyOf<'POST /api/torneios/criar'>;

export const tournaments = (account: AccountClient) => call(account, 'POST /api/torneios');

export function tournamentDetail(account: AccountClient, id: string) {
  return call(account, 'POST /api/torneios/detalhe', { id });
}

export function enterTournament(account: AccountClient, entry: BodyOf<'POST /api/torneios/entrar'>) {
  return call(account, 'POST /api/torneios/entrar', entry);
}

/** Takes back the player's own entry. */
export function quitTournament(account: AccountClient, id: string) {
  return call(account, 'POST /api/torneios/sair', { id });
}

/** Calls off a tournament of the player's own. */
export function cancelTournament(account: AccountClient, id: string) {
  return call(account, 'POST /api/torneios/cancelar', { id });
}

/** Only so many may be made in a week: whoever presses again after a lost answer gets the one that was made. */
export function createTournament(account: AccountClient, tournament: NewTournament) {
  return withNonce(account, JSON.stringify(tournament), (nonce) =>
    call(account, 'POST /api/torneios/criar', { ...tournament, nonce }),
  );
}

/** Lists the player's presets, or changes them first. */
export function tournamentPresets(account: AccountClient, change: BodyOf<'POST /api/torneios/predef'>) {
  return call(account, 'POST /api/torneios/predef', change);
}
