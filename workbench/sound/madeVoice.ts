// A voice that nobody has spoken: a buzz through the resonances of a throat, in syllables with pauses, and on request
// the hiss of a bad microphone under it.
import { clamp } from '@/base/maths';
import { seededXorshift } from '@/base/seededGenerators';

export const VOICE_HZ = 140;
/** In seconds: a syllable is heard in the first part of each beat. */
export const SYLLABLE = { beat: 0.5, heard: 0.34 } as const;
/** Of the vowels that it says in turn: the two resonances that tell them apart. */
const VOWELS = [
  [750, 1250],
  [450, 1900],
  [320, 2300],
  [480, 900],
] as const;
const RESONANCE_WIDTH_HZ = 90;
const HARMONICS = 40;

export function madeVoice(seconds: number, rate: number, noise = 0): Float32Array<ArrayBuffer> {
  const random = seededXorshift(7);
  let phase = 0;
  return Float32Array.from({ length: Math.round(seconds * rate) }, (_, n) => {
    const time = n / rate;
    const into = time % SYLLABLE.beat;
    phase += (VOICE_HZ * (1 + 0.08 * Math.sin(5 * time))) / rate;
    const swell = clamp(Math.min(into, SYLLABLE.heard - into) / 0.04, 0, 1);
    const vowel = VOWELS[Math.floor(time / SYLLABLE.beat) % VOWELS.length];
    return (swell > 0 ? swell * buzz(phase, vowel) : 0) + noise * (2 * random() - 1);
  });
}

function buzz(phase: number, vowel: readonly number[]): number {
  let sum = 0;
  for (let harmonic = 1; harmonic <= HARMONICS; harmonic++) {
    const hz = harmonic * VOICE_HZ;
    const resonance = vowel.reduce((most, at) => Math.max(most, 1 / (1 + ((hz - at) / RESONANCE_WIDTH_HZ) ** 2)), 0.04);
    sum += (resonance / Math.sqrt(harmonic)) * Math.sin(2 * Math.PI * harmonic * phase);
  }
  return 0.14 * sum;
}
