/**
 * The free-roam room's clock, by which its traffic drives for everybody, told by the page's. On some devices that one
 * stands still while they sleep.
 */
import type { Game } from '@/core/Game';
import { MpClock } from '../relay/link/MpClock';
import type { MatchRecord } from '../relay/relayRecords';
import { warmClock } from '../relay/stateStream';

/** Less than this is only two clocks that do not run quite alike. */
const LEAST_SLEEP_S = 1;

/** By how much the time of day is ahead of the page's clock. */
const wallLead = (): number => (Date.now() - performance.now()) / 1000;

export function startRoomClock({ freeRoam }: Game, { clock = 0 }: MatchRecord): void {
  freeRoam.freeBase = performance.now() / 1000 - clock;
  freeRoam.wallLead = wallLead();
}

/** The page is back on screen. */
export function catchUpWithRoom({ freeRoam, online, mp }: Game): void {
  const sleptS = wallLead() - freeRoam.wallLead;
  if (online.mode !== 'free' || sleptS < LEAST_SLEEP_S) return;
  freeRoam.freeBase -= sleptS;
  freeRoam.wallLead += sleptS;
  // What it has learnt of the relay's clock is as old.
  mp.clock = new MpClock();
  warmClock(mp);
}
