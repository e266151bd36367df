/** The account level as the server tells it. The game never counts XP itself. */

export interface LevelState {
  /** The level. */
  n: number;
  /** The account's XP in all. */
  xp: number;
  /** The XP in all at which this level began. */
  a: number;
  /** The XP in all at which the next level begins. */
  b: number;
  /** Until when XP counts twice, in epoch ms. */
  x2u: number;
  /** How many boosts that double XP are saved. */
  x2n: number;
  /** The level credited for the runs made before there were levels. */
  rl?: number;
}

/** Common, rare, epic, legendary or mythic. */
export type LevelRarity = 'c' | 'r' | 'e' | 'l' | 'm';

export type LevelGift =
  | { k: 'gold' | 'gems'; n: number }
  | { k: 'x2'; min: number }
  | { k: 'paint' | 'neon' | 'av'; id: string; name: string; hex: number }
  | { k: 'tag'; id: string; name: string }
  | { k: 'car'; id: string; name: string; soon?: boolean };

export interface LevelRow {
  /** The level. */
  l: number;
  /** The XP in all that the level takes. */
  x?: number;
  /** Whether the player has reached the level. "hidden": nobody has yet. */
  st: 'got' | 'hidden' | 'locked';
  /** How rare the level's gifts are. */
  r?: LevelRarity;
  /** What the level brings. */
  p?: LevelGift[];
  /** Who reached the level first. */
  by?: string;
}

export interface LevelTable {
  me?: Omit<LevelState, 'x2n' | 'rl'> & {
    /** Minutes of each saved boost. */
    x2: number[];
    day: { eff: number; full: number; cap: number };
  };
  rows: LevelRow[];
  max: number;
}
