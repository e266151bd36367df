/** The recorded clips. Listing a file under a key is all it takes to replace the sound synthesised for that key. */
import type { SoundEngine } from '../SoundEngine';

type LoopKey = 'engine' | 'wind' | 'boost' | 'siren';
type CarKey = 'bang' | 'pop' | 'boostStart' | 'turboFlutter' | 'turboBov';
type CueKey =
  'crash' | 'nearMiss' | 'breakThrough' | 'busted' | 'escape' | 'go' | 'beep' | 'detector' | 'detectorAlert';
export type ClipKey = LoopKey | CarKey | CueKey;

/** Paths are relative to the page. */
const SOUND_CLIPS: ReadonlyMap<ClipKey, string> = new Map([['turboFlutter', 'sounds/stututu.mp3?v=1']]);

/** The engine waits for the clips, and a request may hang for minutes. One that comes later still serves one-shots. */
const CLIP_WAIT_MS = 1500;

/** Resolves when every clip has arrived or failed, or when the wait is over. */
export function loadClips(audio: SoundEngine, ctx: BaseAudioContext): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, CLIP_WAIT_MS);
    void Promise.all([...SOUND_CLIPS].map(([key, path]) => loadClip(audio, ctx, key, path))).then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}

async function loadClip(audio: SoundEngine, ctx: BaseAudioContext, key: ClipKey, path: string): Promise<void> {
  try {
    const reply = await fetch(path);
    if (!reply.ok) throw new Error(`HTTP ${reply.status}`);
    audio.buffers.set(key, await ctx.decodeAudioData(await reply.arrayBuffer()));
  } catch (error) {
    console.warn(`[áudio] não foi possível carregar "${path}", usando som sintetizado.`, error);
  }
}
