/** Keeps a crowded room, or somebody who plays with the button, from turning the radio into a storm of beeps. */

const WINDOW_MS = 5000;
const MOST = { ofTalker: 3, ofRoom: 8 } as const;
const APART_MS = 700;
const QUIET_MS = 8000;
/** The id under which the player's own turns are counted. They take no beep from the room. */
export const OWN_BEEPS = -1;

interface TalkerBeeps {
  at: number[];
  quietUntil: number;
}

export class BeepLimits {
  private readonly talkers = new Map<number, TalkerBeeps>();
  private room: number[] = [];

  /** Whether this talker may make a closing sound. */
  isQuiet(id: number, now: number): boolean {
    return now < (this.talkers.get(id)?.quietUntil ?? 0);
  }

  /** Answers whether a turn may open with a beep, and counts it. */
  take(id: number, now: number): boolean {
    if (this.isQuiet(id, now)) return false;
    const recent = (times: readonly number[]) => times.filter((at) => now - at <= WINDOW_MS);
    const at = recent(this.talkers.get(id)?.at ?? []);
    if (at.length >= MOST.ofTalker || now - (at.at(-1) ?? Number.NEGATIVE_INFINITY) < APART_MS) {
      this.talkers.set(id, { at: [], quietUntil: now + QUIET_MS });
      return false;
    }
    if (id !== OWN_BEEPS) {
      this.room = recent(this.room);
      if (this.room.length >= MOST.ofRoom) return false;
      this.room.push(now);
    }
    this.talkers.set(id, { at: [...at, now], quietUntil: 0 });
    return true;
  }

  clear(): void {
    this.talkers.clear();
    this.room = [];
  }
}
