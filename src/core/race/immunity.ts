/** The few seconds in which a car that was put back on the road cannot crash, and blinks to say so. A held one does not. */
import { setShown } from '@/player/carLights';
import { a11yState } from '@/shell/a11y/a11yState';
import type { Game } from '../Game';

const BLINKS_PER_SECOND = { usual: 8, photosensitive: 2.5 } as const;
/** Seconds that are left after the last touch. */
const CLEARING_S = 0.3;

/**
 * One step of a running race. Answers whether its hits are ignored. It never ends inside another car (`isInside`), since
 * that would be a crash at once.
 */
export function updateImmunity({ run, player, tick }: Game, isInside: boolean): boolean {
  if (run.ghost <= 0) return false;
  run.ghost -= tick.dt;
  if (isInside) run.ghost = Math.max(run.ghost, CLEARING_S);
  const rate = a11yState.photo ? BLINKS_PER_SECOND.photosensitive : BLINKS_PER_SECOND.usual;
  setShown(player, run.ghost <= 0 || run.zoeira.zoeiraSafe || Math.floor(run.ghost * rate) % 2 === 0);
  if (run.ghost <= 0) run.zoeira.zoeiraSafe = false;
  return true;
}

/** However the run goes on, the car is not left standing in the dark half of a blink. */
export function endImmunity({ run, player }: Game): void {
  if (run.ghost > 0) setShown(player, true);
  run.ghost = 0;
}
