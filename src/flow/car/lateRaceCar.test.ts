import { expect, test } from 'vitest';
import { dropRace, isMicroShown } from '@/player/model/raceCopy';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';

const headless = useHeadlessGame();

test('a light car that is built only in the race is worn in that race, also when the start cut short the warming of another', async () => {
  const drive = headless();
  const { player, commands } = drive.game;
  player.raceCopy.micro = true;
  await drive.until(({ warm }) => warm.liteSampleKey !== '');
  dropRace(player);
  await drive.until(({ warm }) => warm.raceCarWarmBusy);
  commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  dropRace(player);
  await drive.until(() => isMicroShown(player));
  expect(drive.game.state).toBe('running');
});
