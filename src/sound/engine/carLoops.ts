/** The sounds that follow the player's car beside its engine: spool, intake, rumble strip, wind, nitro and brakes. */
import { clamp } from '@/base/maths';
import type { EngineSound } from '@/cars/catalogue/engineSounds';
import type { ClipKey } from '../graph/clips';
import { fileLoop, type Loop, type NoiseBand, noiseLoop, type ToneLoop, toneLoop } from '../graph/loops';
import type { SoundGraph } from '../graph/soundGraph';
import { fileBuffer } from '../oneShots';
import { glide } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import type { SoundFrame } from './engineVoice';

/**
 * The loops made once by buildCarLoops. updateCarLoops moves their gains and pitches each frame,
 * so a silent loop sits at gain 0.
 */
export interface CarLoops {
  readonly wind: Loop;
  readonly rumble: Loop;
  readonly hiss: Loop;
  readonly screech: Loop;
  /** The whistle of a turbo, or the whine of a supercharger. */
  readonly spool: ToneLoop;
  /** Made for the first engine that has induction noise. */
  intake: Loop | null;
}

const BANDS = {
  wind: { type: 'lowpass', hz: 500, q: 0.7 },
  rumble: { type: 'lowpass', hz: 150, q: 2 },
  hiss: { type: 'bandpass', hz: 1600, q: 0.9 },
  screech: { type: 'bandpass', hz: 2400, q: 7 },
  intake: { type: 'bandpass', hz: 700, q: 1.4 },
} as const;

/**
 * A spin of 1 gives `level`. Full boost multiplies the spin by 1.6, which is also the cap.
 */
const SPOOL = { startHz: 2200, level: 0.011, perBoost: 0.6, most: 1.6, levelTau: 0.12, pitchTau: 0.1 } as const;
const WHISTLE = { baseHz: 1700, rpmHz: 2800 } as const;
const WHINE = { baseHz: 2300, rpmHz: 5200, level: 0.007 } as const;
const INTAKE = { base: 0.004, top: 0.03, baseHz: 450, rpmHz: 2600, tau: 0.06 } as const;
/**
 * The sine of the distance changes sign every pi / 1.4, about 2.24 metres, and the filter jumps
 * there.
 */
const RUMBLE = {
  fromSpeed: 12,
  level: 0.32,
  /** The filter jumps between two notes, rib after rib. */
  lowHz: 90,
  highHz: 210,
  radiansPerMetre: 1.4,
  levelTau: 0.05,
  jumpTau: 0.01,
} as const;
const WIND = {
  fullSpeed: 80,
  most: 1.3,
  level: 0.32,
  baseHz: 350,
  hzPerSpeed: 22,
  /** In a slipstream the wind is louder and duller. */
  draftGain: 0.8,
  draftDulling: 0.55,
  tau: 0.15,
} as const;
const HISS = { level: 0.07, onTau: 0.08, offTau: 0.2, onHz: 2600, offHz: 900, bandTau: 0.3 } as const;
const SCREECH = {
  fromSpeed: 22,
  brake: { level: 0.045, hz: 2500 },
  scrape: { level: 0.09, hz: 1300 },
  levelTau: 0.06,
  bandTau: 0.05,
} as const;

/**
 * Whether wind and hiss are clips or filtered noise is settled here, once. A clip that arrives
 * later does not replace the noise in loops already built.
 */
export function buildCarLoops(audio: SoundEngine, graph: SoundGraph): CarLoops {
  const { buses } = graph;
  const clipOrNoise = (key: ClipKey, band: NoiseBand, out: AudioNode): Loop => {
    const clip = fileBuffer(audio, key);
    return clip ? fileLoop(audio, graph, clip, out) : noiseLoop(audio, graph, band, out);
  };
  return {
    wind: clipOrNoise('wind', BANDS.wind, buses.ambient),
    rumble: noiseLoop(audio, graph, BANDS.rumble, buses.ambient),
    hiss: clipOrNoise('boost', BANDS.hiss, buses.nitro),
    screech: noiseLoop(audio, graph, BANDS.screech, buses.fx),
    spool: buildSpool(audio, buses.turbo),
    intake: null,
  };
}

export function buildSpool(audio: SoundEngine, out: AudioNode): ToneLoop {
  return toneLoop(audio, 'sine', SPOOL.startHz, out);
}

/** The level of a turbo that has spun up by `spin`; 0 for an engine without one. */
export function spoolLevel(profile: EngineSound, spin: number): number {
  // With a turbo spool of 1 and a spin at the 1.6 cap this gives 0.0176.
  return spin * SPOOL.level * (profile.turbo?.spool ?? 0);
}

/**
 * A whine takes precedence over the turbo's whistle, since both share one oscillator. At half revs
 * the whine is at 2300 + 2600 = 4900 Hz, the whistle at 1700 + 1400 = 3100 Hz times the turbo's
 * pitch.
 */
export function spoolPitch(profile: EngineSound, rpm: number): number {
  if (profile.whine) return WHINE.baseHz + WHINE.rpmHz * rpm;
  return (WHISTLE.baseHz + WHISTLE.rpmHz * rpm) * (profile.turbo?.pitch ?? 1);
}

/**
 * The updates read their time, speed and revs from audio.engine.drive, so that must hold this
 * frame's values before the call.
 */
