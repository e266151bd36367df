/*
 * Drives the on-screen controls of the workbench's `controls` scene in a real page: what `read()`
 * reports while fingers press, slide and lift, where the controls stand on five screen sizes, and
 * where a saved layout puts them. Each test opens its own bench through `openControls`. Its
 * `boxes` measures the page afresh at each call, so boxes taken before another `showScene` may be
 * out of date.
 */
import { expect, test } from 'vitest';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import type {} from '../../workbench/scenes/screens/controls';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

async function openControls(width: number, height: number) {
  const bench = await openWorkbench(studio(), { width, height, touch: true, gpu: false });
  const boxes = (selector = '#controls .ctrl') =>
    bench.page.$$eval(selector, (buttons) =>
      buttons.flatMap((button) => {
        const { left, right, top, bottom, width } = button.getBoundingClientRect();
        // A control that is not shown has no width and is left out, so the list's length is the
        // number of controls on screen.
        return width > 0 ? [{ name: button.className, left, right, top, bottom }] : [];
      }),
    );
  return { bench, boxes };
}

test('real fingers: several at once, sliding, near misses, short taps, a pause and a lost focus', async () => {
  const { bench, boxes } = await openControls(844, 390);
  const { page } = bench;
  await showScene(bench, 'controls', { manual: 1 });
  // A tap that nobody reads is soon forgotten, and a busy machine may be slower than that.
  await page.evaluate(() => {
    const stoppedAt = performance.now();
    performance.now = () => stoppedAt;
  });
  const [left, right, , brake, throttle, boost] = await boxes();
  const y = left.bottom - 30;
  const middle = (box: typeof left) => (box.left + box.right) / 2;

  const session = await page.context().newCDPSession(page);
  const fingers = new Map<number, { id: number; x: number; y: number }>();
  // A finger that is already in the map moves, a new one starts. The event carries all fingers
  // that are down, so the others stay where they are.
  const put = async (id: number, x: number, atY = y) => {
    const type = fingers.has(id) ? 'touchMove' : 'touchStart';
    fingers.set(id, { id, x, y: atY });
    await session.send('Input.dispatchTouchEvent', { type, touchPoints: [...fingers.values()] });
  };
  const lift = async (id: number) => {
    const touchPoints = [...fingers.values()].filter((finger) => finger.id === id);
    fingers.delete(id);
    await session.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints });
  };
  // Moves reach the page with its next frame.
  const read = () =>
    page.evaluate(async () => {
      for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
      return window.touchControls.read();
    });

  await put(1, middle(left));
  await put(2, middle(throttle));
  await put(3, middle(boost));
  expect(await read()).toEqual(['left', 'throttle', 'boost']);
  await lift(2);
  expect(await read()).toEqual(['left', 'boost']);
  await lift(3);

  // Finger 1 is still down from the first press. `left` keeps it 7 px past its own edge and even
  // 11 px inside `right`; at 13 px the hold passes over. At 9 px beyond `right` nothing is held,
  // until the finger comes back.
  const slide: [x: number, held: string[]][] = [
    [left.right + 7, ['left']],
    [right.left + 11, ['left']],
    [right.left + 13, ['right']],
    [right.right + 9, []],
    [middle(right), ['right']],
  ];
  for (const [x, held] of slide) {
    await put(1, x);
    expect(await read(), `sliding to ${x}`).toEqual(held);
  }

  // Nothing reads between press and lift, so the first read must still tell of the tap, and the
  // second must not repeat it.
  await put(2, middle(brake));
  await lift(2);
  expect([await read(), await read()]).toEqual([['right', 'brake'], ['right']]);

  // Finger 1 stays down through the pause, so `right` must come back without a new touch.
  await page.evaluate(() => window.touchControls.pause());
  expect(await read()).toEqual([]);
  await page.evaluate(() => window.touchControls.resume());
  expect(await read()).toEqual(['right']);

  await put(2, middle(boost), boost.top - 9);
  expect(await read()).toEqual(['right', 'boost']);
  await page.keyboard.down('KeyS');
  await page.evaluate(() => window.dispatchEvent(new Event('blur')));
  expect([await read(), await page.locator('#controls .pressed').count()]).toEqual([[], 0]);
  expect(bench.problems).toEqual([]);
  await page.close();
});

