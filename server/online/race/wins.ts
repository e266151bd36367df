// Which wins count for the ranking. The limits keep two friends, or one player with two accounts, from farming it.
import { brasiliaDay } from '@/base/brasilia';
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { countDeed } from '../../progress/achievements/deeds';
import { earnXpOfWin } from '../../progress/levels/earnXp';
import { enterScore, mainPeriod, scoreOf } from '../../ranking/scores';
import { driveForClan } from '../../social/clans/clanWeeks';
import { tellNews } from '../../social/feed/news';
import type { WinWhy } from '../frames/serverFrames';
import type { Racer } from './Racer';

const WINS = { leastSeconds: 30, inADay: 30, againstOneInADay: 5 } as const;

/** Whether a race was over before anybody had to drive well for it. */
export const isShort = (seconds: number): boolean => seconds < WINS.leastSeconds;

interface Win {
  winner: Racer;
  racers: readonly Racer[];
  startedAt: number;
  seconds: number;
  /** The last one left had to pass the mark of those who had crashed. */
  withMark: boolean;
}

/** Enters the win, or answers why it does not count. */
export function countWin(backEnd: BackEnd, { winner, racers, startedAt, seconds, withMark }: Win): WinWhy | undefined {
  const { accountId } = winner;
  const rivals = racers.flatMap((racer) => (racer.accountId === null || racer === winner ? [] : [racer.accountId]));
  if (accountId === null || rivals.length === 0 || !findAccountById(backEnd, accountId)) return 'solo';
  if (isShort(seconds)) return 'short';

  const { store } = backEnd;
  const day = brasiliaDay(startedAt);
  const today = store.column<number[]>`
    SELECT rivals FROM online_wins WHERE account_id = ${accountId} AND day = ${day}`;
  const timesBeaten = (rival: number) => today.filter((beaten) => beaten.includes(rival)).length;
  if (today.length >= WINS.inADay) return 'cap';
  if (rivals.every((rival) => timesBeaten(rival) >= WINS.againstOneInADay)) return 'sameopp';

  store.transaction(() => {
    store.run`DELETE FROM online_wins WHERE account_id = ${accountId} AND day < ${day}`;
    store.insert('online_wins', { accountId, day, rivals });
    enterScore(backEnd, 'wins', { accountId, value: 1, seconds, car: winner.car.entry.look.model, startedAt });
    driveForClan(backEnd, { accountId, startedAt, wins: 1 });
    earnXpOfWin(backEnd, accountId, startedAt, seconds);
    if (withMark) countDeed(backEnd, accountId, 'markWins');
    const wins = scoreOf(backEnd, 'wins', mainPeriod('wins', startedAt), accountId);
    tellNews(backEnd, accountId, { t: 'win', value: wins });
  });
  return undefined;
}
