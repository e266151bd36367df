// @vitest-environment happy-dom
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { writeJson, writeText } from '@/base/storage';
import { watchPads } from '@/shell/padWatch';
import {
  PadPorts,
  standardPad,
  steeringWheel,
  WHEEL_ID,
  WHEEL_MAPPING,
} from '../../../../tests/support/standIns/fakePads';
import { InputHub, readInput, setSteerMode } from '../InputHub';
import { GamepadReader, pollPad, setWheelLock, spendPresses, wheelLock, wheelLockGuessed } from './GamepadReader';
import { DEFAULT_PAD_CONFIG } from './padConfig';
import { padDisplayName } from './padDevices';

const ports = new PadPorts();
watchPads();
beforeEach(() => localStorage.clear());
afterEach(() => {
  ports.pullAllOut();
  vi.useRealTimers();
});

test('nobody asks the browser in every step until a device has been seen', () => {
  const asked = vi.spyOn(navigator, 'getGamepads');
  const reader = new GamepadReader();
  for (let step = 0; step < 120; step++) pollPad(reader);
  // With nothing plugged in, `seen` stays false and `idlePolls` counts from 1 to 120. Only 60 and
  // 120 divide by 60, which makes two questions.
  expect(asked).toHaveBeenCalledTimes(2);
  asked.mockRestore();
});

test('a standard pad works at once, presses count once, and the pad touched last takes over', () => {
  const reader = new GamepadReader();
  const names: string[] = [];
  reader.onChange = ({ name }) => names.push(name);
  const pad = ports.plug(standardPad());
  const steerAt = (axis: number) => {
    pad.axes[0] = axis;
    return pollPad(reader).steer;
  };
  // The figures fit a dead zone of 0.06 at sensitivity 1: 0.05 lies inside it, and (0.53 − 0.06) /
  // 0.94 gives 0.5.
  expect([0.05, 0.53, -1].map(steerAt)).toEqual([0, expect.closeTo(0.5), -1]);
  pad.press(9);
  // Each poll answers the same `PadState` object, so `pause` is read before the next poll
  // overwrites it. The second poll finds the button already held.
  expect([pollPad(reader).pressed.pause, pollPad(reader).pressed.pause]).toEqual([true, false]);

  const second = ports.plug(standardPad('Second'));
  second.press(7, 0.6);
  // The first pad is still pushed to −1, so both count as touched in this poll, and the later slot
  // keeps the index. Its steering does not leak in, because only the current device is read.
  expect(pollPad(reader)).toMatchObject({ name: 'Second', throttle: 0.6, steer: 0 });
  ports.pullAllOut();
  expect(reader.state).toMatchObject({ connected: false, throttle: 0, held: { pause: false } });
  expect([...new Set(names)]).toEqual(['Test Pad', 'Second', '']);
});

test('a button that was pressed in a menu drives only once it has been let go', () => {
  const reader = new GamepadReader();
  const pad = ports.plug(standardPad());
  const looksBack = (pressed: number) => {
    pad.press(1, pressed);
    return pollPad(reader).held.look;
  };
  expect(looksBack(1)).toBe(true);
  spendPresses(reader);
  // While the button stays down, `spent` holds it back; the 0 clears `spent`, and the next press
  // counts again.
  expect([1, 0, 1].map(looksBack)).toEqual([false, false, true]);
});

test('a wheel waits for its mapping, and then steers by degrees', () => {
  const wheel = ports.plug(steeringWheel());
  wheel.axes[0] = 0.5;
  expect(pollPad(new GamepadReader(), true)).toMatchObject({ wheel: true, needsSetup: true, steer: 0 });

  writeJson('corvena.pad', { [WHEEL_ID]: WHEEL_MAPPING });
  writeJson('corvena.padSettings', { wheelLocks: { [WHEEL_ID]: 1000 } });
  const reader = new GamepadReader();
  const steerAt = (axis: number) => {
    wheel.axes[0] = axis;
    return pollPad(reader, true).steer;
  };
  expect([wheelLock(reader, WHEEL_ID), wheelLockGuessed(reader, WHEEL_ID)]).toEqual([900, true]);
  // With a 900° lock, an axis value of 1/450 is one degree. The results fit a range of 180°: 1°
  // gives 0.011, inside the 0.015 dead zone; 45° gives 0.25 × 2 = 0.5, then 0.485 / 0.985 = 0.492;
  // −90° reaches the full −1.
  expect([1 / 450, 45 / 450, -90 / 450].map(steerAt)).toEqual([0, expect.closeTo(0.492), -1]);
  reader.settings.wheelCurve = 'soft';
  setWheelLock(reader, WHEEL_ID, 360);
  // A quarter of the axis at 360° is 90°, so steering is again 0.492 before the soft curve: 0.492
  // × (0.55 + 0.45 × 0.492) = 0.38. The new reader proves that the lock was saved.
  expect([steerAt(0.25), wheelLock(new GamepadReader(), WHEEL_ID)]).toEqual([expect.closeTo(0.38), 360]);
});

