/*
 * Drives a real duel behind a second car and times the thorns by the game's own clock, from the
 * first sign of each change to its end.
 */
import { expect, test } from 'vitest';
import { useHeadlessGame } from '../../../tests/support/game/headlessGame';
import { Duellist } from '../../../workbench/game/Duellist';

const headless = useHeadlessGame({ account: 'Ana' });

test('behind a car in Halloween paint the thorns close in over 7 s, and are gone 1.4 s after leaving its wake', async () => {
  const drive = headless();
  const { game } = drive;
  game.commands.startMode('classic');
  await drive.until(({ state }) => state === 'running');
  drive.keepClearAt = 1.8;
  const other = new Duellist(drive);
  const level = () => game.halloween.hwWither?.level ?? 0;
  const secondsUntil = async (holds: () => boolean) => {
    const from = game.time;
    await drive.until(holds, 20);
    return game.time - from;
  };
  // The clock starts at the first thorn, which leaves out the time to catch the wake and download
  // the effect.
  await secondsUntil(() => level() > 0);
  expect(await secondsUntil(() => level() === 1)).toBeCloseTo(7, 0);
  other.isAhead = false;
  // Likewise, the time until the wake is really lost does not count.
  await secondsUntil(() => level() < 1);
  expect(await secondsUntil(() => level() === 0)).toBeCloseTo(1.4, 1);
});
