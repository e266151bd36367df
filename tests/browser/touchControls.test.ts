import { expect, test } from 'vitest';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import type {} from '../../workbench/scenes/controls';
import { useStudio } from '../support/studio';

const studio = useStudio();

async function openControls(width: number, height: number) {
  const bench = await openWorkbench(studio(), { width, height, touch: true });
  const boxes = () =>
    bench.page.$$eval('#controls .ctrl', (buttons) =>
      buttons.flatMap((button) => {
        const { left, right, top, bottom, width } = button.getBoundingClientRect();
        return width > 0 ? [{ action: button.getAttribute('data-action'), left, right, top, bottom }] : [];
      }),
    );
  return { bench, boxes };
}

test('real fingers: several at once, sliding, near misses, short taps, a pause and a lost focus', async () => {
  const { bench, boxes } = await openControls(844, 390);
  const { page } = bench;
  await showScene(bench, 'controls', { manual: 1 });
  const [left, right, , brake, throttle, boost] = await boxes();
  const y = left.bottom - 30;
  const middle = (box: typeof left) => (box.left + box.right) / 2;

  const session = await page.context().newCDPSession(page);
  const fingers = new Map<number, { id: number; x: number; y: number }>();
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

  await put(2, middle(brake));
  await lift(2);
  expect([await read(), await read()]).toEqual([['right', 'brake'], ['right']]);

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

test('no two controls overlap, shrink below a thumb or leave the screen', async () => {
  const { bench, boxes } = await openControls(844, 390);
  const layouts: Record<string, string | number>[] = [
    {},
    { manual: 1, size: 'large' },
    { manual: 1, size: 'small', swap: 1 },
  ];
  for (const [width, height] of [
    [320, 568],
    [568, 320],
    [390, 844],
    [844, 390],
    [1280, 720],
  ]) {
    await bench.page.setViewportSize({ width, height });
    for (const layout of layouts) {
      await showScene(bench, 'controls', layout);
      const all = await boxes();
      const faulty = all.filter((a) => {
        const overlaps = all.some(
          (b) => a !== b && a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom,
        );
        return overlaps || a.right - a.left < 44 || a.left < 11 || a.right > width - 11 || a.bottom > height - 11;
      });
      expect([all.length, faulty], `${width}×${height} ${JSON.stringify(layout)}`).toEqual([
        'manual' in layout ? 6 : 5,
        [],
      ]);
    }
  }
});
