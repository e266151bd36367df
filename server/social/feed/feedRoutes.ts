// The strip of news in the menu.
import type { Board } from '@/account/ranking/boards';
import { findAccountById } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { route } from '../../http/route';
import { mainPeriod, topScores } from '../../ranking/scores';
import { latestNews } from './news';

/**
 * Gives the best of the board's current main period, or undefined if nobody has a score in it.
 */
function leaderOf(backEnd: BackEnd, board: Board) {
  const [leader] = topScores(backEnd, board, mainPeriod(board, backEnd.clock.now()), 1);
  // A leader who hides from the feed leaves the place empty. Only one score was asked for, so the
  // second is never shown as the best.
  if (!leader || findAccountById(backEnd, leader.accountId)?.hideFeed) return undefined;
  return { name: leader.name, value: leader.value };
}

export const feedRoutes = {
  'GET /api/feed': route({
    access: 'anyone',
    handle: ({ backEnd }) => ({
      events: latestNews(backEnd),
      tops: { solo: leaderOf(backEnd, 'solo'), chase: leaderOf(backEnd, 'chase') },
    }),
  }),
};
