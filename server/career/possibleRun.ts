// Whether a career run can have gone as it is told. The bounds are wide: they catch made-up numbers, and never a good
// driver.
import { clamp } from '@/base/maths';
import { CARREIRA_PACE, cruiseAt } from '@/career/rules/careerTables';
import type { CarreiraFase, CarreiraResultado } from '@/career/rules/phaseRecord';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { perfMultipliers } from '@/cars/upgrades/driveMultipliers';
import { DRAFT_TUNING } from '@/track/tuning';
import type { BackEnd } from '../BackEnd';
import { racePerfOf } from '../garage/perfExtras';
import { SECOND_MS } from '../time/calendar';
import type { Attempt } from './attempts';
import { effectsOf, partsOf } from './careerParts';

const BOUNDS = {
  step: 1 / 20,
  /** Part of the quickest time that is still believed. */
  timeK: 0.97,
  /** Gears and inductions add to the acceleration at some speeds. */
  accelK: 1.4,
  /** A hypercar at full power. */
  hyper: { cruise: 1.08, boostExtra: 1.3, boostAccel: 1.25 },
  /** The game's clock and the server's drift apart. */
  clockMs: 2 * SECOND_MS,
  /** How much longer than the run its nitro may have burnt. */
  nitroSpareS: 1,
  /** In metres; distances come rounded. */
  lineM: 0.1,
  /** At most so many in a second, beside the first ones. */
  nearMisses: { first: 10, aSecond: 5 },
  escapes: { first: 1, aSecond: 0.25 },
} as const;

/** Nitro from start to end, and always in a slipstream. */
function quickestTime(backEnd: BackEnd, attempt: Attempt, metres: number): number {
  const { accountId, car, parts, preparedAt } = attempt;
  const tuned = perfMultipliers(racePerfOf(backEnd, accountId, car, preparedAt));
  const hyper = CAR_SPECS[car]?.perf === 'hyper' ? BOUNDS.hyper : { cruise: 1, boostExtra: 1, boostAccel: 1 };
  const fitted = effectsOf(partsOf(backEnd, accountId).filter(({ id }) => parts.includes(id)));
  const factor = (key: keyof typeof hyper) => tuned[key] * hyper[key] * (1 + (fitted[key] ?? 0));

  const [cruise, boostExtra, boostAccel] = [factor('cruise'), factor('boostExtra'), factor('boostAccel')];
  const extra = CARREIRA_PACE.boostExtra * boostExtra + DRAFT_TUNING.maxOver;
  const gain = CARREIRA_PACE.boostAccel * boostAccel * BOUNDS.accelK * BOUNDS.step;
  let [d, v, t]: number[] = [0, CARREIRA_PACE.rollingStart, 0];
  while (d < metres) {
    v = clamp(v + gain, 0, cruiseAt(d) * cruise + extra);
    d += v * BOUNDS.step;
    t += BOUNDS.step;
  }
  return t;
}

export function isPossible(backEnd: BackEnd, attempt: Attempt, fase: CarreiraFase, run: CarreiraResultado): boolean {
  const { fim, d, t, raspoes, nitro, fugas } = run;
  if (![d, t, raspoes, nitro, fugas].every((value) => Number.isFinite(value) && value >= 0)) return false;
  if (t * SECOND_MS > backEnd.clock.now() - attempt.preparedAt + BOUNDS.clockMs) return false;
  const { nearMisses, escapes } = BOUNDS;
  if (raspoes > nearMisses.first + nearMisses.aSecond * t || fugas > escapes.first + escapes.aSecond * t) return false;
  if (nitro > t + BOUNDS.nitroSpareS) return false;
  if (fim !== 'chegou') return true;
  return d >= fase.meta - BOUNDS.lineM && t >= quickestTime(backEnd, attempt, fase.meta) * BOUNDS.timeK;
}
