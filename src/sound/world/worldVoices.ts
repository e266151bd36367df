/** The lasting sounds around the car: siren, helicopters, tyres, rain and snow. All but the siren are made on first need. */
import { clamp } from '@/base/maths';
import { type Loop, noiseLoop, parkedGain, type ToneLoop, toneLoop } from '../graph/loops';
import { chain, filterNode, gainNode, type Panner, pannerNode, runningLoop, runningOscillator } from '../graph/nodes';
import { playRendered } from '../graph/renderedLoop';
import type { SoundGraph } from '../graph/soundGraph';
import { fileBuffer } from '../oneShots';
import { glide } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { type RotorVoice, rotorVoice } from './rotorVoice';

/** A helicopter as it is heard now. The caller keeps one record and fills it anew. */
export interface HeliSound {
  /**
   * Below `HELI.audible` it counts as silence, and a slot that has no voice yet stays without one.
   */
  level: number;
  pan: number;
  /**
   * Held to 120 to 16000 Hz when it is applied.
   */
  cutoffHz: number;
  /** Factor on the rotor's speed. */
  rate: number;
  /** 0 to 1. */
  slap: number;
  /** A weak device: the voice is made without its turbine. */
  low?: boolean;
}

const SIREN = { level: 0.1, hushed: 0.08, levelTau: 0.15, panTau: 0.1 } as const;
/**
 * The pitch swings 360 Hz either side of 1000, so between 640 and 1360 Hz, once in `seconds`. In
 * 2.22 s a 1000 Hz tone turns 2220 times; a new `hz` or `seconds` must keep that product whole.
 */
const WAIL = {
  hz: 1000,
  swingHz: 360,
  /** In this time the tones turn a whole number of times, so that a loop of it has no seam. */
  seconds: 2.22,
  bandHz: 1150,
  q: 0.6,
  tones: [
    { wave: 'triangle', level: 0.8 },
    { wave: 'square', level: 0.12 },
  ],
} as const;
const HELI = {
  /** The menu's helicopter, which has the light voice. */
  backdropSlot: 2,
  audible: 0.0005,
  leastGap: 0.03,
  lowestHz: 120,
  highestHz: 16000,
  slowest: 0.6,
  fastest: 1.6,
  tau: { level: 0.07, pan: 0.05, cutoff: 0.07, slap: 0.05, rate: 0.08 },
} as const;
/**
 * `audible` has two uses: no squeal voice is made before a slide reaches it, and above it the
 * faster `inTau` applies.
 */
const SLIP = { audible: 0.05, baseHz: 1500, pitchTau: 0.12, preview: 0.9, previewMs: 700 } as const;
const SQUEAL = {
  band: { type: 'bandpass', hz: 1900, q: 6 },
  level: 0.028,
  slipHz: 1100,
  tone: { startHz: 1100, level: 0.0045, baseHz: 950, slipHz: 450 },
  inTau: 0.09,
  outTau: 0.18,
} as const;
const OTHER_SQUEAL = {
  band: { type: 'bandpass', hz: 1800, q: 6 },
  level: 0.018,
  slipHz: 900,
  widest: 0.8,
  inTau: 0.1,
  outTau: 0.2,
} as const;
/**
 * Gates only the making of a loop. Once it exists, smaller values are written too, or the weather
 * could never fade out.
 */
const WEATHER_AUDIBLE = 0.02;
const RAIN = { band: { type: 'bandpass', hz: 2400, q: 0.45 }, level: 0.075, tau: 0.3 } as const;
/** Level and pitch move in steps, or every breath of wind would rewrite them. */
const SNOW = {
  band: { type: 'bandpass', hz: 700, q: 1.4 },
  level: { calm: 0.035, gust: 0.06, steps: 2000, tau: 0.4 },
  pitch: { calmHz: 520, stepHz: 8, steps: 65, tau: 0.6 },
} as const;

/**
 * Null means not made yet. A voice is built once and then reused; silence is a gain of 0, not a
 * removed voice.
 */
export class WorldVoiceState {
  siren: { readonly gain: GainNode; readonly pan: Panner } | null = null;
  /** Until this context time the siren makes room for something else. */
  sirenHushUntil = 0;
  readonly heliV: (RotorVoice | null)[] = [null, null, null];
  /** When each helicopter was last written; -1 while it is silent. */
  readonly heliSentAt = [-1, -1, -1];
  /** The radar detector. */
  detector: ToneLoop | null = null;
  squeal: (ToneLoop & { readonly loop: Loop }) | null = null;
  otherSqueal: { readonly loop: Loop; readonly pan: Panner } | null = null;
  rainLoop: Loop | null = null;
  snowLoop: Loop | null = null;
}

