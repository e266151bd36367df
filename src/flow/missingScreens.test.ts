// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { lazyUi } from '@/base/loading/lazyUi';
import type { Game } from '@/core/Game';
import { installDevice } from '../../tests/support/standIns/device';
import { watchMissingScreens } from './missingScreens';
import '@/account/client/serverCall';
import '@/lobby/install/updateBar';

const { showToast } = vi.hoisted(() => ({ showToast: vi.fn() }));
vi.mock('@/hud/race/Notices', () => ({ showToast }));

const game = { state: 'menu', online: {}, account: {}, mp: {}, hud: {} } as Game;
watchMissingScreens(game);

test.each([
  ['menu', { id: 'next' }, 'https://corvena.test/?v=next'],
  ['running', { id: 'next' }, 'Atualização pronta'],
  ['menu', { id: 'dev' }, 'Recarregue a página'],
  ['menu', null, 'Sem conexão'],
] as const)('a screen that is missing in the state "%s" while the site serves %j', async (state, served, outcome) => {
  installDevice({ url: 'https://corvena.test/' });
  const told = vi.fn();
  Object.assign(location, { replace: told });
  showToast.mockImplementation((_, message) => told(message));
  vi.stubGlobal('fetch', async () => (served ? Response.json(served) : Promise.reject(new Error('offline'))));
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  Object.assign(game, { state });

  // As the bundler does.
  const shop = lazyUi(async () => {
    window.dispatchEvent(new Event('vite:preloadError'));
    throw new Error('404');
  }, Object);
  await shop.fetch();
  await vi.waitFor(() => expect(told).toHaveBeenCalled());
  expect(told.mock.calls.map(String)).toEqual([expect.stringContaining(outcome)]);
});
