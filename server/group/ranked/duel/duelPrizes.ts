// What a duel pays beside points: gold, the first win of the day, and what it counts for elsewhere in the game.
import type { RankTier } from '@/account/ranking/rankTiers';
import type { BackEnd } from '../../../BackEnd';
import { countDeed, raiseDeed } from '../../../progress/achievements/deeds';
import { countMissionDeeds } from '../../../progress/runProgress';
import { earn } from '../../../wallet/ledger';
import { heightOf } from '../ladder';
import type { duelsToday } from './rankedResults';

export const DUEL_GOLD = { win: 60, loss: 20, firstWin: 200, capGames: 20 } as const;

interface PaidDuel {
  id: string;
  won: boolean;
  tier: RankTier;
  /** Of wins, when it is above 0. */
  streak: number;
  /** The duels before it. */
  today: ReturnType<typeof duelsToday>;
}

/** Answers what the player is told of it. */
export function payDuel(backEnd: BackEnd, accountId: number, { id, won, tier, streak, today }: PaidDuel) {
  const firstWin = won && !today.some(({ outcome }) => outcome.won);
  const ofGame = today.length < DUEL_GOLD.capGames ? DUEL_GOLD[won ? 'win' : 'loss'] : 0;
  const gold = ofGame + (firstWin ? DUEL_GOLD.firstWin : 0);
  earn(backEnd, accountId, 'gold', gold, `ranked:${id}`);

  if (won) countDeed(backEnd, accountId, 'rankedWins');
  raiseDeed(backEnd, accountId, 'rankTier', heightOf(tier) + 1);
  raiseDeed(backEnd, accountId, 'rankedStreak', streak);
  countMissionDeeds(backEnd, accountId, { ranked: 1 });
  return { gold: gold || undefined, firstWin: firstWin || undefined };
}
