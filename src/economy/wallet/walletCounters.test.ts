// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';
import { elById, setShown } from '@/base/dom/elements';
import { inputMarks } from '@/shell/menu/motionGates';
import { updateWalletChip } from '../currency';
import { burstInto } from './coinBurst';
import { watchWallets } from './walletCounters';

// Only burstInto is replaced, while BURST_MS and justPressed stay real. As it answers true, the
// count of a gain waits for BURST_MS plus its stagger.
vi.mock('./coinBurst', async (actual) => ({ ...(await actual<object>()), burstInto: vi.fn(() => true) }));

async function shownAfter(ms: number): Promise<string[]> {
  await vi.advanceTimersByTimeAsync(ms);
  return [...document.querySelectorAll('b')].map(({ textContent }) => textContent);
}
const write = (gold: number, gems = 10) => updateWalletChip(elById('chip'), { gold, gems });

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(burstInto).mockClear();
  document.documentElement.className = '';
  document.body.innerHTML = '<div id="hud" class="hidden"></div><div id="chip" class="wallet-chip"></div>';
  // Written before watchWallets, so that 1000 and 10 are read as starting values and no count
  // begins.
  write(1000);
  watchWallets();
  inputMarks.lastInputAt = performance.now();
});

test('a gain waits for its coins, gems set off after gold, and a repaint changes nothing', async () => {
  write(2500, 60);
  expect(await shownAfter(300)).toEqual(['1.000', '10']);
  write(2500, 60);
  const [gold, gems] = await shownAfter(400);
  // These are string comparisons, which order the numbers rightly as long as the texts have the
  // same length.
  expect([gold > '1.000' && gold < '2.500', gems]).toEqual([true, '10']);
  expect(await shownAfter(1000)).toEqual(['2.500', '60']);
  // Without the element, a call leaves key, gain and stagger: 2500 - 1000 = 1500 at once, 60 - 10
  // = 50 after 220 ms.
  expect(vi.mocked(burstInto).mock.calls.map(([, ...flight]) => flight)).toEqual([
    ['gold', 1500, 0],
    ['gems', 50, 220],
  ]);
});

test('a payment counts down without a burst, and a change in mid-count has the last word', async () => {
  write(400);
  expect(Number((await shownAfter(100))[0])).toBeGreaterThan(400);
  // Breaks off the 360 ms fall towards 400; the next fall starts from the number then on show.
  write(100);
  expect(await shownAfter(400)).toEqual(['100', '10']);
  expect(burstInto).not.toHaveBeenCalled();
});

// The first three rows make playerIsWatching false. Reduced motion passes it, but animate then
// fades the element instead of counting.
test.each<[string, () => unknown]>([
  ['long after a press', () => vi.advanceTimersByTime(3600)],
  ['in a race', () => setShown(elById('hud'), true)],
  ['out of sight', () => setShown(elById('chip'), false)],
  ['with reduced motion', () => document.documentElement.classList.add('a11y-calm')],
])('%s the number jumps', async (_, arrange) => {
  arrange();
  write(2500);
  expect(await shownAfter(20)).toEqual(['2.500', '10']);
  expect(burstInto).not.toHaveBeenCalled();
});
