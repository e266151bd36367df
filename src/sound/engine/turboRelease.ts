/** What a turbo does when the throttle shuts: a recorded flutter, a synthesised one, or the hiss of a blow-off valve. */
import { clamp, lerp } from '@/base/maths';
import { between } from '@/base/seededGenerators';
import type { TurboSound } from '@/cars/catalogue/engineSounds';
import type { Settings } from '@/shell/settings/settings';
import { liveGraph } from '../contextLife';
import {
  bufferSource,
  chain,
  disconnectAtEnd,
  filterNode,
  gainNode,
  holdParam,
  oscillatorNode,
  pannerNode,
  rampBetween,
  SILENCE,
} from '../graph/nodes';
import { type SoundGraph, within } from '../graph/soundGraph';
import { keepVoice, playFile, sweep, tone } from '../oneShots';
import { forgetWritten } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { type OtherCar, takeRemoteSlot } from './exhaustSounds';

/** `real` is the recorded flutter, `ks` the synthesised one, `cone` the valve. */
export type TurboStyle = Settings['turbo'];

/** The owner of the player's own voices. */
export const PLAYER_KEY = 'me';

interface Release {
  readonly turbo: TurboSound;
  /** 0 to 1. */
  readonly strength: number;
  /** The turbo's volume, and the car's nearness. */
  readonly volume: number;
  readonly pan: number;
}

/**
 * Counts the recorded clips of other cars only, and leaves out the car that asks, since its new
 * clip replaces its old one.
 */
const MOST_REMOTE_CLIPS = 3;
const SPOOL_CUT_TAU = 0.015;
/**
 * A quarter of the turbo's pitch reaches the playback rate: pitch 1.2 gives 1.05. The spread is
 * applied after the clamp, so the final rate may pass `slowest` or `fastest` by 2%.
 */
const CLIP = { base: 0.1, perStrength: 0.12, pitchShare: 0.25, slowest: 0.93, fastest: 1.08, spread: 0.02 } as const;
/**
 * For a hold of 0.5 s the fade lasts 0.3 s, begins at 0.2 s with a time constant of 0.075 s, and
 * the source stops at 0.605 s, when next to nothing is left to click.
 */
const CLIP_FADE = { shortest: 0.18, shareOfHold: 0.6, earliest: 0.02, overrun: 0.35 } as const;
/**
 * The source must outlast the fade, or it would be cut while still audible.
 */
const STOP = { fadeSeconds: 0.06, seconds: 0.08 } as const;
const SYNTH = { base: 0.2, perStrength: 0.26 } as const;
const FLUTTER = {
  lead: 0.01,
  tail: 0.1,
  leastChirps: 10,
  chirpsPerStrength: 8,
  /** Each chirp comes this much slower than the one before. */
  slowing: 0.955,
  longestChirp: 0.036,
  /** Of the time until the next. */
  chirpShare: 0.55,
} as const;
/** A chirp is a whistling band of noise, a breath around it, and a trace of pure tone. */
const CHIRP = {
  whistle: { q: 9, gain: 1.5, attack: 0.003, length: 1 },
  breath: { q: 1.1, gain: 0.55, attack: 0.004, length: 1.1 },
  ring: { gain: 0.09, attack: 0.003, length: 0.8 },
} as const;

/** `hold` cuts a recorded release to that many seconds; 0 plays it whole. */
export function playTurboStyle(
  audio: SoundEngine,
  style: TurboStyle,
  strength: number,
  hold = 0,
  other?: OtherCar,
): void {
  const graph = liveGraph(audio);
  const { turbo } = other?.profile ?? audio.engineProfile;
  if (!graph || !turbo || style === 'off') return;
  // The clip limit holds for every style, not just the recorded one. The slot is asked for last,
  // so a car refused by the limit never asks for it.
  if (other && (remoteClipsBeside(audio, other.key) >= MOST_REMOTE_CLIPS || !takeRemoteSlot(audio))) return;
  // Only the player's release touches the spool loop, which belongs to the player's engine.
  if (!other) cutSpool(audio, graph.ctx.currentTime);

  const release = { turbo, strength, volume: turbo.volume * (other?.level ?? 1), pan: other?.pan ?? 0 };
  within(audio, other ? 'others' : 'turbo', () => {
    // With the clip absent this falls through to the synthesised flutter, because the style is not
    // `cone` either.
    if (style === 'real' && playRecorded(audio, release, other?.key ?? PLAYER_KEY, hold)) return;
    if (style === 'cone') playBlowOff(audio, release);
    else playFlutter(audio, graph, release);
  });
}

