/** The day and the classic season pass as the server tells them. Every reward is the server's to pay. */
import type { MissionStat } from './passe2/passe2Records';

export interface PassReward {
  gold?: number;
  gems?: number;
  tickets?: number;
  /** "car:falke12", "x:ps_s1_neon", "paint:ouro". */
  item?: string;
  /** The season's exclusive car; the pack that a car belongs to; an item of the season's collection. */
  excl?: boolean;
  pack?: string;
  col?: boolean;
  tag?: string;
  /** Vouchers: each raises one part of one car by a level, for good. */
  vale?: number;
  /** A performance kit: its stage, and for how many days it works. */
  kit?: readonly [stage: number, days: number];
  /** Given together; the first is the headline. */
  multi?: PassReward[];
  /** Announced, not to be had yet. */
  pending?: boolean;
}

export type PassTrack = 'free' | 'premium';

export interface PassState {
  name: string;
  ends: string;
  active: boolean;
  tiers: number;
  /** With bought tiers; `earnedTier` without. */
  tier: number;
  earnedTier?: number;
  xp: number;
  xpPerTier: number;
  free: Record<number, PassReward>;
  rewards: Record<number, PassReward>;
  /** In place of `rewards` until Premium is owned. */
  rewardsCars?: Record<number, PassReward>;
  claimedFree: number[];
  claimedPremium: number[];
  premium: boolean;
  item?: string;
  goldPerTier: Record<PassTrack, number>;
  claimedGoldFree: number[];
  claimedGoldPremium: number[];
  extraTier?: number;
  extraXp?: number;
  exGoldFree: number;
  exGoldPremium: number;
}

export interface DailyMission {
  id: string;
  stat: MissionStat;
  text: string;
  value: number;
  goal: number;
  done: boolean;
  claimed: boolean;
  tier: 0 | 1 | 2;
  gold: number;
  xp: number;
}

export interface ProgressState {
  /** The server's day: the daily popup shows once for each. */
  day: string;
  pass: PassState;
  daily: {
    can: boolean;
    streak: number;
    /** Today's place in `week`, the gold of each day. */
    pos: number;
    week: number[];
    gems7: number;
    tickets7: number;
  };
  missions: DailyMission[];
  milestone?: { done: number; runs: number; gems: number };
  /** How many rewards wait in the second pass, while that is open. */
  waitsInSecond?: number;
}
