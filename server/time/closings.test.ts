import { afterEach, expect, onTestFinished, test, vi } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { earn } from '../wallet/ledger';
import { HOUR_MS, MINUTE_MS, SECOND_MS } from './calendar';
import { type Closing, closeWhatIsDue, isClosed } from './closings';
import { playerByPlayer } from './playerByPlayer';

afterEach(() => void vi.restoreAllMocks());

test('each period closes once; one that fails halfway pays nothing, holds up no other, and is tried again', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  let broken = true;
  const prizes: Closing = {
    what: 'prizes',
    due: () => ['monday', 'tuesday', 'wednesday'],
    close(backEnd, day) {
      earn(backEnd, ana.id, 'gold', 100, `prize:${day}`);
      if (broken && day === 'tuesday') throw new Error('halfway');
    },
  };
  const goldAfterLook = () => {
    server.advance(MINUTE_MS);
    closeWhatIsDue(server.backEnd, [prizes]);
    return ana.user().gold;
  };

  expect(goldAfterLook()).toBe(200);
  broken = false;
  expect([goldAfterLook(), goldAfterLook()]).toEqual([300, 300]);
});

test('a player who cannot be paid holds up nobody, and is paid within an hour of when it works again', async () => {
  const said = vi.spyOn(console, 'error').mockImplementation(() => {});
  const server = new TestServer();
  const players = [await server.signUp('Ana'), await server.signUp('Bia'), await server.signUp('Caio')];
  let fault: Error | null = null;
  const season = playerByPlayer({
    what: 'season',
    due: () => ['s1'],
    next: ({ store }, _, lastId) => store.count`SELECT id FROM accounts WHERE id > ${lastId} ORDER BY id LIMIT 1`,
    closeFor(backEnd, period, accountId) {
      earn(backEnd, accountId, 'gold', 100, `prize:${period}`);
      if (fault && accountId !== players[2].id) throw fault;
    },
  });
  const lookAfter = (ms: number) => {
    server.advance(ms);
    closeWhatIsDue(server.backEnd, [season]);
    return [...players.map((player) => player.user().gold), said.mock.calls.length];
  };

  // That is nobody's own fault: all wait for the next look.
  fault = Object.assign(new Error('full'), { code: 'SQLITE_FULL' });
  expect(lookAfter(MINUTE_MS)).toEqual([0, 0, 0, 1]);
  fault = new Error('broken');
  expect(lookAfter(MINUTE_MS)).toEqual([0, 0, 100, 2]);
  expect(said).toHaveBeenLastCalledWith('The closing "season" of s1 failed for Ana.', fault);
  expect(lookAfter(MINUTE_MS)).toEqual([0, 0, 100, 2]);
  expect(isClosed(server.backEnd, 'season', 's1')).toBe(false);
  fault = null;
  players.push(await server.signUp('Too late'));
  expect(lookAfter(HOUR_MS)).toEqual([100, 100, 100, 0, 2]);
  expect(isClosed(server.backEnd, 'season', 's1')).toBe(true);
});

test('what is too much at once is done in parts, and what is listed after it waits for the last one', () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  const server = new TestServer();
  const done: unknown[] = [];
  const season: Closing = {
    what: 'season',
    due: () => ['s1'],
    closePart(_, period, reached) {
      done.push([period, reached]);
      server.advance(SECOND_MS);
      return reached < 20 ? reached + 10 : 'done';
    },
  };
  const sweep: Closing = { what: 'sweep', due: () => ['monday'], close: () => void done.push('sweep') };
  closeWhatIsDue(server.backEnd, [season, sweep]);
  expect(done).toEqual([['s1', 0]]);
  vi.runAllTimers();
  expect(done).toEqual([['s1', 0], ['s1', 10], ['s1', 20], 'sweep']);
});
