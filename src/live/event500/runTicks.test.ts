// A long run of the real game, and what the server and other players learn of it.
import { beforeAll, beforeEach, expect, test } from 'vitest';
import { fetchLaunch } from '@/shell/launch/launchConfig';
import { HOUR_MS } from '../../../server/time/calendar';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { e5State } from './event500State';

const headless = useHeadlessGame({ account: 'Ana' });

beforeAll(async () => {
  // `e5Frame` returns at once while this switch is off, so it is set before the launch data is
  // fetched.
  headless().backEnd.setSwitch('evento500', true);
  await fetchLaunch();
});

beforeEach(() => headless().game.commands.toMenu());

test('it is told while it lasts and at its end, and shown as far as it really is', async () => {
  const drive = headless();
  const { game, backEnd } = drive;
  const watched = async () => (await backEnd.guest.ok('GET /api/e5')).ev;
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  drive.keepClearAt = game.player.x;
  backEnd.advance(3 * HOUR_MS);
  // No tick has gone out below 20 km, so `sentAt` is still minus infinity and the next step may
  // tell the server without waiting 20 s.
  game.run.distance = 600_000;
  await drive.until(() => e5State() !== null, 5);
  await drive.advance(2);
  // The account's name matches the reported runner, so the distance comes from the game itself and
  // not from the last report driven on at its speed.
  expect(e5State()).toMatchObject({ n: 'Ana', st: 'live', d: game.run.distance });
  expect(await watched()).toMatchObject({ n: 'Ana', st: 'live' });

  game.commands.crash({ x: game.player.x + 2, z: -1 });
  await drive.until(({ state }) => state === 'gameover');
  await drive.advance(0.5);
  // The closing tick carries the larger of the last told and the final distance, rounded down to
  // whole metres.
  expect(await watched()).toMatchObject({ st: 'end', d: Math.floor(game.run.distance) });
});

test('a training is told to nobody', async () => {
  const drive = headless();
  const { game } = drive;
  game.treino.armed = true;
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  drive.keepClearAt = game.player.x;
  game.run.distance = 600_000;
  await drive.advance(1);
  // The distance is far beyond the 20 km from which runs are told, so `sent` stays false because
  // of the practice check alone. The first value proves that the training really was on.
  expect([game.treino.active, game.event500.run.sent]).toEqual([true, false]);
});

test("the menu learns of somebody else's", async () => {
  const drive = headless();
  const { backEnd } = drive;
  // The game stays in the menu, where `poll` returns before asking, so the report has to arrive by
  // the lobby's own route.
  await drive.advance(25);
  const bia = await backEnd.signUp('Bia');
  await bia.ok('POST /api/progress/start', {});
  backEnd.advance(3 * HOUR_MS);
  await bia.ok('POST /api/e5/tick', { run: 'bia', d: 700_000 });
  await drive.until(() => e5State()?.n === 'Bia', 46);
});
