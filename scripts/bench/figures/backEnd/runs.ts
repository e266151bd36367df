// The back end with 100,000 accounts on every board, in a real file: a run's report, its score and the rankings.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { TestServer } from '../../../../server/testing/TestServer';
import { drive } from '../../../../server/testing/testRuns';
import { type Figure, type Measure, percentile } from '../../figure';
import { fillBoards } from '../../fullBoards';

/**
 * With 300 samples of each request, the 99 % figure is the third longest, so two outliers don't
 * decide it.
 */
const ROUNDS = 300;
const BUDGET_MS = 20;

async function measure(server: TestServer): Promise<Figure[]> {
  const player = await server.signUp('Ana');
  const times: Record<string, number[]> = {};
  // Keeps the time under the request's name. The names come out in the order of their first call,
  // which is the order of the figures. A request that fails ends the whole measurement and leaves
  // no sample.
  async function timed(name: string, request: () => Promise<unknown>): Promise<void> {
    const start = performance.now();
    await request();
    times[name] ??= [];
    times[name].push(performance.now() - start);
  }

  // Short runs, so that the player's place is counted from the far end of the board.
  for (let round = 0; round < ROUNDS; round++) {
    // Both runs are driven before any clock starts, so the samples hold the requests alone. The
    // report and the score share one run, and the daily score has its own.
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
    await fillBoards(server.backEnd);
    // Without this `await`, the server would be closed and its folder deleted while the requests
    // are still under way.
    return await measure(server);
  } finally {
    server.close();
    rmSync(folder, { recursive: true });
  }
}) satisfies Measure;
