// The rewards of a season: the general rules with the season's own cars, collection and tags filled in.
import { LOOK_SETS } from '@/cars/cosmetics/lookSets';
import { itemId } from '@/cars/owned/ownedItems';
import {
  freeReward,
  MISSING_ROLE,
  premiumReward,
  type RewardRule,
  type SeasonRole,
  weekPack,
} from '@/progress/pass/passe2/passe2Rules';
import { PACK_SHOWCASE_CARS, PASSE2_SEASONS, type Passe2SeasonId } from '@/progress/pass/passe2/passe2Seasons';
import type { PassReward } from '@/progress/pass/passRecords';

export type Side = 'free' | 'prem';

const CAR_ROLES: readonly SeasonRole[] = ['car1', 'car2', 'car3', 'car4'];

/** Three seasons have none. */
export const collectionOf = (season: Passe2SeasonId) => LOOK_SETS.find(({ id }) => id === season);

/** Null for what the season does not have. */
function roleReward(season: Passe2SeasonId, role: SeasonRole): PassReward | null {
  const { cars, excl, tag, tagMax } = PASSE2_SEASONS[season];
  if (role === 'tag') return { tag };
  if (role === 'tagMax') return { tag: tagMax };
  if (role === 'excl') return excl ? { item: excl, excl: true } : null;
  if (CAR_ROLES.includes(role)) {
    const pack = cars[CAR_ROLES.indexOf(role)];
    return { item: itemId('car', PACK_SHOWCASE_CARS[pack]), pack };
  }
  const collection = collectionOf(season);
  const item = role === 'bonus' ? collection?.bonus : collection?.items.find((each) => each.startsWith(`${role}:`));
  return item ? { item, col: true } : null;
}

function fillIn(season: Passe2SeasonId, { role, multi, prem: _, ...reward }: RewardRule, side: Side): PassReward {
  if (multi) return { multi: multi.map((each) => fillIn(season, each, side)) };
  if (!role) return reward;
  return roleReward(season, role) ?? MISSING_ROLE[role === 'excl' ? 'excl' : side];
}

/** What comes in the place of an item that the player has already. Never gold, which a bought level does not give. */
export const insteadOfHeld = ({ excl }: PassReward): PassReward => MISSING_ROLE[excl ? 'excl' : 'prem'];

export const levelReward = (season: Passe2SeasonId, level: number, side: Side) =>
  fillIn(season, side === 'free' ? freeReward(level) : premiumReward(level), side);

export function packOfWeek(season: Passe2SeasonId, week: number): { reward: PassReward; prem: boolean } {
  const rule = weekPack(season, week);
  return { reward: fillIn(season, rule, 'prem'), prem: rule.prem === true };
}
