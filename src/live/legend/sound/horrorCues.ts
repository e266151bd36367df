/** The single sounds of the lendas. */
import {
  bufferSource,
  chain,
  disconnectAtEnd,
  filterNode,
  gainNode,
  oscillatorNode,
  rampBetween,
  SILENCE,
  strike,
} from '@/sound/graph/nodes';
import type { HorrorGraph } from './HorrorGraph';

/** Answers a repeatable value from 0 to 1 for a name and, where there are several, the number of the part. */
export type Dice = (name: string, part?: number) => number;

/** Old wood under load. */
const CREAK = { q: 18, fromHz: 380, spreadHz: 300, fall: 0.55, fallS: 1.4, peak: 0.5, riseS: 0.25, endS: 1.5 } as const;
const RADIO = { lowHz: 450, highHz: 2600, hiss: 0.05, hissAfterS: 0.3 } as const;
const CHIRP_LEVEL = 1.3;
/**
 * The tremolo swings the gain by 0.35 around 0.65, so it moves between 0.3 and 1 and never turns
 * negative.
 */
const VOICE = { level: 2.1, rate: 0.93, tremoloHz: 5.5, tremolo: 0.35, steady: 0.65 } as const;
/**
 * A die of 0.5 gives 3 + 2 = 5 steps, a burst of 0.225 s.
 */
const BLIP = {
  lowpassHz: 3000,
  leastSteps: 3,
  moreSteps: 4,
  stepS: 0.045,
  fromHz: 200,
  spreadHz: 1600,
  level: 0.05,
} as const;
const KNOCK = { fromHz: 70, toHz: 38, fallS: 0.18, peak: 0.6, riseS: 0.01, endS: 0.25 } as const;
const TICK = { from: 0.3, lowpassHz: 900, peak: 0.35, endS: 0.08 } as const;
/** A source stops this long after it can no longer be heard. */
const TAIL_S = 0.05;

/**
 * Noise through a narrow band whose centre sinks while the gain swells for 0.25 s and then fades
 * until 1.5 s.
 */
export function creak({ ctx, noise, bus }: HorrorGraph, dice: Dice): void {
  const now = ctx.currentTime;
  // A die of 0.5 gives 530 Hz, which sinks to 291.5 Hz.
  const hz = CREAK.fromHz + CREAK.spreadHz * dice('cf');
  const source = bufferSource(ctx, noise);
  const band = filterNode(ctx, 'bandpass', hz, CREAK.q);
  // A ramp begins at the event before it, so the start value has to be set at `now` first.
  band.frequency.setValueAtTime(hz, now);
  band.frequency.linearRampToValueAtTime(CREAK.fall * hz, now + CREAK.fallS);
  const gain = gainNode(ctx, 0);
  gain.gain.setValueAtTime(0, now);
  gain.gain.linearRampToValueAtTime(CREAK.peak, now + CREAK.riseS);
  gain.gain.linearRampToValueAtTime(0, now + CREAK.endS);
  chain(source, band, gain, bus);
  disconnectAtEnd(source, band, gain);
  source.start(now, dice('co'));
  source.stop(now + CREAK.endS + 2 * TAIL_S);
}

/** The narrow channel of a radio, which hisses for as long as it is open. Answers where the clip goes in. */
function radioChain({ ctx, noise, bus }: HorrorGraph, dice: Dice, seconds: number, level: number): AudioNode {
  // A chirp of 0.4 s keeps the channel open for 0.7 s, and the hiss fades over that whole time.
  const end = ctx.currentTime + seconds + RADIO.hissAfterS;
  // `low` and `high` are the edges of the band: the highpass cuts below 450 Hz, the lowpass above
  // 2600 Hz.
  const low = filterNode(ctx, 'highpass', RADIO.lowHz);
  const high = filterNode(ctx, 'lowpass', RADIO.highHz);
  const gain = gainNode(ctx, level);
  const hiss = bufferSource(ctx, noise);
  // The hiss also passes `gain`, so the level counts twice: for a chirp 0.05 × 1.3 × 1.3, about
  // 0.085.
  const hissGain = gainNode(ctx, RADIO.hiss * level);
  // The noise lasts 2 s, less than a longer voice needs.
  hiss.loop = true;
  hissGain.gain.setValueAtTime(RADIO.hiss * level, ctx.currentTime);
  hissGain.gain.linearRampToValueAtTime(0, end);
  chain(hiss, hissGain, low, high, gain, bus);
  // The end of the hiss takes the whole channel down, so the hiss must outlast the clip that is
  // fed in.
  disconnectAtEnd(hiss, hissGain, low, high, gain);
  hiss.start(0, dice('h'));
  hiss.stop(end + TAIL_S);
  return low;
}

