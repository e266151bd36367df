/** A helicopter: a train of blade pulses that chops noise and a low tone, and a turbine's whine above them. */
import { parkedGain, runningNoise } from '../graph/loops';
import { chain, filterNode, gainNode, type Panner, pannerNode, runningOscillator, shaperCurve } from '../graph/nodes';
import { playRendered } from '../graph/renderedLoop';
import type { SoundGraph } from '../graph/soundGraph';
import type { SoundEngine } from '../SoundEngine';

export interface RotorVoice {
  readonly gain: GainNode;
  readonly pan: Panner;
  readonly lp: BiquadFilterNode;
  /** Adds to the chop when the helicopter banks toward the listener. A light voice has none. */
  readonly slap: GainNode | null;
  /** Every pitch of the voice with its resting value. They move together. A light voice has none. */
  readonly rates: readonly { readonly param: AudioParam; readonly baseHz: number }[];
}

const BLADES = { hz: 11.5, harmonics: 12, curvePoints: 256, silentBelow: 0.25, steepness: 1.5 } as const;
const OUTPUT = { hz: 900, q: 0.5 } as const;
const THUMP = { noiseHz: 260, q: 0.9, toneHz: 56 } as const;
const CHOP = { hz: 520, q: 1 } as const;
const LEVELS = { full: { tone: 0.3, thump: 0.22, chop: 5 }, light: { tone: 0.16, thump: 0.1, chop: 4.2 } } as const;
const TURBINE = {
  tones: [
    { wave: 'sawtooth', hz: 2870, level: 0.5 },
    { wave: 'sine', hz: 5740, level: 0.35 },
  ],
  bandHz: 2900,
  q: 6,
  level: 0.022,
} as const;

interface RotorCost {
  /** Weak devices are spared the turbine. */
  readonly low: boolean;
  /** A thinner voice, for the background, where a helicopter neither banks nor changes its speed. */
  readonly light: boolean;
}

export function rotorVoice(audio: SoundEngine, graph: SoundGraph, { low, light }: RotorCost): RotorVoice {
  const { ctx, noise } = graph;
  const pan = pannerNode(ctx);
  const gain = parkedGain(audio, pan);
  const lp = filterNode(ctx, 'lowpass', OUTPUT.hz, OUTPUT.q);
  lp.connect(gain);
  pan.connect(graph.buses.fx);

  const levels = light ? LEVELS.light : LEVELS.full;
  const build = (out: AudioNode) => buildBlades(out, runningNoise(audio, { ctx: out.context, noise }), levels);
  if (light) {
    // Blades and low tone turn a whole number of times while the noise plays once.
    void playRendered(lp, noise.duration, build);
    return { gain, pan, lp, slap: null, rates: [] };
  }
  const { chop, spinning } = build(lp);
  const slap = gainNode(ctx, 0);
  chain(chop, slap, lp);
  if (!low) spinning.push(...buildTurbine(lp));
  return {
    gain,
    pan,
    lp,
    slap,
    rates: spinning.map(({ frequency }) => ({ param: frequency, baseHz: frequency.value })),
  };
}

function buildBlades(out: AudioNode, noise: AudioNode, levels: (typeof LEVELS)['full' | 'light']) {
  const ctx = out.context;
  const blades = runningOscillator(ctx, 'sine', BLADES.hz);
  const pulses = bladePulses(blades);

  const tone = runningOscillator(ctx, 'sine', THUMP.toneHz);
  const thump = gainNode(ctx, levels.thump);
  pulses.connect(thump.gain);
  chain(noise, filterNode(ctx, 'lowpass', THUMP.noiseHz, THUMP.q), thump, out);
  chain(tone, gainNode(ctx, levels.tone), thump);

  const chop = gainNode(ctx, 0);
  pulses.connect(chop.gain);
  chain(noise, filterNode(ctx, 'bandpass', CHOP.hz, CHOP.q), chop, gainNode(ctx, levels.chop), out);
  return { chop, spinning: [blades, tone] };
}

function buildTurbine(out: AudioNode): OscillatorNode[] {
  const ctx = out.context;
  const band = filterNode(ctx, 'bandpass', TURBINE.bandHz, TURBINE.q);
  chain(band, gainNode(ctx, TURBINE.level), out);
  return TURBINE.tones.map(({ wave, hz, level }) => {
    const oscillator = runningOscillator(ctx, wave, hz);
    chain(oscillator, gainNode(ctx, level), band);
    return oscillator;
  });
}

/** Cosines in phase make one narrow crest a turn, and the shaper keeps only the crest. */
function bladePulses(blades: OscillatorNode): AudioNode {
  const length = BLADES.harmonics + 1;
  const cosines = Float32Array.from({ length }, (_, k) => (k === 0 ? 0 : 1 - (k - 1) / length));
  blades.setPeriodicWave(blades.context.createPeriodicWave(cosines, new Float32Array(length)));
  const shaper = blades.context.createWaveShaper();
  shaper.curve = shaperCurve(
    BLADES.curvePoints,
    (x) => Math.max(0, (x - BLADES.silentBelow) / (1 - BLADES.silentBelow)) ** BLADES.steepness,
  );
  return blades.connect(shaper);
}
