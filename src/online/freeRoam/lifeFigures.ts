/** What one life in a free-roam room amounts to: the run's counters, less what they were when it began. */
import { readText, writeText } from '@/base/storage';
import type { Game } from '@/core/Game';
import { figuresOf, type RunFigures } from '@/core/runSummary';

const GUEST_BEST_KEY = 'corvena.bestFree';

export function lifeFigures({ run, freeRoam: { lifeStart } }: Game): RunFigures {
  const now = figuresOf(run);
  return {
    distance: now.distance - lifeStart.distance,
    seconds: now.seconds - lifeStart.seconds,
    nearMisses: now.nearMisses - lifeStart.nearMisses,
    escapes: now.escapes - lifeStart.escapes,
    boostTime: now.boostTime - lifeStart.boostTime,
    bestCombo: now.bestCombo,
  };
}

/** As the HUD and the boards show it. While others are watched, the run's distance is theirs. */
export function lifeDistance({ online, run, freeRoam }: Game): number {
  const distance = online.mpOut ? online.myFinalD : run.distance;
  return Math.max(0, distance - freeRoam.lifeStart.distance);
}

/** The longest life of whoever plays here without an account, in metres. The server keeps that of an account. */
export const guestBestLife = (): number => Number(readText(GUEST_BEST_KEY)) || 0;

export function keepGuestLife(metres: number): void {
  if (metres > guestBestLife()) writeText(GUEST_BEST_KEY, String(metres));
}
