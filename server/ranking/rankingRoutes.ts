// Entering the rankings and the daily challenge, and reading them.
import * as v from 'valibot';
import { dailyResetAt, dailySeed } from '@/account/daily/dailyRoad';
import { BOARD_ROWS, BOARDS, type Board, defaultSeasonInfo } from '@/account/ranking/boards';
import { brasiliaDay, brasiliaMonth, endOfMonth } from '@/base/brasilia';
import { isSecretCar } from '@/cars/catalogue/exclusiveCars';
import type { BackEnd } from '../BackEnd';
import { defineReasons, refuse } from '../http/reasons';
import { type RouteRequest, route } from '../http/route';
import { admitResult, carField, QUEUED_RESULT, RESULT_FIELDS } from '../runs/runChecks';
import { asAccount } from '../runs/tickets';
import { nameLines } from '../social/nameLines';
import { sameForAll } from '../store/sameForAll';
import { SECOND_MS } from '../time/calendar';
import { isClosed } from '../time/closings';
import { climbBoard } from './climbing';
import { closingSeason, monthPrizes } from './prizes';
import { dailyPlace, dailyPlayers, enterScore, mainPeriod, podiumPlaces, type ScoreBoard, topScores } from './scores';

/** The game counts a run as one second at least. */
const SHORTEST_SCORE_S = 1;

const reason = defineReasons({ 'score.secretCar': 'este carro não entra no ranking.' });

/**
 * The run's own fields come from the shared result check. `perf` may be left out, but any value
 * other than `normal` fails the schema.
 */
const scoreBody = v.object({ ...RESULT_FIELDS, car: carField, perf: v.optional(v.literal('normal')) });
/**
 * The board in the path is checked like a body, so the handlers get one of the known boards and
 * can use it in queries as it is.
 */
const boardQuery = v.object({ board: v.picklist(BOARDS) });

/**
 * The one way in for all four boards. The run is admitted first, and the start time that comes
 * back, not the time of posting, decides the periods it counts in. The daily challenge writes
 * straight to the scores table, while the other boards go through `climbBoard`, which needs the
 * whole account.
 */
function takeScore(request: RouteRequest<v.InferOutput<typeof scoreBody>, 'signedOutToo'>, board: ScoreBoard) {
  const { backEnd, account, body } = request;
  const { distance, seconds, car } = body;
  const claim = { ...body, use: 'scored', shortestS: SHORTEST_SCORE_S } as const;
  const startedAt = admitResult(request, asAccount(account.id), claim);
  // In the daily challenge it has no power of its own.
  if (isSecretCar(car) && board !== 'daily') throw refuse(reason('score.secretCar'));
  // Whole metres are kept, so 2000.9 enters as 2000. A run under one metre becomes 0, which
  // `enterScore` turns away without writing a row.
  const score = { accountId: account.id, value: Math.floor(distance), seconds, car, startedAt };
  const record = board === 'daily' ? enterScore(backEnd, board, score) : climbBoard(backEnd, board, account, score);
  return { record, startedAt };
}

const scoreRoute = (board: ScoreBoard) =>
  route({ ...QUEUED_RESULT, body: scoreBody, handle: (request) => ({ record: takeScore(request, board).record }) });

/**
 * Shared between readers for a second, as a board asks for it once per line. The player's own
 * record calls `podiumPlaces` directly and may be a moment ahead of the marks on a board.
 */
const podium = sameForAll(podiumPlaces, SECOND_MS);

/** What stands around a name takes most of a board's time. */
const lineOf = sameForAll(
  (backEnd, accountId: number) => nameLines(backEnd, [accountId], podium(backEnd)).get(accountId),
  SECOND_MS,
);

/**
 * Name and value come after the spread so that the fresh ones from the query win over whatever the
 * shared line holds. A missing line spreads to nothing and leaves the row with those two.
 */
function boardRows(backEnd: BackEnd, board: Board, period: string) {
  return topScores(backEnd, board, period, BOARD_ROWS).map(({ accountId, name, value }) => ({
    ...lineOf(backEnd, accountId),
    name,
    value,
  }));
}

export const rankingRoutes = {
  'POST /api/score': scoreRoute('solo'),
  'POST /api/score/chase': scoreRoute('chase'),
  'POST /api/score/free': scoreRoute('free'),

  'POST /api/score/daily': route({
    ...QUEUED_RESULT,
    body: scoreBody,
    handle(request) {
      const { backEnd, account } = request;
      const { record, startedAt } = takeScore(request, 'daily');
      // The day in which the run began: one started at 23:50 and posted at 00:01 is answered with
      // the standing of the day before.
      const day = brasiliaDay(startedAt);
      const own = dailyPlace(backEnd, day, account.id);
      // Read after the score is entered, so place and count include this run. A player without a
      // result that day, for instance after a run of 0 metres, gets 0 for both place and best.
      const standing = { record, pos: own?.pos ?? 0, best: own?.value ?? 0, players: dailyPlayers(backEnd, day) };
      return { ...standing, over: isClosed(backEnd, 'day', day) };
    },
  }),

  'GET /api/daily': route({
    access: 'anyone',
    // Seed, end and standings come from the same `now`, so they belong to one day. The list leaves
    // out hidden players but `dailyPlace` counts them, so a player's place can be a higher number
    // than their row.
    handle({ backEnd, account, now }) {
      const day = brasiliaDay(now);
      return {
        seed: dailySeed(now),
        ends: dailyResetAt(now),
        list: topScores(backEnd, 'daily', day, BOARD_ROWS).map(({ name, value }) => ({ name, value })),
        me: account && dailyPlace(backEnd, day, account.id),
        players: dailyPlayers(backEnd, day),
      };
    },
  }),

  'GET /api/leaderboard/:board': route({
    access: 'anyone',
    body: boardQuery,
    // For wins this is the all-time board, though the season's details are sent along with it.
    // `closing` is written after the spread and is undefined when no season is being closed.
    handle: ({ backEnd, body: { board }, now }) => ({
      list: boardRows(backEnd, board, mainPeriod(board, now)),
      season: { ...defaultSeasonInfo(now), closing: closingSeason(backEnd, now) },
    }),
  }),

  'GET /api/leaderboard/m/:board': route({
    access: 'anyone',
    body: boardQuery,
    // Here wins are counted by the month like the other boards. A new month has a new key, so its
    // lists start empty without anything being deleted.
    handle({ backEnd, body, now }) {
      const month = brasiliaMonth(now);
      return { list: boardRows(backEnd, body.board, month), month, end: endOfMonth(month), prizes: monthPrizes(month) };
    },
  }),
};
