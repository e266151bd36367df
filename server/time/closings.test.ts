import { expect, test, vi } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { earn } from '../wallet/ledger';
import { MINUTE_MS } from './calendar';
import { type Closing, closeWhatIsDue, MORE } from './closings';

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
  const { backEnd } = new TestServer();
  const done: string[] = [];
  const season: Closing = { what: 'season', due: () => ['s1'], close: () => done.push('part') < 3 && MORE };
  const sweep: Closing = { what: 'sweep', due: () => ['monday'], close: () => done.push('sweep') };
  closeWhatIsDue(backEnd, [season, sweep]);
  expect(done).toEqual(['part']);
  vi.runAllTimers();
  vi.useRealTimers();
  expect(done).toEqual(['part', 'part', 'part', 'sweep']);
});
