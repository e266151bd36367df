// How far an account is in the career: the estrelas of its fases, its wanted level, and the repeat gold of the day.
import { brasiliaDay } from '@/base/brasilia';
import { CARREIRA_FASES } from '@/career/phases/careerPhases';
import { CARREIRA_PROCURADO } from '@/career/rules/careerTables';
import type { FaseRecords } from '@/career/rules/phaseRules';
import type { BackEnd } from '../BackEnd';

export interface Career {
  /** The wanted level, and the runs towards the next one. */
  wanted: number;
  runs: number;
  repeatDay: string;
  /** Gold for wins that were repeated on that day. */
  repeatGold: number;
}

/** The fields have the names of the table's columns, which say `phase` and `stars`. */
export interface FaseProgress {
  /** The id of the fase. */
  phase: string;
  /** The most estrelas so far; 0 while it was never won. */
  stars: number;
  /** Since the last win. */
  losses: number;
  /** Wins with three estrelas. */
  triples: number;
}

export function careerOf({ store, clock }: BackEnd, accountId: number): Career {
  const today = brasiliaDay(clock.now());
  const career = store.get<Career>`SELECT * FROM careers WHERE account_id = ${accountId}`;
  const isToday = career?.repeatDay === today;
  return {
    wanted: career?.wanted ?? 0,
    runs: career?.runs ?? 0,
    repeatDay: today,
    repeatGold: isToday ? career.repeatGold : 0,
  };
}

export function saveCareer({ store }: BackEnd, accountId: number, career: Career): void {
  const { wanted, runs, repeatDay, repeatGold } = career;
  store.run`INSERT OR REPLACE INTO careers VALUES (${accountId}, ${wanted}, ${runs}, ${repeatDay}, ${repeatGold})`;
}

/** Every few runs the police looks harder for the player. */
export function countRun(backEnd: BackEnd, accountId: number): void {
  const career = careerOf(backEnd, accountId);
  if (career.wanted >= CARREIRA_PROCURADO.max) return;
  const runs = career.runs + 1;
  const rises = runs >= CARREIRA_PROCURADO.porNivel;
  saveCareer(backEnd, accountId, { ...career, wanted: career.wanted + Number(rises), runs: rises ? 0 : runs });
}

export function faseProgressOf({ store }: BackEnd, accountId: number, phase: string): FaseProgress {
  const progress = store.get<FaseProgress>`
    SELECT phase, stars, losses, triples FROM career_phases WHERE account_id = ${accountId} AND phase = ${phase}`;
  return progress ?? { phase, stars: 0, losses: 0, triples: 0 };
}

export function saveFaseProgress({ store }: BackEnd, accountId: number, progress: FaseProgress): void {
  const { phase, stars, losses, triples } = progress;
  store.run`INSERT OR REPLACE INTO career_phases VALUES (${accountId}, ${phase}, ${stars}, ${losses}, ${triples})`;
}

/** Of the fases that were won. */
export function estrelasOf({ store }: BackEnd, accountId: number): FaseRecords {
  const rows = store.all<{ phase: string; stars: number }>`
    SELECT phase, stars FROM career_phases WHERE account_id = ${accountId} AND stars > 0`;
  return Object.fromEntries(rows.map(({ phase, stars }) => [phase, { e: stars }]));
}

/** The first fase that was not won; after the whole career, its last one. */
export function currentFase(records: FaseRecords): string {
  return (CARREIRA_FASES.find(({ id }) => !(id in records)) ?? CARREIRA_FASES[CARREIRA_FASES.length - 1]).id;
}

/** All fases before this one are won, and nothing from it on. */
export function standAtFase(backEnd: BackEnd, accountId: number, index: number): void {
  const estrelas = estrelasOf(backEnd, accountId);
  backEnd.store.run`DELETE FROM career_phases WHERE account_id = ${accountId}`;
  for (const { id } of CARREIRA_FASES.slice(0, index)) {
    saveFaseProgress(backEnd, accountId, { phase: id, stars: estrelas[id]?.e ?? 1, losses: 0, triples: 0 });
  }
}
