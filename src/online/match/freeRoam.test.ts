/*
 * Plays one free-roam session from end to end in a headless game: entering, driving beside a
 * second client, crashing, watching others, starting again, losing the link and returning to the
 * menu. Each step starts from the state that the last one left, so their order matters. What
 * happens is printed along the way, to be read.
 */
import { expect, test } from 'vitest';
import { TestClient } from '../../../server/testing/TestRelay';
import { useHeadlessGame } from '../../../tests/support/headlessGame';
import { enterFree } from './queueEntry';

const headless = useHeadlessGame({ account: 'Ana' });

test('probe', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  enterFree(game);
  await drive.until(({ state }) => state === 'running', 20);
  // Metres and speeds are cut to whole numbers. A remote car reads as id, b for a bot, state and
  // metres: bot 7, running at 412.8, prints 7b:run:412.
  const log = (what: string) =>
    console.log(
      what, game.state, 'd', game.run.distance | 0, 'wd', game.worldDistance | 0, 'x', game.player.x.toFixed(1), 'v', game.player.speed | 0,
      'clock', game.run.raceClock.toFixed(1), 'traffic', game.traffic.cars.length,
      game.remotes.cars.map((c) => `${c.id}${c.entry.bot ? 'b' : ''}:${c.st}:${c.showD | 0}`).join(' '), 'bots', game.freeRoam.bots.length,
      game.freeRoam.tbHold, game.spectate.specName, game.rig.override !== null,
    );
  log('start');
  drive.keepClearAt = game.player.x;
  await drive.advance(5);
  log('5s');
  const bia = new TestClient(backEnd);
  await bia.send({ t: 'queue', mode: 'free', size: 8, fx: 1, tk: 1, bm: 3, cl: 1, name: 'Bia' });
  await drive.advance(1);
  console.log(bia.last('match')?.players.map((p) => p.name), bia.last('match')?.spawnD, bia.last('match')?.seed, game.online.match?.seed);
  bia.d = bia.last('match')?.spawnD ?? 0;
  bia.speed = 50;
  let t = 0;
  // Every fourth frame Bia moves by a fifteenth of her speed, 50 / 15 or about 3.3 m; at 60 frames
  // a second that makes 50 m/s. The hook stays set, so she drives on through the later steps.
  drive.beforeFrame = () => {
    if (++t % 4 === 0 && bia.speed) bia.moveTo(bia.d + bia.speed / 15);
  };
  await drive.advance(5);
  log('with bia');
  drive.keepClearAt = null;
  game.commands.crash({ x: game.player.x + 1, z: -3 });
  log('crash');
  await drive.advance(1);
  log('sheet');
  console.log(document.querySelector('.tb')?.className, game.screens.crashSheet.ready, document.getElementById('tb-best')?.textContent);
  await drive.advance(4);
  log('held?');
  // A missing button is passed over without an error, so the line printed next has to show whether
  // the click took effect.
  document.querySelector<HTMLElement>('#tb-close')?.click();
  log('watch');
  await drive.advance(3);
  log('watching');
  document.querySelector<HTMLElement>('#spec-cam')?.click();
  document.querySelector<HTMLElement>('#spec-next')?.click();
  await drive.advance(10);
  log('next');
  document.querySelector<HTMLElement>('#spec-leave')?.click();
  log('back');
  await drive.advance(1);
  log('back+1');
  game.commands.crash({ x: game.player.x + 1, z: -3 });
  await drive.advance(6);
  log('2nd');
  document.querySelector<HTMLElement>('#tb-go')?.click();
  log('go');
  // The link is lost, and the relay starts anew.
  const road = [game.online.match?.room, game.online.match?.seed, game.route];
  game.mp.ws?.close();
  await drive.advance(0.5);
  log('cut');
  await drive.advance(3);
  log('rejoined');
  // The route is compared by identity: one built anew prints false even if its contents are equal.
  console.log(road[0] === game.online.match?.room, road[1] === game.online.match?.seed, road[2] === game.route);
  console.log([...document.querySelectorAll('.toast-item')].map((e) => e.textContent));
  game.commands.toMenu();
  log('menu');
  await drive.advance(2);
  log('menu+2');
  console.log(0 && bia.frames.filter((f) => f.t === 'state' && f.id === game.online.match?.id).slice(-3));
  expect(1).toBe(1);
}, 120_000);
