// @vitest-environment happy-dom
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { closeDialog, closeDialogs, openDialog } from './dialogs';
import { elById, isUnhidden, setShown } from './elements';
import { html } from './html';
import { drawAgain } from './redraw';

/**
 * Sorted, because `openDialog` moves the dialog to the end of the page and so changes the document
 * order.
 */
const inertIds = () => [...document.querySelectorAll('[inert]')].map(({ id }) => id).sort();
const focusedId = () => document.activeElement?.id;
/**
 * A made-up event moves no focus by itself, so after Tab only the dialogs' own key handler can
 * have moved it.
 */
const press = (key: string, more: KeyboardEventInit = {}) =>
  document.activeElement?.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, ...more }));

let lower: HTMLElement;
let upper: HTMLElement;

beforeEach(() => {
  // `upper` stands before `lower`, so the first test can see it move to the end. `dead` is inert
  // from the start and must stay so, while `toast` must never become inert.
  document.body.innerHTML = `<div id="app">
    <div id="upper" class="hidden"><button id="upper-ok"></button></div>
    <div id="lower" class="hidden">
      <button id="no"></button><button id="yes" class="primary"></button><button class="hidden"></button>
    </div>
    <div id="menu"><button id="play"></button></div><div id="dead" inert></div><div id="toast" role="status"></div>
  </div>`;
  [lower, upper] = [elById('lower'), elById('upper')];
  elById('play').focus();
});

// The stack outlives a test, so a dialog left open would still lie in it when the next page is
// built.
afterEach(() => {
  closeDialog(upper);
  closeDialog(lower);
});

test('dialogs stack: the top one lies last and alone is live, and each gives the focus back', () => {
  const signal = openDialog(lower);
  expect([focusedId(), inertIds()]).toEqual(['yes', ['dead', 'menu', 'upper']]);
  // `upper` remembers what has the focus when it opens, so closing it must lead back to `no`, not
  // to the primary `yes`.
  elById('no').focus();
  openDialog(upper);
  expect([focusedId(), inertIds()]).toEqual(['upper-ok', ['dead', 'lower', 'menu']]);
  expect(elById('app').lastElementChild).toBe(upper);

  closeDialog(upper);
  expect([focusedId(), signal.aborted]).toEqual(['no', false]);
  closeDialog(lower);
  expect([focusedId(), inertIds(), signal.aborted, isUnhidden(lower)]).toEqual(['play', ['dead'], true, false]);
});

test('a sheet that is drawn anew and opened again keeps the focus on the same control', () => {
  openDialog(upper);
  const draw = (...parts: string[]) => {
    // The random text makes the markup differ on every draw, even with the same parts.
    drawAgain(upper, html`${parts.map((part) => html`<button data-part="${part}">${Math.random()}</button>`)}`);
    openDialog(upper);
    return (document.activeElement as HTMLElement).dataset.part;
  };
  expect(draw('motor', 'nitro')).toBe('motor');
  upper.querySelector<HTMLElement>('[data-part="nitro"]')?.focus();
  expect([draw('motor', 'nitro'), draw('motor', 'turbo')]).toEqual(['nitro', 'motor']);
});

test('none opens with the focus on a price', () => {
  // `yes` is still the primary button, but the coin rules it out, which leaves `no` as the first
  // free control.
  elById('yes').innerHTML = '700 <i class="coin"></i>';
  openDialog(lower);
  expect(focusedId()).toBe('no');
});

test('all of them close at once, and nothing stays inert', () => {
  const signals = [openDialog(lower), openDialog(upper)];
  closeDialogs();
  expect([inertIds(), signals.every(({ aborted }) => aborted), focusedId()]).toEqual([['dead'], true, 'play']);
});

test('Tab goes round inside, and Escape reaches only the dialog on top', () => {
  const [closeLower, pageKey] = [vi.fn(), vi.fn()];
  openDialog(lower, { onEscape: closeLower });
  // The focus starts on `yes`, the last control that is laid out, since the third button is
  // hidden. Tab therefore wraps round to `no`, and Shift+Tab wraps back.
  press('Tab');
  expect(focusedId()).toBe('no');
  press('Tab', { shiftKey: true });
  expect(focusedId()).toBe('yes');

  document.body.addEventListener('keydown', pageKey, { once: true });
  openDialog(upper, { onEscape: () => closeDialog(upper) });
  press('Escape');
  // `upper` is closed by now, so this reaches `lower`. As a repeat it calls no `onEscape`, yet it
  // is still kept from the page.
  press('Escape', { repeat: true });
  expect([isUnhidden(upper), closeLower.mock.calls, pageKey.mock.calls]).toEqual([false, [], []]);
});

test.each([
  ['hidden', () => setShown(lower, false)],
  ['removed', () => lower.remove()],
])('a dialog that is %s by other means does not leave the page inert', async (_how, takeAway) => {
  const signal = openDialog(lower);
  takeAway();
  // A `MutationObserver` reports only after the current code has run, so the result has to be
  // waited for.
  await vi.waitFor(() => expect([signal.aborted, inertIds()]).toEqual([true, ['dead']]));
});
