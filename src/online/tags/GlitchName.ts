/** The name of a player whom the glitch zones have marked: its letters jump, each at a pace of its own. */
import { lcgRandom } from '@/base/seededGenerators';

const GLITCH_CHARS = 'ABCDEFGHJKLMNPQRSTVWXYZ0123456789#%&@$';
const MOST_LETTERS = 12;
const PACE_S = { fastest: 0.08, spread: 1.1 } as const;
/** A plate is not lettered more often than this. */
const LETTER_EVERY_S = 0.12;

const random = lcgRandom(0x333);

export class GlitchName {
  private readonly letters: string[];
  private readonly paces: readonly number[];
  /** Until each letter jumps. */
  private readonly left: number[];
  private sinceLettered = 0;
  private hasChanged = false;

  constructor(name: string) {
    this.letters = [...name].slice(0, MOST_LETTERS);
    this.paces = this.letters.map(() => PACE_S.fastest + random() ** 2 * PACE_S.spread);
    this.left = [...this.paces];
  }

  /** In every frame in which the car is seen. Answers the new name when the plate has to be lettered, else null. */
  step(dt: number): string | null {
    const { letters, left, paces } = this;
    for (let i = 0; i < letters.length; i++) {
      left[i] -= dt;
      if (left[i] > 0) continue;
      left[i] += paces[i];
      letters[i] = GLITCH_CHARS[Math.floor(random() * GLITCH_CHARS.length)];
      this.hasChanged = true;
    }
    this.sinceLettered += dt;
    if (!this.hasChanged || this.sinceLettered < LETTER_EVERY_S) return null;
    this.sinceLettered = 0;
    this.hasChanged = false;
    return letters.join('');
  }
}
