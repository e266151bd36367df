import { expect, onTestFinished, test, vi } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { earn } from '../wallet/ledger';
import { MINUTE_MS, SECOND_MS } from './calendar';
import { type Closing, closeWhatIsDue } from './closings';

test('each period closes once; one that fails halfway pays nothing, and is closed at the next look', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  let broken = true;
  const prizes: Closing = {
    what: 'prizes',
    due: () => ['monday', 'tuesday'],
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

  expect(goldAfterLook()).toBe(100);
  broken = false;
  expect([goldAfterLook(), goldAfterLook()]).toEqual([200, 200]);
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
