/*
 * Plays one radio conversation against a test relay, with a signed-in talker, a guest, and an
 * account that enters with its ear off. The steps share one clock and the frames each client has
 * gathered, so their order matters.
 */
import { expect, test } from 'vitest';
import type { RadioPacket } from '@/group/radio/radioRecords';
import { type TestClient, TestRelay } from '../../testing/TestRelay';

const SOUND = 'VVVV';

test('an account talks to all who listen, for twenty seconds at a time', async () => {
  const relay = new TestRelay();
  const [ana, beto] = await Promise.all(['Ana', 'Beto'].map((name) => relay.server.signUp(name)));
  const talker = await relay.enter({ token: ana.token });
  const listener = await relay.enter();
  const deaf = await relay.enter({ token: beto.token, ear: 0 });
  const say = (client: TestClient, packet: RadioPacket) => client.send({ t: 'radio', ...packet });
  const heard = (client: TestClient) => client.all('radio').map(({ t, ...msg }) => msg);

  await say(listener, { a: 'on' });
  expect(heard(listener)).toMatchObject([{ a: 'deny', why: 'guest' }]);
  // Drops the refusal, since the exact comparison below takes in all that the guest has received.
  listener.frames.length = 0;

  // No turn is open yet, so this sound is dropped without an answer.
  await say(talker, { a: 'au', d: SOUND });
  await say(talker, { a: 'on' });
  await say(talker, { a: 'au', d: SOUND });
  const { id } = talker;
  expect(heard(listener)).toEqual([
    { a: 'on', id },
    { a: 'au', id, d: SOUND },
  ]);
  expect(heard(deaf)).toEqual([]);
  // Whoever listens again in the middle of a turn is let in without a beep.
  await say(deaf, { a: 'ear', on: true });
  relay.pass(19);
  await say(talker, { a: 'au', d: SOUND });
  expect(heard(deaf)).toEqual([
    { a: 'on', id, q: 1 },
    { a: 'au', id, d: SOUND },
  ]);
  // Now 20 seconds have passed since the turn began, and the end itself counts as too late: the
  // sound is refused instead of passed on.
  relay.pass(1);
  await say(talker, { a: 'au', d: SOUND });
  expect([heard(talker).at(-1), heard(deaf).at(-1)]).toMatchObject([
    { a: 'deny', why: 'long' },
    { a: 'off', id },
  ]);

  await say(talker, { a: 'on' });
  talker.cut();
  expect(heard(listener).at(-1)).toEqual({ a: 'off', id });

  // The session stays the same; the terms are read again when a turn begins.
  relay.server.backEnd.store.run`UPDATE accounts SET terms = '' WHERE id = ${beto.id}`;
  await say(deaf, { a: 'on' });
  expect(heard(deaf).at(-1)).toMatchObject({ a: 'deny', why: 'terms' });
});
