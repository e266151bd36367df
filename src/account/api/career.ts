/** The career. Every answer carries its whole state, which takes the place of the last one. */
import type { CarreiraResultado, PartSlot, PartType } from '@/career/rules/phaseRecord';
import type { AccountClient } from '../AccountClient';
import type { ReplyOf, ServerResult } from '../accountUser';
import { callSaved, type Earner } from '../client/retryQueue';
import { request } from '../client/session';
import { withNonce } from '../client/withNonce';

const PATH = '/api/carreira';
const ROUTE = `POST ${PATH}` as const;

export type CareerReply = ReplyOf<typeof ROUTE>;
export type CareerAnswer = ServerResult<typeof ROUTE>;

export function careerState(account: AccountClient) {
  return request(account, ROUTE, { act: 'estado' });
}

export function buyCareerPart(account: AccountClient, peca: PartType) {
  return withNonce(account, `carreira ${peca}`, (nonce) => request(account, ROUTE, { act: 'comprar', peca, nonce }));
}

/** Without an id the slot is left empty. */
export function fitCareerPart(account: AccountClient, slot: PartSlot, id: string) {
  return request(account, ROUTE, { act: 'equipar', slot, id });
}

export function prepareCareerRun(account: AccountClient, fase: string, car: string) {
  return request(account, ROUTE, { act: 'preparar', fase, car });
}

/** The countdown is over: from here on the run counts. */
export function startCareerRun(account: AccountClient, tentativa: string, earner: Earner) {
  return callSaved(account, PATH, { act: 'largar', tentativa }, earner);
}

/** Told again, it answers the same, and pays nothing more. */
export function finishCareerRun(account: AccountClient, tentativa: string, r: CarreiraResultado, earner: Earner) {
  return callSaved(account, PATH, { act: 'terminar', tentativa, r }, earner);
}
