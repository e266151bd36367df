/*
 * Plays a two-player race without a screen, from the queue to watching. A test client stands in
 * for the rival, whose car carries a pole camera. Once the player has crashed, the camera button
 * is pressed until the pole's view comes up, and the rig's camera is measured.
 */
import { expect, test } from 'vitest';
import { elById } from '@/base/dom/elements';
import { gapcam } from '@/cockpit/gapcam/gapcamLoader';
import { enterQueue } from '@/online/queue/queueEntry';
import { TestClient } from '../../../server/testing/TestRelay';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const STATE_EVERY_FRAMES = 6;
const AHEAD_M = 12;

const headless = useHeadlessGame({ account: 'Ana' });

test("another player's pole is on their car, and whoever watches them may look from it", async () => {
  const drive = headless();
  const { backEnd, game } = drive;
  const bia = await backEnd.signUp('Bia');
  backEnd.give('Bia', { items: ['acc:gapcam', 'gct:sakura'] });

  Object.assign(game.queue.prefs, { mode: 'finish', size: 2 });
  game.commands.openOnline();
  enterQueue(game);
  await drive.until(({ queue }) => queue.mpQueueCount === 1);
  const rival = new TestClient(backEnd);
  const queue = { t: 'queue', mode: 'finish', size: 2, name: 'Bia', fx: 1, tk: 1, bm: 3, cl: 1 } as const;
  await rival.send({ ...queue, token: bia.token, look: { model: 'aero', gc: '53ct', gt: 's' } });
  await drive.until(({ state }) => state === 'running', 20);
  drive.keepClearAt = game.player.x;
  game.traffic.sync.noScript = true;
  // She stays just ahead, and drives on once Ana is out.
  let frames = 0;
  drive.beforeFrame = () => {
    // The larger value wins: with her at 100 m and Ana at 95 m, 107 beats 103. Each report moves
    // her on by at least 3 m, even when Ana's distance stands still.
    if (++frames % STATE_EVERY_FRAMES === 0) rival.moveTo(Math.max(rival.d + 3, game.run.distance + AHEAD_M));
  };
  await drive.until(({ remotes }) => Boolean(gapcam.module?.gapcamOf(remotes.cars[0].model)), 30);
  const [car] = game.remotes.cars;
  expect(gapcam.module?.gapcamOf(car.model)).toMatchObject({ tema: 's', mount: { base: 't' } });

  game.commands.crash({ x: 2, z: -1 });
  await drive.until(({ state }) => state === 'spectating', 5);
  await drive.until(() => document.getElementById('spec-cam') !== null);
  // The pole's view comes at the end of the round, after the cameras on offer, so six presses are
  // a ceiling that also ends the loop if it never appears.
  for (let press = 0; press < 6 && game.spectate.specCam !== 'gap'; press++) elById('spec-cam').click();
  await drive.advance(0.2);
  expect(elById('spec-cam-name').textContent).toBe('Gapcam');
  const { position, near } = game.rig.camera;
  // The near plane is the one set only for the pole, and 4 m rules out the rear view, which stands
  // 11 m or more behind.
  expect([near, position.distanceTo(car.group.position) < 4]).toEqual([0.06, true]);
  rival.cut();
});
