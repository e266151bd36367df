// What follows when a player climbs a board: those who were passed near its top hear of it, its podium earns a tag, and
// the news tell everybody.
import { type Board, PODIUM_PLACES, PRIZE_PLACES } from '@/account/ranking/boards';
import type { Account } from '../account/accounts';
import type { BackEnd } from '../BackEnd';
import { tellOvertaken } from '../push/occasions';
import { tellNews } from '../social/feed/news';
import { isClosed } from '../time/closings';
import { giveItem } from '../wallet/items';
import { enterScore, mainPeriod, type Score, topScores } from './scores';

/** Enters the score, and answers whether it is the player's record. */
export function climbBoard(backEnd: BackEnd, board: Board, { id, name }: Account, score: Score): boolean {
  const period = mainPeriod(board, score.startedAt);
  const leaders = () => topScores(backEnd, board, period, PRIZE_PLACES).map(({ accountId }) => accountId);
  const before = leaders();
  if (!enterScore(backEnd, board, score)) return false;
  // A run may be reported days after its season: nobody is overtaken there any more.
  if (isClosed(backEnd, 'season', period)) return true;
  const index = leaders().indexOf(id);
  if (index < 0) return true;
  if (index < PODIUM_PLACES) giveItem(backEnd, id, 'tag:pro', `podium:${board}`);
  const passed = before.slice(index, before.includes(id) ? before.indexOf(id) : undefined);
  tellOvertaken(backEnd, name, passed);
  const isNews = board !== 'km' && board !== 'wins' && before.indexOf(id) !== index;
  if (isNews) tellNews(backEnd, id, { t: 'rec', board, pos: index + 1, value: score.value }, passed[0]);
  return true;
}
