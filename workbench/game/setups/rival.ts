// rival=coming: a street rival is behind. rival=passing: it has just gone by. rival=draft: the car is in its wake.
import { toMenu } from '@/flow/run/returnToMenu';
import { clearTraffic } from '@/traffic/trafficSpawning';
import { enterRace, type Setup } from '../race';

const MOMENT_Z: Readonly<Record<string, number>> = { coming: 30, passing: -5, draft: -13 };

export default (async (drive, params) => {
  const { rivals } = drive.game;
  const moment = params.text('rival', 'passing');
  // Their cars are built in the menu's idle time.
  toMenu(drive.game);
  await drive.until(() => rivals.pool.length > 0);
  await enterRace(drive, params);
  // The car is driven through the traffic, which a rival cannot do: on an empty road it is sure to get past.
  clearTraffic(drive.game.traffic);
  rivals.next = 0;
  await drive.until(() => rivals.active[0]?.z < MOMENT_Z[moment]);
  if (moment !== 'draft') return;
  await drive.until(({ draft }) => {
    drive.keepClearAt = rivals.active[0].x;
    return draft.draftK > 0.9;
  });
}) satisfies Setup;