/** Cuts an owner's recorded release short: the driver is back on the gas. */
export function stopTurbo(audio: SoundEngine, owner = PLAYER_KEY): void {
  const voice = audio.exhaust.turboVoices.get(owner);
  if (!voice) return;
  // Removed at once, not when the fade ends, so a second call finds nothing and the voice no
  // longer counts towards the limit.
  audio.exhaust.turboVoices.delete(owner);
  const now = voice.gain.context.currentTime;
  // Drops any fade still planned by `hold` and anchors the present value, from which the linear
  // ramp then starts.
  holdParam(voice.gain.gain, now);
  voice.gain.gain.linearRampToValueAtTime(0, now + STOP.fadeSeconds);
  // Replaces a later stop that `hold` may have planned.
  voice.source.stop(now + STOP.seconds);
}

function remoteClipsBeside(audio: SoundEngine, owner: string): number {
  return [...audio.exhaust.turboVoices.keys()].filter((key) => key !== PLAYER_KEY && key !== owner).length;
}

function cutSpool(audio: SoundEngine, now: number): void {
  const level = audio.engine.loops?.spool.gain.gain;
  if (!level) return;
  // An exponential fall: about 5% is left after 45 ms.
  level.setTargetAtTime(0, now, SPOOL_CUT_TAU);
  forgetWritten(audio, level);
}

/** False when the clip is not there. */
function playRecorded(audio: SoundEngine, release: Release, owner: string, hold: number): boolean {
  const { turbo, strength, volume, pan } = release;
  const rate = clamp(lerp(1, turbo.pitch, CLIP.pitchShare), CLIP.slowest, CLIP.fastest);
  const variation = 1 + between(audio.random, -CLIP.spread, CLIP.spread);
  const level = (CLIP.base + CLIP.perStrength * strength) * volume;
  const voice = playFile(audio, 'turboFlutter', level, pan, rate * variation);
  if (!voice) return false;
  // Must come after `playFile` has succeeded, so that a failure leaves the old clip playing, and
  // before `keepVoice`, or it would stop the new voice under the same owner.
  stopTurbo(audio, owner);
  if (hold > 0) {
    const now = voice.gain.context.currentTime;
    const fade = Math.max(CLIP_FADE.shortest, CLIP_FADE.shareOfHold * hold);
    voice.gain.gain.setTargetAtTime(0, now + Math.max(CLIP_FADE.earliest, hold - fade), fade / 4);
    voice.source.stop(now + hold + CLIP_FADE.overrun * fade);
  }
  keepVoice(audio.exhaust.turboVoices, owner, voice);
  return true;
}

function synthLevel({ strength, volume }: Release): number {
  return (SYNTH.base + SYNTH.perStrength * strength) * volume;
}

function playBlowOff(audio: SoundEngine, release: Release): void {
  const { strength, pan } = release;
  const { pitch } = release.turbo;
  const level = synthLevel(release);
  // A stronger release or a lower turbo hisses longer: strength 0.5 at pitch 0.9 gives 0.42 + 0.1
  // + 0.03 = 0.55 s.
  const dur = 0.42 + 0.2 * strength + 0.3 * (1 - pitch);
  sweep(audio, { filter: 'highpass', hz: 4200 * pitch, toHz: 1600 * pitch, dur, peak: 0.8 * level, q: 0.7, pan });
  sweep(audio, { filter: 'bandpass', hz: 5200 * pitch, toHz: 2400 * pitch, dur: 0.3, peak: 0.5 * level, q: 2, pan });
}

