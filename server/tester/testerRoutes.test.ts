/*
 * Takes one player through the closed test in order: both switches off, then the list, then the
 * opening. Each step relies on the sign-up and the switches of the steps before it.
 */
import { expect, test } from 'vitest';
import { lettersOf } from '../economy/letters';
import { TestServer } from '../testing/TestServer';
import { MINUTE_MS } from '../time/calendar';

test('the closed test: shut, taking names, open; its bonus is paid once, and only in the store build', async () => {
  const server = new TestServer();
  const ana = await server.signUp('Ana');
  const signUp = (email: string) => ana.call('POST /api/tester', { email, plt: 'android' });
  const claim = async (userAgent: string) => {
    const headers = { Authorization: `Bearer ${ana.token}`, 'User-Agent': userAgent };
    const answer = await server.app.request('/api/tester/claim', { method: 'POST', headers, body: '{"play":true}' });
    return (await answer.json()).paid;
  };
  expect([(await signUp('ana@mail.example')).ok, await claim('CorvenaPlay')]).toEqual([false, false]);

  server.setSwitch('testerList', true);
  expect((await signUp('ana@mail')).ok).toBe(false);
  await signUp('ana@mail.example');
  // Spaces and capitals make no second tester, so the count stays at 1.
  expect(await signUp(' ANA@mail.example')).toMatchObject({ count: 1 });

  server.setSwitch('testerOpen', true);
  // Gives the invitation its time to go out before the bonus is claimed.
  server.advance(MINUTE_MS);
  // Another browser gets nothing and does not use up the bonus; the repeated claim is answered
  // with false.
  expect([await claim('Chrome'), await claim('CorvenaPlay'), await claim('CorvenaPlay')]).toEqual([false, true, false]);
  expect(lettersOf(server.backEnd, ana.id).slice(0, 2)).toMatchObject([
    { reward: { gold: 5000, tickets: 10, tag: 'tester' } },
    { title: 'O teste da Play Store abriu!' },
  ]);
});
