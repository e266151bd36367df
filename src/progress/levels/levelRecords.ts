/** The account level as the server tells it. The game never counts XP itself. */

export interface LevelState {
  n: number;
  xp: number;
  /** Total XP at which this level began, and the next begins. */
  a: number;
  b: number;
  /** Until when XP counts twice, and how many such boosts are saved. */
  x2u: number;
  x2n: number;
  /** The level credited for the runs made before there were levels. */
  rl?: number;
}

export type LevelRarity = 'c' | 'r' | 'e' | 'l' | 'm';

export type LevelGift =
  | { k: 'gold' | 'gems'; n: number }
  | { k: 'x2'; min: number }
  | { k: 'paint' | 'neon' | 'av'; id: string; name: string; hex: number }
  | { k: 'tag'; id: string; name: string }
  | { k: 'car'; id: string; name: string; soon?: boolean };

export interface LevelRow {
  l: number;
  x?: number;
  /** "hidden": nobody has reached it yet. */
  st: 'got' | 'hidden' | 'locked';
  r?: LevelRarity;
  p?: LevelGift[];
  /** Who reached it first. */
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
