/*
 * Drives the popup queue on a faked clock, with notices that only write their id into `shown`. The
 * queue keeps its state in its module and does not give a taken slot back, so a fresh copy is
 * imported before each test. With the queue on, an offer merely sets a timer, and nothing shows
 * until the clock has been advanced past it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { installDevice } from '../../tests/support/standIns/device';

let queue: typeof import('./noticeQueue');
let shown: string[];

const offer = (id: string, prio: number, canShow = () => true) =>
  queue.queueNotice({ id, prio, canShow, show: () => shown.push(id) });

beforeEach(async () => {
  vi.resetModules();
  installDevice({ stored: { 'corvena.avisos': { at: Date.now(), on: true } } });
  queue = await import('./noticeQueue');
  shown = [];
  vi.useFakeTimers();
});
afterEach(() => vi.useRealTimers());

it('shows only the most important popup, which keeps the slot for good', () => {
  for (const prio of [40, 70, 55]) offer(`p${prio}`, prio);
  vi.advanceTimersByTime(1200);
  offer('later', 99);
  vi.advanceTimersByTime(60_000);
  expect(shown).toEqual(['p70']);
  expect([queue.noticeShowing(), queue.claimNotice('other'), queue.claimNotice('p70')]).toEqual([true, false, true]);
});

it('shows the same popup again as soon as it can', () => {
  let menuFree = true;
  const offerDaily = () => offer('daily', 60, () => menuFree);
  offerDaily();
  vi.advanceTimersByTime(1200);
  menuFree = false;
  offerDaily();
  // The slot is already its own, so the second offer is kept and tried again every 4000 ms.
  vi.advanceTimersByTime(60_000);
  expect([shown, queue.noticeOnItsWay()]).toEqual([['daily'], false]);
  menuFree = true;
  expect(queue.noticeOnItsWay()).toBe(true);
  vi.advanceTimersByTime(4000);
  expect(shown).toEqual(['daily', 'daily']);
});

it('passes over a broken popup, and asks again until one can show', () => {
  vi.spyOn(console, 'error').mockImplementation(() => {});
  let menuFree = false;
  offer('broken', 90, () => JSON.parse('{'));
  offer('daily', 60, () => menuFree);
  vi.advanceTimersByTime(1200);
  menuFree = true;
  // The first try at 1200 ms found nothing, so the next is due at 5200: this stops at 5199.
  vi.advanceTimersByTime(3999);
  expect(shown).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(shown).toEqual(['daily']);
});

it.each([
  { when: 'arrives', meanwhile: () => offer('chegou', 70), winner: 'chegou' },
  { when: 'never comes', meanwhile: () => {}, winner: 'daily' },
  { when: 'gives up', meanwhile: () => queue.releaseNoticeHold('chegou'), winner: 'daily' },
])('waits for a loading popup that $when', ({ meanwhile, winner }) => {
  queue.noticeHold('chegou', 12_000);
  offer('daily', 60);
  vi.advanceTimersByTime(9000);
  expect(shown).toEqual([]);
  // The timer stands at 12,000 by now. An arrival moves it to 10,200, where 70 beats 60; a release
  // leaves it alone, so the last advance has to reach 12,000.
  meanwhile();
  vi.advanceTimersByTime(3000);
  expect(shown).toEqual([winner]);
});

it('lets every popup through at once while it is off', async () => {
  (await import('@/shell/launch/launchConfig')).applyLaunch({});
  offer('busy', 90, () => false);
  offer('a', 1);
  offer('b', 2);
  queue.setNoticeQueueOn(true);
  // Waits for its timer, which never runs here.
  offer('queued', 3);
  expect(shown).toEqual(['a', 'b']);
});
