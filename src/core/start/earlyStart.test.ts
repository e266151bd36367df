/*
 * Drives a headless game on the medium tier through two hurried starts of a classic race. One test
 * waits until the race runs, puts the car just before a zone and expects the watch to report no
 * late program. The other changes the car right before the start and compares the model on the
 * road before and after the countdown.
 */
import { expect, test } from 'vitest';
import { setLook } from '@/player/model/carModelSlot';
import { RouteGenerator } from '@/road/route/RouteGenerator';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { APPROACH_M, programWatch } from '../../../workbench/game/measures/measurements';
import { distanceOfZone } from '../../../workbench/game/race';
import { soloRouteOptions } from '../run/routeReset';

const headless = useHeadlessGame({ params: { tier: 'medium' } });

test('a race that starts as soon as the menu stands compiles no shader at an avenue', async () => {
  const drive = headless();
  const { game } = drive;
  // The seed stands after the spread, so 1 wins over a seed in the options.
  game.warm.nextSolo = new RouteGenerator({ ...soloRouteOptions(), seed: 1 });
  game.commands.startMode('classic');
  while (game.state !== 'running') await drive.frame(true);
  const { late, look } = programWatch(drive);
  game.worldDistance = distanceOfZone(game.route, 'velmir') - APPROACH_M;
  await drive.play(1, look);
  expect(late).toEqual([]);
});

test('a car that was chosen just before the start is not cut on the spot, and still drives the race', async () => {
  const drive = headless();
  const { player, look, commands } = drive.game;
  commands.toMenu();
  await drive.until(({ state }) => state === 'menu');
  const modelOnRoad = () => player.slot.shown?.look.model;
  setLook(player, { ...look, model: 'falke' });
  commands.startMode('classic');
  // The old model must still be shown right after the start; the new one is due only when the race
  // runs.
  expect(modelOnRoad()).toBe(look.model);
  await drive.until(({ state }) => state === 'running');
  expect(modelOnRoad()).toBe('falke');
});
