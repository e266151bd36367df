import { expect, test, vi } from 'vitest';
import { TestServer } from './testing/TestServer';
import { DAY_MS } from './time/calendar';
import { closeWhatIsDue } from './time/closings';
import { CLOSINGS } from './timetable';

/** One row a player and show, and the last ones are kept for a day. */
const SMALL = 'live_show_gold';

test('a daily sweep deletes all that is old, however much it is, and looks through no large table for it', () => {
  const server = new TestServer();
  const { store, clock } = server.backEnd;
  const issue = (name: string, endsAt: number) =>
    store.insert('run_tickets', { id: name, dev: 'a phone', issuedAt: 0, endsAt });
  for (let nth = 0; nth < 250; nth++) issue(`old ${nth}`, clock.now());
  issue('new', clock.now() + 30 * DAY_MS);
  const prepared = vi.spyOn(store.db, 'prepare');
  server.advance(30 * DAY_MS);
  closeWhatIsDue(server.backEnd, CLOSINGS);
  expect(store.column`SELECT id FROM run_tickets`).toEqual(['new']);

  const deletions = prepared.mock.calls
    .map(([sql]) => sql)
    .filter((sql) => /^\s*DELETE/.test(sql) && !sql.includes(SMALL));
  expect(deletions.length).toBeGreaterThan(20);
  const planOf = (sql: string) =>
    JSON.stringify(store.db.prepare(`EXPLAIN QUERY PLAN ${sql}`).all(Array(sql.split('?').length - 1).fill(0)));
  expect(deletions.filter((sql) => /SCAN (?!json_each)/.test(planOf(sql)))).toEqual([]);
});
