// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { isUnhidden } from '@/base/dom/elements';
import { installPage } from '../../../tests/support/game/page';
import { Hud } from '../Hud';
import { nearMiss } from '../race/Notices';
import { CounterShows } from './CounterShows';
import { setDistCounter } from './counterSlot';
import { DigitRoller } from './DigitRoller';
import { DistCounter } from './DistCounter';

/** What a player reads while the wheels stand still. */
function reading({ el }: DistCounter): string {
  // The 11 characters of `translateY(` are cut off, and parseFloat stops at the percent sign. A
  // strip has 20 cells, so one digit is 5% of it: -35.000% reads 7.
  const digitOf = (strip: HTMLElement) => Math.abs(Number.parseFloat(strip.style.transform.slice(11)) / 5);
  const wheels = [...el.querySelectorAll<HTMLElement>('.dc-roll > span')].map(digitOf).join('');
  const [km, separator] = [...el.querySelectorAll('.dc-int, .dc-sep')].map(({ textContent }) => textContent);
  // Below one kilometre in metres, dc-sub marks the kilometres as not shown, so 999 reads 999 and
  // not 0.999.
  return el.classList.contains('dc-sub') ? wheels : `${km}${separator}${wheels}`;
}

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['performance'] });
  // The counter's last sample starts at 0. This head start makes the first set() due for a sample,
  // and its gap of over a second counts as no speed, so the low wheels are set at rest and can be
  // read.
  vi.advanceTimersByTime(5000);
  installPage();
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test.each([
  ['m', -5, '000', 'dc-lz1 dc-lz2 t0'],
  ['m', 999, '999', 't0'],
  ['m', 10_000, '10.000', 't1'],
  ['m', 150_042, '150.042', 'l2 t8'],
  ['m', 1_234_567, '1.234.567', 'l5 t8'],
  ['km', 5, '0,00', 't0'],
  ['km', 1_234_567, '1234,56', 'l5 t8'],
] as const)('in %s, %s m reads %s', (unit, metres, text, looks) => {
  const counter = new DistCounter(document.body, unit);
  counter.set(metres, false);
  const classes = [...counter.el.classList].filter((name) => /\d$/.test(name));
  expect([reading(counter), classes.sort().join(' ')]).toEqual([text, looks]);
});

test('the wheels spin with the speed, the metres never faster than 30 digits a second', () => {
  const spin = vi.spyOn(DigitRoller.prototype, 'spin');
  const counter = new DistCounter(document.body);
  for (let step = 0; step <= 8; step++) {
    counter.set(20 * step, true);
    vi.advanceTimersByTime(250);
  }
  // The tens are spun before the metres, so the last two calls are that pair. 20 m per 250 ms is
  // 80 m/s: 0.8 turns a second for the tens, and for the metres 30 * (1 - e^-2) = 25.94 digits, or
  // 2.594 turns.
  const [tens, metres] = spin.mock.calls.slice(-2).map(([, rate]) => rate);
  expect(tens).toBeCloseTo(0.8);
  expect(metres).toBeCloseTo(2.594);
});

test('the wheels rest in a pause, and turn again after it', () => {
  const turning = new Set<object>();
  // DigitRoller only animates where its strip has `animate`. This one keeps each running animation
  // in the set until it is cancelled, so the set's size is the number of wheels turning.
  const animate = () => {
    const animation = { cancel: () => turning.delete(animation), updatePlaybackRate() {} };
    turning.add(animation);
    return animation;
  };
  const counter = new DistCounter(document.body);
  for (const strip of counter.el.querySelectorAll('.dc-roll > span')) Object.assign(strip, { animate });
  const driveTo = (metres: number) => {
    vi.advanceTimersByTime(250);
    counter.set(metres, true);
  };
  for (const metres of [0, 20, 40]) driveTo(metres);
  expect(turning.size).toBe(2);
  counter.rest();
  expect([turning.size, reading(counter)]).toEqual([0, '040']);
  vi.advanceTimersByTime(60_000);
  // After the minute's gap the sample at 41 m yields no speed. The next one measures 19 m in 250
  // ms, and both wheels start again.
  for (const metres of [41, 60]) driveTo(metres);
  expect(turning.size).toBe(2);
});

test('a jump celebrates once; a crash freezes it, a revive frees it and a new run starts it from nothing', () => {
  const counter = new DistCounter(document.body);
  counter.set(3000, true);
  const milestone = vi.spyOn(CounterShows.prototype, 'milestone');
  counter.set(7000, true);
  expect(milestone.mock.calls.map(([km]) => km)).toEqual([7]);

  counter.set(7042, false);
  counter.set(7342, false);
  expect([reading(counter), counter.el.matches('.dc-lock')]).toEqual(['7.042', true]);
  counter.set(7342, true);
  // The clock stands still in this test, so no new sample moves the low wheels after the revive.
  // Only the kilometre and the hundreds are compared.
  expect([reading(counter).slice(0, 3), counter.el.matches('.dc-lock')]).toEqual(['7.3', false]);
  counter.set(7350, false);
  counter.set(0, false);
  expect([reading(counter), counter.el.matches('.dc-lock')]).toEqual(['000', false]);
});

test('only the last wish counts while it loads, and it takes the near miss from the popup', async () => {
  const hud = new Hud();
  await Promise.all([setDistCounter(hud, true, 'm'), setDistCounter(hud, false, 'm')]);
  expect(document.querySelector('.dc')).toBeNull();
  // Both calls wait for the same download. Whichever resumes first builds the counter in the unit
  // wanted last, and the other finds it there.
  await Promise.all([setDistCounter(hud, true, 'm'), setDistCounter(hud, true, 'km')]);
  expect([...document.querySelectorAll('.dc-unit')].map(({ textContent }) => textContent)).toEqual(['KM']);
  nearMiss(hud, 3);
  expect([document.querySelector('.dc-combo b')?.textContent, isUnhidden(hud.notices.popup)]).toEqual(['x3', false]);
});
