/** The rules of the second pass: what every level gives, its missions and packs. The server plays by them. */
import type { MissionStat } from './passe2Records';
import type { Passe2SeasonId } from './passe2Seasons';

/** What a level gives in each season from the season's own things. */
export type SeasonRole =
  | 'wcol'
  | 'fx'
  | 'trail'
  | 'tag'
  | 'car1'
  | 'car2'
  | 'car3'
  | 'car4'
  | 'paint'
  | 'neon'
  | 'laser'
  | 'nitro'
  | 'fogo'
  | 'tow'
  | 'gct'
  | 'excl'
  | 'bonus'
  | 'tagMax';

/** A reward before a season's things have been filled in. */
export interface RewardRule {
  /**
   * The fields can stand together: a pack may give `vale` and `kit` at once. `multi` instead nests
   * whole rules, for a level that gives several things.
   */
  gold?: number;
  gems?: number;
  tickets?: number;
  vale?: number;
  kit?: readonly [stage: number, days: number];
  /**
   * A placeholder for something that differs by season. Where the season lacks it, `MISSING_ROLE`
   * holds the substitute.
   */
  role?: SeasonRole;
  multi?: readonly RewardRule[];
  item?: string;
  pack?: string;
  /** Only with Premium. */
  prem?: boolean;
}

/**
 * Sparse: most levels have no entry, although the type promises one for every number. Lookups
 * therefore need a fallback.
 */
type Track = Readonly<Record<number, RewardRule>>;

/**
 * Holds every fifth level from 10 on, and level 3. Level 5 is left out on purpose of the fallback
 * in `freeReward`, which gives it the larger sum of gold.
 */
const FREE_SPECIALS: Track = {
  3: { kit: [2, 1] },
  10: { gems: 10 },
  15: { kit: [3, 1] },
  20: { gems: 10 },
  25: { role: 'wcol' },
  30: { gems: 10 },
  35: { kit: [3, 2] },
  40: { gems: 15 },
  45: { vale: 1 },
  50: { role: 'fx' },
  55: { gems: 15 },
  60: { kit: [4, 2] },
  65: { gems: 15 },
  70: { vale: 1 },
  75: { gems: 20 },
  80: { kit: [4, 3] },
  85: { gems: 20 },
  90: { vale: 1 },
  95: { gems: 20 },
  100: { role: 'trail' },
};

/**
 * Covers every fifth level and some between them. The roles 'car1' to 'car4' follow the order of
 * `cars` in the season, so moving them changes which pack comes first. Level 100 gives three roles
 * at once.
 */
const PREMIUM_SPECIALS: Track = {
  1: { role: 'tag' },
  5: { vale: 1 },
  8: { role: 'car1' },
  10: { role: 'paint' },
  12: { kit: [3, 3] },
  15: { role: 'neon' },
  18: { gems: 20 },
  20: { vale: 1 },
  22: { kit: [4, 3] },
  25: { role: 'car2' },
  28: { gems: 20 },
  30: { role: 'nitro' },
  33: { vale: 1 },
  35: { role: 'tow' },
  38: { kit: [4, 5] },
  40: { gems: 25 },
  45: { role: 'laser' },
  48: { vale: 1 },
  50: { role: 'car3' },
  53: { gems: 25 },
  55: { role: 'fogo' },
  58: { kit: [5, 5] },
  60: { vale: 2 },
  65: { role: 'gct' },
  68: { gems: 30 },
  70: { vale: 2 },
  75: { role: 'car4' },
  78: { kit: [5, 7] },
  80: { gems: 30 },
  85: { vale: 2 },
  88: { gems: 40 },
  90: { kit: [5, 7] },
  95: { gems: 50 },
  100: { multi: [{ role: 'excl' }, { role: 'bonus' }, { role: 'tagMax' }] },
};

export function freeReward(level: number): RewardRule {
  // Level 7 gives 75 gold and level 5 gives 200. Within the 100 levels, 5 is the only one to get
  // the 200, since the other multiples of five are special.
  return FREE_SPECIALS[level] ?? { gold: level % 5 === 0 ? 200 : 75 };
}

