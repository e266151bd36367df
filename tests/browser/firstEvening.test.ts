// A newcomer on a phone: the first lesson, and the lobby after it.
import { expect, test } from 'vitest';
import { openPlayer } from '../../scripts/browser/player';
import { useStudio } from '../support/game/studio';

const studio = useStudio();
const PHONE = { width: 844, height: 390, touch: true } as const;

test('who taps the start twice sees the film, which can be skipped once its button has been seen', async () => {
  const { page, press, pressAt, problems } = await openPlayer(studio(), { ...PHONE, fresh: true });
  await press('#btn-start');
  await page.waitForSelector('.film.on', { state: 'attached' });
  const spot = await page.evaluate(() => {
    const skip = document.querySelector('.film-skip') as HTMLElement;
    // From its beginning, however busy the machine is.
    skip.style.animation = 'none';
    const { x, y } = skip.getBoundingClientRect();
    skip.style.animation = '';
    skip.getAnimations()[0].pause();
    return { x: x + 10, y: y + 10 };
  });
  const phase = () => page.evaluate(() => window.game.film.phase);
  await pressAt(spot.x, spot.y);
  expect(await phase()).toBe('intro');
  await page.evaluate(() => document.querySelector('.film-skip')?.getAnimations()[0].finish());
  await page.waitForFunction(() => window.game.film.take.t > 1);
  await pressAt(spot.x, spot.y);
  expect(await phase()).toBe('off');
  expect(problems).toEqual([]);
});

test("a full lobby keeps the card of a beginner's journey, lying and upright", async () => {
  // A live show is about to begin.
  studio().backEnd.setTime('2026-10-16 19:20');
  const { page } = await openPlayer(studio(), { ...PHONE, account: 'Ana' });
  // These come one by one, and each asks for room.
  for (const card of ['#fgoals', '#lobby-friends', '#lvs-banner', '#rk-mbar']) {
    await page.waitForSelector(card, { state: 'attached' });
  }
  for (const [width, height] of [
    [844, 390],
    [390, 844],
    [360, 640],
  ]) {
    await page.setViewportSize({ width, height });
    await page.evaluate(() => new Promise((go) => requestAnimationFrame(() => requestAnimationFrame(go))));
    expect([width, await page.isVisible('#fgoals'), await page.isVisible('#btn-start')]).toEqual([width, true, true]);
  }
});
