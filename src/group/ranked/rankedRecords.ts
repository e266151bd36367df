/** What the server and the game say to each other about the ranked duel. Points are called PR. */
import type { RankTier } from '@/account/ranking/rankTiers';

/** 0 for a tier without divisions; else 1 is the highest, written "I". */
export type Division = 0 | 1 | 2 | 3;

export interface RankStanding {
  tier: RankTier;
  div: Division;
  /** The points. */
  pr: number;
}

export interface RankReward {
  gems?: number;
  gold?: number;
  items?: { id: string; name: string }[];
}

export interface RankedRules {
  start: number;
  floor: number;
  /** Finished runs of any kind before the first duel. */
  minRuns: number;
  /** The finish in metres, and by tier. */
  goal: number;
  goals: Partial<Record<RankTier, number>>;
  /** How many may be Challenger at a time. */
  challengerN: number;
  /** Duels of a season that earn its rewards. */
  minGames: number;
  gold: { win: number; loss: number; firstWin: number; capGames: number };
}

/** The drive that opens the mode: it starts as soon as enough players have said that they want it. */
export interface PledgeCount {
  /** How many have said so. */
  n: number;
  goal: number;
  pledged: boolean;
}

/** One duel as its player remembers it. */
export interface RankedGame {
  /** When it ended, in epoch ms. */
  at: number;
  won: boolean;
  /** Annulled. */
  void?: boolean;
  /** Won because nobody came. */
  wo?: boolean;
  mvp?: boolean;
  /** The connection was lost, which costs a warning after the first few of a day. */
  dc?: boolean;
  strike?: boolean;
  left?: boolean;
  afk?: boolean;
  cheat?: boolean;
  /** Players a side. */
  T: number;
  place: number;
  /** Players in the race. */
  n: number;
  opp: string[];
  /** The change of PR. */
  d: number;
}

export interface RankedPlayer extends RankStanding {
  /** The step's own bounds; without `next` there is none above. */
  min: number;
  next?: number;
  /** The place in the ranking, or 0. */
  rank: number;
  games: number;
  wins: number;
  /** Wins in a row, or negative, losses. */
  streak: number;
  peak: RankTier;
  /** Losses that do not take the tier away. */
  shields: number;
  ban?: boolean;
  /** No queue until then, in epoch ms. */
  cooldown?: number;
  canPlay: boolean;
  runs: number;
  hist: RankedGame[];
}

/** The answer of `/api/ranked`. */
export interface RankedView {
  on: boolean;
  mode: 'off' | 'preview' | 'on';
  preview?: boolean;
  /** What staff has to say during the preview. */
  text?: string;
  season?: { name: string; end: number; over?: boolean };
  sizes: number[];
  tiers: { id: RankTier; min: number; divs: number }[];
  rules: RankedRules;
  rewards: Partial<Record<RankTier, RankReward>>;
  /** Rewards come at the season's end, all in one letter. */
  endRewards?: { at: number; season: string };
  /** Points are won and lost alike from a certain tier on, and never more than this in one duel. */
  justo?: { maxLoss: number };
  pledge?: PledgeCount;
  /** Counts of the drive at which everybody is told of it. */
  marks?: number[];
  /** Of a signed-in player. */
  me?: RankedPlayer;
}

/** The answer of `/api/ranked/pledge`. */
export interface PledgeView extends PledgeCount {
  mode: RankedView['mode'];
  /** What has been reached on the way, and what waits there. */
  ms: { k: string; at: number; n: number; goal: number; text: string }[];
  can: boolean;
  why?: string;
}

export interface RankedTopEntry extends RankStanding {
  pos: number;
  name: string;
  wins: number;
  games: number;
  /** The player's country, by its two letters. */
  cc?: string;
}

/** What a match of the relay carries when it is a ranked duel. */
export interface RankedMatch {
  /** 16 hexadecimal digits. */
  id: string;
  /** Players a side. */
  T: number;
  /** The ticket with which a player who was cut off comes back. */
  rt: string;
  /** The start waits until everybody has loaded the road. */
  lw?: 1;
  /** The traffic follows the fast schedule of ranked duels. */
  rf?: 1;
  /** The receiver's side. */
  team: 0 | 1;
  teams: [number[], number[]];
  /** By player id. */
  pr: Record<string, RankStanding>;
}

/** The start of a duel has moved, or stands at last. */
export interface StartMove {
  /** On the relay's clock, and in ms from now. */
  at: number;
  in: number;
  /** The players who are still loading. */
  wait: number[];
  fin?: 1;
}

export interface RankedOutcome extends RankStanding {
  won: boolean;
  /** Annulled. */
  void?: boolean;
  /** Won because nobody came. */
  wo?: boolean;
  /** Won almost at once. Only the first few of a day bring points. */
  quick?: boolean;
  before: number;
  delta: number;
  /** Up or down a tier. */
  promo?: boolean;
  demo?: boolean;
  /** Won with the promotion. */
  shields?: number;
  mvp?: boolean;
  /** More points for a team, and why. */
  sq?: { add: number; alive?: boolean; group?: boolean; clan?: boolean };
  standout?: boolean;
  /** A shield was used up. */
  shield?: boolean;
  strike?: boolean;
  gold?: number;
  firstWin?: boolean;
  winBoard?: boolean;
  reward?: { tier: RankTier; gems?: number; gold?: number; items?: number };
}

/** Why the duel was over. */
export interface RankedReason {
  /** A lead, a crawling rival, or a mark that nobody passed. */
  k: 'gap' | 'pace' | 'mark';
  /** The side that crashed ahead, and so won or set the mark. */
  team: 0 | 1;
  gap?: number;
  /** Where the mark stood, in metres. */
  d?: number;
}

/** The relay's word on a search, a race or its result. `back` answers a player who was cut off. */
export type RankedMsg =
  | {
      a: 'q';
      /** The player's points. */
      pr: number;
      /** The fewest points that a rival may have now. */
      lo: number;
      /** The most points that a rival may have now. */
      hi: number;
      /** How many players search. */
      n: number;
      /** Players a side. */
      T: number;
      /** The expected wait in seconds, or 0. */
      est: number;
      /** The wait so far, in seconds. */
      w: number;
      casual: boolean;
    }
  | { a: 'err'; code: string; text: string; i18n?: unknown }
  | { a: 'mark'; team: 0 | 1; in: number; d: number }
  | {
      a: 'res';
      id: string;
      /** While there is no result yet, or when there will be none. */
      err?: string;
      i18n?: unknown;
      team?: 0 | 1;
      me?: RankedOutcome;
      flags?: { left?: boolean; afk?: boolean; cheat?: boolean };
      why?: RankedReason;
    }
  | { a: 'back'; ok: 0 | 1; fin?: 1 };