export function premiumReward(level: number): RewardRule {
  // Level 2, for instance, has no entry and gives 100 gold.
  return PREMIUM_SPECIALS[level] ?? { gold: 100 };
}

/** In place of a season's thing that it does not have. */
export const MISSING_ROLE = { free: { gold: 200 }, prem: { gems: 20 }, excl: { gems: 60 } } as const;

/**
 * Free and premium specials both exist at each of these levels, so a change here should be checked
 * against the two tracks.
 */
export const PASSE2_MILESTONES = [10, 25, 50, 75, 100] as const;

/**
 * `dailyN` is smaller than the list of twelve daily missions, and `weekNeed` is one less than the
 * six missions in every weekly list.
 */
export const PASSE2_MISSION_RULES = { dailyN: 4, swapsDay: 2, swapsWeek: 2, weekDays: 7, weekNeed: 5 } as const;

/** The most that counts of each in a day; metres and seconds where it is no count. */
export const PASSE2_STAT_CAPS: Readonly<Record<MissionStat, number>> = {
  login: 1,
  races: 60,
  dist: 120_000,
  classic: 120_000,
  near: 3000,
  esc: 80,
  boost: 2400,
  free: 60,
  online: 40,
  chase: 40,
  secs: 14_400,
  ranked: 30,
  duo: 40,
};

/**
 * Only the fixed part of a mission. The player's value, the done and claimed marks and the slot
 * are in `Passe2Mission`.
 */
export interface MissionRule {
  id: string;
  stat: MissionStat;
  goal: number;
  xp: number;
  gold?: number;
  tickets?: number;
  kit?: readonly [stage: number, days: number];
}

type Extra = Pick<MissionRule, 'gold' | 'tickets' | 'kit'>;

/**
 * `extra` is spread last, so a mission without one has no `gold`, `tickets` or `kit` key at all.
 */
const mission = (id: string, stat: MissionStat, goal: number, xp: number, extra: Extra = {}): MissionRule => ({
  id,
  stat,
  goal,
  xp,
  ...extra,
});

/**
 * Goals are in metres, seconds or plain counts, while the number in an id may use another unit:
 * 'd_dist5' asks for 5000 m and 'd_secs15' for 900 s. Each goal must stay within its cap in
 * `PASSE2_STAT_CAPS`, or a single day could not fulfil it; 'd_login' sits exactly on its cap of 1.
 */
export const PASSE2_DAILY_MISSIONS: readonly MissionRule[] = [
  mission('d_login', 'login', 1, 100, { gold: 50 }),
  mission('d_dist5', 'dist', 5000, 150),
  mission('d_near60', 'near', 60, 150),
  mission('d_esc3', 'esc', 3, 150),
  mission('d_free3', 'free', 3, 150),
  mission('d_boost60', 'boost', 60, 100, { gold: 50 }),
  mission('d_secs15', 'secs', 900, 150),
  mission('d_online2', 'online', 2, 150),
  mission('d_races5', 'races', 5, 100, { gold: 50 }),
  mission('d_classic3', 'classic', 3000, 150),
  mission('d_chase2', 'chase', 2, 150),
  mission('d_ranked1', 'ranked', 1, 150),
];

export const PASSE2_DAILY_BONUS = { xp: 150, tickets: 1 } as const;

/**
 * The row has no id, because one is built from the week and the stat: 'near' in the first week
 * becomes 'w1_near'.
 */
type WeekRow = readonly [stat: MissionStat, goal: number, xp: number, extra?: Extra];

/**
 * A stat may stand only once in a week, or two missions would share an id. Inserting a week shifts
 * the ids of all that follow. The first week adds up to 2500 XP, which at 400 per level is six and
 * a quarter levels before any boost.
 */
