// Players who are called away past the way out of where they are: by a notification, a friend, or a match.
import { afterEach, expect, test } from 'vitest';
import { elById } from '@/base/dom/elements';
import { enterQueue } from '@/online/queue/queueEntry';
import { watchFriend } from '@/online/relay/watchRequest';
import { openShop } from '@/shop/shopEntrance';
import { TestClient } from '../../server/testing/TestRelay';
import { useHeadlessGame } from '../../tests/support/game/headlessGame';

const headless = useHeadlessGame({ account: 'Ana' });

// The tests end in the garage, in a running match, on its results or in a run alone, and this goes
// back to the menu from each of them.
afterEach(() => headless().game.commands.toMenu());

/** As a tapped notification does. */
async function visitRanking(): Promise<void> {
  const { ranking } = headless().game.screens;
  // The screen is loaded on demand, so the load is awaited first: the back button is looked up
  // right after the opening.
  await ranking.warm();
  ranking.ui.open();
  elById('rank-back').click();
}

async function openGarage(): Promise<void> {
  const drive = headless();
  await drive.game.screens.garage.warm();
  elById('btn-garage').click();
  // The click does not open the garage at once, so the game is driven on until the flag is set,
  // within a limit of 5.
  await drive.until(({ garage }) => garage.garageOpen, 5);
}

test('a notification leads out of the garage, which can be entered again', async () => {
  const { game } = headless();
  await openGarage();
  await visitRanking();
  // The ranking does not lie over the garage, so opening it has already shut the garage; its back
  // button then leads to the menu.
  expect([game.hud.current, game.garage.garageOpen, game.rig.showroom.on]).toEqual(['menu', false, false]);
  // The helper waits for garageOpen to be true. That proves a second entry only because the line
  // above has just found the flag false.
  await openGarage();
  expect(game.hud.current).toBe('garage');
});

test('a search that is left by the way folds away, and no other run begins under it', async () => {
  const drive = headless();
  const { game } = drive;
  // Mode and size match what the rival sends below, so that the two are paired; with size 2 one
  // rival is enough.
  Object.assign(game.queue.prefs, { mode: 'finish', size: 2 });
  game.commands.openOnline();
  enterQueue(game);
  await drive.advance(0.5);
  await visitRanking();
  game.commands.startMode('classic');
  // queueMin still holds the search while mpOpen is false: the screen is shut, but the place in
  // the queue is kept. The state stays 'menu' because startMode gives up when releasePlayer
  // refuses.
  expect([game.state, game.queue.queueMin, game.queue.mpOpen]).toEqual(['menu', 'mp', false]);
  const rival = new TestClient(drive.backEnd);
  await rival.send({ t: 'queue', mode: 'finish', size: 2, name: 'Caio', fx: 1, tk: 1, bm: 3, cl: 1 });
  await drive.until(({ state }) => state === 'running', 20);
  // The mode is read from the match, since startRace sets runMode to 'classic' for a match too and
  // could not tell the two apart.
  expect(game.online.match?.mode).toBe('finish');
  rival.cut();
});

test('the shop leads back to the results of a match, and not to the summary of a run alone', async () => {
  const drive = headless();
  const { game } = drive;
  Object.assign(game.queue.prefs, { mode: 'finish', size: 2 });
  game.commands.openOnline();
  enterQueue(game);
  const rival = new TestClient(drive.backEnd);
  await rival.send({ t: 'queue', mode: 'finish', size: 2, name: 'Caio', fx: 1, tk: 1, bm: 3, cl: 1 });
  await drive.until(({ state }) => state === 'running', 20);
  rival.cut();
  game.commands.crash({ x: game.player.x + 2, z: -1 });
  // The results must be on screen before the shop opens, as they are the place its back button has
  // to find again.
  await drive.until(({ hud }) => hud.current === 'mpresults', 20);
  await drive.clock.runUntil(openShop(game));
  elById('shop-back').click();
  expect(game.hud.current).toBe('mpresults');
});

test('a race that begins leaves the garage, and a run alone gives up what was asked for before', async () => {
  const drive = headless();
  const { game } = drive;
  await openGarage();
  // The request is left unanswered on purpose: leaveLobby cancels a search that is still open when
  // a run starts without a match.
  watchFriend(game.mp, 'local', 'Bia', game.account.token);
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running', 5);
  expect([game.hud.current, game.garage.garageOpen, game.rig.showroom.on]).toEqual(['race', false, false]);
  expect([game.mp.searching, game.mp.watching]).toEqual([false, false]);
});
