// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import type { Game } from '@/core/Game';
import { installPage } from '../../../tests/support/game/page';
import type { MatchRecord } from '../relay/relayRecords';
import { EntradaDirector } from './EntradaDirector';

beforeEach(() => {
  vi.useFakeTimers();
  installPage();
});
afterEach(() => vi.useRealTimers());

/**
 * Looks in the page itself, so a splash that is still fading counts as shown. Both parts together
 * would read "splash,bar".
 */
const shown = () => ['splash', 'bar'].filter((part) => document.getElementById(`entrada-${part}`)).join();
const caption = () => document.querySelector('#entrada-bar b')?.textContent;

/** A race of two that has been found, and begins to count in five seconds. */
function foundRace() {
  // The `<b>` in the name shows whether names reach the page as text and not as markup.
  const player = (id: number, name: string) => ({ id, name, slot: id, look: LOOK_DEFAULTS, owned: [] });
  const match = { id: 1, mode: 'finish', goal: 3000, players: [player(0, '<b>Bia'), player(1, 'Ana')] };
  const game = {
    state: 'menu',
    online: { match },
    run: { countdown: 3 },
    player: { x: 1.8 },
    rig: { override: null, camera: { aspect: 2 } },
  };
  const director = new EntradaDirector(game as unknown as Game);
  director.found(match as unknown as MatchRecord, performance.now() + 5000);
  // Plays one step of the countdown and answers whether the flight holds the camera. The first
  // call takes off, so its number decides how long the flight is.
  const countTo = (countdown: number) => {
    Object.assign(game, { state: 'countdown', run: { countdown } });
    director.frame();
    return game.rig.override !== null;
  };
  return { game, director, countTo };
}

// Taking off at 3 gives a flight of min(2.1, 3 - 1) = 2 seconds. At 1.8 its share is 1.2 / 2 =
// 0.6, inside the player's own shot, which runs from 0.45 to 0.78. At 0.9 it is 1.05, past the
// end, so the director stops.
test('the grid, then a flight over it that gives the camera back before the go', () => {
  const { countTo } = foundRace();
  expect([shown(), document.querySelector('.es-name')?.textContent]).toEqual(['splash', '<b>Bia']);
  vi.advanceTimersByTime(5000);
  expect([countTo(3), caption()]).toEqual([true, 'Todos no grid']);
  vi.advanceTimersByTime(420);
  expect([countTo(1.8), caption(), shown()]).toEqual([true, 'Você', 'bar']);
  expect([countTo(0.9), shown()]).toEqual([false, '']);
});

// Each row leaves the flight at 0 seconds by another way: `skipped`, the gate of the cockpit, or
// too little time. Joined at 1.6, only 0.6 seconds would remain before the last one, less than the
// shortest flight of 0.7.
test.each([
  ['a touch skips both', () => dispatchEvent(new Event('pointerdown')), 3],
  ['a race that is joined late has no flight', () => {}, 1.6],
  ['from inside the car there is none', (game: object) => Object.assign(game, { ckGate: { on: true } }), 3],
])('%s', (_, then, countdown) => {
  const { game, countTo } = foundRace();
  then(game);
  expect(countTo(countdown)).toBe(false);
  // The splash stays in the page for its fade of 420 ms, so it can be looked for only after that.
  vi.advanceTimersByTime(420);
  expect(shown()).toBe('');
});

test('what takes the grid away does not also press what lies under it', () => {
  const pressed = vi.fn();
  // Added before the director's own listener, yet called after it, because the director listens in
  // the capture phase. That lets it stop the first key before it gets here.
  addEventListener('keydown', pressed);
  const { director } = foundRace();
  const press = () => dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
  press();
  expect([pressed.mock.calls.length, director.skipSplash()]).toEqual([0, false]);
  // With the splash gone, the director lets the key through.
  press();
  expect(pressed).toHaveBeenCalledOnce();
  director.found(foundRace().game.online.match as unknown as MatchRecord, performance.now() + 5000);
  expect([director.skipSplash(), director.skipSplash()]).toEqual([true, false]);
  director.stop();
  removeEventListener('keydown', pressed);
});

test('a race that never starts leaves nothing behind', () => {
  const { game, director } = foundRace();
  // The director gives up 1500 ms after the planned start: 5000 + 1500 = 6500, so one millisecond
  // earlier the grid still stands.
  vi.advanceTimersByTime(6499);
  expect(shown()).toBe('splash');
  vi.advanceTimersByTime(1);
  expect(shown()).toBe('');
  director.found(game.online.match as unknown as MatchRecord, performance.now() + 5000);
  // The second way out needs no timer: the match is no longer the current one, and the next frame
  // stops the director.
  Object.assign(game.online, { match: null });
  director.frame();
  expect(shown()).toBe('');
});
