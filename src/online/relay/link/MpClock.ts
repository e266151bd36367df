/**
 * The relay's clock as seen from here, estimated from ping round trips. It turns a common go time into a local one,
 * and gives each car state a short stamp from which the others can tell its age. Local times are page milliseconds.
 */
import { keepLast, mean } from '@/base/collections/samples';
import { approach } from '@/base/maths';

const CLOCK = {
  samplesKept: 12,
  /** The fastest round trips waited least in queues on the way, so they are the most even in both directions. */
  samplesTrusted: 3,
  slowestTripMs: 3000,
  slewMsPerSecond: 4,
  jumpMs: 250,
} as const;

/** Tenths of a millisecond in 20 bits: a stamp comes round again after 105 s. */
const STAMP = { perMs: 10, mask: 0xfffff, youngestMs: -80, oldestMs: 2000 } as const;

/** A time on the relay's clock as every car state carries it. */
export function stampOf(relayTime: number): number {
  return Math.round(relayTime * STAMP.perMs) & STAMP.mask;
}

export class MpClock {
  /** A sample has arrived. */
  ready = false;
  rttMin = 0;
  /** How much slower than the fastest the round trips are on average. */
  rttJitter = 0;
  /** How often the estimate was too far off to be followed gently. */
  jumps = 0;

  private readonly samples: { rtt: number; offset: number }[] = [];
  private target = 0;
  /** The offset in use. It creeps toward `target`, so that a countdown or a car never stutters for a new estimate. */
  private off = 0;
  private offAt = 0;

  add(sentAt: number, receivedAt: number, relayTime: number): void {
    const rtt = receivedAt - sentAt;
    if (!(rtt >= 0 && rtt < CLOCK.slowestTripMs && Number.isFinite(relayTime))) return;
    keepLast(this.samples, { rtt, offset: relayTime + rtt / 2 - receivedAt }, CLOCK.samplesKept);

    const fastestFirst = [...this.samples].sort((a, b) => a.rtt - b.rtt);
    this.target = mean(fastestFirst.slice(0, CLOCK.samplesTrusted).map((sample) => sample.offset));
    this.rttMin = fastestFirst[0].rtt;
    this.rttJitter = mean(fastestFirst.map((sample) => sample.rtt - this.rttMin));

    if (this.ready && Math.abs(this.target - this.offset(receivedAt)) <= CLOCK.jumpMs) return;
    if (this.ready) this.jumps++;
    this.off = this.target;
    this.offAt = receivedAt;
    this.ready = true;
  }

  /** Relay time minus local time. Reading it moves it on. */
  offset(now: number): number {
    if (!this.ready) return 0;
    this.off = approach(this.off, this.target, (CLOCK.slewMsPerSecond * Math.max(0, now - this.offAt)) / 1000);
    this.offAt = now;
    return this.off;
  }

  server(localTime: number): number {
    return localTime + this.offset(localTime);
  }

  stamp(localTime: number): number {
    return stampOf(this.server(localTime));
  }

  /** In seconds; null for what is no stamp, or too far from now to be believed. */
  age(stamp: number, now: number): number | null {
    if (!this.ready || !Number.isInteger(stamp) || stamp < 0 || stamp > STAMP.mask) return null;
    const ticks = (this.stamp(now) - stamp) & STAMP.mask;
    const ms = (ticks > STAMP.mask / 2 ? ticks - STAMP.mask - 1 : ticks) / STAMP.perMs;
    return ms < STAMP.youngestMs || ms > STAMP.oldestMs ? null : Math.max(0, ms) / 1000;
  }
}
