// The back end with 100,000 accounts on every board, in a real file: a run's report, its score and the rankings.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { seededRandom } from '@/base/seededGenerators';
import { insertAccount } from '../../../../server/account/accounts';
import { enterScore } from '../../../../server/ranking/scores';
import { settleRun } from '../../../../server/runs/runReport';
import { TestServer } from '../../../../server/testing/TestServer';
import { drive } from '../../../../server/testing/testRuns';
import { type Figure, type Measure, percentile } from '../../figure';

const ACCOUNTS = 100_000;
const ROUNDS = 300;
const BUDGET_MS = 20;
const LONGEST_RUN_M = 20_000;

/** Everybody has driven once, and today's challenge too. */
function fillWithPlayers({ backEnd }: TestServer): void {
  const random = seededRandom(1);
  const startedAt = backEnd.clock.now();
  const deeds = { seconds: 300, nearMisses: 20, escapes: 1, boostTime: 30, bestCombo: 4 };
  backEnd.store.transaction(() => {
    for (let n = 0; n < ACCOUNTS; n++) {
      const form = { name: `Piloto ${n}`, passHash: null, terms: '', dev: '', seg: '', invitedBy: null };
      const accountId = insertAccount(backEnd, form);
      const distance = Math.ceil(random() * LONGEST_RUN_M);
      settleRun(backEnd, { ...deeds, accountId, startedAt, distance, mode: 'classic', model: 'aero' });
      const score = { accountId, value: distance, seconds: deeds.seconds, car: 'aero', startedAt };
      for (const board of ['solo', 'daily'] as const) enterScore(backEnd, board, score);
    }
  });
  backEnd.store.db.pragma('wal_checkpoint(TRUNCATE)');
}

async function measure(server: TestServer): Promise<Figure[]> {
  const player = await server.signUp('Ana');
  const times: Record<string, number[]> = {};
  async function timed(name: string, request: () => Promise<unknown>): Promise<void> {
    const start = performance.now();
    await request();
    times[name] ??= [];
    times[name].push(performance.now() - start);
  }

  // Short runs, so that the player's place is counted from the far end of the board.
  for (let round = 0; round < ROUNDS; round++) {
    const [run, daily] = [await drive(server, player, 300 + round), await drive(server, player, 300 + round)];
    await timed('run report', () => player.ok('POST /api/progress/run', run));
    await timed('score', () => player.ok('POST /api/score', run));
    await timed('daily score', () => player.ok('POST /api/score/daily', daily));
    await timed('ranking', () => player.ok('GET /api/leaderboard/:board', { board: 'solo' }));
    await timed('daily ranking', () => player.ok('GET /api/daily'));
  }
  return Object.entries(times).map(([name, samples]) => ({
    name: `${name} with 100,000 accounts, 99 %`,
    value: percentile(samples, 0.99),
    unit: 'ms',
    budget: BUDGET_MS,
  }));
}

export default (async () => {
  const folder = mkdtempSync(join(tmpdir(), 'corvena-bench-'));
  const server = new TestServer({ env: { DATABASE: join(folder, 'bench.sqlite') } });
  try {
    fillWithPlayers(server);
    return await measure(server);
  } finally {
    server.close();
    rmSync(folder, { recursive: true });
  }
}) satisfies Measure;
