// The numbers that say whether a rendering is sound.
import { peakOf } from '@/sound/synth/sampleTools';
import type { Rendering } from './offlineRender';
import { spectrumAt } from './spectrogram';

export interface SoundReport {
  /** Of full scale. */
  peak: number;
  rmsDb: number;
  /** The share of moments at which the expected pitch is louder than those a quarter of it higher and lower. */
  onPitch?: number;
  /** The sharpest kink in the wave, against the sharpest of the tenth of a second before or after. A click stands out. */
  kink: number;
}

const KINK_WINDOW_SECONDS = 0.1;

const rounded = (value: number) => Math.round(value * 1000) / 1000;

function onPitch({ buffer, expected }: Rendering): number {
  const moments = expected.filter((_, frame) => frame % 10 === 5);
  const hits = moments.filter(({ time, hz }) => {
    const spectrum = spectrumAt(buffer, time);
    return spectrum(hz) > Math.max(spectrum(0.75 * hz), spectrum(1.25 * hz));
  });
  return hits.length / moments.length;
}

function kink(samples: Float32Array, sampleRate: number): number {
  const bends = samples.subarray(2).map((sample, n) => sample - 2 * samples[n + 1] + samples[n]);
  const window = Math.round(KINK_WINDOW_SECONDS * sampleRate);
  const sharpest = Array.from({ length: bends.length / window }, (_, i) => {
    return peakOf(bends.subarray(i * window, (i + 1) * window));
  });
  return Math.max(...sharpest.slice(1, -1).map((bend, i) => bend / Math.max(1e-5, sharpest[i], sharpest[i + 2])));
}

export function measure(rendering: Rendering): SoundReport {
  const { buffer } = rendering;
  const [left, right] = [buffer.getChannelData(0), buffer.getChannelData(1)];
  const energy = left.reduce((sum, sample, n) => sum + sample ** 2 + right[n] ** 2, 0) / (2 * buffer.length);
  return {
    peak: Math.max(peakOf(left), peakOf(right)),
    rmsDb: rounded(10 * Math.log10(energy)),
    onPitch: rendering.expected.length > 0 ? rounded(onPitch(rendering)) : undefined,
    kink: rounded(kink(left, buffer.sampleRate)),
  };
}
