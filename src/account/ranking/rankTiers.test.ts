/*
 * Ties the names of the ranked duel's rewards to the tier names.
 */
import { expect, test } from 'vitest';
import { EVENT_NEONS, EVENT_PAINTS } from '@/cars/cosmetics/eventLooks';
import { RANK_TIER_NAMES } from './rankTiers';

test('every paint and neon of the ranked duel is named after a tier that exists', () => {
  const rewards = [...EVENT_PAINTS, ...EVENT_NEONS].filter(({ evId }) => evId === 'ranqueada-s1');
  // Without the count, a changed `evId` would leave nothing to check and still pass.
  expect(rewards).toHaveLength(6);
  for (const { name } of rewards) expect(Object.values(RANK_TIER_NAMES)).toContain(name.replace(' S1', ''));
});
