/** Where a reveal plays its sounds. It stands apart so that a screen's host can name it without loading them. */
import type { SoundEngine } from '@/sound/SoundEngine';

export interface RevealAudio {
  ctx: BaseAudioContext;
  out: AudioNode;
}

/** Null until the player's first gesture has woken the sound. */
export function revealAudioOf({ graph }: SoundEngine): RevealAudio | null {
  return graph && { ctx: graph.ctx, out: graph.buses.fx };
}
