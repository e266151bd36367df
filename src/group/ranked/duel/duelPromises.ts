/** What the ranked duel's texts promise, and its server judges by. */
import type { RankTier } from '@/account/ranking/rankTiers';

export const DUEL_POINTS = {
  /** A newcomer's, against an equal: for a win, and for a crash at the start. */
  win: 25,
  loss: 14,
  mostForWin: 32,
  /** Less is lost at the finish, and the best of the winning team wins more. */
  sparedPercent: 30,
  mvpPercent: 15,
} as const;
/** From here on an even duel brings and costs alike. */
export const ALIKE_FROM: RankTier = 'fantasma';
/** More points for a win with others of the party. */
export const DUO_BONUS = { percent: 20 } as const;
/** So far ahead of the other side a crash wins at once, and so does one ahead of somebody slower than this. */
export const CRASH_LEAD = { metres: 400, kmh: 80 } as const;
/** So late friends see a duel, who could tell its drivers of each other. */
export const WATCH_DELAY = { seconds: 5 } as const;
/** So many lost connections of a day go without a warning. */
export const FREE_DROPS = { drops: 5 } as const;
/** Enough of a season to win its rewards: duels, and different rivals in them. */
export const ELIGIBLE = { games: 10, rivals: 5 } as const;
