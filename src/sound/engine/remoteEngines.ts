/**
 * The engines of other cars. Four voices serve however many there are: the nearest cars get them, and a car keeps its
 * voice for as long as it stays among those.
 */
import { textHash31 } from '@/base/hashes';
import { clamp, lerp } from '@/base/maths';
import type { EngineSound } from '@/cars/catalogue/engineSounds';
import { autoGear, type GearState } from '@/player/gears/gearTables';
import { parkedGain, type ToneLoop } from '../graph/loops';
import { chain, filterNode, gainNode, type Panner, pannerNode } from '../graph/nodes';
import type { SoundGraph } from '../graph/soundGraph';
import { forgetWritten, glide, lastWritten, nudge } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import {
  type Approach,
  distanceLevel,
  followDoppler,
  freeVoices,
  NearestCars,
  panOf,
  voiceWithKey,
} from '../world/hearing';
import { CyclePair, fitCycle, turnPair } from './CyclePair';
import { buildSpool, spoolLevel, spoolPitch } from './carLoops';
import { saturationCurve } from './engineNote';
import { cycleRate } from './engineSpectrum';
import { dropV8Voice, loadV8Worklet, type V8Voice, v8GainOf, v8Ready, v8RpmOf, v8Voice } from './v8Voice';

/**
 * What the caller tells about one car each step. `voiceWithKey` finds the car's voice by `key`
 * alone, so two cars in a list must not share one.
 */
export interface RemoteEngine {
  /** Tells one car from the others; it keeps its key from frame to frame. */
  key: string;
  profile: EngineSound;
  gears?: number;
  /** In metres from the player: across the road, and along it with ahead negative. */
  x: number;
  z: number;
  speed: number;
  boosting: boolean;
  /** 1 on the gas, 0 off it; 1 when unknown. */
  load?: number;
  /** Factor on its level. */
  gain?: number;
  /** The car has the V8 kit. */
  kit?: boolean;
  /** How far its turbo has spun up. */
  spool?: number;
}

/**
 * One of the fixed voices, lent to a car by its key. The pair runs through `mix`, a shaper,
 * `filter` and `gain` to `pan`; the kit joins at `filter`, and the turbo's whistle goes straight
 * to `pan`.
 */
interface RemoteVoice extends Approach {
  /** Null while the voice is free. */
  key: string | null;
  /**
   * The engine that `pair` was last fitted to. `takeVoice` leaves it alone, so the next car refits
   * only if its engine differs.
   */
  profile: EngineSound | null;
  /** The context time from which its level may rise: the car before has faded by then. */
  opensAt: number;
  readonly pair: CyclePair;
  /** Closed while the V8 kit sounds. */
  readonly mix: GainNode;
  readonly filter: BiquadFilterNode;
  readonly gain: GainNode;
  readonly pan: Panner;
  readonly spool: ToneLoop | null;
  kitV8: V8Voice | null;
}

/**
 * `hearingM` is exclusive. `withSpool` limits both the voices that have a whistle and the ranks
 * that may use it.
 */
const VOICES = { count: 4, withSpool: 3, hearingM: 190, detuneCents: 11, curvePoints: 512, hardness: 4 } as const;
/**
 * Thirty milliseconds are five times `tau`, after which less than one per cent of the old level is
 * left.
 */
const HAND_OVER = { tau: 0.006, seconds: 0.03 } as const;
const PITCH_TAU = 0.05;
const TONE = { leastHz: 180, idleHz: 300, rpmHz: 2800, boostHz: 500, halfAtM: 55, coasting: 0.7, tau: 0.06 } as const;
const LEVEL = { base: 0.05, perRpm: 0.06, boost: 0.02, gain: 1.35, coasting: 0.65, tau: 0.08, outTau: 0.15 } as const;
const PAN = { tau: 0.06, step: 0.001 } as const;
const SPOOL = { most: 1.2, gain: 0.9, audible: 0.00005, tau: 0.1, outTau: 0.05, pitchTau: 0.08, stepHz: 1 } as const;
const KIT = {
  cruiseLoad: 0.7,
  gain: 0.8,
  inTau: 0.05,
  outTau: 0.03,
  tau: 0.06,
  rpmStep: 2,
  loadStep: 0.01,
} as const;

export class RemoteEngineState {
  /**
   * Empty until `buildVoices` has run, and `setOthers` does nothing until then.
   */
  voices: readonly RemoteVoice[] = [];
  readonly near = new NearestCars<RemoteEngine>(VOICES.count);
  /** The gear and revs of the car being played. */
  readonly revs: GearState = { gear: 0, rpm: 0 };
}