const WEEKS: readonly (readonly WeekRow[])[] = [
  [
    ['classic', 25_000, 400],
    ['near', 300, 400],
    ['esc', 10, 400, { kit: [3, 1] }],
    ['free', 10, 400],
    ['ranked', 3, 500],
    ['duo', 3, 400, { tickets: 1 }],
  ],
  [
    ['dist', 40_000, 400],
    ['boost', 300, 400],
    ['secs', 3600, 400],
    ['online', 5, 400, { gold: 200 }],
    ['near', 500, 400],
    ['chase', 5, 400, { kit: [3, 2] }],
  ],
  [
    ['classic', 40_000, 450],
    ['esc', 20, 450],
    ['free', 15, 450, { tickets: 1 }],
    ['ranked', 5, 500],
    ['duo', 5, 450],
    ['races', 30, 450, { gold: 200 }],
  ],
  [
    ['dist', 60_000, 500],
    ['near', 800, 500],
    ['boost', 600, 500, { kit: [4, 2] }],
    ['secs', 5400, 500],
    ['online', 8, 500],
    ['ranked', 8, 500, { tickets: 1 }],
  ],
  [
    ['classic', 50_000, 500],
    ['esc', 25, 500],
    ['free', 20, 500],
    ['chase', 8, 500],
    ['duo', 6, 500, { tickets: 1 }],
    ['races', 40, 500],
  ],
  [
    ['dist', 70_000, 500],
    ['near', 1000, 500],
    ['secs', 7200, 500],
    ['online', 10, 500],
    ['ranked', 10, 500],
    ['boost', 900, 500, { kit: [4, 3] }],
  ],
  [
    ['classic', 60_000, 500],
    ['esc', 30, 500],
    ['free', 25, 500],
    ['chase', 10, 500],
    ['duo', 8, 500],
    ['races', 50, 500, { tickets: 2 }],
  ],
];

/** By week, from the first. */
export const PASSE2_WEEKLY_MISSIONS: readonly (readonly MissionRule[])[] = WEEKS.map((rows, index) =>
  rows.map(([stat, goal, xp, extra]) => mission(`w${index + 1}_${stat}`, stat, goal, xp, extra)),
);

/** Of the weeks after those. */
export const PASSE2_REPEAT_MISSIONS: readonly MissionRule[] = (
  [
    ['dist', 30_000],
    ['near', 400],
    ['races', 25],
    ['secs', 3600],
    ['boost', 400],
    ['free', 12],
  ] as const
).map(([stat, goal]) => mission(`wr_${stat}`, stat, goal, 400));

/**
 * Serves seasons without a list of their own, and weeks beyond the end of a season's list.
 */
const BASE_PACKS: readonly RewardRule[] = [
  { vale: 1, kit: [4, 2] },
  { vale: 2, gold: 1000 },
  { tickets: 3, kit: [5, 3] },
  { vale: 2, kit: [5, 3] },
  { tickets: 3, gold: 1000 },
  { vale: 2, kit: [5, 7] },
  { tickets: 3, kit: [5, 7] },
];

/**
 * The lists are as long as their seasons: Sakura's 28 days make four weeks, and Tempestade's 38
 * days reach into a sixth. A season missing here uses `BASE_PACKS` from its first week.
 */
const SEASON_PACKS: Partial<Record<Passe2SeasonId, readonly RewardRule[]>> = {
  sakura: [
    { item: 'car:desafio', pack: 'cars:us', prem: true },
    { vale: 2, kit: [4, 3] },
    { tickets: 3, kit: [5, 3] },
    { item: 'car:onca', pack: 'cars:br', prem: true },
  ],
  tempestade: [
    { item: 'car:raijin', pack: 'cars:jdm', prem: true },
    { vale: 2, kit: [4, 3] },
    { tickets: 3, kit: [5, 3] },
    { item: 'car:wolf7', pack: 'cars:de', prem: true },
    { vale: 2, kit: [5, 7] },
    { tickets: 3, gold: 1000 },
  ],
};

/** The pack of a week, counted from 1. */
export function weekPack(season: Passe2SeasonId, week: number): RewardRule {
  const packs = SEASON_PACKS[season] ?? BASE_PACKS;
  // Sakura has four packs, so its week 5 takes the fifth base pack, 3 tickets and 1000 gold. Week
  // 8 of a season without a list wraps around to the first. The week must be at least 1: for 0 the
  // remainder is -1, which finds no pack.
  return packs[week - 1] ?? BASE_PACKS[(week - 1) % BASE_PACKS.length];
}
