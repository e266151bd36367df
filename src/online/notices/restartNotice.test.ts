// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import type { Game } from '@/core/Game';
import { installPage } from '../../../tests/support/game/page';
import { RestartNotice, restartDone, restartServerDown, setRestart } from './RestartNotice';

// Drives a restart notice on a simulated page under a fake clock, so that minutes of countdown
// pass at once. The tests start from announce, which puts a fresh notice on a pared-down game;
// then they change that game or report signs of an outage, and look at the banner or at whether
// the restart is still pending. The clock must be faked before a notice sets its timers, or
// advancing it would not reach them.
beforeEach(() => {
  vi.useFakeTimers();
  installPage();
});
afterEach(() => vi.useRealTimers());

function announce(inMs: number) {
  const restart = new RestartNotice();
  const game = { restart, state: 'menu', online: { match: null }, mp: {}, hud: { current: 'menu' } };
  setRestart(game as unknown as Game, inMs, true);
  return game as unknown as Game;
}

/**
 * Null stands for a hidden banner, so one value checks both visibility and words.
 */
const banner = () => (isUnhidden(elById('restart-banner')) ? elById('restart-banner').textContent : null);

test('the notice counts down, stands among the alerts of a race, and lapses', () => {
  const game = announce(120_000);
  expect(banner()).toBe('Servidor reinicia em 2:00 · seu progresso fica salvo');
  Object.assign(game.hud, { current: 'race' });
  Object.assign(game, { state: 'running' });
  // The game was changed by hand and nothing was told of it; the notice's own timer has to pick it
  // up.
  vi.advanceTimersByTime(1000);
  expect([banner(), elById('restart-banner').parentElement?.id]).toEqual([null, 'hud-stack']);
  Object.assign(game.hud, { current: 'menu' });
  Object.assign(game, { state: 'menu' });
  // 121 s have now passed of the 120 announced.
  vi.advanceTimersByTime(120_000);
  expect([banner(), elById('restart-banner').parentElement?.id]).toEqual(['Reiniciando… volta em instantes', 'app']);
  vi.advanceTimersByTime(181_000);
  expect([banner(), game.restart.pending, vi.getTimerCount()]).toEqual([null, false, 0]);
});

test.each([
  ['two failed polls', ['failedPoll', 'failedPoll'], false],
  ['one poll that failed', ['failedPoll'], true],
  ['a dropped room', ['droppedRoom'], false],
] as const)('after %s, a rejoin is taken for the end of the restart, or not', (_what, signs, isStillPending) => {
  const game = announce(60_000);
  for (const sign of signs) restartServerDown(game, sign);
  restartDone(game);
  expect(game.restart.pending).toBe(isStillPending);
  if (isStillPending) return;
  // 65 s is taken for an echo of the finished restart, 600 s for a new one.
  setRestart(game, 65_000, true);
  expect(game.restart.pending).toBe(false);
  setRestart(game, 600_000, true);
  expect(game.restart.pending).toBe(true);
});

test('an announcement while the relay was seen down is about the restart that has just happened', () => {
  const game = announce(60_000);
  restartServerDown(game, 'droppedRoom');
  setRestart(game, 40_000, true);
  setRestart(game, 39_000, true);
  expect(game.restart.pending).toBe(false);
});
