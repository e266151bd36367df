/** In a run that others drive too, the traffic is a schedule. This keeps its clock, which is 0 at "Vai!" for everybody. */

import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { syncUpdate } from '@/traffic/schedule/syncedCars';
import type { Game } from '../Game';
import { RACE_STATES } from '../gameStates';

export function updateSharedTraffic({ traffic, run, state, tick }: Game): void {
  if (!traffic.synced || !RACE_STATES.has(state)) return;
  const counting = state === 'countdown';
  run.raceClock = counting ? -run.countdown : run.raceClock + tick.dt;
  syncUpdate(traffic, run.raceClock, counting ? PLAYER_CAR_TUNING.rollingStart * run.raceClock : run.distance);
}
