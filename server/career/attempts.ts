// One attempt at a fase, from the sheet to the start line. It fixes with what car, parts, rivals and police the run is
// driven, so the judge measures it by the same.
import type { PreparedAttempt } from '@/career/careerRecords';
import type { CarreiraFase } from '@/career/rules/phaseRecord';
import { FUGA_ID, faseById, faseLiberada, withAdapt, withCarro } from '@/career/rules/phaseRules';
import { perfLevelSum } from '@/cars/upgrades/carPerf';
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { carPerfOf } from '../garage/carPerf';
import { allowedLook } from '../garage/lookRights';
import { defineReasons, refuse } from '../http/reasons';
import { switchOn } from '../status/switches';
import { DAY_MS } from '../time/calendar';
import { effectsOf, partsOf, tellWear, wearParts } from './careerParts';
import { careerOf, countRun, estrelasOf, faseProgressOf } from './careerProgress';
import { adaptOf, policeOf } from './careerTuning';

export interface Attempt {
  id: string;
  accountId: number;
  /** The id of the fase. */
  phase: string;
  /** The wanted level, on which the escape race depends. */
  wanted: number;
  car: string;
  carLevel: number;
  adapt: number;
  /** The parts in the car, by id. */
  parts: number[];
  preparedAt: number;
  startedAt: number | null;
  /** What was answered to its result. */
  verdict: object | null;
}

const ID_DIGITS = 32;
/**
 * A result may come hours after its run; a phone that sleeps in a paused race brings it later still. Of an account's
 * attempts only the newest stay: looking at a fase prepares one, and starting it costs nothing either.
 */
const KEPT = { ms: 7 * DAY_MS, prepared: 20, started: 200 } as const;

const reason = defineReasons({
  'career.unknown': 'Essa fase não existe.',
  'career.locked': 'Vença a fase anterior primeiro.',
  'career.notWanted': 'A polícia não está atrás de você.',
  'career.notYourCar': 'Esse carro não é seu.',
  'career.carLevel': 'Esta fase pede um carro de nível {n}.',
  'career.noAttempt': 'Essa corrida não existe mais.',
});

function openFase(backEnd: BackEnd, accountId: number, id: string, wanted: number): CarreiraFase {
  const fase = faseById(id, wanted);
  if (!fase) throw refuse(reason('career.unknown'), { status: 404 });
  if (fase.id === FUGA_ID && wanted === 0) throw refuse(reason('career.notWanted'), { status: 409 });
  if (!faseLiberada(fase, estrelasOf(backEnd, accountId))) throw refuse(reason('career.locked'), { status: 403 });
  return fase;
}

/** The level that a fase asks counts only while cars can be tuned. */
function checkedCarLevel(backEnd: BackEnd, account: Account, model: string, { req }: CarreiraFase): number {
  if (allowedLook(backEnd, account, { model }).model !== model)
    throw refuse(reason('career.notYourCar'), { status: 403 });
  if (!switchOn(backEnd, 'perf')) return 0;
  const level = perfLevelSum(carPerfOf(backEnd, account.id, model));
  const asked = req.nivelCarro ?? 0;
  if (level < asked) throw refuse(reason('career.carLevel', { n: asked }), { status: 409 });
  return level;
}

export function prepareAttempt(backEnd: BackEnd, account: Account, faseId: string, car: string): PreparedAttempt {
  const { wanted } = careerOf(backEnd, account.id);
  const fase = openFase(backEnd, account.id, faseId, wanted);
  const carLevel = checkedCarLevel(backEnd, account, car, fase);
  const adapt = adaptOf(fase, faseProgressOf(backEnd, account.id, fase.id));
  const parts = fase.pecas ? partsOf(backEnd, account.id).filter(({ equipped }) => equipped) : [];
  const id = backEnd.random.hex(ID_DIGITS);
  backEnd.store.insert('career_attempts', {
    id,
    accountId: account.id,
    phase: fase.id,
    wanted,
    car,
    carLevel,
    adapt,
    parts: parts.map((part) => part.id),
    preparedAt: backEnd.clock.now(),
  });
  backEnd.store.keepNewest(KEPT.prepared)`
    DELETE FROM career_attempts WHERE account_id = ${account.id} AND started_at IS NULL`;
  return {
    tentativa: id,
    nivel: carLevel,
    adapt,
    fx: effectsOf(parts),
    policia: policeOf(fase, wanted),
    procurado: fase.id === FUGA_ID ? wanted : 0,
    pecas: parts.map(tellWear),
  };
}

/** Throws the refusal for an attempt that is unknown or another account's. */
export function attemptOf({ store }: BackEnd, accountId: number, id: string): Attempt {
  const attempt = store.get<Attempt>`SELECT * FROM career_attempts WHERE id = ${id} AND account_id = ${accountId}`;
  if (!attempt) throw refuse(reason('career.noAttempt'), { status: 404 });
  return attempt;
}

/** The fase as this attempt drives it. */
export function attemptedFase({ phase, wanted, carLevel, adapt }: Attempt): CarreiraFase {
  const fase = faseById(phase, wanted);
  if (!fase) throw new Error(`There is no fase "${phase}".`);
  return withAdapt(withCarro(fase, carLevel), adapt);
}

/** The green light. From here on the run counts, however it ends; a repeated notice changes nothing. */
export function startAttempt(backEnd: BackEnd, accountId: number, id: string): void {
  const attempt = attemptOf(backEnd, accountId, id);
  if (attempt.startedAt !== null || attempt.verdict) return;
  backEnd.store.run`UPDATE career_attempts SET started_at = ${backEnd.clock.now()} WHERE id = ${id}`;
  backEnd.store.keepNewest(KEPT.started)`
    DELETE FROM career_attempts WHERE account_id = ${accountId} AND started_at NOT NULL`;
  wearParts(backEnd, accountId, attempt.parts);
  if (attempt.phase !== FUGA_ID) countRun(backEnd, accountId);
}

export function closeAttempt({ store }: BackEnd, id: string, verdict: object): void {
  store.run`UPDATE career_attempts SET verdict = ${verdict} WHERE id = ${id}`;
}

/** The latest one, while its result is awaited. */
export function awaitedAttempt({ store }: BackEnd, accountId: number): string | null {
  const latest = store.get<{ id: string; verdict: object | null }>`
    SELECT id, verdict FROM career_attempts WHERE account_id = ${accountId}
    ORDER BY rowid DESC LIMIT 1`;
  return latest && !latest.verdict ? latest.id : null;
}

export function forgetOldAttempts({ store, clock }: BackEnd): boolean {
  return store.deleteSome`DELETE FROM career_attempts WHERE prepared_at < ${clock.now() - KEPT.ms}`;
}
