// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { installFocusRing } from './focusRing';

test('the ring lies inside a control at the edge of a list that scrolls, and outside any other', async () => {
  // The pane spans 100 to 300 across. "edge" has 0 px of room on its left, less than the 5 the
  // ring needs. "middle" has 20 px at its tightest, and "free" has no pane that scrolls around it.
  document.body.innerHTML = `<button id="free" data-box="0 0 50 50"></button>
    <div style="overflow: auto" data-box="100 0 200 100">
      <button id="edge" data-box="100 20 50 50"></button><button id="middle" data-box="180 20 50 50"></button></div>`;
  Element.prototype.getBoundingClientRect = function (this: Element) {
    const [x, y, width, height] = (this.getAttribute('data-box') ?? '0 0 0 0').split(' ').map(Number);
    return new DOMRect(x, y, width, height);
  };
  installFocusRing();
  const controls = [...document.querySelectorAll('button')];
  // Each listener waits a frame and then measures its own target, so a control is still judged
  // after the focus has moved on.
  for (const control of controls) control.focus();
  await vi.waitFor(() => {
    expect(controls.filter(({ classList }) => classList.contains('nv-inset')).map(({ id }) => id)).toEqual(['edge']);
  });
});
