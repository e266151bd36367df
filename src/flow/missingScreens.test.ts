// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { lazyUi } from '@/base/loading/lazyUi';
import type { Game } from '@/core/Game';
import type { ScreenName } from '@/hud/HudSlots';
import { FakeStorage, installDevice } from '../../tests/support/standIns/device';
import { watchMissingScreens } from './missingScreens';
import '@/account/client/serverCall';
import '@/lobby/install/updateBar';

/**
 * Vitest lifts vi.mock above the imports, so the spy has to be made in vi.hoisted to exist when
 * the mock's factory runs.
 */
const { showToast } = vi.hoisted(() => ({ showToast: vi.fn() }));
vi.mock('@/hud/race/Notices', () => ({ showToast }));

const rest = { siege: {}, online: {}, account: {}, mp: {}, queue: {}, party: {}, starter: {} };
/**
 * The cast hides how little of a game this is. A field that the watcher newly reads has to be
 * added here.
 */
const game = { ...rest, state: 'menu', hud: { current: 'menu' } } as Game;
// Registered once for the whole file; the tests change the current screen of this same game
// instead of building another.
watchMissingScreens(game);

/**
 * The load always fails, and the file's name is the error's text, which is how one lost file is
 * told from another.
 */
const lostScreen = (file: string) => lazyUi(() => Promise.reject(new Error(file)), Object);

/**
 * Gives each test an empty session storage, so reloads noted by an earlier one do not count.
 * Addresses, reloads and toasts land in one list, in the order they happen; a null answer makes
 * the fetch fail as if offline.
 */
function visit(screen: ScreenName, served: object | null) {
  installDevice({ url: 'https://corvena.test/' });
  vi.stubGlobal('sessionStorage', new FakeStorage());
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.stubGlobal('fetch', async () => (served ? Response.json(served) : Promise.reject(new Error('offline'))));
  const told: string[] = [];
  vi.stubGlobal('history', { replaceState: (_state: unknown, _title: string, to: URL) => told.push(String(to)) });
  Object.assign(location, { reload: () => told.push('reload') });
  showToast.mockImplementation((_, message) => told.push(String(message)));
  game.hud.current = screen;
  return told;
}

test.each([
  ['menu', { id: 'next' }, 'https://corvena.test/?v=next,reload'],
  ['garage', { id: 'next' }, 'Atualização pronta'],
  ['menu', { id: 'dev' }, 'reload'],
  ['garage', { id: 'dev' }, 'Recarregue a página'],
  ['menu', null, 'Sem conexão'],
] as const)('a lost screen over "%s" while the site serves %j', async (screen, served, outcome) => {
  const told = visit(screen, served);
  await lostScreen('a.js').fetch();
  await vi.waitFor(() => expect(told.join()).toContain(outcome));
});

test('the page reloads once for a file, and never for one that nobody waits for', async () => {
  const told = visit('menu', { id: 'dev' });
  // A warm-up is no wait of the player's. Had it reloaded or told anything, the list at the end
  // would hold a fourth entry.
  await lostScreen('a.js').warm();
  // The first two names each earn a reload. The second 'a.js' has had its own, so the watcher
  // falls back to the message.
  for (const file of ['a.js', 'b.js', 'a.js']) {
    const before = told.length;
    await lostScreen(file).fetch();
    await vi.waitFor(() => expect(told.length).toBe(before + 1));
  }
  expect(told).toEqual(['reload', 'reload', expect.stringContaining('Recarregue')]);
});
