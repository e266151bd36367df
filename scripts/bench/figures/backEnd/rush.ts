// A good evening: two hundred drivers in races, and meanwhile five people a second who sign in, look around and drive
// alone. The server runs as players meet it, with 100,000 accounts.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { sum } from '@/base/collections/samples';
import { BackEnd } from '../../../../server/BackEnd';
import { readSettings } from '../../../../server/settings';
import { CrowdProcess } from '../../CrowdProcess';
import type { Figure, Measure } from '../../figure';
import { fillBoards } from '../../fullBoards';
import type { CrowdWork } from '../../relayCrowd';
import type { RushWork } from '../../rushCrowd';
import type { ServerWork } from '../../rushServer';

/** RUSH_SECONDS=5 for a first look. */
const SECONDS = Number(process.env.RUSH_SECONDS ?? 60);
/** Shared out among processes, which have to read all that they are told. */
const DRIVERS = { raceOf: 10, players: 100, processes: 2 } as const;
/** The countdown is over. */
const STARTED_MS = 9000;
const BUDGET_MS = { state: 50, answer: 250 } as const;

/**
 * Fills the file with a back end in this process and closes the store again, so that the server's
 * process finds the accounts there when it starts.
 */
async function fillStore(file: string): Promise<void> {
  const backEnd = new BackEnd(readSettings({ DATABASE: file }));
  await fillBoards(backEnd);
  backEnd.store.close();
}

async function measure(server: CrowdProcess<ServerWork>): Promise<Figure[]> {
  const url = await server.ask('address', null);
  const people = await CrowdProcess.gather<RushWork>('./rushCrowd.ts', url);
  // The racers and the people who look around are in separate processes, so that one crowd's work
  // doesn't hold up the clock of the other.
  const racers = await Promise.all(
    Array.from({ length: DRIVERS.processes }, () => CrowdProcess.gather<CrowdWork>('./relayCrowd.ts', url)),
  );
  const tellAll = () => Promise.all(racers.map((crowd) => crowd.ask('tally', null)));
  try {
    // Each process gets the whole of `DRIVERS` and brings its own 100 players: two of them make
    // the 200 drivers of the figures.
    await Promise.all(racers.map((crowd) => crowd.ask('join', DRIVERS)));
    await wait(STARTED_MS);
    // Asked for once the races are under way, and its answer is dropped. Only the tally after the
    // evening is used.
    await tellAll();
    // Both cover the same seconds. The server has to measure its own load, since `coreShare` sees
    // only the process that it runs in.
    const [share, evening] = await Promise.all([server.ask('load', SECONDS), people.ask('come', SECONDS)]);
    const states = await tellAll();
    // Percentiles of two processes can't be added up, so the worse one stands for both: 31 and 44
    // ms give 44. Lost states are counts, and are summed.
    const lateMs = Math.max(...states.map((tally) => tally.lateMs));
    return [
      { name: '200 drivers in races: states passed on, 99 %', value: lateMs, unit: 'ms', budget: BUDGET_MS.state },
      { name: 'the same: states lost', value: sum(states.map(({ lost }) => lost)), unit: '', budget: 0 },
      { name: 'requests meanwhile, 99 %', value: evening.answerMs, unit: 'ms', budget: BUDGET_MS.answer },
      { name: 'the same: of them', value: evening.requests / SECONDS, unit: 'a second' },
      { name: 'sign-ins meanwhile, 99 %', value: evening.signInMs, unit: 'ms' },
      { name: 'refused', value: evening.refused, unit: '', budget: 0 },
      { name: 'of one core', value: share, unit: '%' },
    ];
  } finally {
    for (const crowd of [people, ...racers]) crowd.end();
  }
}

export default (async () => {
  const folder = mkdtempSync(join(tmpdir(), 'corvena-bench-'));
  const file = join(folder, 'bench.sqlite');
  // The store must be full and closed before the server starts on the same file.
  await fillStore(file);
  const settings = { DATABASE: file, PORT: '0', HOST: '', STAND_INS: '' };
  // Port 0 lets the system choose a free one, which is why `measure` first asks for the address.
  const server = await CrowdProcess.gather<ServerWork>('./rushServer.ts', '', settings);
  try {
    // The `await` keeps the server and its folder in place until the measurement is over.
    return await measure(server);
  } finally {
    server.end();
    rmSync(folder, { recursive: true });
  }
}) satisfies Measure;
