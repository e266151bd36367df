/** The achievements as the server counts them. */

export type AchievementRarity = 'c' | 'r' | 'e' | 'l';

export interface Achievement {
  id: string;
  name: string;
  how: string;
  /** Its group. */
  g: string;
  r?: AchievementRarity;
  v: number;
  goal: number;
  done: boolean;
  /** Paid by letter. */
  gold: number;
  /** The id of a name tag, which `tagLabel` words; empty for none. */
  tag: string;
}

export interface AchievementList {
  list: Achievement[];
  done: number;
  total: number;
}

/** One that is new. */
export type EarnedAchievement = Pick<Achievement, 'id' | 'name' | 'gold' | 'tag'>;