/**
 * Must run before `setSiren` has any effect, since that returns while `siren` is null.
 */
export function buildSiren(audio: SoundEngine, { ctx, buses }: SoundGraph): void {
  const pan = pannerNode(ctx);
  const gain = parkedGain(audio, pan);
  const clip = fileBuffer(audio, 'siren');
  // Chosen once, here: a siren built without the clip keeps the synthesised wail.
  if (clip) runningLoop(ctx, clip).connect(gain);
  else void playRendered(gain, WAIL.seconds, buildWail);
  pan.connect(buses.fx);
  audio.world.siren = { gain, pan };
  // Both targets start at zero, so nothing sounds until a caller turns the siren on.
  setSiren(audio, false, 0, 0);
}

function buildWail(out: AudioNode): void {
  const ctx = out.context;
  const horn = filterNode(ctx, 'bandpass', WAIL.bandHz, WAIL.q);
  // `connect` returns the node it connects to, so `swing` is the gain, not the oscillator. Its
  // output of ±360 is added to each tone's own frequency.
  const swing = runningOscillator(ctx, 'sine', 1 / WAIL.seconds).connect(gainNode(ctx, WAIL.swingHz));
  for (const { wave, level } of WAIL.tones) {
    const oscillator = runningOscillator(ctx, wave, WAIL.hz);
    swing.connect(oscillator.frequency);
    chain(oscillator, gainNode(ctx, level), horn);
  }
  horn.connect(out);
}

export function setSiren(audio: SoundEngine, on: boolean, level: number, pan: number): void {
  const { siren, sirenHushUntil } = audio.world;
  if (!siren) return;
  const now = siren.gain.context.currentTime;
  // The hush is compared with the clock only when this runs, so its end is heard at the next call.
  // Hushed at full level with `radioDuck` at 1, the target is 0.1 × 0.08 = 0.008.
  const room = audio.radioDuck * (now < sirenHushUntil ? SIREN.hushed : 1);
  glide(audio, siren.gain.gain, on ? SIREN.level * clamp(level, 0, 1) * room : 0, now, SIREN.levelTau);
  // `pan` is tested because a `Panner` may come without that parameter; the sound then plays
  // unpanned.
  if (siren.pan.pan) glide(audio, siren.pan.pan, clamp(pan, -1, 1), now, SIREN.panTau);
}

/** Slots 0 and 1 are the race's helicopters. A null sound silences the slot. */
export function setHeli(audio: SoundEngine, slot: number, sound: HeliSound | null): void {
  const { graph, world } = audio;
  if (!graph) return;
  const now = graph.ctx.currentTime;
  let voice = world.heliV[slot];
  if (!sound || sound.level < HELI.audible) {
    // With -1 stored, the gap test below passes at once when the sound returns, as the context
    // time is never negative.
    world.heliSentAt[slot] = -1;
    if (voice) glide(audio, voice.gain.gain, 0, now, HELI.tau.level);
    return;
  }
  // Limits writes to about 33 a second per slot. With calls every 0.0167 s, one at 0.0167 is
  // dropped and one at 0.0333 goes through. Dropped values are not kept; the next call brings
  // fresh ones.
  if (now - world.heliSentAt[slot] < HELI.leastGap) return;
  world.heliSentAt[slot] = now;
  // `low` matters only at this moment: a voice already made keeps or lacks its turbine whatever
  // later calls say.
  voice ??= rotorVoice(audio, graph, { low: sound.low ?? false, light: slot === HELI.backdropSlot });
  world.heliV[slot] = voice;

  glide(audio, voice.gain.gain, sound.level * audio.radioDuck, now, HELI.tau.level);
  if (voice.pan.pan) glide(audio, voice.pan.pan, clamp(sound.pan, -1, 1), now, HELI.tau.pan);
  glide(audio, voice.lp.frequency, clamp(sound.cutoffHz, HELI.lowestHz, HELI.highestHz), now, HELI.tau.cutoff);
  if (voice.slap) glide(audio, voice.slap.gain, clamp(sound.slap, 0, 1), now, HELI.tau.slap);
  const rate = clamp(sound.rate, HELI.slowest, HELI.fastest);
  // Each pitch is scaled from its resting value, so repeated calls don't add up: at 1.6 the 11.5
  // Hz blades go to 18.4. The light voice has an empty list and skips this.
  for (let i = 0; i < voice.rates.length; i++) {
    glide(audio, voice.rates[i].param, voice.rates[i].baseHz * rate, now, HELI.tau.rate);
  }
}

