// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { subscriptionsOf } from '../../../server/push/pushStore';
import { TEST_PASSWORD, TestServer } from '../../../server/testing/TestServer';
import { AccountClient } from '../AccountClient';
import { login, logout, register } from '../api/signIn';
import { resyncWebPush, subscribeWebPush } from './webPush';

afterEach(() => vi.unstubAllGlobals());

test('a browser tells of nobody who has signed out, and of its player again after the next sign-in', async () => {
  const server = new TestServer();
  vi.stubGlobal('fetch', server.fetch);
  // Empty classes and an empty object are enough for push to count as supported here; none of them
  // has a method that could make a subscription.
  for (const name of ['PushManager', 'Notification']) vi.stubGlobal(name, class {});
  vi.stubGlobal('isSecureContext', true);
  // `serviceWorker` hangs on `navigator`, so it is not a global that `stubGlobal` could replace.
  Object.defineProperty(navigator, 'serviceWorker', { value: {}, configurable: true });
  const account = new AccountClient();
  await register(account, 'Ana', TEST_PASSWORD, true);
  const told = () => subscriptionsOf(server.backEnd, 1).length;

  // The array is filled from left to right, so the count is taken after the subscribing has
  // finished. Null means that there was no failure to show.
  expect([await subscribeWebPush(account), told()]).toEqual([null, 1]);
  await logout(account);
  expect([account.hasSession, told()]).toEqual([false, 0]);
  await login(account, 'Ana', TEST_PASSWORD);
  // No second `subscribeWebPush`: the browser kept its subscription through the sign-out, and this
  // only hands it to the server again.
  await resyncWebPush(account);
  expect(told()).toBe(1);
});
