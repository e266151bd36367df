/** What the viewers of a live may ask of the police: to come, to come harder, and to ease off. */
import { POLICE_TUNING } from '@/track/tuning';
import type { TrafficManager } from '@/traffic/TrafficManager';
import { removeCar } from '@/traffic/trafficPool';
import { spawnPolice } from '@/traffic/trafficSpawning';
import { bringBackup, isOutOfSight, type PoliceManager, standDown, startPursuit } from './PoliceManager';
import type { PursuedPlayer } from './PursuitUnit';

/** Seconds of the pursuit: what a call adds, how far beyond any other calls may stretch it, and what easing off takes. */
const CALL = { addsS: 15, extraS: 60 } as const;
const CALM = { takesS: 20, leavesS: 6 } as const;

/** `busy`: they cannot come now. `max`: the pursuit is as hard and as long as it gets. */
export type LiveCallAnswer = 'busy' | 'pursuit' | 'backup' | 'extend' | 'max';

export function liveCall(
  police: PoliceManager,
  traffic: TrafficManager,
  player: PursuedPlayer,
  progress: number,
): LiveCallAnswer {
  if (player.crashed || police.status === 'arrest') return 'busy';
  if (police.status === 'pursuit') return pressHarder(police, traffic, player);
  police.cruiser ??= spawnPolice(traffic, progress, player.speed);
  if (!police.cruiser) return 'busy';
  police.sinceSpawn = 0;
  startPursuit(police, police.cruiser);
  return 'pursuit';
}

function pressHarder(police: PoliceManager, traffic: TrafficManager, player: PursuedPlayer): LiveCallAnswer {
  if (police.count < police.unitsCap && bringBackup(police, traffic, player)) return 'backup';
  const longest = POLICE_TUNING.pursuitMax + POLICE_TUNING.backupExtraTime + CALL.extraS;
  if (police.pursuitLength >= longest) return 'max';
  police.pursuitLength = Math.min(longest, police.pursuitLength + CALL.addsS);
  return 'extend';
}

/** One unit of several gives up; a single one will give up sooner. */
export function liveCalm(police: PoliceManager, traffic: TrafficManager): 'none' | 'unit' | 'shorter' {
  const { units } = police;
  if (police.status !== 'pursuit' || units.length === 0) return 'none';
  const last = units.length > 1 ? units.pop() : undefined;
  if (!last) {
    police.pursuitLength = Math.max(police.pursuitTime + CALM.leavesS, police.pursuitLength - CALM.takesS);
    return 'shorter';
  }
  standDown(last.car);
  if (isOutOfSight(last.car)) removeCar(traffic, last.car);
  return 'unit';
}
