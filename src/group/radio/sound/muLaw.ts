/** The radio's sound as it travels: mono, 8,000 samples a second, each squeezed into one byte of mu-law. */
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';

export const RADIO_RATE = 8000;

const PEAK = 32767;
const BIAS = 132;
/** The loudest step that still fits with the bias. */
const CLIP = PEAK - BIAS;
const SIGN = 0x80;

export function toMuLaw(sample: number): number {
  const value = Math.round(clamp(sample, -1, 1) * PEAK);
  const magnitude = Math.min(CLIP, Math.abs(value)) + BIAS;
  const exponent = 24 - Math.clz32(magnitude);
  const mantissa = (magnitude >> (exponent + 3)) & 0x0f;
  return ~((value < 0 ? SIGN : 0) | (exponent << 4) | mantissa) & 0xff;
}

const steps = once(() =>
  Float32Array.from({ length: 256 }, (_, byte) => {
    const code = ~byte & 0xff;
    const magnitude = ((((code & 0x0f) << 3) + BIAS) << ((code >> 4) & 0x07)) - BIAS;
    return (code & SIGN ? -magnitude : magnitude) / (PEAK + 1);
  }),
);

/** A chunk as samples for a context of that rate, from one to the next in a straight line. */
export function fromMuLaw(bytes: Uint8Array, rate: number): Float32Array<ArrayBuffer> {
  const table = steps();
  const stride = RADIO_RATE / rate;
  const last = bytes.length - 1;
  const samples = new Float32Array(Math.floor(bytes.length / stride));
  for (let i = 0; i < samples.length; i++) {
    const at = i * stride;
    const before = Math.floor(at);
    const from = table[bytes[before]];
    samples[i] = from + (table[bytes[Math.min(last, before + 1)]] - from) * (at - before);
  }
  return samples;
}

export function toBase64(bytes: Uint8Array): string {
  return btoa(String.fromCharCode(...bytes));
}

/** Null for what is no base64. */
export function fromBase64(text: string): Uint8Array | null {
  try {
    return Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
  } catch {
    return null;
  }
}
