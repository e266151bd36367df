// What keeps the game smooth, seen in the real game: no late shaders, the device's own quality, and a lost GPU.
import { expect, test } from 'vitest';
import { openWorkbench, showScene } from '../../scripts/browser/studio';
import type {} from '../../workbench/game/Drive';
import { useStudio } from '../support/game/studio';

const studio = useStudio();
const SMALL = { width: 640, height: 360 };
const GAME = { seed: 3, raster: 0, draw: 0 };
/** A tunnel and a city before the first fork or roadblock. On a road left to chance the tour could end in a crash. */
const TOUR = { what: 'shaders', pursuit: 1, road: 20 };

test.each([
  ['blocks the page', { parallel: 0, tier: 'low' }],
  ['works in the background', { parallel: 1, tier: 'medium' }],
])('where compiling %s, no shader is compiled after the countdown', async (_how, device) => {
  const bench = await openWorkbench(studio(), SMALL);
  expect(await showScene(bench, 'measure', { ...GAME, ...device, ...TOUR })).toEqual({
    late: [],
    seen: { pursuit: true, tunnel: true, nitro: true, crash: true },
  });
  expect(bench.problems).toEqual([]);
  await bench.page.close();
});

test("a new player's device is tested, their pick is applied, and a lost GPU keeps their record", async () => {
  const bench = await openWorkbench(studio(), SMALL);
  const { page } = bench;
  const stored = (key: string) => page.evaluate((name) => JSON.parse(localStorage.getItem(name) ?? 'null'), key);
  await showScene(bench, 'game', {
    ...GAME,
    state: 'menu',
    tier: 'medium',
    picked: 0,
    fresh: 1,
    parallel: 0,
    seconds: 0,
  });
  await page.click('#btn-start');
  await page.waitForSelector('#gfx-pick');
  await page.keyboard.press('Escape');
  expect(await page.isVisible('#gfx-pick')).toBe(false);

  await page.click('#btn-start');
  await page.evaluate(async () => {
    for (let frame = 0; frame < 1200 && !window.drive.game.graphics.device.benchDone; frame++) {
      await window.drive.frame(true);
    }
    await window.drive.advance(0.5);
  });
  expect(await page.textContent('#gfx-status')).toBe('Testado no seu aparelho.');
  expect(await page.getAttribute('#gfx-opts .rec', 'data-q')).toBe((await stored('corvena.gfxBench')).rec);

  await page.click('#gfx-opts [data-q="low"]');
  await page.click('#gfx-go');
  await page.evaluate(() => window.drive.until(({ film }) => film.take.t > 1));
  await page.click('.film-skip');
  await page.evaluate(async () => {
    const { drive } = window;
    drive.keepClearAt = drive.game.player.x;
    await drive.advance(4);
  });
  expect((await stored('tavexo.settings')).quality).toBe('low');
  expect(await page.evaluate(() => window.drive.game.renderer.quality)).toBe('low');

  const lost = await page.evaluate(async () => {
    const { game } = window.drive;
    const heard = new Promise((resolve) => game.canvas.addEventListener('webglcontextlost', resolve));
    game.renderer.renderer.forceContextLoss();
    await heard;
    for (let frame = 0; frame < 30; frame++) await window.drive.frame(true);
    return { state: game.state, distance: Math.floor(game.run.distance) };
  });
  expect(lost.state).toBe('paused');
  expect(lost.distance).toBeGreaterThan(50);
  expect(await stored('corvena.bestChase')).toBe(lost.distance);
  expect(await stored('corvena.diagGpu')).toMatchObject([{ k: 'perdida', q: 'low*' }]);
  expect(bench.problems).toEqual([]);
});
