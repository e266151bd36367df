// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { TouchControlsHider } from './TouchControlsHider';

/**
 * The device is set before the hider is built, because the hider reads `maxTouchPoints` once, in
 * its constructor. Devices made one after another therefore keep their own answer.
 */
function onDevice(maxTouchPoints: number) {
  Object.defineProperty(navigator, 'maxTouchPoints', { value: maxTouchPoints, configurable: true });
  const toast = vi.fn();
  return { toast, hider: new TouchControlsHider(document.createElement('div'), toast) };
}

/**
 * The event has to bubble, since the hider listens on the window. `on` becomes the target, which
 * is how a press inside a text field is told apart.
 */
const pressKey = (code: string, on: Element = document.body) =>
  on.dispatchEvent(new KeyboardEvent('keydown', { code, bubbles: true }));

test('a pad hides the controls in a race and says so once; a touch and the end of the race bring them back', () => {
  const { hider, toast } = onDevice(5);
  const steps = [
    () => hider.frame(false, 24),
    () => hider.frame(true, 25),
    () => dispatchEvent(new Event('touchstart')),
    () => hider.frame(true, 25),
    () => hider.frame(true, 24),
    () => hider.frame(false, 24),
  ];
  // After the touch, the unchanged 25 hides nothing. Only the change to 24 counts as the pad being
  // used again.
  const seen = steps.map((step) => {
    step();
    return hider.hidden;
  });
  expect(seen).toEqual([false, true, false, false, true, false]);
  expect(toast).toHaveBeenCalledOnce();
});

test('keys hide them only when they drive, on a touch screen, and unless the player said never', () => {
  const [phone, desktop, never] = [onDevice(5), onDevice(0), onDevice(5)];
  never.hider.setEnabled(false);
  // Signature 0 is a pad at rest, so this starts the race without hiding anything.
  for (const { hider } of [phone, desktop, never]) hider.frame(true, 0);
  pressKey('KeyL');
  pressKey('KeyA', document.body.appendChild(document.createElement('input')));
  expect(phone.hider.hidden).toBe(false);
  pressKey('KeyA');
  expect([phone, desktop, never].map(({ hider }) => hider.hidden)).toEqual([true, false, false]);
});
