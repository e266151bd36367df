// The main road of the game, played through its real buttons and keys on the workbench's clock.
import { expect, test } from 'vitest';
import { type Device, openWorkbench, showScene } from '../../scripts/browser/studio';
import type {} from '../../workbench/game/Drive';
import { useStudio } from '../support/game/studio';

const studio = useStudio();

async function openGame(device: Device) {
  const bench = await openWorkbench(studio(), { ...device, gpu: false });
  const { page } = bench;
  const boot = () => showScene(bench, 'game', { state: 'menu', tier: 'low', seed: 3, draw: 0, remember: 1 });
  await boot();
  return {
    page,
    problems: bench.problems,
    boot,
    press: (selector: string) => (device.touch ? page.tap(selector) : page.click(selector)),
    advance: (seconds: number) => page.evaluate((s) => window.drive.advance(s), seconds),
    reach: (state: string) => page.evaluate((wanted) => window.drive.until((game) => game.state === wanted), state),
    /** Keeps the traffic out of the car's way, or lets the car meet it again. */
    shelter: (on: boolean) =>
      page.evaluate((sheltered) => {
        window.drive.keepClearAt = sheltered ? window.drive.game.player.x : null;
      }, on),
    now: () =>
      page.evaluate(() => {
        const { state, run, player, police, bests } = window.drive.game;
        const { x, speed, boost, boosting } = player;
        return { state, ...run, x, speed, boost, boosting, police: police.status, best: bests.best };
      }),
    /** Puts a slow car ahead, so many metres to the side. */
    placeCar: (kind: 'sedan' | 'police', beside: number) =>
      page.evaluate((car) => window.drive.placeCar(car.kind, car.beside), { kind, beside }),
  };
}

test('with the keyboard: drive, graze, crash, go again, be arrested, pause, leave; the record stays', async () => {
  const game = await openGame({ width: 640, height: 360 });
  const { page } = game;
  await game.press('#btn-start');
  await game.press('#mode-classic');
  // Looked for frame by frame: the digit fades in real time, however slowly the game's clock runs.
  await page.evaluate(() => window.drive.until(() => document.getElementById('countdown')?.textContent === '3', 0.5));
  await game.reach('running');

  await game.shelter(true);
  await game.advance(10);
  await game.placeCar('sedan', 2.5);
  const before = await game.now();
  await game.advance(1.5);
  const grazed = await game.now();
  expect(grazed.nearMisses).toBe(before.nearMisses + 1);
  expect(grazed.boost).toBeGreaterThan(Math.min(0.99, before.boost + 0.15));

  await game.shelter(false);
  await page.keyboard.down('Space');
  await page.keyboard.down('ArrowLeft');
  await game.advance(0.3);
  expect(await game.now()).toMatchObject({ boosting: true });
  expect((await game.now()).x).toBeLessThan(grazed.x - 0.5);
  await page.keyboard.up('ArrowLeft');
  await page.keyboard.up('Space');
  await game.advance(0.5);

  await game.placeCar('sedan', 0);
  await game.reach('crashing');
  await game.reach('gameover');
  const record = Math.floor((await game.now()).distance);
  expect(await page.isVisible('#go-record')).toBe(true);
  await page.evaluate(() => window.drive.draw());

  await page.keyboard.press('Enter');
  await game.reach('running');
  expect(await game.now()).toMatchObject({ nearMisses: 0, best: record });
  await game.placeCar('police', 3.6);
  await page.evaluate(() => window.drive.until(({ police }) => police.status === 'pursuit'));
  await game.shelter(true);
  await page.keyboard.down('ArrowDown');
  // Which role the unit takes is chance, and some leave a slow car alone for long: this one stays on its tail.
  await page.evaluate(() =>
    window.drive.until(({ state, police, player }) => {
      Object.assign(police.units[0].car, { x: player.x, z: 9, speed: player.speed });
      return state === 'busted';
    }),
  );
  await page.keyboard.up('ArrowDown');
  await game.reach('gameover');
  expect(await page.textContent('#go-title')).toBe('Preso!');

  // Enter on a focused button presses that button and starts no run.
  await page.focus('#btn-menu');
  await page.keyboard.press('Enter');
  await game.advance(0.2);
  expect((await game.now()).state).toBe('menu');

  await game.press('#btn-start');
  await game.press('#mode-classic');
  await game.reach('running');
  await game.advance(25);
  await page.keyboard.press('Escape');
  const paused = await game.now();
  await game.advance(1);
  expect(await game.now()).toMatchObject({ state: 'paused', distance: paused.distance });
  expect(paused.distance).toBeGreaterThan(paused.best);
  await game.press('#btn-quit');

  await game.boot();
  expect((await game.now()).best).toBe(Math.floor(paused.distance));
  expect(game.problems).toEqual([]);
});

test.each([
  ['lying', 844, 390],
  ['upright', 390, 844],
])('with fingers, %s: start, steer, pause, go on, crash, and back to the menu', async (_how, width, height) => {
  const game = await openGame({ width, height, touch: true });
  await game.press('#btn-start');
  await game.press('#mode-classic');
  await game.reach('running');
  const { x } = await game.now();
  await game.press('#controls [data-action="right"]');
  await game.advance(0.2);
  expect((await game.now()).x).toBeGreaterThan(x);

  await game.press('#btn-pause');
  expect((await game.now()).state).toBe('paused');
  await game.press('#btn-resume');
  await game.placeCar('sedan', 0);
  await game.reach('gameover');
  await game.press('#btn-menu');
  expect(await game.page.isVisible('#btn-start')).toBe(true);
  expect(game.problems).toEqual([]);
});
