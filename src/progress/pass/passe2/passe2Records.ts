/** The second season pass as the server tells it. */
import type { PassReward } from '../passRecords';

/** `wait`: gold of a bought level, paid once the level is reached by playing. */
export type CellState = 'ready' | 'claimed' | 'locked' | 'wait' | 'future';

export interface Passe2Cell {
  /** The pass's level. */
  t: number;
  free: PassReward;
  prem: PassReward;
  /** How the free reward stands. */
  fs: CellState;
  /** How the Premium reward stands. */
  ps: CellState;
}

export type MissionStat =
  | 'login'
  | 'races'
  | 'dist'
  | 'classic'
  | 'near'
  | 'esc'
  | 'boost'
  | 'free'
  | 'online'
  | 'chase'
  | 'secs'
  | 'ranked'
  | 'duo';

export interface Passe2Mission {
  id: string;
  stat: MissionStat;
  goal: number;
  value: number;
  xp: number;
  gold?: number;
  tickets?: number;
  kit?: readonly [stage: number, days: number];
  done: boolean;
  claimed: boolean;
  /** Its place, by which it is swapped. */
  slot: number;
}

export interface Passe2Pack extends PassReward {
  /** Needs Premium. */
  prem?: boolean;
  state: 'ready' | 'claimed' | 'locked' | 'future';
  done: number;
  need: number;
}

export interface Passe2Week {
  k: number;
  open: boolean;
  at: number;
  list: Passe2Mission[];
  pack: Passe2Pack;
  swapsLeft: number;
}

export interface Passe2Missions {
  daily: {
    list: Passe2Mission[];
    bonus: { xp: number; tickets: number; done: number; need: number; ready: boolean; claimed: boolean };
    swapsLeft: number;
    resetAt: number;
  };
  weeks: Passe2Week[];
  cfg: { swapsDay: number; swapsWeek: number };
}

export interface Passe2Tag {
  id: string;
  label: string;
  from: string;
  to: string;
  ink: string;
}

export interface Passe2State {
  on: boolean;
  active?: boolean;
  /** Names the running season in a purchase. */
  season?: string;
  next?: { name: string; start: number };
  name?: string;
  stage?: string;
  colors?: { main: string; glow: string; deep: string; acc: string };
  daysLeft?: number;
  tier?: number;
  xp?: number;
  xpPerTier?: number;
  tiers?: number;
  premium?: boolean;
  plus?: boolean;
  /** Premium is the player's own, not only the club's. */
  premiumOwn?: boolean;
  club?: { active: boolean; tier: number };
  /** Premium came from the classic pass, and levels were converted from it. */
  inherited?: boolean;
  converted?: { xp: number };
  /** The classic pass still has something to collect. */
  old?: boolean;
  /** With the levels that would come with each: at the end of the track they are fewer, or none. */
  prices?: { premium: number; plus: number; up: number; skip: number; skipLevels: number; plusLevels: number };
  privileges?: { id: string; on: boolean; premium?: number; plus?: number }[];
  tag?: Passe2Tag;
  tagMax?: Passe2Tag;
  milestones?: number[];
  cells?: Passe2Cell[];
  names?: Record<string, string>;
  vales?: number;
  kits?: { s: number; d: number }[];
  perf?: boolean;
  /** By car: the kit that works now. */
  perfT?: Record<string, { s: number; until: number }>;
  missions?: Passe2Missions;
}
