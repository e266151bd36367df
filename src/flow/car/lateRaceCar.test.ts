/*
 * Steers one headless race through moments at which the light race copy is missing, and checks
 * that the player's car ends up wearing it.
 */
import { expect, test } from 'vitest';
import { flushLook, setLook } from '@/player/model/carModelSlot';
import { dropRace, isMicroShown } from '@/player/model/raceCopy';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const headless = useHeadlessGame();

test('a light car that is built only in the race is worn in it, after a start that cut short the warming of another, and on a car that came late', async () => {
  const drive = headless();
  const { player, commands, look } = drive.game;
  player.raceCopy.micro = true;
  await drive.until(({ warm }) => warm.liteSampleKey !== '');
  dropRace(player);
  // The race starts while this warming is still busy, which is what cuts it short.
  await drive.until(({ warm }) => warm.raceCarWarmBusy);
  commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  dropRace(player);
  await drive.until(() => isMicroShown(player));
  setLook(player, { ...look, paint: 'red' });
  // The red car is put on at once, so the next check finds it still without a light copy.
  flushLook(player);
  expect(isMicroShown(player)).toBe(false);
  await drive.until(() => isMicroShown(player));
  expect(drive.game.state).toBe('running');
});
