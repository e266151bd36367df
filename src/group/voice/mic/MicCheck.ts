/** Notices a microphone that hums all the time, and one that is too loud. Each is told once. */

/** `ruido`: it is never quiet. `estouro`: the voice is cut off at full scale. */
export type MicIssue = 'ruido' | 'estouro';

const CLIPPING = { fullScale: 0.985, share: 0.01, leastLevel: 0.02, times: 25, withinMs: 8000 } as const;
/** Between words anybody is quiet, so the quietest fifth of a while is the noise. */
const NOISE = { levels: 200, checkEvery: 25, quietest: 40, above: 0.012 } as const;

export class MicCheck {
  private readonly levels: number[] = [];
  private clippedAt: number[] = [];
  private readonly told = new Set<MicIssue>();
  private feeds = 0;

  /** One measurement of the open microphone. Answers what has to be told now. */
  feed(level: number, samples: Float32Array, nowMs: number): MicIssue | null {
    if (!(level >= 0 && level < Infinity)) return null;
    this.levels.push(level);
    if (this.levels.length > NOISE.levels) this.levels.shift();
    this.feeds++;
    const isClipping = this.isClipping(level, samples, nowMs);
    return (isClipping && this.tell('estouro')) || (this.isNoisy() && this.tell('ruido')) || null;
  }

  private isClipping(level: number, samples: Float32Array, nowMs: number): boolean {
    if (level <= CLIPPING.leastLevel) return false;
    let full = 0;
    for (const sample of samples) if (Math.abs(sample) >= CLIPPING.fullScale) full++;
    if (full < CLIPPING.share * samples.length) return false;
    this.clippedAt = this.clippedAt.filter((at) => nowMs - at < CLIPPING.withinMs);
    this.clippedAt.push(nowMs);
    return this.clippedAt.length >= CLIPPING.times;
  }

  private isNoisy(): boolean {
    if (this.levels.length < NOISE.levels || this.feeds % NOISE.checkEvery > 0) return false;
    return [...this.levels].sort((a, b) => a - b)[NOISE.quietest] > NOISE.above;
  }

  private tell(issue: MicIssue): MicIssue | null {
    if (this.told.has(issue)) return null;
    this.told.add(issue);
    return issue;
  }
}
