// What a duel brings and costs. An even win brings a newcomer more than an even loss costs; higher up they are alike.
import { TIER_FROM } from '@/account/ranking/rankTiers';
import { clamp, lerp } from '@/base/maths';
import { ALIKE_FROM, DUEL_POINTS, DUO_BONUS } from '@/group/ranked/duel/duelPromises';
import { POINTS } from '../ladder';

/** The even duel is worth half of the most. */
const WIN = {
  most: 2 * DUEL_POINTS.win,
  floor: 8,
  ceiling: DUEL_POINTS.mostForWin,
  mvp: DUEL_POINTS.mvpPercent / 100,
} as const;
/** What a team adds to a win: for whoever is still driving, with others of the party, and with mates of the clan. */
const TEAM = { alive: 0.1, group: DUO_BONUS.percent / 100, clan: 0.1 } as const;
const LOSS = {
  atStart: 2 * DUEL_POINTS.loss,
  higherUp: WIN.most,
  alikeFrom: TIER_FROM[ALIKE_FROM],
  ceiling: 25,
  forDistance: DUEL_POINTS.sparedPercent / 100,
  standout: 0.15,
} as const;
/** The queue was empty, so somebody met a far weaker rival: the most that they lose, as a share of an even loss. */
const MISMATCH = { fromPr: 250, share: 0.6 } as const;
const LEAVING = 30;

export const MAX_LOSS = LOSS.ceiling;

/** The chance to win. */
const expected = (mine: number, theirs: number) => 1 / (1 + 10 ** ((theirs - mine) / 400));

export const TEAM_BONUSES = ['alive', 'group', 'clan'] as const;

export interface WinTerms {
  mvp: boolean;
  team: readonly (typeof TEAM_BONUSES)[number][];
}

/** `add` is the team's part of it. */
export function pointsOfWin(mine: number, theirs: number, { mvp, team }: WinTerms): { points: number; add: number } {
  const plain = clamp(WIN.most * (1 - expected(mine, theirs)), WIN.floor, WIN.ceiling);
  const won = Math.round(plain * (mvp ? 1 + WIN.mvp : 1));
  const add = Math.round(plain * team.reduce((share, bonus) => share + TEAM[bonus], 0));
  return { points: won + add, add };
}

export interface LossTerms {
  /** How much of the way to the finish was driven, from 0 to 1. */
  share: number;
  /** The best of the losers beat one of the winners. */
  standout: boolean;
}

export function pointsOfLoss(mine: number, theirs: number, { share, standout }: LossTerms): number {
  const risen = clamp((mine - POINTS.start) / (LOSS.alikeFrom - POINTS.start), 0, 1);
  const stake = lerp(LOSS.atStart, LOSS.higherUp, risen);
  const loss = Math.min(LOSS.ceiling, stake * expected(mine, theirs));
  const most = mine - theirs >= MISMATCH.fromPr ? MISMATCH.share * (stake / 2) : LOSS.ceiling;
  const spared = (1 - LOSS.forDistance * clamp(share, 0, 1)) * (standout ? 1 - LOSS.standout : 1);
  return -Math.round(Math.min(loss, most) * spared);
}

/** For leaving, standing still, and a race that no car can have driven. */
export const pointsOfLeaving = () => -LEAVING;
