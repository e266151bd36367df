// The second pass as its screen shows it.
import { PASSE2_SEASON_TAGS } from '@/account/tags/fixedTags';
import { PASSE2_CONFIG } from '@/progress/pass/passe2/passe2Config';
import type { Passe2Cell, Passe2State, Passe2Tag } from '@/progress/pass/passe2/passe2Records';
import { PASSE2_MILESTONES } from '@/progress/pass/passe2/passe2Rules';
import { PASSE2_SEASONS } from '@/progress/pass/passe2/passe2Seasons';
import type { PassReward } from '@/progress/pass/passRecords';
import type { BackEnd } from '../../BackEnd';
import { perfExtrasOf, runningKits } from '../../garage/perfExtras';
import { nameOfItem } from '../../shop/itemNames';
import { switchOn } from '../../status/switches';
import { DAY_MS } from '../../time/calendar';
import { classicPassOf, classicPassOwes } from '../pass/classicPass';
import { standing } from '../pass/passes';
import { FIRST_SEASON } from './seasonCalendar';
import { missionsState, missionsWaiting } from './seasonMissions';
import {
  cellOf,
  hasPremium,
  LEVELS,
  levelsWith,
  runningSeason,
  type SeasonPass,
  saveSeasonPass,
  seasonPassOf,
  tierOf,
} from './seasonPass';
import { collectionOf } from './seasonRewards';

const { tiers, xpPerTier, premiumGems, plusGems, upGems, skipGems, plusLevels, xpBoost } = PASSE2_CONFIG;
export const PRICES = { premium: premiumGems, plus: plusGems, up: upGems, skip: skipGems } as const;

const tagOf = (id: string): Passe2Tag => ({ id, ...PASSE2_SEASON_TAGS[id] });

function itemsIn({ item, multi = [] }: PassReward): string[] {
  return [...(item ? [item] : []), ...multi.flatMap(itemsIn)];
}

function namesIn(rewards: readonly PassReward[]): Record<string, string> {
  return Object.fromEntries(rewards.flatMap(itemsIn).map((item) => [item, nameOfItem(item)]));
}

const rewardsOf = (cells: readonly Passe2Cell[]) => cells.flatMap(({ free, prem }) => [free, prem]);

/** How many rewards an account can collect in the running season. */
export function rewardsWaiting(backEnd: BackEnd, accountId: number | null): number {
  const season = runningSeason(backEnd);
  if (!season || accountId === null) return 0;
  const pass = seasonPassOf(backEnd, accountId, season);
  const states = LEVELS.map((level) => cellOf(pass, level)).flatMap(({ fs, ps }) => [fs, ps]);
  return states.filter((state) => state === 'ready').length + missionsWaiting(backEnd, pass);
}

/** A guest sees the season without any progress. */
export function passe2State(backEnd: BackEnd, accountId: number | null): Passe2State {
  const season = runningSeason(backEnd);
  if (season) return runningState(backEnd, accountId, seasonPassOf(backEnd, accountId, season));
  const next = { name: PASSE2_SEASONS[FIRST_SEASON.id].name, start: FIRST_SEASON.start };
  return { on: switchOn(backEnd, 'passe2'), active: false, next };
}

function runningState(backEnd: BackEnd, accountId: number | null, pass: SeasonPass): Passe2State {
  // What the club opens stays open after it, so the level is noted also when nothing is earned.
  if (pass.member && tierOf(pass) > pass.clubTier) saveSeasonPass(backEnd, pass);
  const { season } = pass;
  const { name, colors, tag, tagMax } = PASSE2_SEASONS[season.id];
  const { xp, tier } = standing(pass, tiers);
  const cells = LEVELS.map((level) => cellOf(pass, level));
  const missions = missionsState(backEnd, pass);
  const extras = perfExtrasOf(backEnd, pass.accountId);
  const { plus, skip } = levelsWith(pass);
  return {
    on: true,
    active: true,
    season: season.key,
    name,
    stage: season.id,
    colors,
    daysLeft: Math.ceil((season.end - backEnd.clock.now()) / DAY_MS),
    tier,
    xp,
    xpPerTier,
    tiers,
    premium: hasPremium(pass),
    plus: pass.plus,
    premiumOwn: pass.premium,
    club: { active: pass.member, tier: pass.clubTier },
    inherited: pass.inherited,
    ...(pass.converted > 0 && { converted: { xp: pass.converted } }),
    old: classicPassOwes(classicPassOf(backEnd, accountId)),
    prices: { ...PRICES, skipLevels: skip, plusLevels: plus },
    privileges: [
      { id: 'xp', on: true, ...xpBoost },
      { id: 'tag', on: true },
      { id: 'gold', on: true },
      { id: 'levels', on: pass.plus || plus > 0, plus: pass.plus ? plusLevels : plus },
      { id: 'excl', on: collectionOf(season.id) !== undefined },
      { id: 'parts', on: true },
    ],
    tag: tagOf(tag),
    tagMax: tagOf(tagMax),
    milestones: [...PASSE2_MILESTONES],
    cells,
    names: namesIn([...rewardsOf(cells), ...missions.weeks.map(({ pack }) => pack)]),
    vales: extras.vouchers,
    kits: extras.kits,
    perf: switchOn(backEnd, 'perf'),
    perfT: runningKits(backEnd, pass.accountId),
    missions,
  };
}
