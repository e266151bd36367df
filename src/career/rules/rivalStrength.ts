/**
 * How strong each rival of a fase is, and when it reaches the line. The strength is sought once per fase and player,
 * so that a rival alone on the road would finish in its target time; the judge of a run asks for the same numbers.
 */
import { roundTo } from '@/base/maths';
import { CARREIRA_PACE, cruiseAt } from './careerTables';
import type { CarreiraFase } from './phaseRecord';
import { paceInit, paceMove, paceStep } from './rivalPace';

const SIMULATION = {
  step: 1 / 20,
  longestS: 900,
  /** The strengths between which the search runs, and how often it halves them. */
  strongest: 6,
  halvings: 30,
} as const;

/** The pace that no car of the game can beat: nitro all the way. */
const FASTEST = { cruise: 1.04, boost: 1.05, accel: 1.1, longestS: 600 } as const;

/** An observed time below this part of the fastest one was never driven. */
const DRIVEN_FROM = 0.98;

const MEMO_LIMIT = 400;

export interface RivalStrength {
  /** Its finish time in seconds. */
  readonly fim: number;
  readonly forca: number;
}

const memo = new Map<string, RivalStrength>();

/** The time of a rival that has the road to itself. */
export function simFinish(fase: CarreiraFase, index: number, forca: number): number {
  const state = paceInit(fase, index, forca);
  while (state.d < fase.meta && state.t < SIMULATION.longestS) {
    const { alvo, acel } = paceStep(state, SIMULATION.step, null, false);
    paceMove(state, SIMULATION.step, alvo, acel);
  }
  return state.t;
}

/** The time for a distance from the start line, without nitro. */
export function cruiseTime(distanceM: number): number {
  const { rollingStart, accel } = CARREIRA_PACE;
  let [d, v, t]: number[] = [0, rollingStart, 0];
  while (d < distanceM && t < SIMULATION.longestS) {
    v = Math.min(cruiseAt(d), v + accel * SIMULATION.step);
    d += v * SIMULATION.step;
    t += SIMULATION.step;
  }
  return t;
}

/** The time for a distance in which nobody can be faster. */
export function fastestTime(distanceM: number, cruiseFactor: number = FASTEST.cruise): number {
  const { rollingStart, boostExtra, boostAccel } = CARREIRA_PACE;
  let [d, v, t]: number[] = [0, rollingStart, 0];
  while (d < distanceM && t < FASTEST.longestS) {
    const target = cruiseAt(d) * cruiseFactor + boostExtra * FASTEST.boost;
    v = Math.min(target, v + boostAccel * FASTEST.accel * SIMULATION.step);
    d += v * SIMULATION.step;
    t += SIMULATION.step;
  }
  return t;
}

function strengthFor(fase: CarreiraFase, index: number): number {
  const { alvo } = fase.rivais[index];
  if (alvo === undefined) return 1;
  const targetS = alvo * (fase.adapt || 1) * cruiseTime(fase.meta);
  let [weakest, strongest]: number[] = [0, SIMULATION.strongest];
  for (let i = 0; i < SIMULATION.halvings; i++) {
    const middle = (weakest + strongest) / 2;
    if (simFinish(fase, index, middle) > targetS) weakest = middle;
    else strongest = middle;
  }
  return roundTo((weakest + strongest) / 2, 4);
}

/** A better car of the player's leaves a rival's strength alone; it makes the rival's own car a little better. */
export function rivalForca(fase: CarreiraFase, index: number): RivalStrength {
  const { alvo = '', perfil } = fase.rivais[index];
  const base = [fase.id, fase.seed, fase.meta, index, alvo, perfil, `a${fase.adapt || 1}`].join('|');
  const key = fase.carro ? `${base}|c${fase.carro}` : base;
  const known = memo.get(key);
  if (known) return known;

  const forca = fase.carro ? rivalForca({ ...fase, carro: 0 }, index).forca : strengthFor(fase, index);
  const strength = Object.freeze({ fim: roundTo(simFinish(fase, index, forca), 2), forca });
  if (memo.size > MEMO_LIMIT) memo.clear();
  memo.set(key, strength);
  return strength;
}

export function rivalTimes(fase: CarreiraFase): number[] {
  return fase.rivais.map((_, index) => rivalForca(fase, index).fim);
}

/**
 * The rivals' times that count: as observed in the race, or else as simulated. Traffic may hold up a rival for any time,
 * and whoever was at the line before it has won.
 */
export function judgedRivalTimes(fase: CarreiraFase, observed?: readonly number[]): number[] {
  const floorS = fastestTime(fase.meta) * DRIVEN_FROM;
  return rivalTimes(fase).map((simulated, index) => {
    const seen = Number(observed?.[index] ?? Number.NaN);
    return Number.isFinite(seen) && seen >= floorS ? seen : simulated;
  });
}