export function playChirp(graph: HorrorGraph, dice: Dice, chirp: AudioBuffer): void {
  const source = bufferSource(graph.ctx, chirp);
  // The clip enters at the highpass beside the hiss. Only its own source is released below; the
  // channel sees to itself.
  source.connect(radioChain(graph, dice, chirp.duration, CHIRP_LEVEL));
  disconnectAtEnd(source);
  source.start();
}

/** Slower than it was spoken, and trembling. */
export function playVoice(graph: HorrorGraph, dice: Dice, voices: readonly AudioBuffer[]): void {
  const { ctx } = graph;
  // The remainder keeps the index in range if the die is exactly 1: with three voices, 3 becomes
  // 0. The list must not be empty, which the caller checks.
  const voice = voices[Math.floor(dice('vv') * voices.length) % voices.length];
  // Played at 0.93, a voice of 3 s takes about 3.23 s, and the channel has to stay open that long.
  const seconds = voice.duration / VOICE.rate;
  const source = bufferSource(ctx, voice, VOICE.rate);
  const tremolo = gainNode(ctx, VOICE.steady);
  const sway = oscillatorNode(ctx, 'sine', VOICE.tremoloHz);
  const depth = gainNode(ctx, VOICE.tremolo);
  chain(sway, depth);
  // Connected to the parameter, the sway is added to the steady gain instead of being heard
  // itself.
  depth.connect(tremolo.gain);
  chain(source, tremolo, radioChain(graph, dice, seconds, VOICE.level));
  disconnectAtEnd(source, tremolo);
  // The sway is a source of its own, so its nodes are released at its own end.
  disconnectAtEnd(sway, depth);
  source.start();
  sway.start();
  // An oscillator runs until it is stopped, and without this its nodes would stay connected.
  sway.stop(ctx.currentTime + seconds + 2 * TAIL_S);
}

/** A burst of data. */
export function blip({ ctx, bus }: HorrorGraph, dice: Dice): void {
  const now = ctx.currentTime;
  const steps = BLIP.leastSteps + Math.floor(BLIP.moreSteps * dice('gs'));
  const source = oscillatorNode(ctx, 'square', BLIP.fromHz);
  const low = filterNode(ctx, 'lowpass', BLIP.lowpassHz);
  const gain = gainNode(ctx, 0);
  for (let step = 0; step < steps; step++) {
    const at = now + BLIP.stepS * step;
    // The step goes into the die because the counter behind it does not change within a burst;
    // without it all steps would have one pitch.
    source.frequency.setValueAtTime(BLIP.fromHz + BLIP.spreadHz * dice('gf', step), at);
    // Even steps sound and odd ones are silent, so five steps make three pips.
    gain.gain.setValueAtTime(step % 2 === 0 ? BLIP.level : 0, at);
  }
  const end = now + BLIP.stepS * steps;
  // With an odd number of steps the last one still sounds, and this closes it.
  gain.gain.setValueAtTime(0, end);
  chain(source, low, gain, bus);
  disconnectAtEnd(source, low, gain);
  source.start(now);
  source.stop(end + TAIL_S);
}

/** Something on the car's body. */
export function knock({ ctx, noise, bus }: HorrorGraph): void {
  const now = ctx.currentTime;
  const body = oscillatorNode(ctx, 'sine', KNOCK.fromHz);
  const bodyGain = gainNode(ctx, SILENCE);
  // The falling pitch is the thud of the body; the filtered noise further down adds the short
  // contact.
  rampBetween(body.frequency, KNOCK.fromHz, KNOCK.toHz, now, KNOCK.fallS);
  strike(bodyGain.gain, now, KNOCK.peak, KNOCK.riseS, KNOCK.endS);
  chain(body, bodyGain, bus);
  disconnectAtEnd(body, bodyGain);
  body.start(now);
  body.stop(now + KNOCK.endS + TAIL_S);

  const tick = bufferSource(ctx, noise);
  const low = filterNode(ctx, 'lowpass', TICK.lowpassHz);
  const tickGain = gainNode(ctx, TICK.peak);
  rampBetween(tickGain.gain, TICK.peak, SILENCE, now, TICK.endS);
  chain(tick, low, tickGain, bus);
  disconnectAtEnd(tick, low, tickGain);
  // No die is thrown here, so each knock is cut from the same place in the noise.
  tick.start(now, TICK.from);
  tick.stop(now + TICK.endS + TAIL_S);
}
