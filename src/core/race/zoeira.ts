/**
 * The staff's joke hammer, in free roam: the car that it strikes rolls on by itself for a moment, and nothing can hurt
 * it until it is clear of every other car.
 */
import type { Game } from '../Game';

/** In seconds and m/s. */
export const HELD = { seconds: 4, leastSpeed: 20, immuneS: 6 } as const;

export class ZoeiraState {
  /** Seconds for which nobody drives, and the speed that the car keeps meanwhile. */
  zoeiraT = 0;
  zoeiraV = 0;
  /** The immunity under way is that of a held car. */
  zoeiraSafe = false;
}

export function zoeiraFreeze({ online, state, run, player }: Game): void {
  if (online.mode !== 'free' || state !== 'running') return;
  run.zoeira.zoeiraT = HELD.seconds;
  run.zoeira.zoeiraV = Math.max(player.speed, HELD.leastSpeed);
  run.zoeira.zoeiraSafe = true;
  run.ghost = Math.max(run.ghost, HELD.immuneS);
}

/** One step of a running race, before the car drives. Answers whether nobody drives it. */
export function stepFreeze({ online, run: { zoeira }, tick }: Game): boolean {
  const frozen = zoeira.zoeiraT > 0 && online.mode === 'free';
  if (zoeira.zoeiraT > 0) zoeira.zoeiraT -= tick.dt;
  return frozen;
}
