import { expect, test, vi } from 'vitest';
import { TestServer } from '../testing/TestServer';
import { earn } from '../wallet/ledger';
import { MINUTE_MS } from './calendar';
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
