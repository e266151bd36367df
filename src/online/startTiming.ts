/**
 * Makes everybody's countdown reach zero together: the relay's go time as a moment of this page's clock, and a count
 * toward it that never rises. Times are milliseconds; `cap`, the length of the countdown, is in seconds.
 */
import { clamp } from '@/base/maths';
import type { MpClock } from './relay/link/MpClock';

export interface StartRecord {
  receivedAt: number;
  /** Until the go, as the relay counted when it sent. */
  startIn: number;
  /** The go on the relay's clock. */
  goAt?: number;
}

/** A go time later than this is the work of a wrong clock. */
const LATEST_GO_MS = { afterArrival: 10_000, afterOwnEstimate: 1000 } as const;
/** How long the start waits for others who are still loading. */
const LOAD_WAIT_MS = { onceReady: 3000, neverReady: 20_000 } as const;

export function startRecord(goAt: number | undefined, startIn: number | undefined, now: number): StartRecord {
  return { receivedAt: now, startIn: Math.max(0, startIn || 0), goAt };
}

/** The go by this page alone, which is late by the time that the message took. */
export function startFallbackAt(receivedAt: number, startIn: number): number {
  return receivedAt + Math.max(0, startIn || 0);
}

/** The relay's go time in local time, or null when it cannot be right. */
export function checkedGoAt(
  goAt: number,
  offset: number,
  receivedAt: number,
  startIn: number,
  cap: number,
): number | null {
  const local = goAt - offset;
  const latest = Math.min(
    receivedAt + LATEST_GO_MS.afterArrival,
    startFallbackAt(receivedAt, startIn) + LATEST_GO_MS.afterOwnEstimate,
  );
  return goAt > 0 && local >= receivedAt - cap * 1000 && local <= latest ? local : null;
}

export function localGoAt(start: StartRecord, clock: MpClock, now: number, cap: number): number {
  const { goAt, receivedAt, startIn } = start;
  const agreed = clock.ready && goAt ? checkedGoAt(goAt, clock.offset(now), receivedAt, startIn, cap) : null;
  return agreed ?? startFallbackAt(receivedAt, startIn);
}

export function secondsToGo(at: number, now: number, cap: number): number {
  return clamp((at - now) / 1000, 0, cap);
}

/** The countdown one frame on. A `startAt` of 0 means that no start was agreed. */
export function stepCountdown(countdown: number, dt: number, startAt: number, now: number, cap: number): number {
  return startAt > 0 ? Math.min(countdown, secondsToGo(startAt, now, cap)) : countdown - dt;
}

/** Whether a start that waits for everybody's road still does. `readyAt` is 0 until this page has loaded its own. */
export function loadWaitHolds(othersLoaded: boolean, readyAt: number, startAt: number, now: number): boolean {
  const patience = readyAt > 0 ? LOAD_WAIT_MS.onceReady : LOAD_WAIT_MS.neverReady;
  return !othersLoaded && now < Math.max(readyAt, startAt) + patience;
}
