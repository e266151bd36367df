// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closeDialog, openDialog } from '@/base/dom/dialogs';
import { elById, setShown } from '@/base/dom/elements';
import { type FakePad, PadPorts, standardPad, steeringWheel } from '../../../tests/support/standIns/fakePads';
import { watchPads } from '../padWatch';
import { installMenuNav, NAV_PAD_BUTTONS, takeNavPress } from './menuNav';

// Comes before anything is installed, so that the frames of the loop and the clock behind repeats
// and double presses advance only when a test says so.
vi.useFakeTimers();
const ports = new PadPorts();
/**
 * One log for clicks, by id, and for ways back, so that a test can check their order too. It is
 * emptied in place because the listeners hold on to this array.
 */
const happened: string[] = [];
watchPads();
installMenuNav();
addEventListener('click', ({ target }) => happened.push((target as Element).id));
window.__corvenaBack = () => happened.push('back') > 0;
// This page has no layout, so each control says where it stands.
Element.prototype.getBoundingClientRect = function (this: Element) {
  const [x, y] = (this.getAttribute('data-at') ?? '0 0').split(' ').map(Number);
  return new DOMRect(x, y, 10, 10);
};

const focused = () => document.activeElement?.id;

function key(name: string, repeat = false): string | undefined {
  // With nothing focused the event starts at the body and still bubbles up to the window. A
  // scripted key has no default action: Tab turns the focus mode on here but moves no focus.
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key: name, repeat, bubbles: true }));
  return focused();
}

function tap(pad: FakePad, name: keyof typeof NAV_PAD_BUTTONS): void {
  // The loop acts when a button goes from up to down. 40 ms for each state leaves time for a frame
  // to see both, or two taps in a row would pass for one long press.
  for (const value of [1, 0]) {
    pad.press(NAV_PAD_BUTTONS[name], value);
    vi.advanceTimersByTime(40);
  }
}

beforeEach(() => {
  happened.length = 0;
  document.body.className = '';
  document.body.innerHTML = `<div id="app">
    <div class="screen">
      <button id="a" role="tab" class="active" data-at="0 0"></button><button id="b" role="tab" data-at="100 0"></button>
      <button id="off" disabled data-at="40 0"></button><button id="c" data-at="30 60"></button>
      <button id="d" data-at="30 120"></button><input id="slider" type="range" data-at="30 180">
    </div>
    <div id="dialog" role="dialog" class="hidden"><button id="ok"></button></div></div>`;
});
afterEach(() => {
  // The loop goes on while a pad is connected or the focus mode is on. Pulling the pads out ends
  // the first, the pointerdown ends the second, and the 300 ms let the last frame run.
  ports.pullAllOut();
  dispatchEvent(new Event('pointerdown'));
  vi.advanceTimersByTime(300);
  expect(vi.getTimerCount(), 'the loop has stopped').toBe(0);
});

test('arrows keep to their row, a slider keeps left and right, and a key still held presses nothing', () => {
  // The first arrow finds no earlier focus and goes to the entry control. From "a" to the right,
  // "b" scores 100, while "c" scores 30 along plus 2.2 × 60 across, 162. The last arrow is left to
  // the slider itself.
  const path = ['Right', 'Right', 'Down', 'Down', 'Down', 'Right'].map((way) => key(`Arrow${way}`));
  expect(path).toEqual(['a', 'b', 'c', 'd', 'slider', 'slider']);
  key('ArrowUp');
  // A repeated key moves the focus but never presses, so the log starts with the Enter that
  // follows.
  key(' ', true);
  key('Enter');
  key('Backspace');
  expect(happened).toEqual(['d', 'back']);
});

test('a double press does not pay at the button that the first press has drawn anew', () => {
  const pressAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    key('Enter');
    elById('c').outerHTML = '<button id="c" data-at="30 60">300 <i class="coin"></i></button>';
    elById('c').focus();
    return happened.length;
  };
  elById('c').focus();
  // The second and third press come 150 ms after the one before, under the limit of 320, on a new
  // element that shows money, and are swallowed. A swallowed press restarts the wait, and 400 ms
  // later the fourth one counts.
  expect([1000, 150, 150, 400].map(pressAfter)).toEqual([1, 1, 1, 2]);
});

test('a held stick repeats, the focus follows a dialog, and the shoulders change tabs', () => {
  const pad = ports.plug(standardPad());
  const focusAfter = (ms: number) => {
    vi.advanceTimersByTime(ms);
    return focused();
  };
  pad.axes[1] = 0.6;
  // The first step puts the focus on "a" and sets the repeat 420 ms later, so it is still there at
  // 400 and on "c" at 460. Further repeats take 140 ms, which brings "d" by 600.
  expect([400, 60, 140].map(focusAfter)).toEqual(['a', 'c', 'd']);
  pad.axes[1] = 0;
  setShown(elById('dialog'), true);
  // The focus is checked every 250 ms, so 280 is enough for one check to find the dialog on top.
  expect(focusAfter(280)).toBe('ok');
  tap(pad, 'a');
  expect([takeNavPress(), takeNavPress()]).toEqual([true, false]);
  setShown(elById('dialog'), false);
  // The screen is not the root that had the focus last, so its entry control gets it, not "d",
  // where the stick had left it.
  expect(focusAfter(280)).toBe('a');
  // From the first of two tabs, one step back wraps round: (0 - 1 + 2) % 2 is 1, the tab "b".
  tap(pad, 'lb');
  tap(pad, 'b');
  expect(happened).toEqual(['ok', 'b', 'back']);
});

