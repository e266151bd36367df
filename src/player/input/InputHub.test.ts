// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { setA11y } from '@/shell/a11y/a11yState';
import { isStartKey } from './driveKeys';
import { followSideKeys } from './heldKeys';
import {
  calibrateTilt,
  clearInput,
  InputHub,
  readInput,
  rearmInput,
  resetBoost,
  setSteerMode,
  settleBoost,
  suspendInput,
} from './InputHub';

// Has to exist before the hub is built, whose constructor looks up its parts in `#controls`. There
// is no `.steer-wheel`, so no touch wheel is attached.
document.body.innerHTML = `
  <div id="controls"><div id="steer-zone"></div><button data-action="boost"></button></div>
  <button id="menu"><b></b></button><input id="name">`;
/**
 * Shared by all tests, because a hub never removes its listeners and a second one would hear the
 * same events.
 */
const hub = new InputHub(elById('controls'));

function key(type: 'keydown' | 'keyup', code: string, target: EventTarget = document.body): KeyboardEvent {
  // Bubbling carries a key pressed in a field up to listeners further out; without `cancelable`,
  // `defaultPrevented` could never become true.
  const event = new KeyboardEvent(type, { code, bubbles: true, cancelable: true });
  target.dispatchEvent(event);
  return event;
}

function tap(code: string): void {
  key('keydown', code);
  key('keyup', code);
}

// Leaves `boostWas` true, so a nitro press counts as an old one until a read has found the button
// up.
beforeEach(() => {
  clearInput(hub);
  resetBoost(hub);
  setSteerMode(hub, 'buttons');
  hub.controls.className = '';
});
afterEach(() => vi.useRealTimers());

describe('keys', () => {
  test('a tap between two steps is read exactly once, and not at all when no step comes for long', () => {
    vi.useFakeTimers();
    tap('KeyW');
    // `readInput` forgets taps at its end, so the second read sees nothing.
    expect([readInput(hub).throttle, readInput(hub).throttle]).toEqual([true, false]);
    tap('KeyW');
    vi.advanceTimersByTime(1500);
    expect(readInput(hub).throttle).toBe(false);
  });

  test('the view behind is gone with the key, also where no step reads the controls', () => {
    key('keydown', 'KeyC');
    // No `readInput` here on purpose: `lookBack` looks at the held keys directly.
    expect(hub.lookBack).toBe(true);
    key('keyup', 'KeyC');
    expect(hub.lookBack).toBe(false);
  });

  test('two keys of one action do not release each other, and none sticks when the window loses the focus', () => {
    key('keydown', 'ArrowLeft');
    tap('KeyA');
    key('keydown', 'Space');
    // Uses up the taps, so that the next read shows only what is still held.
    readInput(hub);
    expect(readInput(hub)).toMatchObject({ steer: -1, boost: true });
    window.dispatchEvent(new Event('blur'));
    expect(readInput(hub)).toMatchObject({ steer: 0, boost: false });
  });

  test('none sticks that was let go while Cmd was down, of which a Mac tells nothing', () => {
    const side = { l: false, r: false };
    followSideKeys(side, 'left', 'right');
    key('keydown', 'ArrowLeft');
    readInput(hub);
    key('keydown', 'MetaLeft');
    expect([readInput(hub).steer, side.l]).toEqual([-1, true]);
    // The arrow's own keyup is never sent, so only the release of Cmd can end the steering.
    key('keyup', 'MetaLeft');
    expect([readInput(hub).steer, side.l]).toEqual([0, false]);
  });

  test('typing does not drive, but a key released in a field is released', () => {
    key('keydown', 'KeyD');
    readInput(hub);
    key('keyup', 'KeyD', elById('name'));
    expect(key('keydown', 'KeyS', elById('name')).defaultPrevented).toBe(false);
    expect(readInput(hub)).toMatchObject({ steer: 0, brake: false });
  });

  test('Space presses a focused button in a menu, but never in a race', () => {
    expect(key('keydown', 'Space', elById('menu')).defaultPrevented).toBe(true);
    // The `hidden` class on the controls is what tells a menu from a race here.
    hub.controls.className = 'hidden';
    expect(key('keydown', 'Space', elById('menu')).defaultPrevented).toBe(false);
  });

  test('the key that presses a focused button does not also start a run', () => {
    // Already dealt with by another listener, so it must not start a run although its target is
    // the body.
    const handled = key('keydown', 'Enter');
    handled.preventDefault();
    const presses = [
      key('keydown', 'Enter'),
      key('keydown', 'Enter', elById('menu')),
      key('keydown', 'Enter', elById('name')),
    ];
    expect([...presses, handled].map(isStartKey)).toEqual([true, false, false, false]);
  });
});

