// A channel in which everybody writes at once becomes unreadable: then each may write only every ten seconds, until it
// has calmed down.
import type { Tally } from '../../../http/Tally';
import { MINUTE_MS, SECOND_MS } from '../../../time/calendar';
import { USUAL_PACE_MS } from './lineRules';

const CROWDED = { max: 60, perMs: 30 * SECOND_MS } as const;
const SLOW = { paceMs: 10 * SECOND_MS, lastsMs: MINUTE_MS } as const;

export class SlowMode {
  /** Until when, by the name of the channel. */
  private readonly slow = new Map<string, number>();
  /** The channels with new lines since the last look. */
  private readonly counted = new Set<string>();

  constructor(private readonly tally: Tally) {}

  paceIn(channel: string): number {
    return this.slow.has(channel) ? SLOW.paceMs : USUAL_PACE_MS;
  }

  /** One more line. */
  count(channel: string): void {
    this.tally.add(`chat crowd ${channel}`, CROWDED.perMs);
    this.counted.add(channel);
  }

  tick(now: number, tell: (channel: string, paceMs: number) => void): void {
    for (const channel of this.counted) {
      if (!this.tally.isSpent(`chat crowd ${channel}`, CROWDED)) continue;
      const isNew = !this.slow.has(channel);
      this.slow.set(channel, now + SLOW.lastsMs);
      if (isNew) tell(channel, SLOW.paceMs);
    }
    this.counted.clear();
    for (const [channel, until] of this.slow) {
      if (now < until) continue;
      this.slow.delete(channel);
      tell(channel, USUAL_PACE_MS);
    }
  }
}