test('a busy button that is drawn anew keeps its claim on the focus, and one that goes leaves it to the nearest that costs nothing', () => {
  const focusSoon = () => {
    vi.advanceTimersByTime(280);
    return focused();
  };
  const button = elById<HTMLButtonElement>('d');
  elById('c').innerHTML = '<i class="gem"></i>';
  key('Tab');
  button.focus();
  focusSoon();
  button.blur();
  button.outerHTML = '<button id="d" data-at="30 120" disabled></button>';
  // An empty id is that of the body: the new "d" is known as the old one, but it is disabled, and
  // the focus waits for it.
  expect(focusSoon()).toBe('');
  elById<HTMLButtonElement>('d').disabled = false;
  expect(focusSoon()).toBe('d');
  elById('d').blur();
  elById<HTMLButtonElement>('d').disabled = true;
  vi.advanceTimersByTime(6000);
  // After more than 6000 ms the claim lapses. "c" and the slider are both 55 px from the last
  // place, but "c" shows a gem and lies elsewhere, so it is passed over.
  expect(focusSoon()).toBe('slider');
  elById('slider').remove();
  expect(focusSoon()).toBe('a');
});

test('a pad finds a wide slider from the side of its row, and turns it', () => {
  const slider = elById<HTMLInputElement>('slider');
  const heard: string[] = [];
  Object.assign(slider, { min: '0', max: '100', step: '5', value: '70' });
  // Its centre is 185 px to the left of that of "a", which would cost 407 and let "c" win. Aimed
  // at straight below "a", the slider scores just 30.
  slider.getBoundingClientRect = () => new DOMRect(-400, 30, 440, 10);
  slider.addEventListener('input', () => heard.push(slider.value));
  const pad = ports.plug(standardPad());
  elById('a').focus();
  for (const button of ['down', 'right', 'left', 'left'] as const) tap(pad, button);
  expect([focused(), heard]).toEqual(['slider', ['75', '70', '65']]);
});

test('a pad opens a fold, passes by what a closed one hides, and takes the next of a list', () => {
  document.querySelector('.screen')?.insertAdjacentHTML(
    'beforeend',
    `<details><summary id="fold" data-at="30 240"></summary><button id="folded" data-at="30 270"></button></details>
    <select id="list" data-at="30 300"><option>1</option><option>2</option></select>`,
  );
  // Stands in for a closed fold, whose content the page still gives a box. "folded" would
  // otherwise be nearer to the summary than the list is.
  elById('folded').checkVisibility = () => false;
  const list = elById<HTMLSelectElement>('list');
  const chosen: string[] = [];
  list.addEventListener('change', () => chosen.push(list.value));
  const pad = ports.plug(standardPad());
  elById('slider').focus();
  for (const button of ['down', 'a', 'down', 'a', 'a'] as const) tap(pad, button);
  // The list is never clicked, so the log holds the fold alone. Its second press wraps from the
  // last choice to the first.
  expect([focused(), happened, chosen]).toEqual(['list', ['fold'], ['2', '1']]);
});

test("a wheel's resting pedal moves nothing, and in a race only the keyboard goes back", () => {
  ports.plug(steeringWheel());
  const pad = ports.plug(standardPad());
  vi.advanceTimersByTime(1000);
  document.body.className = 'vis-hud';
  for (const button of ['down', 'a', 'b', 'rb'] as const) tap(pad, button);
  key('ArrowDown');
  key('Backspace');
  // Backspace is looked up before the race is asked about, the arrows after it. The single "back"
  // is from the key, as B on the pad rests here.
  expect([focused(), happened]).toEqual(['', ['back']]);
});

test('a pad leaves the watching of a race, and answers what is asked after a crash once the thumbs have let go', () => {
  const pad = ports.plug(standardPad());
  document.body.className = 'vis-hud';
  elById('app').className = 'vis-watching';
  for (const button of ['a', 'b'] as const) tap(pad, button);
  expect(happened).toEqual(['back']);
  elById('app').className = '';
  const panel = elById('dialog');
  pad.press(NAV_PAD_BUTTONS.left, 1);
  // Steering during the race is noted as held, with no repeat to come. That is why the 600 ms
  // after the dialog opens, longer than the 420 of a first repeat, move nothing.
  vi.advanceTimersByTime(280);
  panel.tabIndex = -1;
  openDialog(panel, { focus: panel });
  vi.advanceTimersByTime(600);
  tap(pad, 'a');
  // The panel itself has the focus, so A clicks the panel and not the button in it.
  expect([focused(), happened]).toEqual(['dialog', ['back', 'dialog']]);
  pad.press(NAV_PAD_BUTTONS.left, 0);
  // A new direction counts as fresh. The panel is no starting point for a move, so the focus goes
  // to the entry control, "ok".
  for (const button of ['right', 'a'] as const) tap(pad, button);
  expect(happened).toEqual(['back', 'dialog', 'ok']);
  closeDialog(panel);
});
