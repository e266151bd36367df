/*
 * Checks how rarely the loop draws when nothing on screen changes, by counting the renderer's
 * pictures over a span of simulated frames. The tests share one headless game and run in order:
 * menu, paused race, summary. The last starts no race before finishing one, so it needs the run
 * that the second leaves going.
 */
import { expect, test } from 'vitest';
import { showScreen } from '@/hud/Hud';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { pause } from '../run/pause';

const headless = useHeadlessGame();

async function drawnIn(seconds: number): Promise<number> {
  const { renderer } = headless().game;
  const before = renderer.drawn;
  // Sixty frames make a second, so half a second is 30 frames and four seconds are 240. The bounds
  // below are shares of these.
  for (let frames = 60 * seconds; frames > 0; frames--) await headless().frame(true);
  return renderer.drawn - before;
}

test('on the lowest graphics a menu keeps the last picture, which is drawn again when a warm-up has wiped it', async () => {
  const drive = headless();
  const { hud, live } = drive.game;
  showScreen(hud, 'modes');
  while (!live.inst?.group.visible) await drive.frame(true);
  // The awaits run in order: one picture within the first 6 frames, then none in the next 60.
  expect([await drawnIn(0.1), await drawnIn(1)]).toEqual([1, 0]);
});

test('the picture of a paused race stays until the player does something', async () => {
  const drive = headless();
  const { game } = drive;
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  pause(game);
  await drawnIn(2);
  expect(await drawnIn(4)).toBeLessThanOrEqual(1);
  dispatchEvent(new Event('pointerdown'));
  expect(await drawnIn(0.5)).toBeGreaterThan(20);
  await drawnIn(2);
  game.canvas.dispatchEvent(new Event('webglcontextrestored'));
  expect(await drawnIn(0.5)).toBeGreaterThan(0);
  // Read before the key is pressed, to show that the first frame after the pause moves the car no
  // distance.
  const { distance } = game.run;
  dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyP' }));
  await drive.frame(true);
  expect([game.state, game.run.distance]).toEqual(['running', distance]);
  expect(await drawnIn(1)).toBeGreaterThan(40);
});

test('so does the one behind a summary, once its camera has come to rest', async () => {
  const { commands } = headless().game;
  commands.finishRace('crash');
  expect(await drawnIn(4)).toBeGreaterThan(160);
  await drawnIn(2);
  expect(await drawnIn(4)).toBeLessThanOrEqual(1);
  commands.startMode('classic');
  expect(await drawnIn(1)).toBeGreaterThan(20);
});
