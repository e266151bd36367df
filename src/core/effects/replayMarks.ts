/** What has just been hit and heard in a run, kept until the instant replay's next frame takes it along. */
import type { Game } from '../Game';
import type { Contact } from './impacts';

/** The kinds of sound that stand in the replay's frames. */
export const MARKED_SOUNDS = { nearMiss: 1, impact: 2, rivalPass: 3 } as const;
export const MARK_VALUES = 3;
export const MOST_MARK_VALUES = 10 * MARK_VALUES;

export class ReplayMarks {
  /** The side of the other party in a crash, −1 or 1; 0 while there was none. */
  crashSide = 0;
  crashX = 0;
  crashZ = 0;
  /** Of each sound its kind and two values. */
  readonly sfx = new Float32Array(MOST_MARK_VALUES);
  sfxCount = 0;
}

/** `point` is where the two met. */
export function markCrash({ run: { marks } }: Game, point: Contact, side: number): void {
  marks.crashX = point.x;
  marks.crashZ = point.z;
  marks.crashSide = side;
}

/** Of a near miss, `a` is the side and `b` the combo; of a rival's pass, `a` is the side. */
export function markSound({ run: { marks } }: Game, sound: keyof typeof MARKED_SOUNDS, a = 0, b = 0): void {
  if (marks.sfxCount >= MOST_MARK_VALUES) return;
  marks.sfx[marks.sfxCount++] = MARKED_SOUNDS[sound];
  marks.sfx[marks.sfxCount++] = a;
  marks.sfx[marks.sfxCount++] = b;
}
