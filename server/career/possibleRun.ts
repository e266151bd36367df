// Whether a career run can have gone as it is told. The bounds are wide: they catch made-up numbers, and never a good
// driver.
import type { CarreiraFase, CarreiraResultado } from '@/career/rules/phaseRecord';
import type { BackEnd } from '../BackEnd';
import { type Power, powerOf, quickestTime } from '../runs/fastestCar';
import { SECOND_MS } from '../time/calendar';
import type { Attempt } from './attempts';
import { effectsOf, partsOf } from './careerParts';

const BOUNDS = {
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

/** The car as it was prepared, with its parts. */
function powerIn(backEnd: BackEnd, { accountId, car, parts, preparedAt }: Attempt): Power {
  const power = powerOf(backEnd, accountId, car, { startedAt: preparedAt, alone: true });
  const fitted = effectsOf(partsOf(backEnd, accountId).filter(({ id }) => parts.includes(id)));
  const factor = (key: keyof Power) => power[key] * (1 + (fitted[key] ?? 0));
  return { cruise: factor('cruise'), boostExtra: factor('boostExtra'), boostAccel: factor('boostAccel') };
}

export function isPossible(backEnd: BackEnd, attempt: Attempt, fase: CarreiraFase, run: CarreiraResultado): boolean {
  const { fim, d, t, raspoes, nitro, fugas } = run;
  if (![d, t, raspoes, nitro, fugas].every((value) => Number.isFinite(value) && value >= 0)) return false;
  if (t * SECOND_MS > backEnd.clock.now() - attempt.preparedAt + BOUNDS.clockMs) return false;
  const { nearMisses, escapes } = BOUNDS;
  if (raspoes > nearMisses.first + nearMisses.aSecond * t || fugas > escapes.first + escapes.aSecond * t) return false;
  if (nitro > t + BOUNDS.nitroSpareS) return false;
  if (fim !== 'chegou') return true;
  return d >= fase.meta - BOUNDS.lineM && t >= quickestTime(powerIn(backEnd, attempt), fase.meta);
}