/**
 * Builds all voices at once and leaves them free, with their gains parked. Later steps only hand
 * them round and never add to their number.
 */
export function buildVoices(audio: SoundEngine, { ctx, buses }: SoundGraph): void {
  audio.others.voices = Array.from({ length: VOICES.count }, (_, index) => {
    const pan = pannerNode(ctx);
    const gain = parkedGain(audio, pan);
    const mix = gainNode(ctx, 1);
    const shaper = ctx.createWaveShaper();
    shaper.curve = saturationCurve(VOICES.curvePoints, VOICES.hardness);
    const filter = filterNode(ctx, 'lowpass', TONE.idleHz);
    chain(mix, shaper, filter, gain);
    pan.connect(buses.others);
    const pair = new CyclePair(mix, VOICES.detuneCents);
    const spool = index < VOICES.withSpool ? buildSpool(audio, pan) : null;
    const free = { key: null, profile: null, kitV8: null, opensAt: 0, lastDist: 0, doppler: 1 };
    return { ...free, pair, mix, filter, gain, pan, spool };
  });
}

/** Called every step with the cars around; only the first `count` of the list are read. */
export function setOthers(audio: SoundEngine, list: readonly RemoteEngine[], dt: number, count = list.length): void {
  const { voices, near } = audio.others;
  if (!audio.graph || voices.length === 0) return;
  const now = audio.graph.ctx.currentTime;

  // The same record serves every step, so last step's cars must be dropped first.
  near.count = 0;
  for (let i = 0; i < count; i++) {
    const car = list[i];
    const distanceM = Math.sqrt(car.x * car.x + car.z * car.z);
    if (distanceM < VOICES.hearingM) near.offer(car, distanceM);
  }
  // Must come before voices are handed out: a newcomer can only take a voice that its former car
  // has given up.
  freeVoices(voices, near);

  for (let rank = 0; rank < near.count; rank++) {
    const car = near.cars[rank];
    // A car that already has a voice keeps it whatever its rank, which avoids a cut each time two
    // cars swap places.
    const voice = voiceWithKey(voices, car.key) ?? takeVoice(audio, car.key, near.distances[rank], now);
    if (!voice) continue;
    followDoppler(voice, near.distances[rank], dt);
    playEngine(audio, voice, car, rank, now);
  }
  // Comes last, so that a voice freed above and taken again in the same step is not faded.
  for (let i = 0; i < voices.length; i++) {
    if (voices[i].key === null) fadeOut(audio, voices[i], now);
  }
}

/** Gives the car the quietest free voice. */
function takeVoice(audio: SoundEngine, key: string, distanceM: number, now: number): RemoteVoice | null {
  let voice: RemoteVoice | null = null;
  for (const other of audio.others.voices) {
    if (other.key !== null) continue;
    // A strict comparison, so among equally quiet voices the first one wins.
    if (!voice || lastWritten(audio, other.gain.gain) < lastWritten(audio, voice.gain.gain)) voice = other;
  }
  if (!voice) return null;
  voice.key = key;
  // Starting from the present distance, the first Doppler step sees no jump from wherever the
  // former car was.
  voice.lastDist = distanceM;
  voice.doppler = 1;
  const level = voice.gain.gain;
  const sounding = lastWritten(audio, level) > 0;
  // Drops the former car's pending changes. If it was still sounding, its level falls quickly to 0
  // and the new car waits 0.03 s for `opensAt`; a silent voice can open at once.
  level.cancelScheduledValues(now);
  if (sounding) level.setTargetAtTime(0, now, HAND_OVER.tau);
  else level.setValueAtTime(0, now);
  voice.opensAt = sounding ? now + HAND_OVER.seconds : now;
  // The level was just scheduled directly on the parameter, so the value remembered for it no
  // longer holds.
  forgetWritten(audio, level);
  return voice;
}

/**
 * Brings one voice up to date with its car. It relies on `followDoppler` having run in this step,
 * as pitch, tone and level all read the voice's distance or Doppler factor.
 */
