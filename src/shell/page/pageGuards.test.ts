// @vitest-environment happy-dom
import { beforeAll, expect, it, vi } from 'vitest';
import { elById } from '@/base/dom/elements';
import { installDevice } from '../../../tests/support/standIns/device';
import { screenFade } from './screenFade';
import { installFieldMinHeight, installRangeScrollGuard, installTouchGuard } from './touchGuards';
import { installViewportFix } from './viewportFix';

beforeAll(() => {
  vi.useFakeTimers();
  installDevice({ navigator: { userAgent: 'iPhone' } });
  // The guards need this page first: installTouchGuard looks up the canvas by its id just once.
  // The box has a minimum height of its own, so that giving it back can be told from clearing it.
  document.body.innerHTML = `<div id="app"><canvas id="game"></canvas><p id="text"></p>
    <button><b id="label"></b></button><input id="slider" type="range">
    <div id="box" style="overflow-y: auto; min-height: 0px"><input id="name"></div></div>`;
  installTouchGuard();
  installRangeScrollGuard();
  installFieldMinHeight();
  installViewportFix();
});

/**
 * dispatchEvent answers false once a listener has prevented the default. Without cancelable,
 * cancel() would leave the event alone.
 */
function isCancelled(id: string, type: string): boolean {
  return !elById(id).dispatchEvent(new Event(type, { bubbles: true, cancelable: true }));
}

it('cancels zooming and menus, but no tap on a button and no menu of a field', () => {
  expect(['text', 'text', 'label'].map((id) => isCancelled(id, 'touchend'))).toEqual([false, true, false]);
  expect(['text', 'name'].map((id) => isCancelled(id, 'contextmenu'))).toEqual([true, false]);
  expect(['game', 'text'].map((id) => isCancelled(id, 'touchstart'))).toEqual([true, false]);
});

it('lets no double tap on a card press the button with a price that comes up there', () => {
  const onBuy = vi.fn();
  const buy = document.body.appendChild(document.createElement('button'));
  buy.innerHTML = '700 <i class="coin"></i>';
  buy.addEventListener('click', onBuy);
  const tap = (target: Element, at = {}) =>
    target.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1, ...at }));
  // No frame passes between these taps, so seenAt is still Infinity and the next tap counts as
  // quick. A stopped tap keeps the label's button as the last one, hence the second tap on buy is
  // stopped too.
  for (const target of [elById('label'), buy, buy]) tap(target);
  expect(onBuy).not.toHaveBeenCalled();
  tap(elById('label'));
  tap(buy, { clientX: 200 });
  tap(buy, { clientX: 200 });
  buy.click();
  expect(onBuy).toHaveBeenCalledTimes(3);
});

it('lets a double tap press nothing on the next screen but a button of the same kind', () => {
  const onPress = vi.fn();
  const tap = (looks: string) => {
    const button = Object.assign(document.createElement('button'), { className: looks });
    button.addEventListener('click', () => onPress(looks));
    document.body.append(button);
    // Far from the last tap of the test before, at 200, which the guard still remembers.
    button.dispatchEvent(new MouseEvent('click', { bubbles: true, detail: 1, clientX: 400 }));
    button.hidden = true;
  };
  for (const looks of ['back', 'back', 'play', 'play', 'back']) tap(looks);
  // Play differs in class from the hidden back button and is stopped. The last button stays back,
  // so the second play is stopped as well, and the final back passes.
  expect(onPress.mock.calls.flat()).toEqual(['back', 'back', 'back']);
});

// Moved 5 across and 20 along, the finger scrolls, and 30 comes back with one change event. At 20
// across it slides, the touch is forgotten and the later cancel alters nothing. With 2 and 2 it
// stays under 8 px, undecided, until the cancel gives the value back.
it.each([
  [5, -20, '30', 1],
  [20, -5, '80', 0],
  [2, 2, '30', 1],
])('a finger that moves %i, %i from a slider and is cancelled leaves it at %s', (clientX, clientY, value, changes) => {
  const slider = elById<HTMLInputElement>('slider');
  const onChange = vi.fn();
  const point = (type: string, at = {}) =>
    slider.dispatchEvent(new PointerEvent(type, { bubbles: true, pointerType: 'touch', pointerId: 1, ...at }));
  slider.addEventListener('change', onChange);
  slider.value = '30';
  point('pointerdown');
  slider.value = '80';
  point('pointermove', { clientX, clientY });
  point('pointercancel');
  expect([slider.value, onChange.mock.calls.length]).toEqual([value, changes]);
});

it('follows a rotation but not the keyboard, and keeps the typed field open', () => {
  const resizeTo = (height: number) => {
    vi.stubGlobal('innerHeight', height);
    window.dispatchEvent(new Event('resize'));
    // As long as the last of the measurements that follow a resize.
    vi.advanceTimersByTime(1800);
    return [elById('app').style.height, elById('box').style.minHeight];
  };
  expect(resizeTo(390)).toEqual(['390px', '0px']);
  elById('name').focus();
  // While a field has the focus, measure() returns early and 390 stays. The box has no height here
  // and clips, so it is propped open.
  expect(resizeTo(150)).toEqual(['390px', '1px']);
  elById('name').blur();
  expect(resizeTo(380)).toEqual(['380px', '0px']);
});

it('shows two quick fades as one', () => {
  screenFade(200);
  // Comes within 160 ms of the first and returns before it touches the veil.
  screenFade(900);
  expect(elById('game').nextElementSibling?.getAttribute('style')).toContain('200ms');
});
