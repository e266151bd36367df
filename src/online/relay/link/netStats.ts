/** The link in figures, for the performance monitor. Traffic is counted only while the performance log is on. */
import { keepLast, mean, percentile } from '@/base/collections/samples';
import { roundTo } from '@/base/maths';
import { perfLogSwitch } from '@/base/perfLog';
import type { MpClient } from '../MpClient';

/**
 * These bound what is remembered: the newest 30 round trips and 600 gaps, with type names cut to
 * 12 letters. A round trip of a minute or more is not noted.
 */
const KEPT = { trips: 30, gaps: 600, typeLetters: 12, slowestTripMs: 60_000 } as const;
/** Between two states of one player. After a hole, those that were held up come in a burst. */
const GAP_MS = { long: 250, hole: 200, burst: 5 } as const;

/** `N` counts frames, `B` their characters. Times are page milliseconds. */
export class NetCounters {
  /** When counting began; 0 while it has not. */
  at = 0;
  inN = 0;
  inB = 0;
  outN = 0;
  outB = 0;
  /** The states among those received. */
  stN = 0;
  stB = 0;
  readonly byType = new Map<string, number>();
  readonly rtt: number[] = [];
  /** Spent on what was received: in all, and on one frame at most. */
  procMs = 0;
  procMax = 0;
  /**
   * When the last state of each sender came, so that gaps are measured per player and not between
   * players.
   */
  readonly lastAt = new Map<number, number>();
  readonly gaps: number[] = [];
  /**
   * Senders whose held-up states may still be coming in.
   */
  readonly hole = new Set<number>();
  /**
   * Counted since the counters were made, while `gaps` forgets its oldest, so this can exceed the
   * number of gaps kept.
   */
  over250 = 0;
  bursts = 0;
  drops = 0;
  rejoins = 0;
}

export function countSent(net: NetCounters, text: string): void {
  if (!perfLogSwitch.on) return;
  // The period begins with the first frame counted, which matters when the log is switched on long
  // after the last reset.
  net.at ||= performance.now();
  net.outN++;
  net.outB += text.length;
}

export function countReceived(net: NetCounters, type: string, sender: unknown, text: string): void {
  if (!perfLogSwitch.on) return;
  net.at ||= performance.now();
  net.inN++;
  net.inB += text.length;
  const name = type.slice(0, KEPT.typeLetters) || '?';
  net.byType.set(name, (net.byType.get(name) ?? 0) + 1);
  if (type !== 'state') return;
  net.stN++;
  net.stB += text.length;
  if (typeof sender === 'number') countGap(net, sender);
}

/**
 * States at 0, 40, 300, 302, 304 and 350 ms: the gap of 260 counts in `over250` and opens a hole,
 * the two gaps of 2 count as bursts, and the gap of 46 closes the hole.
 */
function countGap(net: NetCounters, sender: number): void {
  const now = performance.now();
  const before = net.lastAt.get(sender);
  net.lastAt.set(sender, now);
  // A sender's first state has nothing before it and only sets the mark.
  if (before === undefined) return;
  const gap = now - before;
  keepLast(net.gaps, gap, KEPT.gaps);
  if (gap > GAP_MS.long) net.over250++;
  if (gap > GAP_MS.hole) net.hole.add(sender);
  else if (gap < GAP_MS.burst && net.hole.has(sender)) net.bursts++;
  else net.hole.delete(sender);
}

export function countRoundTrip(net: NetCounters, ms: number): void {
  if (perfLogSwitch.on && ms >= 0 && ms < KEPT.slowestTripMs) keepLast(net.rtt, ms, KEPT.trips);
}

export function countHandling(net: NetCounters, ms: number): void {
  net.procMs += ms;
  net.procMax = Math.max(net.procMax, ms);
}

/**
 * Drops and rejoins start again from zero too. With the log on, the quiet time before the first
 * frame belongs to the period; with it off, `at` stays 0.
 */
export function resetNetStats(mp: MpClient): void {
  mp.net = new NetCounters();
  if (perfLogSwitch.on) mp.net.at = performance.now();
}

export type NetStats = ReturnType<typeof netStats>;

export function netStats({ net, clock, match }: MpClient) {
  // 0 means that nothing was counted, and every rate is then 0. The lower limit keeps a reading
  // taken right after a reset from dividing by zero.
  const seconds = net.at ? Math.max(0.001, (performance.now() - net.at) / 1000) : 0;
  const perSecond = (count: number): number => (seconds ? count / seconds : 0);
  const withoutTrips = match ? 'sem resposta' : 'fora da partida';
  return {
    gapMs: net.gaps.length > 0 ? gapStats(net) : null,
    bursts: net.bursts,
    procMsPerSec: roundTo(perSecond(net.procMs), 2),
    procMaxMs: roundTo(net.procMax, 2),
    drops: net.drops,
    rejoins: net.rejoins,
    clock: {
      ready: clock.ready,
      rttMin: Math.round(clock.rttMin),
      jitter: roundTo(clock.rttJitter, 1),
      jumps: clock.jumps,
    },
    secs: Math.round(seconds),
    inPerSec: roundTo(perSecond(net.inN), 1),
    inKBps: roundTo(perSecond(net.inB / 1024), 2),
    outPerSec: roundTo(perSecond(net.outN), 1),
    outKBps: roundTo(perSecond(net.outB / 1024), 2),
    stateBytes: net.stN ? Math.round(net.stB / net.stN) : null,
    inByType: Object.fromEntries([...net.byType].map(([type, count]) => [type, roundTo(perSecond(count), 1)])),
    rttMs: net.rtt.length > 0 ? tripStats(net.rtt) : withoutTrips,
  };
}

/**
 * Needs at least one gap, since the maximum of none is -Infinity; the caller answers null instead.
 */
function gapStats({ gaps, over250 }: NetCounters) {
  return { p95: Math.round(percentile(gaps, 0.95)), max: Math.round(Math.max(...gaps)), over250, n: gaps.length };
}

function tripStats(trips: readonly number[]) {
  // The slice shifts the list by one, so the index points at the trip before. Trips of 80, 100 and
  // 90 ms change by 20 and 10, a jitter of 15.
  const changes = trips.slice(1).map((trip, before) => Math.abs(trip - trips[before]));
  const [p50, p95] = [percentile(trips, 0.5), percentile(trips, 0.95)];
  return { last: trips[trips.length - 1], p50, p95, jitter: roundTo(mean(changes), 1), n: trips.length };
}
