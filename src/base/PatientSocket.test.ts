// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { installNetwork } from '../../tests/support/standIns/relayLink';
import { PatientSocket } from './PatientSocket';

/** Enough for a frame there and back. */
const SOON_MS = 5;

/** An open line, and the server at its other end. */
function openLine() {
  // With `isThere` off the connection stays open but falls silent, as when a network dies.
  // Questions are counted even then.
  const server = { isThere: true, knowsPing: true, attempts: 0, asked: 0 };
  const told: string[] = [];
  installNetwork({
    delayMs: () => 0,
    accept(socket) {
      server.attempts++;
      const hear = (text: string) => {
        const { t } = JSON.parse(text);
        if (t === 'ping') server.asked++;
        if (!server.isThere) return;
        if (t === 'hello') socket.send('{"t":"hi"}');
        else if (server.knowsPing) socket.send('{"t":"pong"}');
      };
      return { hear, closed() {} };
    },
  });
  const line = new PatientSocket();
  onTestFinished(() => line.close());
  const open = () => {
    line.open({
      address: 'ws://localhost/',
      retry: { ms: [1000], spread: 0 },
      hello: () => ({ t: 'hello' }),
      hear: ({ t }) => void told.push(String(t)),
      lost: () => void told.push('lost'),
    });
    vi.advanceTimersByTime(SOON_MS);
  };
  return { server, told, line, open };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('a line that has died without a word is opened anew, and a living one is asked twice a minute', () => {
  const { server, told, line, open } = openLine();
  open();
  vi.advanceTimersByTime(10 * 60_000);
  expect([told, server.attempts]).toEqual([['hi'], 1]);
  // One question on opening, then one 25 s after each answer: 600 / 25 = 24 more in ten minutes.
  expect(server.asked).toBeLessThanOrEqual(25);
  server.isThere = false;
  const diedAt = performance.now();
  while (told.length === 1) vi.advanceTimersByTime(100);
  // At worst the server dies right after an answer: 25 s to the next question and 20 s of
  // patience, plus one 100 ms step of the loop.
  expect(performance.now() - diedAt).toBeLessThanOrEqual(45_100);
  server.isThere = true;
  vi.advanceTimersByTime(1000 + SOON_MS);
  expect(told).toEqual(['hi', 'lost', 'hi']);
  line.close();
  vi.advanceTimersByTime(10 * 60_000);
  // Closing also stops the timer, so neither a question nor a new try follows.
  expect([told.length, server.attempts]).toEqual([3, 2]);
});

test('who comes back to the page, or to a network, waits neither for the next question nor for the next try', () => {
  const { server, told, open } = openLine();
  open();
  server.isThere = false;
  // Coming back asks at once and allows 6 s for the answer instead of 20.
  document.dispatchEvent(new Event('visibilitychange'));
  vi.advanceTimersByTime(6000);
  expect(told).toEqual(['hi', 'lost']);
  server.isThere = true;
  // The line is already lost and its next try is 1 s away; this event connects immediately, so a
  // few milliseconds are enough.
  window.dispatchEvent(new Event('online'));
  vi.advanceTimersByTime(SOON_MS);
  expect(told).toEqual(['hi', 'lost', 'hi']);
});

test('a server that does not know the question is not taken for a dead one', () => {
  const { server, told, open } = openLine();
  server.knowsPing = false;
  open();
  window.dispatchEvent(new Event('online'));
  vi.advanceTimersByTime(10 * 60_000);
  // The greeting ends the wait to be let in, and without a first pong no further question is
  // asked. The one counted went out on opening, and the online event adds none.
  expect([told, server.attempts, server.asked]).toEqual([['hi'], 1, 1]);
});
