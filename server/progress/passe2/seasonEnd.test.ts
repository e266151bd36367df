import { expect, onTestFinished, test, vi } from 'vitest';
import { TestServer } from '../../testing/TestServer';
import { DAY_MS } from '../../time/calendar';

test("whoever cannot be paid at a season's end keeps their missions of it, and nobody else any", async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => void vi.restoreAllMocks());
  const server = new TestServer();
  const { store } = server.backEnd;
  server.setTime('2027-02-07 12:00');
  const [ana, bia] = [await server.signUp('Ana'), await server.signUp('Bia')];
  for (const { name } of [ana, bia]) await server.admin('pass-xp', name, '4000');
  store.db.exec(`CREATE TRIGGER broken BEFORE INSERT ON letters
    WHEN new.account_id = ${ana.id} BEGIN SELECT RAISE(ABORT, 'broken'); END`);
  const rowsOf = ({ id }: typeof ana) => store.count`SELECT COUNT(*) FROM pass_missions WHERE account_id = ${id}`;
  const counts: number[][] = [];
  for (let day = 0; day < 6; day++) {
    for (const player of [ana, bia]) await player.ok('GET /api/passe2');
    counts.push([rowsOf(ana), rowsOf(bia)]);
    server.advance(DAY_MS);
  }
  // Of the season before, and of the day.
  expect(counts.slice(1)).toEqual(Array(5).fill([2, 1]));
});
