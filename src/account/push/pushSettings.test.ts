// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { TEST_PASSWORD, TestServer } from '../../../server/testing/TestServer';
import { AccountClient } from '../AccountClient';
import { register } from '../api/signIn';
import { mountPushGroup } from './pushSettings';

afterEach(() => vi.unstubAllGlobals());

test('a player who is recognised with the settings open gets the notices of their account', async () => {
  // No request leaves the test, because the server object answers every fetch in its place.
  vi.stubGlobal('fetch', new TestServer().fetch);
  const account = new AccountClient();
  const host = { signIn() {}, tellsOfContainers: () => false, cxNotify: () => true, setCxNotify() {} };
  const group = mountPushGroup(account, document.body, host);
  const row = (id: string) => document.getElementById(id);

  group.show();
  // The wait proves that the group has been painted signed out; without it the next check would
  // pass on an empty section.
  await expect.poll(() => row('push-desc')).not.toBeNull();
  expect(row('mail-news-row')).toBeNull();
  await register(account, 'Ana', TEST_PASSWORD, true);
  // The player's key differs from the one loaded under, so this call loads anew instead of merely
  // redrawing.
  group.paint();
  await expect.poll(() => row('mail-news-row')).not.toBeNull();
});
