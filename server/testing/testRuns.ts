// Runs for tests of what follows from them: a ticket, the time that the run takes, and its result.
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
