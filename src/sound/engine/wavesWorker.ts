/** The worker that computes the catalogue's engine spectra, one answer for each item. Its sender ends it. */
import type { EngineLayout } from '@/cars/catalogue/engineSounds';
import { engineSpectrum, HARMONICS, type Spectrum } from './engineSpectrum';

export type WavesRequest = readonly { key: string; layout: EngineLayout; lope: number }[];

export type WavesAnswer = { key: string } & (Spectrum | { real: null; imag: null });

self.onmessage = ({ data }: MessageEvent<WavesRequest>) => {
  for (const item of data) {
    try {
      const { real, imag } = engineSpectrum(item, HARMONICS.others);
      self.postMessage({ key: item.key, real, imag } satisfies WavesAnswer, { transfer: [real.buffer, imag.buffer] });
    } catch {
      self.postMessage({ key: item.key, real: null, imag: null } satisfies WavesAnswer);
    }
  }
};