export function updateCarLoops(audio: SoundEngine, graph: SoundGraph, loops: CarLoops, frame: SoundFrame): void {
  if (frame.active && audio.engine.profile.intake) {
    // Once made, the intake loop stays for later engines. It is still updated for one without
    // induction noise, whose level comes out as 0 and fades it away.
    loops.intake ??= noiseLoop(audio, graph, BANDS.intake, graph.buses.engine);
  }
  updateSpool(audio, loops.spool, frame);
  if (loops.intake) updateIntake(audio, loops.intake, frame);
  updateRumble(audio, loops.rumble, frame);
  updateWind(audio, loops.wind);
  updateHiss(audio, loops.hiss, frame);
  updateScreech(audio, loops.screech, frame);
}

function updateSpool(audio: SoundEngine, spool: ToneLoop, frame: SoundFrame): void {
  const { profile } = audio.engine;
  const { now, rpm, boost } = audio.engine.drive;
  // A frame without a spool value counts as not spun up. A spool of 0.9 at half boost gives 0.9 *
  // 1.3 = 1.17.
  const spin = clamp((frame.spool ?? 0) * (1 + SPOOL.perBoost * boost), 0, SPOOL.most);
  // The whine is added apart from the spin, because it follows the revs directly and is silent at
  // idle.
  const level = spoolLevel(profile, spin) + WHINE.level * rpm * (profile.whine ?? 0);
  glide(audio, spool.gain.gain, frame.active && !frame.mute ? level : 0, now, SPOOL.levelTau);
  glide(audio, spool.osc.frequency, spoolPitch(profile, rpm) * audio.timeWarp, now, SPOOL.pitchTau);
}

function updateIntake(audio: SoundEngine, intake: Loop, frame: SoundFrame): void {
  const { profile } = audio.engine;
  const { now, rpm, pedal } = audio.engine.drive;
  // Squared revs keep the intake quiet until high up: at full pedal the bracket is 0.0115 at half
  // revs and 0.034 at the redline. With the pedal lifted only the base of 0.004 remains.
  const level = (profile.intake ?? 0) * (INTAKE.base + INTAKE.top * rpm * rpm * pedal) * profile.volume;
  glide(audio, intake.gain.gain, frame.active && !frame.mute ? level : 0, now, INTAKE.tau);
  glide(audio, intake.filter.frequency, INTAKE.baseHz + INTAKE.rpmHz * rpm, now, INTAKE.tau);
}

function updateRumble(audio: SoundEngine, rumble: Loop, frame: SoundFrame): void {
  const { now, speed, metres } = audio.engine.drive;
  const on = frame.rumble && speed > RUMBLE.fromSpeed;
  // The note depends on distance, not time, so the ribs come faster with speed.
  const ribHz = Math.sin(metres * RUMBLE.radiansPerMetre) > 0 ? RUMBLE.highHz : RUMBLE.lowHz;
  glide(audio, rumble.gain.gain, on ? RUMBLE.level : 0, now, RUMBLE.levelTau);
  // Off the strip the filter returns to its resting 150 Hz while the gain fades.
  glide(audio, rumble.filter.frequency, on ? ribHz : BANDS.rumble.hz, now, RUMBLE.jumpTau);
}

function updateWind(audio: SoundEngine, wind: Loop): void {
  const { draft } = audio.engine;
  const { now, speed } = audio.engine.drive;
  // The cap of 1.3 is reached at a speed of 104. Squared below, it limits the wind to 1.69 times
  // its level at 80.
  const force = clamp(speed / WIND.fullSpeed, 0, WIND.most);
  glide(audio, wind.gain.gain, force * force * WIND.level * (1 + WIND.draftGain * draft), now, WIND.tau);
  // Only the noise has its cut-off moved; a clip keeps its recorded tone.
  if (wind.file) return;
  // At a speed of 80 the cut-off is 350 + 1760 = 2110 Hz, and a full draft brings it down to about
  // 950 Hz.
  const cutoffHz = (WIND.baseHz + WIND.hzPerSpeed * speed) * (1 - WIND.draftDulling * draft);
  glide(audio, wind.filter.frequency, cutoffHz, now, WIND.tau);
}

function updateHiss(audio: SoundEngine, hiss: Loop, { boosting }: SoundFrame): void {
  const { now } = audio.engine.drive;
  // The hiss comes in faster than it dies away, so a nitro burst starts sharply and trails off.
  glide(audio, hiss.gain.gain, boosting ? HISS.level : 0, now, boosting ? HISS.onTau : HISS.offTau);
  if (!hiss.file) glide(audio, hiss.filter.frequency, boosting ? HISS.onHz : HISS.offHz, now, HISS.bandTau);
}

function updateScreech(audio: SoundEngine, screech: Loop, { braking, scraping }: SoundFrame): void {
  const { now, speed } = audio.engine.drive;
  // Scraping sounds at any speed, braking only above 22. When both happen, the scrape's louder and
  // lower setting wins.
  const on = scraping || (braking && speed > SCREECH.fromSpeed);
  const { level, hz } = scraping ? SCREECH.scrape : SCREECH.brake;
  glide(audio, screech.gain.gain, on ? level : 0, now, SCREECH.levelTau);
  // The band moves even while silent. After a scrape it glides back to the brake's 2500 Hz as the
  // gain fades.
  glide(audio, screech.filter.frequency, hz, now, SCREECH.bandTau);
}
