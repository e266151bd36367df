// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { bootMark } from '@/base/perfLog';
import type { Game } from '@/core/Game';
import { applyLaunch } from '@/shell/launch/launchConfig';
import { installArrival } from './arrivalLauncher';

// Ties a free menu to being signed in, so the guest's notice cannot open before the account
// changes.
vi.mock('@/core/gameQueries', () => ({ isMenuFree: ({ account }: Game) => account.user !== null }));

const WEEK = { ok: true, open: true, week: '2026-W42', left: 60_000, info: { off: 40, slots: 6 } };
/**
 * A version not yet recorded makes the arrival matter even to a guest, for whom the warehouse is
 * not asked.
 */
const RELEASE = { versoes: [{ versao: '9.0', itens: ['Oi'] }] };

test('boxes that were found for a guest are asked for again when the player has signed up meanwhile', async () => {
  vi.useFakeTimers();
  vi.stubGlobal('fetch', async (address: string) =>
    Response.json(address.includes('mercado') ? WEEK : address.includes('novidades') ? RELEASE : { ok: true }),
  );
  applyLaunch({ chegou: true, mercado: true });
  const account = { token: null, user: null };
  installArrival({ account, onb: { popupsAllowed: true } } as Game);
  bootMark('menu');
  await vi.advanceTimersByTimeAsync(10_000);
  // The token no longer equals the null kept with the arrival, so openInMenu gathers again.
  Object.assign(account, { token: 'a', user: {} });
  await vi.advanceTimersByTimeAsync(10_000);
  // Fake timers do not drive the dialog's dynamic import, so it is awaited before the clock moves
  // on.
  await vi.dynamicImportSettled();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(document.querySelector('[data-k="galpao"] small')?.textContent).toBe('-40% · só para você');
});
