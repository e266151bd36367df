// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { AccountClient } from '@/account/AccountClient';
import type { AccountUser } from '@/account/accountUser';
import { TOKEN_KEY } from '@/account/client/tokenKey';
import { followRanked, RankedState } from './RankedState';

afterEach(() => vi.unstubAllGlobals());

test.each([
  { who: 'a guest who signs in', token: null, asks: true },
  { who: 'a returning player, whose rank the lobby has asked for already', token: 'token', asks: false },
])('after a change of account the rank is asked for anew: $who', ({ token, asks }) => {
  const asked: string[] = [];
  vi.stubGlobal('fetch', async (url: string) => {
    asked.push(new URL(url, location.href).pathname);
    return Response.json({ ok: false });
  });
  localStorage.clear();
  if (token) localStorage.setItem(TOKEN_KEY, token);
  const account = new AccountClient();
  const ranked = new RankedState(account);
  account.token = 'token';
  account.user = { name: 'Ana' } as AccountUser;
  followRanked({ account, ranked });
  expect(asked.includes('/api/ranked')).toBe(asks);
});
