/** The live's one goal: viewers fill it together, and then the road has its festival. */
import { asRecord, numberIn } from '@/base/fields';
import { FESTIVAL } from '@/site/stream/overlay/effectLooks';
import type { OverlayGoal } from '@/site/stream/streamProtocol';

const NEED = 2000;
/** Seconds. */
const LASTS = { live: 20, over: 6 } as const;

export class StreamGoal {
  have = 0;
  phase: 'build' | 'live' | 'over' = 'build';
  /** Who filled it. */
  closedBy = '';
  private isAdopted = false;
  /** Seconds left of a phase that passes. */
  private left = 0;

  /** From 0 to 1. */
  get fill(): number {
    return Math.min(1, this.have / NEED);
  }

  /** What comes during the festival counts for the next one. */
  add(points: number, who: string): void {
    if (this.phase === 'build' && this.have < NEED && this.have + points >= NEED) this.closedBy = who;
    this.have += points;
  }

  /** At the first connection, the game may have been loaded anew: it goes on from what the overlay shows. */
  adopt(shown: unknown): void {
    if (this.isAdopted) return;
    this.isAdopted = true;
    const { have, phase } = asRecord(shown);
    if (phase === 'build') this.have += numberIn(have, 0, NEED, 0);
  }

  /** Answers whether the phase has changed. The festival waits for a race, and ends with it. */
  step(dt: number, isRacing: boolean): boolean {
    this.left -= dt;
    if (this.phase === 'build') return isRacing && this.have >= NEED && this.enter('live');
    if (this.phase === 'live') return (this.left <= 0 || !isRacing) && this.enter('over');
    return this.left <= 0 && this.enter('build');
  }

  picture(): OverlayGoal {
    const have = this.phase === 'build' ? Math.min(NEED, Math.floor(this.have)) : NEED;
    return { ...FESTIVAL, have, need: NEED, phase: this.phase, dur: LASTS.live };
  }

  private enter(phase: StreamGoal['phase']): true {
    this.phase = phase;
    if (phase === 'live') this.have -= NEED;
    if (phase !== 'build') this.left = LASTS[phase];
    return true;
  }
}
