// The result of an attempt: judged once, by the rules that the game shows, and paid once.
import type { CarreiraApuracao, GoldReason } from '@/career/careerRecords';
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { CARREIRA_PECAS, CARREIRA_PREMIOS } from '@/career/rules/careerTables';
import type { CarreiraFase, CarreiraResultado, CarreiraVeredito, PartType } from '@/career/rules/phaseRecord';
import { FUGA_ID, faseIndex, judgeRun, premiosOf } from '@/career/rules/phaseRules';
import type { BackEnd } from '../BackEnd';
import { earn } from '../wallet/ledger';
import { type Attempt, attemptedFase, attemptOf, closeAttempt, startAttempt } from './attempts';
import { addPart, partsOf, tellWear } from './careerParts';
import { careerOf, currentFase, estrelasOf, faseProgressOf, saveCareer, saveFaseProgress } from './careerProgress';
import { isPossible } from './possibleRun';

/** Whoever asks again, because the answer was lost, gets the first one. */
export function settleAttempt(
  backEnd: BackEnd,
  accountId: number,
  id: string,
  run: CarreiraResultado,
): CarreiraApuracao {
  // Whoever has driven has started, though the word of it may have been lost, or still be on its way.
  if (run.t > 0) startAttempt(backEnd, accountId, id);
  const attempt = attemptOf(backEnd, accountId, id);
  if (attempt.verdict) return attempt.verdict as CarreiraApuracao;
  const verdict = judgeAttempt(backEnd, attempt, run);
  closeAttempt(backEnd, id, verdict);
  return verdict;
}

function judgeAttempt(backEnd: BackEnd, attempt: Attempt, run: CarreiraResultado): CarreiraApuracao {
  const fase = attemptedFase(attempt);
  const uncounted = { venceu: false, estrelas: 0, pos: fase.rivais.length + 1, partes: [], proxima: '' };
  if (attempt.startedAt === null) return { ...uncounted, semLargada: true, gastas: [] };
  const gastas = partsOf(backEnd, attempt.accountId)
    .filter(({ id }) => attempt.parts.includes(id))
    .map(tellWear);
  if (!isPossible(backEnd, attempt, fase, run)) return { ...uncounted, recusada: true, gastas };

  const verdict = judgeRun(fase, run);
  const settled =
    fase.id === FUGA_ID ? settleEscape(backEnd, attempt, verdict) : settleFase(backEnd, attempt, fase, verdict);
  return { ...verdict, partes: [], ...settled, gastas };
}

function settleEscape(backEnd: BackEnd, { accountId }: Attempt, { venceu }: CarreiraVeredito) {
  if (!venceu) return { proxima: '' };
  const career = careerOf(backEnd, accountId);
  const wanted = Math.max(0, career.wanted - 1);
  saveCareer(backEnd, accountId, { ...career, wanted });
  return { fugiu: true, procurado: wanted, proxima: currentFase(estrelasOf(backEnd, accountId)) };
}

function settleFase(
  backEnd: BackEnd,
  { accountId }: Attempt,
  fase: CarreiraFase,
  { venceu, estrelas }: CarreiraVeredito,
) {
  const before = faseProgressOf(backEnd, accountId, fase.id);
  saveFaseProgress(backEnd, accountId, {
    phase: fase.id,
    stars: Math.max(before.stars, estrelas),
    losses: venceu ? 0 : before.losses + 1,
    triples: before.triples + Number(estrelas === 3),
  });
  if (!venceu) return { proxima: '' };

  const partes = goldOf(backEnd, accountId, fase, before.stars, estrelas);
  for (const [why, gold] of partes) earn(backEnd, accountId, 'gold', gold, `career:${fase.id}:${why}`);
  const { peca } = fase.premio;
  return {
    partes,
    ...(peca && before.stars === 0 && { peca: givePart(backEnd, accountId, peca) }),
    proxima: CARREIRA_FASES[faseIndex(fase)]?.id ?? '',
  };
}

function givePart(backEnd: BackEnd, accountId: number, type: PartType) {
  addPart(backEnd, accountId, type);
  return { t: type, nome: CARREIRA_PECAS[type].nome };
}

/** Each estrela is paid once, and a repeated win a little, until the day's limit. */
function goldOf(backEnd: BackEnd, accountId: number, fase: CarreiraFase, had: number, has: number) {
  const { vitoria, estrela2, estrela3, capitulo, repete } = premiosOf(fase);
  const partes: [GoldReason, number][] = [];
  if (had === 0) partes.push(['vitoria', vitoria]);
  else partes.push(['repete', takeRepeatGold(backEnd, accountId, repete)]);
  if (had < 2 && has >= 2) partes.push(['estrela2', estrela2]);
  if (had < 3 && has >= 3) partes.push(['estrela3', estrela3]);
  if (had === 0) partes.push(['capitulo', capitulo]);
  return partes.filter(([, gold]) => gold > 0);
}

function takeRepeatGold(backEnd: BackEnd, accountId: number, wanted: number): number {
  const career = careerOf(backEnd, accountId);
  const gold = Math.min(wanted, CARREIRA_PREMIOS.repeteDia - career.repeatGold);
  saveCareer(backEnd, accountId, { ...career, repeatGold: career.repeatGold + gold });
  return gold;
}
