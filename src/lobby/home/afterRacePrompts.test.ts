/*
 * Takes a player without races through a start and back to the menu, then waits for the gift sheet
 * to appear by itself.
 */
import { test } from 'vitest';
import { elById, isUnhidden } from '@/base/dom/elements';
import { countRace } from '@/coach/firstRun';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const headless = useHeadlessGame();

test('the welcome pack opens for a new player who has driven the first two runs without a look at the lobby', async () => {
  const drive = headless();
  const { game } = drive;
  // The stored mark would rule out a second offer on this device.
  localStorage.removeItem('corvena.offerAuto');
  game.onb.data.races = 0;
  await drive.clock.runUntil(game.screens.gift.warm());
  await drive.advance(2);
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running', 10);
  // Two counted races are the least at which the pack may be offered.
  countRace(game.onb);
  countRace(game.onb);
  game.commands.toMenu();
  await drive.until(() => isUnhidden(elById('gift')), 10);
});
