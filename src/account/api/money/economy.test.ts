// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import { TestServer } from '../../../../server/testing/TestServer';
import { market, meritRedeem, spin } from './economy';

afterEach(() => vi.unstubAllGlobals());

test('what is pressed again after a lost answer is paid once', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  server.give('Ana', { gems: 100, tickets: 20 });
  const account = Object.assign(new AccountClient(), { token: ana.token, user: ana.user() });
  let isCut = false;
  vi.stubGlobal('fetch', async (url: string, init: RequestInit) => {
    // The server has handled the request before the cut, so only the answer is lost and the
    // purchase may already stand.
    const answer = await server.fetch(url, init);
    if (isCut) throw new TypeError('cut');
    return answer;
  });
  const twice = async (act: () => Promise<{ ok: boolean; net?: boolean }>) => {
    isCut = true;
    expect(await act()).toMatchObject({ ok: false, net: true });
    isCut = false;
    expect(await act()).toMatchObject({ ok: true });
  };

  server.setSwitch('merito', false);
  const look = { model: 'kaze' };
  await twice(() => market(account, { act: 'sell', look, name: 'Noite', price: 0 }));
  await twice(() => spin(account, 10));
  // Ten of the 20 tickets are gone: a second charge for the repeated spin would have left none.
  expect(account.user).toMatchObject({ gems: 85, tickets: 10 });
  // Another press is another one.
  await spin(account, 5);
  // A count of 5 makes another nonce key than 10 did, so this spin is charged: 10 - 5 = 5.
  expect(account.user?.tickets).toBe(5);
  // The build was sent for sale twice, yet one listing exists.
  expect(await market(account, { act: 'mine' })).toMatchObject({ missing: false, listings: { length: 1 } });
  // The reply's own list called `missing` comes out as `lacking`, since `missing` in the answer
  // tells whether the server has a market.
  expect(await market(account, { act: 'quote', look: { model: 'senko' } })).toMatchObject({ lacking: ['o carro'] });
  expect(await meritRedeem(account, 'ouro', '')).toMatchObject({ ok: false });
});
