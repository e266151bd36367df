/*
 * Fills a race for up to sixteen players with thirteen scripted clients beside the headless game
 * and prints how it starts. Everybody says that they are ready, then the countdown, the distances,
 * the shown counter and the cars are logged before, at and after the go. What it yields is the
 * console output, and its closing expectation holds whatever was printed. Each awaited state still
 * has to come within its limit.
 */
import { expect, test } from 'vitest';
import { TestClient } from '../../../server/testing/TestRelay';
import { useHeadlessGame } from '../../../tests/support/headlessGame';

const headless = useHeadlessGame({ account: 'Ana' });
test('probe', async () => {
  const drive = headless();
  const { game } = drive;
  const others: TestClient[] = [];
  for (let i = 0; i < 13; i++) {
    const c = new TestClient(drive.backEnd);
    others.push(c);
    await c.send({ t: 'queue', mode: 'finish', size: 16, name: `P${i}`, fx: 1, tk: 1, bm: 3, cl: 1 });
  }
  Object.assign(game.queue.prefs, { mode: 'finish', size: 16 });
  game.hud.slots.onOpenMultiplayer();
  game.queue.slots.onQueue();
  await drive.advance(0.5);
  game.queue.slots.onReady(true);
  for (const c of others) await c.send({ t: 'ready', on: true });
  await drive.until(({ state }) => state === 'countdown', 20);
  console.log('count', game.run.countdown, game.run.distance, game.worldDistance, game.online.match?.players.length);
  for (const c of others) c.moveTo(0);
  await drive.advance(1);
  // `| 0` cuts the fraction off, so a car at 41.7 is printed as 41.
  console.log('count', game.run.countdown, game.run.distance, game.worldDistance, game.hud.readouts.distance.textContent, game.traffic.cars.map((c) => c.z | 0).join(' '));
  await drive.until(({ state }) => state === 'running', 5);
  console.log('go', game.run.distance, game.worldDistance, game.run.wdOffset, game.hud.readouts.distance.textContent, document.getElementById('dist-counter')?.textContent);
  await drive.advance(1);
  console.log(game.run.distance, game.hud.readouts.distance.textContent, game.remotes.cars.filter((c) => c.drawn).length);
  expect(1).toBe(1);
}, 60000);