/** How hard the player's tyres slide, 0 to 1. */
export function setTireSlip(audio: SoundEngine, amount: number): void {
  const { graph, world } = audio;
  if (!graph || (!world.squeal && amount < SLIP.audible)) return;
  // The spread puts the tone's `osc` and `gain` beside `loop`, so `gain` below is the tone's and
  // `loop.gain` the noise's.
  world.squeal ??= {
    loop: noiseLoop(audio, graph, SQUEAL.band, graph.buses.tires),
    ...toneLoop(audio, 'triangle', SQUEAL.tone.startHz, graph.buses.tires),
  };
  const { loop, osc, gain } = world.squeal;
  const now = graph.ctx.currentTime;
  const slip = clamp(amount, 0, 1);
  const tau = slip > SLIP.audible ? SQUEAL.inTau : SQUEAL.outTau;
  glide(audio, loop.gain.gain, SQUEAL.level * slip, now, tau);
  glide(audio, loop.filter.frequency, SLIP.baseHz + SQUEAL.slipHz * slip, now, SLIP.pitchTau);
  // Squared, so the tone stays behind the noise until the slide is hard: at half slip the noise
  // has half its level, the tone a quarter.
  glide(audio, gain.gain, SQUEAL.tone.level * slip * slip, now, tau);
  glide(audio, osc.frequency, SQUEAL.tone.baseHz + SQUEAL.tone.slipHz * slip, now, SLIP.pitchTau);
}

/** One voice for all other cars: the caller passes the loudest. */
export function setOtherTireSlip(audio: SoundEngine, amount: number, pan = 0): void {
  const { graph, world } = audio;
  if (!graph || (!world.otherSqueal && amount < SLIP.audible)) return;
  const { band, level, slipHz, widest, inTau, outTau } = OTHER_SQUEAL;
  if (!world.otherSqueal) {
    const panner = pannerNode(graph.ctx);
    panner.connect(graph.buses.others);
    world.otherSqueal = { loop: noiseLoop(audio, graph, band, panner), pan: panner };
  }
  const { loop, pan: panner } = world.otherSqueal;
  const now = graph.ctx.currentTime;
  const slip = clamp(amount, 0, 1);
  // The time constant follows the amount, not its direction: a slide easing from 0.9 to 0.5 still
  // uses `inTau`.
  glide(audio, loop.gain.gain, level * slip, now, slip > SLIP.audible ? inTau : outTau);
  glide(audio, loop.filter.frequency, SLIP.baseHz + slipHz * slip, now, SLIP.pitchTau);
  if (panner.pan) glide(audio, panner.pan, clamp(pan, -widest, widest), now, inTau);
}

export function previewTires(audio: SoundEngine): void {
  setTireSlip(audio, SLIP.preview);
  // A level holds until the next write, so this second call is what ends the preview.
  setTimeout(() => setTireSlip(audio, 0), SLIP.previewMs);
}

export function setRain(audio: SoundEngine, rain: number): void {
  const { graph, world } = audio;
  if (!graph || (!world.rainLoop && rain < WEATHER_AUDIBLE)) return;
  world.rainLoop ??= noiseLoop(audio, graph, RAIN.band, graph.buses.ambient);
  // `rain` isn't clamped here, so the caller sets the range; 1 gives `RAIN.level`.
  glide(audio, world.rainLoop.gain.gain, RAIN.level * rain, graph.ctx.currentTime, RAIN.tau);
}

export function setSnow(audio: SoundEngine, snow: number, gust: number): void {
  const { graph, world } = audio;
  if (!graph || (!world.snowLoop && snow < WEATHER_AUDIBLE)) return;
  world.snowLoop ??= noiseLoop(audio, graph, SNOW.band, graph.buses.ambient);
  const { level, pitch } = SNOW;
  const now = graph.ctx.currentTime;
  // Rounded to steps of 0.0005. Snow 1 with gust 0.5 gives 0.035 + 0.03 = 0.065.
  const stepped = Math.round(snow * (level.calm + level.gust * gust) * level.steps) / level.steps;
  // Gust 0.5 gives 32.5, rounded to 33 steps of 8 Hz: 520 + 264 = 784 Hz. A full gust reaches
  // 1040.
  const bandHz = pitch.calmHz + pitch.stepHz * Math.round(pitch.steps * gust);
  glide(audio, world.snowLoop.gain.gain, stepped, now, level.tau);
  glide(audio, world.snowLoop.filter.frequency, bandHz, now, pitch.tau);
}
