/*
 * Runs the push worker without a browser: a stubbed worker scope collects the listeners that the
 * module adds while it loads, and the tests hand them made-up events. What a listener passes to
 * waitUntil is awaited before the mocks are checked. The stub must therefore stand before the
 * import.
 */
import { beforeAll, expect, test, vi } from 'vitest';

const SCOPE = 'https://game.example/';
const listeners = new Map<string, (event: object) => void>();
const showNotification = vi.fn();
const clients = { matchAll: vi.fn(), openWindow: vi.fn() };

function tell(type: string, event: object): Promise<unknown> {
  // Resolves with the work given to waitUntil; a listener that never calls it would leave the test
  // hanging.
  return new Promise((waitUntil) => listeners.get(type)?.({ ...event, waitUntil }));
}

beforeAll(async () => {
  const addEventListener = listeners.set.bind(listeners);
  vi.stubGlobal('self', { registration: { scope: SCOPE, showNotification }, clients, addEventListener });
  await import('./pushWorker');
});

// A relative address is resolved against the scope, one of another origin falls back to it, and
// text that is no JSON becomes the body.
test.each([
  ['{"title":"x","url":"./?n=rank"}', 'x', '', `${SCOPE}?n=rank`],
  ['{"url":"https://other.example/"}', 'Corvena', '', SCOPE],
  ['plain words', 'Corvena', 'plain words', SCOPE],
])('the payload %s is shown, and leads into the game', async (text, title, body, url) => {
  await tell('push', { data: { json: () => JSON.parse(text), text: () => text } });
  expect(showNotification).toHaveBeenLastCalledWith(title, expect.objectContaining({ body, data: { url } }));
});

test('a tap goes to the open game, and opens one only when there is none', async () => {
  const notification = { close() {}, data: { url: `${SCOPE}?n=daily` } };
  const game = { url: SCOPE, postMessage: vi.fn(), focus: vi.fn() };
  clients.matchAll.mockResolvedValueOnce([game]).mockResolvedValueOnce([]);
  await tell('notificationclick', { notification });
  expect(game.postMessage).toHaveBeenCalledWith({ type: 'push-open', ...notification.data });
  expect(clients.openWindow).not.toHaveBeenCalled();
  await tell('notificationclick', { notification });
  expect(clients.openWindow).toHaveBeenCalledWith(notification.data.url);
});
