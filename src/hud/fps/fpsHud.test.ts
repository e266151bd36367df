// @vitest-environment happy-dom
import { afterEach, expect, test, vi } from 'vitest';
import { installPage } from '../../../tests/support/game/page';
import { installDevice } from '../../../tests/support/standIns/device';
import { placeInMenu } from './fpsHudLayout';
import { snapEdgeFraction } from './fpsHudPrefs';

afterEach(() => vi.unstubAllGlobals());

test('it reads the frames, skips a pause, and leaves nothing stored when it is set back', async () => {
  const storage = installDevice({ stored: { 'corvena.fpsHud': { on: true, ms: true, k: 'xl', x: 0.5 } } });
  installPage();
  // Imported only now, so that the module loads with the stored settings and the page already in
  // place.
  const { applyFpsHudPrefs, fpsHudFrame, fpsHudPrefs, setFpsHudPrefs, setFpsHudVisible } = await import('./fpsHud');
  applyFpsHudPrefs();
  expect(fpsHudPrefs()).toEqual({ on: true, ms: true, k: 'm' });
  const counter = document.getElementById('fps-hud');
  let now = 0;
  // By default it feeds two seconds' worth of frames. `now` runs on from one reading to the next,
  // as a real clock would.
  const readingAt = (fps: number, frames = 2 * fps): string => {
    for (let frame = 0; frame < frames; frame++) {
      now += 1000 / fps;
      fpsHudFrame(now);
    }
    return `${counter?.dataset.lv} ${counter?.textContent}`;
  };
  // The second reading is a single frame after a gap of 5 s. It must leave the 58 standing and not
  // drag the rate down.
  expect([readingAt(58), readingAt(0.2, 1), readingAt(30), readingAt(20)]).toEqual([
    'ok 58FPS17,2 ms',
    'ok 58FPS17,2 ms',
    'mid 30FPS33,3 ms',
    'bad 20FPS50,0 ms',
  ]);
  setFpsHudPrefs({ on: false, ms: false, k: 'm' });
  expect([storage.items.size, counter?.matches('.hidden')]).toEqual([0, true]);
  expect(setFpsHudVisible(true).matches('.is-edit:not(.hidden)')).toBe(true);
});

test.each([
  [100, 320, { top: 20, right: 294 }, false],
  [220, 320, { top: 20, right: 294 }, true],
  [280, 280, { top: 56, right: 400 }, false],
  [280, 320, { top: 88, right: 400 }, false],
])('beside a plate of %i px, over a logo of %i px, it stands at %j', (plateWidth, logoWidth, place, stacked) => {
  document.body.innerHTML =
    '<div id="menu"><div class="menu-topbar"><div class="tb-left"><b></b></div><div class="tb-right"></div></div><img class="menu-logo"></div>';
  // The test page has no real layout, so the boxes are given by hand. Between plate and right-hand
  // group, 200, 80 or 20 px remain.
  const boxes = {
    b: new DOMRect(0, 10, plateWidth, 40),
    '.tb-right': new DOMRect(300, 10, 100, 40),
    img: new DOMRect(0, 52, logoWidth, 30),
  };
  for (const [selector, box] of Object.entries(boxes)) {
    Object.assign(document.querySelector(selector) ?? {}, { getBoundingClientRect: () => box });
  }
  // The width falls from 110 to 50 once the counter is stacked, so 80 px of room fits only the
  // stacked form and 20 px fits neither.
  const counter = Object.defineProperties(document.createElement('div'), {
    offsetWidth: { get: (): number => (counter.matches('.is-col') ? 50 : 110) },
    offsetHeight: { value: 20 },
  });
  expect([placeInMenu(counter), counter.matches('.is-col')]).toEqual([place, stacked]);
});

test('a dragged place snaps to the ends and the middle', () => {
  // 10 and 390 lie within 10 px of an end, and 205 within 5 px of the middle. 100 is near none of
  // them and stays at a quarter.
  expect([10, 390, 205, 100].map((position) => snapEdgeFraction(position, 400))).toEqual([0, 1, 0.5, 0.25]);
});
