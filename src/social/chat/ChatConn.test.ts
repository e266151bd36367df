// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { installNetwork } from '../../../tests/support/standIns/relayLink';
import { ChatConn, type ChatEvent } from './ChatConn';

/** Enough for a frame there and back. */
const SOON_MS = 5;
const HELLO = { t: 'hello', me: { n: 'Ana', post: true }, hist: [], slow: 3000, online: 1 };

/** A connection whose far end the test speaks for. */
function setUp({ token = 'key' } = {}) {
  const events: ChatEvent[] = [];
  const attempts: { url: string; at: number }[] = [];
  const sent: { t: string }[] = [];
  // Empty until a socket is accepted. Each new connection replaces both functions, so the test
  // speaks on the newest socket after a reconnect.
  const far = { say(_frame: object | string) {}, close() {} };
  installNetwork({
    delayMs: () => 0,
    accept(socket, url) {
      attempts.push({ url, at: performance.now() });
      far.say = (frame) => socket.send(typeof frame === 'string' ? frame : JSON.stringify(frame));
      far.close = socket.close;
      // Pings are left out of `sent`, so that the exact lists expected below don't depend on the
      // heartbeat.
      return { hear: (text) => void (text.includes('"ping"') || sent.push(JSON.parse(text))), closed() {} };
    },
  });
  const host = {
    token: () => token,
    onEvent: (event: ChatEvent) => void events.push(event),
    askTerms: async () => true,
  };
  const conn = new ChatConn('dm-1-2', host, 'Beto');
  // A string goes out as it is, which lets a test send broken JSON. The clock must move on before
  // the frame arrives.
  const hear = (frame: object | string) => {
    far.say(frame);
    vi.advanceTimersByTime(SOON_MS);
  };
  /** How long it takes until the next attempt. */
  const nextAttempt = () => {
    far.close();
    vi.advanceTimersByTime(SOON_MS);
    const lostAt = performance.now();
    const before = attempts.length;
    // Ends only when a new attempt is made, so call it only where a retry is due. The steps of 25
    // ms can make the measured wait that much too long.
    while (attempts.length === before) vi.advanceTimersByTime(25);
    vi.advanceTimersByTime(SOON_MS);
    return attempts[before].at - lostAt;
  };
  const start = () => {
    conn.start();
    vi.advanceTimersByTime(SOON_MS);
  };
  return { conn, events, attempts, sent, hear, start, nextAttempt };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('it says who it is, and sends nothing else before the hello', () => {
  const { conn, events, attempts, sent, hear, start } = setUp();
  start();
  expect(attempts[0].url).toMatch(/\/chat\?c=dm-1-2$/);
  expect(sent).toEqual([{ t: 'auth', token: 'key', w: 'Beto', tv: 1 }]);
  // The socket is open, but `on` turns true only with the hello, so the frame is refused.
  expect(conn.send({ t: 'reauth' })).toBe(false);
  hear('{no frame');
  hear({ t: 'pong' });
  hear(HELLO);
  // The broken frame and the pong reach nobody. The state comes first because the connection is
  // marked as on before the hello is passed along.
  expect(events.map(({ t }) => t)).toEqual(['state', 'hello']);
  expect(conn.send({ t: 'reauth' })).toBe(true);
  vi.advanceTimersByTime(SOON_MS);
  expect(sent.map(({ t }) => t)).toEqual(['auth', 'reauth']);
});

test('after each loss it waits longer, until a hello; when it is stopped it stays away', () => {
  const { conn, events, attempts, hear, start, nextAttempt } = setUp();
  start();
  // The sixth loss finds no longer wait in the table and repeats the last. Each wait may stray by
  // a quarter, so 1500 allows 1125 to 1875, plus 30 for the clock's steps.
  for (const ms of [1500, 4000, 8000, 15_000, 30_000, 30_000]) {
    const waited = nextAttempt();
    expect(waited).toBeGreaterThanOrEqual(0.75 * ms);
    expect(waited).toBeLessThanOrEqual(1.25 * ms + 30);
  }
  hear(HELLO);
  // The hello has set the losses back to zero, so the first wait applies again: 1875 at most, plus
  // a step of 25.
  expect(nextAttempt()).toBeLessThanOrEqual(1900);
  hear(HELLO);
  const before = attempts.length;
  events.length = 0;
  conn.stop();
  // The second stop changes no state, so just one event is expected.
  conn.stop();
  vi.advanceTimersByTime(60_000);
  expect([events, attempts.length]).toEqual([[{ t: 'state', on: false }], before]);
});

test('a refused channel is left alone until it is reset, and a guest has none', () => {
  const { conn, attempts, hear, start } = setUp();
  start();
  hear({ t: 'denied', error: 'Só para amigos.' });
  conn.start();
  // Longer than the longest wait of 37.5 seconds, so a retry would have shown by now.
  vi.advanceTimersByTime(60_000);
  expect([conn.isDenied, attempts.length]).toEqual([true, 1]);
  conn.reset();
  // The reset only lifts the refusal and leaves the line closed; connecting takes another start.
  start();
  expect(attempts).toHaveLength(2);

  const guest = setUp({ token: '' });
  guest.start();
  expect(guest.attempts).toHaveLength(0);
});

test('terms that the server asks for are accepted, and then it is told', async () => {
  const { sent, hear, start } = setUp();
  start();
  hear(HELLO);
  hear({ t: 'err', error: 'Aceite os termos.', terms: 1 });
  // The async form lets promises settle between timers: the reauth is sent only after the awaited
  // answer about the terms.
  await vi.advanceTimersByTimeAsync(SOON_MS);
  expect(sent.at(-1)).toEqual({ t: 'reauth' });
});
