/*
 * Checks on a small ladder of four tiers that points land on the right step with the right bounds,
 * and that each step is named with the one after it.
 */
import { expect, test } from 'vitest';
import { nextStepLabel, tierAt } from './tierSteps';

const TIERS = [
  { id: 'asfalto', min: 900, divs: 3 },
  { id: 'ignicao', min: 1200, divs: 0 },
  { id: 'graomestre', min: 1900, divs: 0 },
  { id: 'challenger', min: 2000, divs: 0 },
] as const;

// Asfalto is (1200 - 900) / 3 = 100 points a division. 850 lies below the ladder and is held on
// its lowest step; 2500 stays in Grão-Mestre, since Challenger is no step.
test.each([
  [850, 'asfalto', 3, 900, 1000],
  [1000, 'asfalto', 2, 1000, 1100],
  [1199, 'asfalto', 1, 1100, 1200],
  [1200, 'ignicao', 0, 1200, 1900],
  [2500, 'graomestre', 0, 1900, 2000],
])('%d PR stand on their step', (pr, tier, div, min, next) => {
  expect(tierAt([...TIERS], pr)).toEqual({ tier, div, min, next });
});

test.each([
  ['nitro', 3, 'Nitro II'],
  ['nitro', 1, 'Fantasma III'],
  ['lenda', 1, 'Mestre'],
  ['challenger', 0, ''],
] as const)('after %s %d comes %s', (tier, div, next) => {
  expect(nextStepLabel(tier, div)).toBe(next);
});
