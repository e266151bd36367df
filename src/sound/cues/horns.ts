/** The horns that a car can carry, each a few held tones. */
import { clamp } from '@/base/maths';
import {
  chain,
  disconnectAtEnd,
  filterNode,
  gainNode,
  oscillatorNode,
  pannerNode,
  rampBetween,
  SILENCE,
} from '../graph/nodes';
import { TAIL, type Tone } from '../oneShots';

/** `item` is what a player must own to fit the horn. */
export const HORNS = [
  { id: 'std', name: 'Padrão', item: null, description: 'Buzina de carro, dois tons.' },
  { id: 'truck', name: 'Caminhão', item: 'int:horn:truck', description: 'Corneta grave de caminhão.' },
  { id: 'duck', name: 'Pato', item: 'int:horn:duck', description: 'Quá quá quá.' },
  { id: 'clown', name: 'Palhaço', item: 'int:horn:clown', description: 'Pó pó, de bolinha.' },
  { id: 'melody', name: 'Melodia', item: 'int:horn:melody', description: 'Quatro notinhas.' },
] as const;

/**
 * Taken from the table, so a horn added there must also get a length and tones before the program
 * type-checks.
 */
export type HornId = (typeof HORNS)[number]['id'];

/** In seconds. A held horn does not sound again much sooner. */
export const HORN_LENGTHS: Readonly<Record<HornId, number>> = {
  std: 0.5,
  truck: 0.95,
  duck: 0.7,
  clown: 0.5,
  melody: 0.5,
};

/**
 * `cutoffHz` is the corner of the low-pass that dulls the raw wave; `depthHz` is how far the
 * vibrato swings the pitch to either side.
 */
interface HornTone extends Tone {
  readonly cutoffHz: number;
  readonly vibrato?: { readonly hz: number; readonly depthHz: number };
}

const QUACK = { wave: 'sawtooth', hz: 430, toHz: 300, dur: 0.17, peak: 0.2, cutoffHz: 1500 } as const;
/**
 * Has no `toHz`, so the pitch of a melody note stays level; `hz` is filled in for each note.
 */
const NOTE = { wave: 'triangle', dur: 0.13, peak: 0.22, cutoffHz: 4000 } as const;

/**
 * The last tone of a list must end no earlier than the others, because `hornVoice` ties the
 * release of the shared panner to it.
 */
const HORN_TONES: Readonly<Record<HornId, readonly HornTone[]>> = {
  std: [
    { wave: 'sawtooth', hz: 420, toHz: 418, dur: 0.5, peak: 0.17, cutoffHz: 2200 },
    { wave: 'sawtooth', hz: 528, toHz: 526, dur: 0.5, peak: 0.15, cutoffHz: 2200 },
  ],
  truck: [
    { wave: 'sawtooth', hz: 196, toHz: 190, dur: 0.95, peak: 0.2, cutoffHz: 1100 },
    { wave: 'sawtooth', hz: 247, toHz: 240, dur: 0.95, peak: 0.17, cutoffHz: 1100 },
    { wave: 'square', hz: 98, toHz: 96, dur: 0.95, peak: 0.12, cutoffHz: 500 },
  ],
  duck: [0, 0.22, 0.44].map((delay) => ({ ...QUACK, delay, vibrato: { hz: 38, depthHz: 16 } })),
  clown: [
    { wave: 'square', hz: 330, toHz: 300, dur: 0.15, peak: 0.16, cutoffHz: 1200 },
    { wave: 'square', hz: 415, toHz: 380, dur: 0.2, peak: 0.16, cutoffHz: 1200, delay: 0.22 },
  ],
  melody: [523.25, 659.25, 783.99, 1046.5].map((hz, index) => ({ ...NOTE, hz, delay: 0.12 * index })),
};

/**
 * `shortestHold` has to stay above `attack`, so that in a very short tone the release cannot begin
 * before the peak is reached.
 */
const ENVELOPE = { lead: 0.01, attack: 0.012, shortestHold: 0.013, release: 0.07 } as const;
/**
 * Exponential ramps cannot work from or to zero, so a volume of 0 still leaves a faint peak, such
 * as 0.2 * 0.02 = 0.004.
 */
const LEAST_VOLUME = 0.02;

/** Ids also come from other players. */
export function hornOrStd(id: unknown): HornId {
  // Compares with the known ids, so a number, null or unheard-of name ends as the standard horn
  // and the lookup in `HORN_TONES` finds a list.
  return HORNS.find((horn) => horn.id === id)?.id ?? 'std';
}

export function hornVoice(out: AudioNode, id: HornId, volume = 1, pan = 0): void {
  // One start for the whole horn keeps its tones in step, and the small lead puts their first
  // events just ahead of the clock.
  const start = out.context.currentTime + ENVELOPE.lead;
  const level = clamp(volume, LEAST_VOLUME, 1);
  // A centred horn gets no panner, which would cost it 3 dB.
  const panner = pan === 0 ? null : pannerNode(out.context, clamp(pan, -1, 1));
  panner?.connect(out);
  const sources = HORN_TONES[id].map((tone) => toneVoice(panner ?? out, tone, start + (tone.delay ?? 0), level));
  // The panner carries several tones, so it is let go when the last has ended; any earlier would
  // cut off those still sounding.
  if (panner) disconnectAtEnd(sources[sources.length - 1], panner);
}

/**
 * Runs oscillator, low-pass and gain into `out`, and returns the oscillator so that the caller can
 * act on its end.
 */
function toneVoice(out: AudioNode, tone: HornTone, start: number, level: number): OscillatorNode {
  const ctx = out.context;
  const end = start + tone.dur;
  const peak = tone.peak * level;
  const source = oscillatorNode(ctx, tone.wave, tone.hz);
  if (tone.toHz) rampBetween(source.frequency, tone.hz, tone.toHz, start, tone.dur);
  const filter = filterNode(ctx, 'lowpass', tone.cutoffHz);
  const gain = gainNode(ctx, SILENCE);
  rampBetween(gain.gain, SILENCE, peak, start, ENVELOPE.attack);
  // Pins the peak until the release. Without this event the ramp below would begin at the end of
  // the attack and the horn would fade from the start. A tone of 0.5 s holds until 0.43 s.
  gain.gain.setValueAtTime(peak, Math.max(start + ENVELOPE.shortestHold, end - ENVELOPE.release));
  gain.gain.exponentialRampToValueAtTime(SILENCE, end);
  chain(source, filter, gain, out);
  disconnectAtEnd(source, filter, gain);
  source.start(start);
  // Stops a little after the gain has come down to `SILENCE`, so that the cut makes no click.
  source.stop(end + TAIL.usual);

  if (tone.vibrato) {
    const vibrato = oscillatorNode(ctx, 'sine', tone.vibrato.hz);
    const depth = gainNode(ctx, tone.vibrato.depthHz);
    // A signal connected to a parameter is added to its own value, so the quack wobbles by 16 Hz
    // to either side of its slide from 430 to 300 Hz.
    vibrato.connect(depth).connect(source.frequency);
    disconnectAtEnd(vibrato, depth);
    vibrato.start(start);
    vibrato.stop(end + TAIL.usual);
  }
  return source;
}
