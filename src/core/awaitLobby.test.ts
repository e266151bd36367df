// @vitest-environment happy-dom
import { afterEach, expect, it, vi } from 'vitest';
import { awaitLobby } from './awaitLobby';
import type { Game } from './Game';

afterEach(() => vi.useRealTimers());

it('a link waits for the title, a known player and a free lobby, and gives way to a later one', async () => {
  vi.useFakeTimers();
  document.body.innerHTML = '<div id="boot"></div>';
  const rest = { siege: {}, online: {}, mp: {}, queue: {}, party: {}, starter: {}, onb: { fresh: false } };
  const account = { hasSession: true, loggedIn: false };
  const game = { ...rest, account, state: 'menu', hud: { current: 'menu' } } as unknown as Game;
  const told: string[] = [];
  const follow = (link: string) => awaitLobby(game).then((isFree) => told.push(`${link} ${isFree}`));

  // The boot is not done, so this link and the next hang on its event and do not poll yet.
  void follow('first');
  await vi.advanceTimersByTimeAsync(60_000);
  void follow('second');
  document.getElementById('boot')?.classList.add('done');
  window.__corvenaBootDone = { firstRun: false, app: true, guest: false };
  dispatchEvent(new Event('corvena:boot-done'));
  await vi.advanceTimersByTimeAsync(5000);
  // The second call raised lastLink, so the first gives up at its first check. The second polls
  // on, because there is a session that is not logged in.
  expect(told).toEqual(['first false']);

  account.loggedIn = true;
  game.hud.current = 'garage';
  await vi.advanceTimersByTimeAsync(5000);
  game.hud.current = 'menu';
  // One polling interval is enough to notice the free menu.
  await vi.advanceTimersByTimeAsync(250);
  expect(told).toEqual(['first false', 'second true']);

  game.hud.current = 'garage';
  void follow('forgotten');
  await vi.advanceTimersByTimeAsync(1000);
  // The phone sleeps, and its timers with it.
  vi.setSystemTime(Date.now() + 3_600_000);
  // The lobby is free again, but awaitMoment asks isWanted before isFree, and the hour's jump has
  // passed the limit of ten minutes.
  game.hud.current = 'menu';
  await vi.advanceTimersByTimeAsync(1000);
  expect(told.at(-1)).toBe('forgotten false');
});