test.each([
  '{"',
  '[1]',
  '{"Pad":7}',
  '{"Pad":{"steer":{"axis":"x"}}}',
  JSON.stringify({ Pad: { ...DEFAULT_PAD_CONFIG, throttle: { button: -1 } } }),
  '{"sensitivity":null,"deadzone":"wide","wheelLocks":3}',
])('stored junk leaves a pad its defaults: %s', (junk) => {
  for (const key of ['pad', 'padSettings', 'padGear']) writeText(`corvena.${key}`, junk);
  const pad = ports.plug(standardPad('Pad'));
  pad.axes[0] = 0.53;
  for (const button of [7, 12]) pad.press(button);
  // This reader is built after the pad was plugged in and has missed the connect event. Without
  // `force`, its first poll would only count as idle and answer the untouched state.
  const state = pollPad(new GamepadReader(), true);
  expect(state).toMatchObject({ steer: expect.closeTo(0.5), throttle: 1, gear: { up: true } });
});

test.each([
  ['a free shoulder button', standardPad, null, 5, true],
  ['a shoulder button with another job', standardPad, { ...DEFAULT_PAD_CONFIG, buttons: { boost: 5 } }, 5, false],
  ['a known paddle', steeringWheel, WHEEL_MAPPING, 4, true],
  ['a paddle whose twin has another job', steeringWheel, { ...WHEEL_MAPPING, buttons: { look: 5 } }, 4, false],
])('shifting up with %s', (_name, make, mapping, button, shifts) => {
  const device = ports.plug(make());
  writeJson('corvena.pad', { [device.id]: mapping });
  const reader = new GamepadReader();
  device.press(button);
  expect([pollPad(reader, true).gear.up, pollPad(reader).gear.up]).toEqual([shifts, false]);
});

test.each([
  ['046d-c24f-Racing Wheel (Vendor: 046d)', 'Racing Wheel'],
  ['Wireless Racing Controller for Television Sets', 'Wireless Racing Controller'],
  ['(unknown)', 'Controle'],
])('the name of %s', (id, name) => expect(padDisplayName(id)).toBe(name));

describe('in the input hub', () => {
  test('a key or a turned touch wheel beats the pad, and a pad that was put down yields after four seconds', () => {
    vi.useFakeTimers();
    const hub = new InputHub(document.createElement('div'));
    const pad = ports.plug(standardPad());
    const read = () => {
      pollPad(hub.pad);
      return readInput(hub);
    };
    hub.handbrakeOn = true;
    pad.axes[0] = 1;
    // Exactly 0.1 is not above the `IN_USE.pedal` limit, so this trigger can stay down to the end
    // without renewing `activeAt`.
    pad.press(7, 0.1);
    pad.press(5);
    expect(read()).toMatchObject({ steer: 1, direct: true, throttle: false, throttleAmount: 0.1, handbrake: true });
    dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyA' }));
    expect(read()).toMatchObject({ steer: -1, direct: false });
    dispatchEvent(new KeyboardEvent('keyup', { code: 'KeyA' }));
    setSteerMode(hub, 'wheel');
    hub.wheel.angle = -47;
    expect(read().steer).toBe(-0.5);

    setSteerMode(hub, 'drag');
    hub.analog = 0.3;
    pad.axes[0] = 0;
    expect(read().steer).toBe(0);
    // The pad was last active at the faked present, and `isPadLive` asks for less than 4000 ms, so
    // exactly 4000 already hands the steering back to `analog`.
    vi.advanceTimersByTime(4000);
    expect(read()).toMatchObject({ steer: 0.3, handbrake: false });
  });
});
