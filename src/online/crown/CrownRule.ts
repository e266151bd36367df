/** Who wears the crown of the road: whoever is farthest along it, but not for a moment's lead between two side by side. */

export interface CrownCandidate {
  id: number;
  /** Metres of road. */
  d: number;
}

/** A lead of so many metres, or for so many seconds, takes the crown. */
const TAKES = { lead: 4, after: 0.5 } as const;

export class CrownRule {
  holder: number | null = null;
  /** Who is in front of the holder, and for how long. */
  private challenger: number | null = null;
  private aheadT = 0;

  /** Only the first `count` candidates take part. Answers the holder. */
  update(dt: number, candidates: readonly CrownCandidate[], count: number): number | null {
    let leader: CrownCandidate | null = null;
    let held: CrownCandidate | null = null;
    for (let i = 0; i < count; i++) {
      const candidate = candidates[i];
      if (!leader || candidate.d > leader.d) leader = candidate;
      if (candidate.id === this.holder) held = candidate;
    }
    if (!leader || !held || leader === held || this.isBeaten(dt, leader, held)) this.crown(leader?.id ?? null);
    return this.holder;
  }

  clear(): void {
    this.crown(null);
  }

  private isBeaten(dt: number, leader: CrownCandidate, held: CrownCandidate): boolean {
    if (leader.id !== this.challenger) this.aheadT = 0;
    this.challenger = leader.id;
    this.aheadT += dt;
    return leader.d - held.d >= TAKES.lead || this.aheadT >= TAKES.after;
  }

  private crown(id: number | null): void {
    this.holder = id;
    this.challenger = null;
    this.aheadT = 0;
  }
}
