/** One stay of the player in a room's or a party's voice chat. What was begun in an earlier one comes to nothing. */
import { randomId } from '@/account/client/deviceId';
import type { JoinOptions } from './voiceHost';

const TAG_LENGTH = 8;

export interface VoiceStay {
  readonly id: number;
  /** Tells the others that this is a new one. */
  readonly tag: string;
  readonly ctx: AudioContext;
  readonly ownsContext: boolean;
  readonly isGated: boolean;
  isActive: boolean;
  isHearing: boolean;
  wantsTalk: boolean;
  /** While the microphone is being opened. */
  opening: Promise<void> | null;
}

/** @param shared the game's audio, if it has any yet */
export function beginStay(id: number, options: JoinOptions, shared: AudioContext | null): VoiceStay {
  const { hear: isHearing, talk: wantsTalk, gate: isGated = true } = options;
  const tag = randomId(TAG_LENGTH);
  const begun = { isActive: false, opening: null };
  return { id, tag, ctx: shared ?? ownContext(), ownsContext: !shared, isGated, isHearing, wantsTalk, ...begun };
}

/** The game wakes its own context by itself, and knows when it must rest; this one wakes at the player's first tap. */
function ownContext(): AudioContext {
  const ctx = new AudioContext();
  // Where even a tap is not enough, nobody is heard, and the game goes on.
  addEventListener('pointerdown', () => void ctx.resume().catch(() => undefined), { once: true });
  return ctx;
}
