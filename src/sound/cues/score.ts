/** A cue written down: a list of tones, noise sweeps and syllables that start together, each after its own delay. */
import { type SoundBus, within } from '../graph/soundGraph';
import { type Sweep, type Syllable, sweep, type Tone, tone, voice } from '../oneShots';
import type { SoundEngine } from '../SoundEngine';

export type Score = readonly (Tone | Sweep | Syllable)[];

export function playScore(audio: SoundEngine, score: Score, bus: SoundBus = audio.cur): void {
  within(audio, bus, () => {
    for (const sound of score) {
      if ('wave' in sound) tone(audio, sound);
      else if ('filter' in sound) sweep(audio, sound);
      else voice(audio, sound);
    }
  });
}

export function semitonesAbove(hz: number, semitones: number): number {
  return hz * 2 ** (semitones / 12);
}