test('with the nitro toggle, one press holds it until the next, or until the car stops boosting', () => {
  setA11y('nitroToggle', true);
  key('keydown', 'Space');
  expect(readInput(hub).boost, 'the press that began the run').toBe(false);
  key('keyup', 'Space');
  // A read with the key up clears `boostWas`; without it the next tap would not count as a new
  // press.
  readInput(hub);
  const afterTap = () => {
    tap('Space');
    // The first read takes the tap and flips the latch; the second shows what remains once the key
    // is up.
    readInput(hub);
    return readInput(hub).boost;
  };
  expect([afterTap(), afterTap(), afterTap()]).toEqual([true, false, true]);
  expect(document.querySelector('.latched')).not.toBeNull();
  settleBoost(hub, false);
  expect([readInput(hub).boost, document.querySelector('.latched')]).toEqual([false, null]);
  // The setting is shared by the whole module and would change how later tests read the nitro.
  setA11y('nitroToggle', false);
});

test('the drag rail follows a thumb that overshoots, and a key overrules it', () => {
  setSteerMode(hub, 'drag');
  const steerAt = (type: string, clientX: number, pointerId = 1) => {
    elById('steer-zone').dispatchEvent(new PointerEvent(type, { clientX, pointerId, bubbles: true }));
    return readInput(hub).steer;
  };
  // Half lock is 55 pixels from the start. After the thumb ran on to 500, 55 pixels back is half
  // lock again, because the rail moved along with it.
  expect([steerAt('pointerdown', 200), ...[205, 255, 500, 445].map((x) => steerAt('pointermove', x))]).toEqual([
    0, 0, 0.5, 1, 0.5,
  ]);
  tap('KeyA');
  // The key wins for one read only. Pointer 2 is not the thumb on the rail, so lifting it leaves
  // the steering at 0.5.
  expect([readInput(hub).steer, steerAt('pointerup', 0, 2)]).toEqual([-1, 0.5]);
  suspendInput(hub);
  expect(readInput(hub).steer, 'a thumb that stays through a crash').toBe(0);
  // The thumb never moved or lifted, so its old position counts again.
  rearmInput(hub);
  expect([readInput(hub).steer, steerAt('pointerup', 445)]).toEqual([0.5, 0]);
});

test('tilt steers from where the phone was held, and starts afresh when the screen turns', () => {
  // Kept in a variable so that the test can turn the screen later by changing `angle`.
  const orientation = { angle: 0 };
  Object.defineProperty(window.screen, 'orientation', { value: orientation });
  const requestPermission = vi.fn(() => Promise.reject(new Error('not allowed')));
  vi.stubGlobal('DeviceOrientationEvent', { requestPermission });
  // In buttons mode a click asks for no permission, hence two calls in the end and not three. A
  // refusal does not stop the next tap from asking again.
  elById('menu').click();
  setSteerMode(hub, 'tilt');
  for (let taps = 0; taps < 2; taps++) elById('menu').click();
  expect([requestPermission.mock.calls.length, hub.controls.className], 'no reading, so the arrows stay').toEqual([
    2,
    '',
  ]);

  const steerAt = (beta: number, gamma: number) => {
    window.dispatchEvent(Object.assign(new Event('deviceorientation'), { beta, gamma }));
    return readInput(hub).steer;
  };
  // The first reading, 10, becomes straight ahead. From there 2 degrees are ignored, 8 give half
  // lock, and −40 is far past full left.
  expect([steerAt(0, 10), steerAt(0, 12), steerAt(0, 18), steerAt(0, -40)]).toEqual([0, 0, 0.5, -1]);
  calibrateTilt(hub);
  // Measured from −40 now, so −36 is 4 degrees to the right.
  expect(steerAt(0, -36)).toBe(0.25);
  orientation.angle = 270;
  // Turned to 270, the screen steers by `beta` with the sign reversed, and its first reading, 30,
  // is the new centre.
  expect([steerAt(30, 0), steerAt(38, 0)]).toEqual([0, -0.5]);
  // Readings have arrived, so this click asks for nothing more.
  elById('menu').click();
  expect([requestPermission.mock.calls.length, hub.controls.className]).toEqual([2, 'mode-tilt']);
});
