// blitz=30: the car is this many metres before the first roadblock, in line with a barrier. Below 0 it has gone through.
import { roadblockAfter } from '@/core/race/police/roadblocks';
import type { Setup } from '../race';

const RUN_UP_M = 400;

export default (async (drive, params) => {
  const { game } = drive;
  while (game.route.blitzes.length === 0) game.route.ensure(game.route.cursor);
  const at = roadblockAfter(game, 0);
  game.worldDistance = game.run.distance = at - RUN_UP_M;
  await drive.until(({ blitz }) => blitz.distance === at);
  drive.keepClearAt = game.blitz.barrierXs[0];
  await drive.until(({ worldDistance }) => worldDistance >= at - params.number('blitz', 30));
}) satisfies Setup;
