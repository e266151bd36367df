// The one route of the career. Every answer carries the whole state, which takes the place of what the game shows.
import * as v from 'valibot';
import type { CarreiraApuracao, CarreiraEstado, PreparedAttempt } from '@/career/careerRecords';
import { CARREIRA_PECAS, CARREIRA_PREMIOS, CARREIRA_PROCURADO } from '@/career/rules/careerTables';
import type { CarreiraResultado, PartType } from '@/career/rules/phaseRecord';
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { nonceField, text } from '../http/fields';
import { commonReason, refuse } from '../http/reasons';
import { route } from '../http/route';
import { measureField } from '../runs/runChecks';
import { spend } from '../wallet/ledger';
import { attemptOf, awaitedAttempt, prepareAttempt, startAttempt } from './attempts';
import { addPart, equipPart, partsOf, tellPart, withoutLongSpent } from './careerParts';
import { careerOf, currentFase, estrelasOf } from './careerProgress';
import { settleAttempt } from './settleAttempt';

const STATE_VERSION = 1;
const MOST_RIVALS = 4;

const attemptField = text(64);
const RESULT = v.object({
  fim: v.picklist(['chegou', 'bateu', 'preso', 'desistiu']),
  d: measureField,
  t: measureField,
  raspoes: measureField,
  nitro: measureField,
  fugas: measureField,
  rivais: v.optional(v.pipe(v.array(measureField), v.maxLength(MOST_RIVALS))),
} satisfies Record<keyof CarreiraResultado, v.GenericSchema>);

const ACTS = v.variant('act', [
  v.object({ act: v.literal('estado') }),
  v.object({ act: v.literal('comprar'), peca: v.picklist(['turbina', 'cilindro']), nonce: nonceField }),
  v.object({ act: v.literal('equipar'), slot: v.picklist(['motor', 'nitro']), id: text(20) }),
  v.object({ act: v.literal('preparar'), fase: text(16), car: text(32) }),
  v.object({ act: v.literal('largar'), tentativa: attemptField }),
  v.object({ act: v.literal('terminar'), tentativa: attemptField, r: RESULT }),
]);

/** Beside the state: what "preparar" answers, or "terminar". */
export type CareerReply = { carreira: CarreiraEstado } & Partial<PreparedAttempt> & Partial<CarreiraApuracao>;

function careerState(backEnd: BackEnd, accountId: number): CarreiraEstado {
  const { wanted, runs, repeatGold } = careerOf(backEnd, accountId);
  const fases = estrelasOf(backEnd, accountId);
  const parts = partsOf(backEnd, accountId);
  const fitted = parts.filter(({ equipped }) => equipped);
  return {
    v: STATE_VERSION,
    fases,
    atual: currentFase(fases),
    pecas: withoutLongSpent(parts).map(tellPart),
    eq: Object.fromEntries(fitted.map(({ id, type }) => [CARREIRA_PECAS[type].slot, String(id)])),
    procurado: { lv: wanted, n: runs, por: CARREIRA_PROCURADO.porNivel },
    catalogo: Object.values(CARREIRA_PECAS).map(({ id, nome, slot, usos, preco, efeito }) => ({
      t: id,
      nome,
      slot,
      usos,
      preco,
      efeito,
    })),
    repeteHoje: repeatGold,
    repeteDia: CARREIRA_PREMIOS.repeteDia,
    tent: awaitedAttempt(backEnd, accountId),
  };
}

function buyPart(backEnd: BackEnd, accountId: number, type: PartType): void {
  spend(backEnd, accountId, 'gold', CARREIRA_PECAS[type].preco, `career:${type}`);
  addPart(backEnd, accountId, type);
}

function carryOut(
  backEnd: BackEnd,
  account: Account,
  order: v.InferOutput<typeof ACTS>,
): Omit<CareerReply, 'carreira'> {
  switch (order.act) {
    case 'estado':
      return {};
    case 'comprar':
      buyPart(backEnd, account.id, order.peca);
      return {};
    case 'equipar':
      equipPart(backEnd, account.id, order.slot, order.id);
      return {};
    case 'preparar':
      return prepareAttempt(backEnd, account, order.fase, order.car);
    case 'largar':
      startAttempt(backEnd, account.id, order.tentativa);
      return {};
    case 'terminar':
      return settleAttempt(backEnd, account.id, order.tentativa, order.r);
  }
}

export const careerRoutes = {
  'POST /api/carreira': route({
    access: 'signedOutToo',
    body: ACTS,
    once: (body) => (body.act === 'comprar' ? body.nonce : null),
    answersUser: true,
    /** After a sign-out only the runs that began before it are still heard of. */
    check({ backEnd, account, session: { endedAt }, body }) {
      if (endedAt === null) return;
      const isDriven = 'tentativa' in body && attemptOf(backEnd, account.id, body.tentativa).preparedAt <= endedAt;
      if (!isDriven) throw refuse(commonReason('http.signIn'), { status: 401 });
    },
    handle({ backEnd, account, body }): CareerReply {
      const outcome = carryOut(backEnd, account, body);
      return { ...outcome, carreira: careerState(backEnd, account.id) };
    },
  }),
};
