/*
 * Makes a synthetic voice, passes it through the noise suppressor or one voice effect, and shows
 * the result as a spectrogram. Suppression works on the raw samples before rendering, while an
 * effect is a node inside the offline audio graph. The returned levels compare a moment of speech
 * with a pause, which tells how much noise is left between the syllables.
 */
import { isOneOf, keysOf } from '@/base/fields';
import { VOICE_EFFECTS } from '@/group/voice/effects/voiceEffectNodes';
import { VoiceCleaner } from '@/group/voice/mic/VoiceCleaner';
import { bufferSource, monoBuffer } from '@/sound/graph/nodes';
import type { Scene } from '../../scene';
import { madeVoice } from '../../sound/madeVoice';
import { showSound } from '../../sound/showSound';
import { spectrumAt } from '../../sound/spectrogram';

const SECONDS = 4;
const RATE = 48_000;
/**
 * Four seconds at 48,000 Hz are 192,000 samples, exactly 1,500 blocks. A length that is no
 * multiple of 128 would hand the cleaner a short last block.
 */
const BLOCK = 128;
const BAND = [60, 12_000] as const;
/** Among the syllables, and in a pause between two. */
const MOMENTS = { voice: 2.15, pause: 2.42 } as const;
const BANDS = { low: [80, 500], middle: [500, 3000], high: [3000, 10_000] } as const;

export default {
  about: `The voice chat's own voice, as a spectrogram and a WAV file (click to listen): fx = none, forte (the noise suppressor), ${keysOf(VOICE_EFFECTS).join(', ')}; noise = 0.02`,
  reusable: true,
  async show(params) {
    const fx = params.text('fx', 'none');
    // Noise is mixed in by default for the suppressor and for the untouched voice, so the two can
    // be compared. The other effects start from a voice with none, unless noise is given.
    const voice = madeVoice(SECONDS, RATE, params.number('noise', fx === 'forte' || fx === 'none' ? 0.02 : 0));
    const buffer = await render(fx === 'forte' ? await clean(voice) : voice, fx);
    showSound(fx, { buffer, expected: [], frameMs: [] }, BAND, params.flag('wav', true));
    return { voice: levels(buffer, MOMENTS.voice), pause: levels(buffer, MOMENTS.pause) };
  },
} satisfies Scene;

async function render(voice: Float32Array<ArrayBuffer>, fx: string): Promise<AudioBuffer> {
  const ctx = new OfflineAudioContext(2, voice.length, RATE);
  const source = bufferSource(ctx, monoBuffer(ctx, voice));
  // A name that is no key of the effects goes straight to the output. That is how an untouched
  // voice is rendered.
  if (isOneOf(fx, keysOf(VOICE_EFFECTS))) {
    const effect = await VOICE_EFFECTS[fx](ctx);
    source.connect(effect.input);
    effect.output.connect(ctx.destination);
  } else source.connect(ctx.destination);
  source.start();
  return ctx.startRendering();
}

async function clean(voice: Float32Array<ArrayBuffer>): Promise<Float32Array<ArrayBuffer>> {
  const { default: url } = await import('@jitsi/rnnoise-wasm/dist/rnnoise.wasm?url');
  const cleaner = new VoiceCleaner(await (await fetch(url)).arrayBuffer());
  const cleaned = new Float32Array(voice.length);
  // subarray gives views, not copies, so what process writes to its second argument lands directly
  // in the full result.
  for (let n = 0; n < voice.length; n += BLOCK)
    cleaner.process(voice.subarray(n, n + BLOCK), cleaned.subarray(n, n + BLOCK));
  return cleaned;
}

/** How loud each band is around a moment, in dB. */
function levels(buffer: AudioBuffer, time: number) {
  const spectrum = spectrumAt(buffer, time);
  const decibels = ([from, to]: readonly [number, number]) => {
    // The tiny start keeps the logarithm finite: complete silence reads −120 dB instead of minus
    // infinity.
    let energy = 1e-12;
    // Steps of 10 Hz with the upper end left out, so neighbouring bands share no frequency. The
    // sum is not averaged: low adds 42 values and high 700, so compare a band with itself across
    // moments or effects, not with another band.
    for (let hz = from; hz < to; hz += 10) energy += spectrum(hz) ** 2;
    return Math.round(10 * Math.log10(energy));
  };
  return { low: decibels(BANDS.low), middle: decibels(BANDS.middle), high: decibels(BANDS.high) };
}
