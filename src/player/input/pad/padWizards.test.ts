// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { watchPads } from '@/shell/padWatch';
import { FakePad, PadPorts, standardPad, WHEEL_ID, WHEEL_MAPPING } from '../../../../tests/support/standIns/fakePads';
import { GamepadReader, pollPad } from './GamepadReader';
import { clearGearButtons, hasLearnedGear } from './padGears';
import { learnGear, setupPad } from './padWizards';

const ports = new PadPorts();
watchPads();
const player = { sees: '', cancels: false, redoes: false };
const host = {
  progress: (title: string) => (player.sees = title),
  cancelled: () => player.cancels,
  // Answering clears the request; left standing, it would make untilDone start the step over at
  // every reading.
  redo() {
    const { redoes } = player;
    player.redoes = false;
    return redoes;
  },
};
/**
 * The default outlasts settling: 20 readings of 30 ms take 600 ms, and a batch spoilt by movement
 * costs another 600.
 */
const wait = (ms = 1500) => vi.advanceTimersByTimeAsync(ms);

/**
 * Holding for 400 ms covers both the 150 ms that detect asks for and the 120 ms confirmation in
 * nextPress.
 */
async function tap(device: FakePad, button: number): Promise<void> {
  device.press(button);
  await wait(400);
  device.press(button, 0);
  await wait();
}

/**
 * Each stop before the last stands for 60 ms, about two readings, so the listener sees the axis on
 * its way.
 */
async function move({ axes }: FakePad, axis: number, ...stops: number[]): Promise<void> {
  for (const value of stops) {
    axes[axis] = value;
    await wait(value === stops.at(-1) ? 1500 : 60);
  }
}

beforeEach(() => {
  vi.useFakeTimers();
  localStorage.clear();
  player.cancels = false;
});
afterEach(() => ports.pullAllOut());

test('a wheel is mapped although it is held at full lock, a pedal wakes up late and a step is redone', async () => {
  const reader = new GamepadReader();
  const wheel = ports.plug(new FakePad(WHEEL_ID, '', [0, 1, 0], 24));
  const done = setupPad(reader, host);
  await wait();
  // The axis passes 0.3 first because a jump from 0 straight to an end counts as a pedal waking
  // up.
  await move(wheel, 0, 0.3, 0.7, 1);
  // The value 1 is an end, but the one steered to, so the wheel still counts as held.
  await wait(3000);
  expect(player.sees).toBe('Solte o volante e os pedais');
  await move(wheel, 0, 0);
  await move(wheel, 1, 0.2, -1);
  await move(wheel, 1, 1);
  // This pedal reads 0 until touched, jumps to its true rest at 1, and is then pressed to −1.
  await move(wheel, 2, 1, 0.2, -1);
  await move(wheel, 2, 1);

  wheel.press(7);
  await wait(400);
  wheel.press(7, 0);
  // The redo comes before button 7 is struck from the free ones, so 7 can still serve the next
  // action.
  player.redoes = true;
  await wait();
  expect(player.sees).toBe('Aperte o botão de NITRO');
  // The second 6 is ignored because boost has just taken it, so five taps fill four actions.
  for (const button of [6, 6, 7, 8, 9]) await tap(wheel, button);
  expect(await done).toEqual(WHEEL_MAPPING);
  expect([reader.state.needsSetup, new GamepadReader().configs.get(WHEEL_ID)]).toEqual([false, WHEEL_MAPPING]);
});

test('a device that is pulled out ends the mapping, and nothing is stored', async () => {
  const reader = new GamepadReader();
  const pad = ports.plug(standardPad());
  const done = setupPad(reader, host);
  await wait();
  ports.pullOut(pad);
  await wait();
  expect([await done, localStorage.length]).toEqual([null, 0]);
});

// In the second row, 0 is already boost in the default mapping and the repeated 2 is taken, which
// leaves 2 and 8.
test.each([
  [[], null],
  [[0, 2, 2, 8], { up: 2, down: 8 }],
  [[2, 8, 10, 11], { up: 2, down: 8, h: [10, 11, -1, -1, -1, -1, -1] }],
])('gear buttons %j, then cancel', async (buttons, learned) => {
  const reader = new GamepadReader();
  const pad = ports.plug(standardPad());
  const done = learnGear(reader, host);
  await wait();
  for (const button of buttons) await tap(pad, button);
  player.cancels = true;
  await wait();
  expect([await done, new GamepadReader().gearCfg.get(pad.id) ?? null]).toEqual([learned, learned]);

  pad.press(11);
  // Button 11 sits at index 1 of `h`, hence gear 2.
  expect(pollPad(reader).gear.h).toBe(learned && 'h' in learned ? 2 : 0);
  clearGearButtons(reader);
  expect(hasLearnedGear(new GamepadReader(), pad.id)).toBe(false);
});
