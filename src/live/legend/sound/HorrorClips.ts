/** What is heard on the radio of a terror stretch: the police's own chirp, and voices that are no longer theirs. */
import { CHIRP_CLIP, clipAddress } from '@/sound/radio/copRadioLines';
import { fetchClip } from '@/sound/radio/RadioClips';

export const VOICE_CLIPS = ['v1', 'v2', 'v3', 'v4', 'v5', 'v6'] as const;

export const voiceAddress = (name: string): string => `audio/lenda/${name}.mp3?v=1`;

export class HorrorClips {
  chirp: AudioBuffer | null = null;
  readonly voices: AudioBuffer[] = [];
  private fetching = false;

  /** Once, one after another. What does not come is not heard. */
  async load(ctx: BaseAudioContext): Promise<void> {
    if (this.fetching) return;
    this.fetching = true;
    this.chirp = await decoded(ctx, fetchClip(clipAddress(CHIRP_CLIP)));
    for (const name of VOICE_CLIPS) {
      const voice = await decoded(ctx, fetchClip(voiceAddress(name)));
      if (voice) this.voices.push(voice);
    }
  }
}

async function decoded(ctx: BaseAudioContext, clip: Promise<ArrayBuffer>): Promise<AudioBuffer | null> {
  try {
    return await ctx.decodeAudioData(await clip);
  } catch (error) {
    console.warn('[lenda] um som não veio', error);
    return null;
  }
}
