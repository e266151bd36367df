// Runs for tests of what follows from them: a ticket, the time that the run takes, and its result.
import type { BackEnd } from '../BackEnd';
import { logRun } from '../runs/runLog';
import { SECOND_MS } from '../time/calendar';
import type { TestServer } from './TestServer';

type Driver = TestServer['guest'];

const CRUISING_SPEED = 60;
const NO_DEEDS = { mode: 'classic', nearMisses: 0, escapes: 0, boostTime: 0, bestCombo: 0 } as const;

/** Starts a run and lets its time pass. Answers a body that every route for results accepts. */
export async function drive(server: TestServer, driver: Driver, distance: number, dev = '') {
  const { ticket } = await driver.ok('POST /api/progress/start', { dev });
  const seconds = Math.max(5, distance / CRUISING_SPEED);
  server.advance(seconds * SECOND_MS);
  return { ...NO_DEEDS, ticket, distance, seconds, dev };
}

/** For what is only for those who have raced so often. */
export function logRaces(backEnd: BackEnd, accountId: number, races: number): void {
  const run = { ...NO_DEEDS, accountId, startedAt: backEnd.clock.now(), model: 'falke', distance: 1000, seconds: 30 };
  for (let race = 0; race < races; race++) logRun(backEnd, run, 0);
}
