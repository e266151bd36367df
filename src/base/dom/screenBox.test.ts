// @vitest-environment happy-dom
import { beforeEach, expect, test, vi } from 'vitest';

// `screenBox` keeps its probe's answer in the module, so each case needs a fresh copy, imported
// inside the test.
beforeEach(() => vi.resetModules());

/** 30 by 10 pixels at (20, 40), laid out in a HUD that is drawn at twice its size. */
function zoomedButton(): Element {
  document.body.innerHTML = '<div style="zoom: 2"><p><button></button></p></div>';
  return document.querySelector('button') as Element;
}

test.each([
  ['in the pixels of the screen', 2],
  ['in pixels of its own', 1],
])('a browser that measures %s gives the same place', async (_, drawnAs) => {
  // The probe is an `i` 10 px wide at zoom 2: a width of 20 means screen pixels, 10 means the
  // element's own.
  vi.spyOn(Element.prototype, 'getBoundingClientRect').mockImplementation(function (this: Element) {
    if (this.hasAttribute('hidden')) return new DOMRect();
    const isProbe = this.localName === 'i';
    return isProbe
      ? new DOMRect(0, 0, 10 * drawnAs, 1)
      : new DOMRect(20 * drawnAs, 40 * drawnAs, 30 * drawnAs, 10 * drawnAs);
  });
  const { screenBox } = await import('./screenBox');
  const { elementCenter } = await import('./elements');
  // With `drawnAs` 1 the button measures 20, 40, 30, 10, and the zoom of its outer `div` doubles
  // each.
  expect(screenBox(zoomedButton())).toMatchObject({ x: 40, y: 80, width: 60, height: 20 });
  const gone = zoomedButton();
  gone.toggleAttribute('hidden');
  // The centre is 40 + 60 / 2 and 80 + 20 / 2.
  expect([zoomedButton(), gone, null].map(elementCenter)).toEqual([{ x: 70, y: 90 }, null, null]);
});
