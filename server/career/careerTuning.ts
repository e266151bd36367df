// What the server alone decides of a career run: how hard the rivals are for this player, and what police comes.
import { clamp, roundTo } from '@/base/maths';
import type { PreparedAttempt } from '@/career/careerRecords';
import { CARREIRA_PROCURADO } from '@/career/rules/careerTables';
import type { CarreiraFase } from '@/career/rules/phaseRecord';
import { hasPolice } from '@/career/rules/phaseRules';
import type { FaseProgress } from './careerProgress';

const CAREER_TUNING = {
  /** The rivals' times, as a factor. Above 1 they are slower. A fase of the first chapter begins easily until it is won. */
  adapt: { usual: 1, firstChapter: 1.2, loss: 0.1, triple: -0.05, least: 0.85, most: 1.5 },
  /**
   * Heavy police comes this much sooner. Where the player has to shake it off more than once it is there at once: each
   * second without it takes a fast car 90 m nearer to the end of the road.
   */
  muitaSpawn: { inRaces: 0.5, inEscapes: 0.05 },
} as const;

export function adaptOf({ cap }: CarreiraFase, { stars, losses, triples }: Omit<FaseProgress, 'phase'>): number {
  const { usual, firstChapter, loss, triple, least, most } = CAREER_TUNING.adapt;
  const start = cap === 1 && stars === 0 ? firstChapter : usual;
  return roundTo(clamp(start + losses * loss + triples * triple, least, most), 3);
}

export function policeOf(fase: CarreiraFase, procurado: number): PreparedAttempt['policia'] {
  if (!hasPolice(fase, procurado)) return { modo: 'sem', spawnMul: 1, heli: false };
  const { policia, tipo } = fase;
  const { spawnMul, heliDe } = CARREIRA_PROCURADO;
  const { inRaces, inEscapes } = CAREER_TUNING.muitaSpawn;
  const heavy = policia.modo !== 'muita' ? 1 : tipo === 'fuga' ? inEscapes : inRaces;
  return {
    modo: policia.modo === 'sem' ? 'normal' : policia.modo,
    spawnMul: spawnMul[procurado] * heavy,
    heli: policia.heli === true || procurado >= heliDe,
  };
}
