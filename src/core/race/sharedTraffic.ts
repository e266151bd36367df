/**
 * In a run that others drive too, the traffic is a schedule. This keeps its clock: 0 is "Vai!" for everybody, or in free
 * roam the moment at which the room was made.
 */
import type { Side } from '@/track/routeModel';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { syncUpdate } from '@/traffic/schedule/syncedCars';
import { pickSyncYield, syncYield } from '@/traffic/schedule/trafficYields';
import type { Game } from '../Game';
import { RACE_STATES } from '../gameStates';

const YIELD_CHECK_S = 0.25;

export function updateSharedTraffic({ traffic, run, state, tick, online, freeRoam, mp }: Game): void {
  if (!traffic.synced || !RACE_STATES.has(state)) return;
  const counting = state === 'countdown';
  if (online.mode === 'free') run.raceClock = mp.stream.stepAt / 1000 - freeRoam.freeBase;
  else run.raceClock = counting ? -run.countdown : run.raceClock + tick.dt;
  const rollingUp = Math.min(0, PLAYER_CAR_TUNING.rollingStart * run.raceClock);
  syncUpdate(traffic, run.raceClock, run.distance + rollingUp);
}

/** Flashing headlights clear the lane ahead. Answers the car that makes way, since it must for everybody. */
export function flashForLane({ traffic, run, player, state, tick, online }: Game): { id: number; dir: Side } | null {
  run.yieldCheck -= tick.dt;
  const asks = traffic.synced && state === 'running' && online.mode !== 'free' && player.lights.flashing;
  if (!asks || run.yieldCheck > 0) return null;
  run.yieldCheck = YIELD_CHECK_S;
  const picked = pickSyncYield(traffic, player.x, run.raceClock);
  return picked && syncYield(traffic, picked.id, picked.dir, run.raceClock) ? picked : null;
}