const EVERY_CONTROL = '#controls :is(.ctrl, .steer-wheel), #btn-pause, #btn-lights';
const NOTCH = { top: 24, right: 30, bottom: 20, left: 30 };

test('no two controls overlap, shrink below a thumb or leave the safe area', async () => {
  const { bench, boxes } = await openControls(844, 390);
  const session = await bench.page.context().newCDPSession(bench.page);
  const junk = '{"landscape.auto":[],"portrait.auto":{"scale":"big","btn":{"left":3,"right":{"x":null}}}}';
  // The counts add up: 7 controls, two more with `gear`, one more with `manual`, one fewer with
  // the wheel. The last row is 7 + 2 + 1 - 1 = 9.
  const layouts: [count: number, layout: Record<string, string | number>][] = [
    [7, {}],
    [7, { layout: junk }],
    [9, { gear: 100 }],
    [8, { gear: 100, steer: 'wheel', swap: 1 }],
    [10, { gear: 100, manual: 1, size: 'large', hudScale: 130 }],
    [10, { gear: 100, manual: 1, size: 'small', swap: 1 }],
    [9, { gear: 100, manual: 1, size: 'large', steer: 'wheel' }],
  ];
  for (const [width, height, notched] of [
    [320, 568, 0],
    [568, 320, 0],
    [390, 844, 1],
    [844, 390, 1],
    [1280, 720, 0],
  ]) {
    // A notch takes the sides of a wide screen and the top of a tall one; the bottom is kept free
    // on both. 844×390 gets left 30, right 30, bottom 20 and top 0, while 390×844 gets top 24,
    // bottom 20 and no sides.
    const sides = width > height ? notched : 0;
    const insets = { top: NOTCH.top * (notched - sides), bottom: NOTCH.bottom * notched };
    const safe = { ...insets, left: NOTCH.left * sides, right: NOTCH.right * sides };
    await session.send('Emulation.setSafeAreaInsetsOverride', { insets: safe });
    await bench.page.setViewportSize({ width, height });
    for (const [count, layout] of layouts) {
      await showScene(bench, 'controls', layout);
      const all = await boxes(EVERY_CONTROL);
      // The HUD's own pieces only count as things to bump into; their size and margins are not
      // judged.
      const obstacles = [...all, ...(await boxes('.hud-top > *, #btn-music-hud'))];
      const faulty = all.filter((a) => {
        const overlaps = obstacles.some(
          (b) => a !== b && a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom,
        );
        const margins = [
          a.left - safe.left,
          a.top - safe.top,
          width - safe.right - a.right,
          height - safe.bottom - a.bottom,
        ];
        return overlaps || Math.min(a.right - a.left, a.bottom - a.top) < 43.9 || Math.min(...margins) < -0.1;
      });
      expect.soft([all.length, faulty], `${width}×${height} ${JSON.stringify(layout)}`).toEqual([count, []]);
    }
  }
  await bench.page.close();
});

test("the player's own layout lands where it was saved at any HUD size, and leaves no trace", async () => {
  const { bench, boxes } = await openControls(800, 400);
  const btn = { boost: { x: 0.5, y: 0.5, s: 1 }, lights: { x: 0.25, y: 0.4, s: 1.5 } };
  const layout = JSON.stringify({ 'landscape.auto': { btn } });
  await showScene(bench, 'controls', {});
  const usual = await boxes(EVERY_CONTROL);
  for (const hudScale of [70, 100, 120]) {
    await showScene(bench, 'controls', { layout, hudScale });
    // `sort` compares numbers as text, which is right here because both centres have three digits:
    // 0.25 and 0.5 of 800 px are 200 and 400. A precision of -0.4 allows 10^0.4 / 2, about 1.26 px
    // either way.
    const centres = (await boxes('#btn-lights, .boost')).map((box) => (box.left + box.right) / 2);
    expect(centres.sort(), `at ${hudScale} %`).toEqual([200, 400].map((x) => expect.closeTo(x, -0.4)));
  }
  await showScene(bench, 'controls', {});
  expect([await boxes(EVERY_CONTROL), await bench.page.locator('.ctl-slot').count()]).toEqual([usual, 0]);
  expect(bench.problems).toEqual([]);
});
