// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { writeText } from '@/base/storage';
import { SteerFeel } from './SteerFeel';
import { loadTouchWheel, saveTouchWheel, TouchWheel } from './TouchWheel';

function wheelOnScreen() {
  const element = document.createElement('div');
  // The test page has no layout, so the box is given here. It puts the hub at 0, 0 with a radius
  // of 100, and the hub's dead area is then 16 pixels.
  element.getBoundingClientRect = () => new DOMRect(-100, -100, 200, 200);
  const wheel = new TouchWheel();
  wheel.attach(element);
  const finger = (type: string, degrees: number, radius = 80, pointerId = 1) => {
    const radians = (degrees * Math.PI) / 180;
    // Degrees run clockwise from the top, as the wheel itself measures them.
    const at = { clientX: radius * Math.sin(radians), clientY: -radius * Math.cos(radians) };
    element.dispatchEvent(new PointerEvent(`pointer${type}`, { ...at, pointerId }));
    return Math.round(wheel.angle);
  };
  return { wheel, finger };
}

test('the wheel follows the sweep of one finger, stops at full lock and springs back', () => {
  const { wheel, finger } = wheelOnScreen();
  finger('down', 160);
  // The finger passes the bottom, where the measured angle jumps from 180 to −180: 207 is read as
  // −153, and the sweep still comes out as 47. Past the dead zone of 4 that is 43 of 86 degrees,
  // or half steering. The shorter radius changes nothing.
  expect([finger('move', 207, 40), wheel.value]).toEqual([47, expect.closeTo(0.5)]);
  expect([finger('down', 0, 80, 2), finger('move', 90, 80, 2), finger('up', 90, 80, 2)]).toEqual([47, 47, 47]);
  // Through the hub and out on the other side.
  expect([finger('move', 300, 10), finger('move', 20), finger('move', 120), wheel.step(0.1)]).toEqual([47, 47, 90, 1]);
  // Resting twice must not replace the remembered 90 degrees with the 0 that the first rest left
  // behind.
  for (const goOn of [() => wheel.wake(), () => finger('move', 120)]) {
    wheel.rest();
    wheel.rest();
    expect(wheel.step(0.1), 'a thumb that stays through a crash').toBe(0);
    goOn();
    expect(wheel.step(0.1)).toBe(1);
  }
  finger('up', 120);
  // After 22 steps about 0.32 of the 90 degrees are left, below the 0.4 at which the wheel snaps
  // to 0. After 21 it would still be about 0.41.
  for (let step = 0; step < 22; step++) wheel.step(1 / 60);
  expect(wheel.angle).toBe(0);
});

test('it ticks once at full lock and once back at the centre', () => {
  const vibrate = vi.fn();
  Object.defineProperty(navigator, 'vibrate', { value: vibrate });
  const { finger } = wheelOnScreen();
  finger('down', 0);
  // Going back to 88 does not arm the lock tick again, but 80 does, being more than 3 degrees off
  // the lock. At 3 the centre ticks, and 5 is too close to arm it anew.
  for (const degrees of [50, 90, 88, 90, 80, 90, 40, 3, 5, 0]) finger('move', degrees);
  expect(vibrate.mock.calls.flat()).toEqual([14, 14, 6]);
});

test('its settings survive, and unfit ones fall back one by one', () => {
  saveTouchWheel({ size: 120, rot: 45, hold: true, haptic: false });
  // 45 degrees over a scale of 1.5 puts full lock at 30, so 17 gives (17 − 4) / (30 − 4) = 0.5.
  // The stored `hold` keeps the step from springing the wheel back first.
  expect(Object.assign(new TouchWheel(), { sensScale: 1.5, angle: 17 }).step(0.1)).toBe(0.5);
  writeText('corvena.touchWheel', '{"size":900,"rot":"far","hold":1}');
  expect(loadTouchWheel()).toEqual({ size: 140, rot: 90, hold: false, haptic: true });
});

test.each([
  ['the defaults pass a key through', 100, 0, true, 1, 0],
  ['low sensitivity ramps a key in', 50, 0, true, 0.5, 0],
  ['smoothing lets a key go slowly', 100, 100, true, 1, 0.5],
  ['smoothing makes a thumb lag', 100, 100, false, 0.451, 0.248],
])('steering feel: %s', (_name, sens, smooth, digital, held, released) => {
  const feel = Object.assign(new SteerFeel(), { sens, smooth });
  // The feel keeps its state between calls, so the release starts from where the hold ended.
  const after150Ms = (target: number) => [0.05, 0.05, 0.05].map((dt) => feel.step(target, dt, digital)).at(-1);
  expect([after150Ms(1), after150Ms(0)]).toEqual([expect.closeTo(held), expect.closeTo(released)]);
});