/** A run of chirps that sink, soften and slow down as the pressure goes. */
function playFlutter(audio: SoundEngine, { ctx, noise, buses }: SoundGraph, release: Release): void {
  const { random } = audio;
  const { turbo, strength } = release;
  const level = synthLevel(release);
  const air = bufferSource(ctx, noise);
  air.loop = true;
  // The zero frequencies here and in the filters are placeholders; the first chirp sets them at
  // `start`, before which nothing sounds.
  const ring = oscillatorNode(ctx, 'triangle', 0);
  const whistle = filterNode(ctx, 'bandpass', 0, CHIRP.whistle.q);
  const breath = filterNode(ctx, 'bandpass', 0, CHIRP.breath.q);
  const gains = { whistle: gainNode(ctx, 0), breath: gainNode(ctx, 0), ring: gainNode(ctx, 0) };
  const panner = pannerNode(ctx, release.pan);
  // `audio.cur` is the bus chosen by `within`, so it has to be read before this call returns. The
  // other two layers join at the panner, which is already connected.
  chain(air, whistle, gains.whistle, panner, buses[audio.cur]);
  chain(air, breath, gains.breath, panner);
  chain(ring, gains.ring, panner);
  disconnectAtEnd(air, ring, whistle, breath, panner, ...Object.values(gains));

  const start = ctx.currentTime + FLUTTER.lead;
  // From 10 chirps at strength 0, through 14 at one half, to 18 at full strength.
  const chirps = Math.round(FLUTTER.leastChirps + FLUTTER.chirpsPerStrength * strength);
  let rate = turbo.rate * lerp(0.9, 1.1, strength);
  let time = start;
  for (let chirp = 0; chirp < chirps; chirp++) {
    // Falls from 1 to `1 / chirps`, so the last chirp is still above zero. Squared below, it makes
    // loudness sink faster than pitch: at 0.5 the peak is about 0.44 of the level, before the
    // random spread.
    const pressure = 1 - chirp / chirps;
    const peak = level * lerp(0.25, 1, pressure * pressure) * between(random, 0.8, 1.2);
    const hz = lerp(2300, 4000, pressure) * turbo.pitch * between(random, 0.96, 1.04);
    rampBetween(whistle.frequency, 1.12 * hz, 0.82 * hz, time, 0.03);
    rampBetween(ring.frequency, 1.05 * hz, 0.8 * hz, time, 0.028);
    breath.frequency.setValueAtTime(lerp(900, 1600, pressure) * turbo.pitch, time);
    // At 20 chirps a second this is 27.5 ms; the cap takes over below about 15. Even the breath,
    // the longest layer, ends within 0.605 of the mean gap, while the next chirp comes after at
    // least 0.94 of it, so envelopes never overlap.
    const seconds = Math.min(FLUTTER.longestChirp, FLUTTER.chirpShare / rate);
    for (const layer of ['whistle', 'breath', 'ring'] as const) {
      const { gain } = gains[layer];
      // The exponential fall can't reach zero, so each chirp starts from and returns to this
      // floor.
      gain.setValueAtTime(SILENCE, time);
      gain.linearRampToValueAtTime(CHIRP[layer].gain * peak, time + CHIRP[layer].attack);
      gain.exponentialRampToValueAtTime(SILENCE, time + CHIRP[layer].length * seconds);
    }
    time += between(random, 0.94, 1.06) / rate;
    rate *= FLUTTER.slowing;
  }
  // A random offset into the shared noise keeps releases from sounding alike.
  air.start(start, random());
  ring.start(start);
  air.stop(time + FLUTTER.tail);
  ring.stop(time + FLUTTER.tail);

  // The shaft runs down under it all.
  const dur = Math.min(1.1, time - start + 0.25);
  // This tone outlasts the chirps by a quarter of a second, unless the 1.1 s cap cuts it shorter.
  tone(audio, { wave: 'sine', hz: 3800 * turbo.pitch, toHz: 1300 * turbo.pitch, dur, peak: 0.07 * level });
}
