/*
 * Lets the game run through nine stretches of 15 seconds and prints after each what the warm-up's
 * steps have returned so far, with the game's state.
 */
import { test, vi } from 'vitest';
import { useHeadlessGame } from '../../tests/support/headlessGame';
import { LiveNightWarmup } from './liveNightWarmup';
const spy = vi.spyOn(LiveNightWarmup.prototype, 'step');
const headless = useHeadlessGame({ account: 'Ana', params: { date: 'server' } });
test('x', async () => {
  for (let n = 0; n < 9; n++) {
    await headless().advance(15);
    console.log('SPY', n, spy.mock.results.map(({ value }) => (value ? 'T' : '.')).join(''), headless().game.state, document.querySelectorAll('.lvs-warming').length);
  }
}, 200_000);
