/*
 * Lets the headless game's clock run until the lobby has faded, then checks what each kind of
 * input does to it. The waits are chosen around the limits in `MenuIdle`: ten seconds to idle, 600
 * ms of fading and 400 ms of swallowing after a release. A test therefore has to know whether it
 * acts during the fade or after it.
 */
import { afterEach, beforeAll, expect, test } from 'vitest';
import { elById } from '@/base/dom/elements';
import { watchPads } from '@/shell/padWatch';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { PadPorts, standardPad } from '../../../tests/support/standIns/fakePads';

const headless = useHeadlessGame({ params: { fades: '1', 'set.lobbyScene': 'chase' } });
let ports: PadPorts;

const isFaded = (): boolean => document.documentElement.classList.contains('menu-idle');
const untilFading = () => headless().until(isFaded, 15);
async function untilFaded(): Promise<void> {
  await untilFading();
  // Passes the 600 ms of the fade, after which an input that wakes the lobby is swallowed.
  await headless().advance(0.7);
}
const moveMouse = (clientX: number) =>
  dispatchEvent(new PointerEvent('pointermove', { pointerType: 'mouse', clientX }));

/**
 * Sends the run of events that a touch produces, since each of them could reach a button by
 * itself. They must be cancelable for the swallowing to prevent their default action.
 */
function tap(id: string): void {
  for (const type of ['pointerdown', 'touchstart', 'pointerup', 'touchend', 'click']) {
    elById(id).dispatchEvent(new Event(type, { bubbles: true, cancelable: true }));
  }
}

beforeAll(() => {
  ports = new PadPorts();
  watchPads();
});
// Returns to the lobby, because some tests end on another screen, where nothing fades.
afterEach(() => {
  ports.pullAllOut();
  headless().game.commands.toMenu();
});

test('the tap that wakes the lobby presses nothing, the next one does, and other screens never fade', async () => {
  const { hud, cine } = headless().game;
  await untilFaded();
  await headless().advance(2);
  expect([cine.kind, cine.uiK < 0.05], 'the film takes the whole screen').toEqual(['heliTop', true]);
  tap('btn-start');
  expect([isFaded(), hud.current]).toEqual([false, 'menu']);
  // Longer than the 400 ms for which events are still swallowed after the release, so the second
  // tap gets through.
  await headless().advance(0.5);
  tap('btn-start');
  await headless().advance(12);
  expect([isFaded(), hud.current]).toEqual([false, 'modes']);
});

test('while it is still fading, its buttons work', async () => {
  await untilFading();
  // Halfway through the fade the buttons can still be seen, so this tap both wakes the lobby and
  // presses.
  await headless().advance(0.3);
  tap('btn-start');
  expect([isFaded(), headless().game.hud.current]).toEqual([false, 'modes']);
});

test('only a mouse that has really moved wakes it', async () => {
  // Gives the watcher a known position: it starts with none, so a first move counts as real
  // wherever it lands.
  moveMouse(5);
  await untilFaded();
  moveMouse(5);
  expect(isFaded()).toBe(true);
  moveMouse(6);
  expect(isFaded()).toBe(false);
});

test('a moved focus wakes it: a screen reader keeps its keys to itself', async () => {
  await untilFaded();
  elById('btn-start').focus();
  expect(isFaded()).toBe(false);
});

test.each([
  ['A', 0],
  ['Start', 9],
])('%s on a pad only wakes it, though both the menus and the step read that button', async (_, button) => {
  const pad = ports.plug(standardPad());
  await untilFaded();
  pad.press(button);
  await headless().advance(0.5);
  expect([isFaded(), headless().game.hud.current]).toEqual([false, 'menu']);
});
