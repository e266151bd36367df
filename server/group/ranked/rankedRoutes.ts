// The ranked duel's screen: the season, one's own standing, the ranking, and the drive that opens the mode.
import { seasonRecord } from '@/cars/cosmetics/rankingSeasons';
import { ELIGIBLE } from '@/group/ranked/duel/duelPromises';
import type { PledgeView, RankedPlayer, RankedRules, RankedTopEntry, RankedView } from '@/group/ranked/rankedRecords';
import type { Account } from '../../account/accounts';
import type { BackEnd } from '../../BackEnd';
import { defineReasons, worded } from '../../http/reasons';
import { route } from '../../http/route';
import { nameChoicesOf } from '../../social/nameChoices';
import { suspendedIds } from '../../social/staff/silences';
import { SECOND_MS } from '../../time/calendar';
import { MAX_LOSS } from './duel/duelPoints';
import { DUEL_GOLD } from './duel/duelPrizes';
import { historyOf } from './duel/rankedResults';
import { CHALLENGER, GOALS, LADDER, POINTS, stepAt } from './ladder';
import { shutUntil } from './queue/queueObstacle';
import { TEAM_SIZES } from './queue/teams';
import { canRace, driveMarks, MIN_RUNS, type PledgeAnswer, pledge, pledgeView, runsDone } from './rankedMode';
import { placeOf, rankedPlayerOf, rankedSeason, stepOf, topRanked } from './rankedPlayers';
import { rewardsOf } from './seasonRewards';

const reason = defineReasons({ 'rk.season': 'Temporada {n}' });

const TOP_ROWS = 100;

const RULES: RankedRules = {
  ...POINTS,
  minRuns: MIN_RUNS,
  goal: GOALS.asfalto,
  goals: GOALS,
  challengerN: CHALLENGER.places,
  minGames: ELIGIBLE.games,
  gold: DUEL_GOLD,
};

function playerView(backEnd: BackEnd, { id }: Account): RankedPlayer {
  const row = rankedPlayerOf(backEnd, id);
  const { games, wins, streak, peak, shields, ban, season } = row;
  return {
    ...stepOf(backEnd, row),
    games,
    wins,
    streak,
    peak,
    shields,
    ban,
    cooldown: shutUntil(backEnd, row),
    rank: placeOf(backEnd, row),
    canPlay: canRace(backEnd, id),
    runs: runsDone(backEnd, id),
    hist: historyOf(backEnd, id, season),
  };
}

function rankedView(backEnd: BackEnd, account: Account | null): RankedView {
  const { mode, n, goal, pledged } = pledgeView(backEnd, account?.id ?? null);
  const season = seasonRecord(rankedSeason(backEnd));
  return {
    on: mode !== 'off',
    mode,
    preview: mode === 'preview',
    season: { ...worded({ name: reason('rk.season', { n: season.n }) }), end: season.end },
    sizes: [...TEAM_SIZES],
    tiers: LADDER,
    rules: RULES,
    rewards: rewardsOf(season.n),
    endRewards: { at: season.end + SECOND_MS, season: season.id },
    justo: { maxLoss: MAX_LOSS },
    ...(mode === 'preview' && { pledge: { n, goal, pledged }, marks: driveMarks(goal) }),
    me: account ? playerView(backEnd, account) : undefined,
  };
}

function topList(backEnd: BackEnd): RankedTopEntry[] {
  const suspended = new Set(suspendedIds(backEnd));
  const players = topRanked(backEnd, rankedSeason(backEnd), TOP_ROWS).map((row, index) => ({ row, pos: index + 1 }));
  return players
    .filter(({ row }) => !row.hidden && !suspended.has(row.accountId))
    .map(({ row: { accountId, name, pr, wins, games }, pos }) => {
      const { tier, div } = stepAt(pr, pos);
      return { pos, name, tier, div, pr, wins, games, cc: nameChoicesOf(backEnd, accountId).cc };
    });
}

export const rankedRoutes = {
  'GET /api/ranked': route({
    access: 'anyone',
    handle: ({ backEnd, account }): RankedView => rankedView(backEnd, account),
  }),

  'GET /api/ranked/top': route({
    access: 'anyone',
    handle: ({ backEnd }): { list: RankedTopEntry[] } => ({ list: topList(backEnd) }),
  }),

  'GET /api/ranked/pledge': route({
    access: 'anyone',
    handle: ({ backEnd, account }): PledgeView => pledgeView(backEnd, account?.id ?? null),
  }),

  'POST /api/ranked/pledge': route({
    handle: ({ backEnd, account }): PledgeAnswer => pledge(backEnd, account.id),
  }),
};