function playEngine(audio: SoundEngine, voice: RemoteVoice, car: RemoteEngine, rank: number, now: number): void {
  const { profile, boosting, load = 1, gain = 1 } = car;
  if (voice.profile !== profile) {
    voice.profile = profile;
    fitCycle(audio, voice.pair, profile);
  }
  // The answer sits in one record shared by all cars, so the revs are read out before the next car
  // overwrites them.
  const { rpm } = autoGear(car.speed, car.gears, undefined, audio.others.revs);
  const warp = voice.doppler * audio.timeWarp;
  const cycleHz = cycleRate(profile, rpm) * warp;
  turnPair(audio, voice.pair, cycleHz, now, PITCH_TAU, nudge);
  if (car.kit) voiceKit(audio, voice, car, rpm, now);
  else dropKit(voice, now);

  // Half revs and a `bright` of 0.5 give 300 + 2800 * 0.5 * 1 = 1700 Hz. Off the gas that becomes
  // 1190 Hz, and at 55 m half as much again is lost: 595 Hz.
  const openHz = TONE.idleHz + TONE.rpmHz * rpm * (0.5 + profile.bright) + (boosting ? TONE.boostHz : 0);
  const cutoffHz = (openHz * lerp(TONE.coasting, 1, load)) / (1 + voice.lastDist / TONE.halfAtM);
  nudge(audio, voice.filter.frequency, Math.max(TONE.leastHz, cutoffHz), now, TONE.tau);

  const nearness = distanceLevel(voice.lastDist) * gain;
  const byRevs = LEVEL.base + LEVEL.perRpm * rpm + (boosting ? LEVEL.boost : 0);
  // At full revs under nitro `byRevs` is 0.05 + 0.06 + 0.02 = 0.13. With volume and nearness at 1
  // that makes 0.1755, or about 0.114 off the gas.
  const level = byRevs * profile.volume * nearness * LEVEL.gain * lerp(LEVEL.coasting, 1, load);
  // Not before `opensAt`, or the new car's level would cut into the fade of the one before.
  glide(audio, voice.gain.gain, level, Math.max(now, voice.opensAt), LEVEL.tau);
  if (voice.pan.pan) nudge(audio, voice.pan.pan, panOf(car.x, car.z), now, PAN.tau, PAN.step);

  if (!voice.spool) return;
  // Goes by rank and not by voice, so the fourth nearest car is denied its whistle even on a voice
  // that has one.
  const spin = rank < VOICES.withSpool ? clamp(car.spool ?? 0, 0, SPOOL.most) : 0;
  const whistle = spoolLevel(profile, spin) * nearness * SPOOL.gain;
  const audible = whistle >= SPOOL.audible;
  glide(audio, voice.spool.gain.gain, audible ? whistle : 0, now, SPOOL.tau);
  // The pitch of a whistle nobody hears is left as it was, which saves the writes.
  if (!audible) return;
  nudge(audio, voice.spool.osc.frequency, spoolPitch(profile, rpm) * warp, now, SPOOL.pitchTau, SPOOL.stepHz);
}

/**
 * Until the worklet is ready the car keeps sounding through its pair, and each step asks again.
 * Once the kit is made, `mix` closes and the kit feeds `filter`, so tone, level and pan work on it
 * as before.
 */
function voiceKit(audio: SoundEngine, voice: RemoteVoice, car: RemoteEngine, rpm: number, now: number): void {
  if (!voice.kitV8) {
    if (v8Ready(voice.mix.context)) voice.kitV8 = v8Voice(voice.filter, seedOf(car.key));
    else void loadV8Worklet(voice.mix.context);
    if (!voice.kitV8) return;
    voice.mix.gain.setTargetAtTime(0, now, KIT.inTau);
  }
  nudge(audio, voice.kitV8.rpm, v8RpmOf(rpm) * voice.doppler * audio.timeWarp, now, PITCH_TAU, KIT.rpmStep);
  nudge(audio, voice.kitV8.load, car.boosting ? 1 : KIT.cruiseLoad, now, KIT.tau, KIT.loadStep);
  nudge(audio, voice.kitV8.gain.gain, v8GainOf(rpm) * KIT.gain, now, KIT.tau);
}

/** Two kits side by side must not misfire in step. */
function seedOf(key: string): number {
  // The hash may come out as 0, which is turned into 1 so that the seed is never 0.
  return textHash31(key) || 1;
}

/**
 * Called every step for cars without the kit, and does nothing unless one is sounding. Opening
 * `mix` brings the pair back.
 */
function dropKit(voice: RemoteVoice, now: number): void {
  if (!voice.kitV8) return;
  dropV8Voice(voice.kitV8);
  voice.kitV8 = null;
  voice.mix.gain.setTargetAtTime(1, now, KIT.outTau);
}

/**
 * Runs each step for every free voice. A voice freed during its hand-over waits for `opensAt`, so
 * the quick fade already under way can finish.
 */
function fadeOut(audio: SoundEngine, voice: RemoteVoice, now: number): void {
  glide(audio, voice.gain.gain, 0, Math.max(now, voice.opensAt), LEVEL.outTau);
  if (voice.spool) glide(audio, voice.spool.gain.gain, 0, now, SPOOL.outTau);
  dropKit(voice, now);
}
