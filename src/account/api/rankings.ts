/** Reading the rankings and the daily challenge. A board that cannot be had is answered by the text of why. */
import { asRecord, numberIn, textOr } from '@/base/fields';
import { tr } from '@/shell/text/texts';
import type { AccountClient } from '../AccountClient';
import type { ReplyOf } from '../accountUser';
import { call } from '../client/serverCall';
import { NICK_LENGTH } from '../nickname';
import type { Board } from '../ranking/boards';

export type DailyInfo = ReplyOf<'GET /api/daily'>;

/** Beside these it has the fields of a name line, for `readNameLine`. */
export interface BoardRow {
  name: string;
  value: number;
}

function readRows(list: unknown): BoardRow[] {
  return (Array.isArray(list) ? list : []).map(asRecord).map((row) => ({
    ...row,
    name: textOr(row.name, NICK_LENGTH.max, ''),
    value: numberIn(row.value, 0, Number.MAX_SAFE_INTEGER, 0),
  }));
}

export async function daily(account: AccountClient): Promise<DailyInfo | null> {
  const reply = await call(account, 'GET /api/daily');
  return reply.ok ? { ...reply, list: readRows(reply.list) } : null;
}

/** Answers a board's rows, or why there are none, and leaves the running season in `account.season`. */
export async function leaderboard(account: AccountClient, board: Board): Promise<BoardRow[] | string> {
  const reply = await call(account, 'GET /api/leaderboard/:board', { board });
  if (!reply.ok) return reply.error || tr('srv.err');
  if (Number.isFinite(reply.season?.end)) account.season = reply.season;
  return readRows(reply.list);
}

export async function leaderboardMonth(account: AccountClient, board: Board) {
  const reply = await call(account, 'GET /api/leaderboard/m/:board', { board });
  return reply.ok ? { ...reply, list: readRows(reply.list) } : reply.error || tr('srv.err');
}
