/** What a volume slider plays when it is let go: a sample of the sounds that it governs. */
import { playBoostStart, playRivalPass } from './cues/gameCues';
import { type PopStyle, playPop } from './engine/exhaustSounds';
import { playTurboStyle, type TurboStyle } from './engine/turboRelease';
import { type SoundBus, within } from './graph/soundGraph';
import { sweep, tone } from './oneShots';
import type { SoundEngine } from './SoundEngine';
import { previewTires } from './world/worldVoices';

const SAMPLES = {
  beep: { wave: 'sine', hz: 880, dur: 0.12, peak: 0.12 },
  gust: { filter: 'lowpass', hz: 1400, toHz: 300, dur: 0.7, peak: 0.4, q: 0.7 },
  turboStrength: 0.8,
  turboHold: 0.9,
  popStrength: 0.9,
} as const;

export function previewVolume(audio: SoundEngine): void {
  tone(audio, SAMPLES.beep);
}

/** The engine bus has no sample: the engine idles behind the settings anyway. */
export function previewMix(audio: SoundEngine, bus: SoundBus, turbo: TurboStyle, pops: PopStyle): void {
  if (bus === 'turbo') playTurboStyle(audio, turbo, SAMPLES.turboStrength, turbo === 'real' ? SAMPLES.turboHold : 0);
  else if (bus === 'exhaust') playPop(audio, SAMPLES.popStrength, pops === 'off' ? 'soft' : pops);
  else if (bus === 'nitro') playBoostStart(audio);
  else if (bus === 'others') playRivalPass(audio, 1);
  else if (bus === 'ambient') within(audio, bus, () => sweep(audio, SAMPLES.gust));
  else if (bus === 'fx') previewVolume(audio);
  else if (bus === 'tires') previewTires(audio);
}
