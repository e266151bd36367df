/**
 * Makes the garage's sound parts heard: an ECU's pops, a turbo's whistle and release, an air filter's roar. It keeps
 * the samples that they play, rendered once for each part, and runs the player's own parts.
 */
import { clamp, lerp } from '@/base/maths';
import { between, pickOne, seededRandom } from '@/base/seededGenerators';
import { KIT_SLOT, soundKitSlot } from '@/cars/look/soundKits';
import { liveGraph } from '../contextLife';
import { cycleRate, cylindersOf } from '../engine/engineSpectrum';
import { type OtherCar, takeRemoteSlot } from '../engine/exhaustSounds';
import { PLAYER_KEY } from '../engine/turboRelease';
import { gainNode, monoBuffer, runningOscillator } from '../graph/nodes';
import type { SoundGraph } from '../graph/soundGraph';
import { fileBuffer, keepVoice, playSample, type SampleVoice } from '../oneShots';
import { isRunning } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { ECU_TAKES, type EcuCode } from '../synth/partSamples';
import { synthJob } from '../synth/synthJobs';
import { type PartsDrive, PartVoice, rset, silenceVoice, writeIntake, writeTurbo } from './PartVoice';
import { RemotePartVoices } from './RemotePartVoices';
import {
  ECU_GAIN,
  ECU_HOLD_CODES,
  intakeTypeOf,
  isEcuCode,
  TURBO_TYPES,
  turboGainOf,
  turboTypeOf,
} from './soundPartTables';

export interface PartsFrame extends PartsDrive {
  active: boolean;
  mute: boolean;
}

type OtherKit = Omit<OtherCar, 'profile'>;

interface TakePlay {
  readonly level: number;
  readonly rate: number;
  readonly pan: number;
  /** A voice with a key can be stopped, and stops the one before it. */
  readonly key: string | null;
  /** Cuts the take to this many seconds; 0 plays it whole. */
  readonly hold: number;
}

const SEEDS = { variation: 58818, ecu: 57600, ecuStep: 31, release: 31488, releaseStep: 17, chatter: 31838 } as const;
const CUT = { shortestFade: 0.12, fadeShare: 0.4, overrun: 0.05 } as const;
const STOP = { tau: 0.03, seconds: 0.15 } as const;
const ECU = {
  level: 0.6,
  otherVolume: 1.3,
  rateSpread: 0.05,
  panSpread: 0.125,
  /** A deeper exhaust plays the take slower. */
  pitch: { base: 0.8, perThumpHz: 1 / 500, lowest: 0.9, highest: 1.06 },
} as const;
const RELEASE = {
  fromPress: 0.3,
  longAbove: 0.7,
  cooldown: 0.9,
  base: 0.1,
  perPress: 0.12,
  flutterVolume: 1.2,
  flutterSpread: 0.02,
  valveVolume: 1.8,
  valveSpread: 0.03,
} as const;
const WRITE_EVERY = 1 / 30;
const PULSE_TAU = 0.06;

export class SoundPartsAudio {
  /** Rendered takes: by ECU letter, by turbo letter, and the one chatter loop. */
  readonly ecu = new Map<EcuCode, AudioBuffer[]>();
  readonly rel = new Map<string, { long?: AudioBuffer; short?: AudioBuffer }>();
  chatterBuf: AudioBuffer | null = null;
  chatterAsked = false;
  /** The sound-kit codes whose takes have been ordered. */
  readonly primed = new Set<string>();
  /** The keyed one-shots that are sounding. */
  readonly voices = new Map<string, SampleVoice>();
  readonly random = seededRandom(SEEDS.variation);

  own: PartVoice | null = null;
  /** Pulses the player's intake at the engine's firing rate. */
  pulse: { readonly osc: OscillatorNode; readonly depth: GainNode } | null = null;
  prevLoad = false;
  prevActive = false;
  /** In seconds. */
  sinceWrite = 0;
  releaseCooldown = 0;
  readonly remote = new RemotePartVoices();

  /** A preview drives the player's voice, and the game must leave it alone. */
  previewing = false;
  /** Counts the previews; the steps of an older one do nothing. */
  previewGeneration = 0;

  constructor(readonly audio: SoundEngine) {}
}

/** Orders whatever a kit will need, so that its first pop is not missed. */
export function prime(parts: SoundPartsAudio, sx: string | undefined): void {
  if (!sx || !parts.audio.context || parts.primed.has(sx)) return;
  parts.primed.add(sx);
  needEcu(parts, soundKitSlot(sx, KIT_SLOT.ecu));
  needRel(parts, soundKitSlot(sx, KIT_SLOT.turbo));
  if (turboTypeOf(sx)?.chatter) needChatter(parts);
}

/** The takes that have arrived. The first call orders them. */
export function needEcu(parts: SoundPartsAudio, code: string): readonly AudioBuffer[] {
  const ctx = parts.audio.context;
  if (!ctx || !isEcuCode(code)) return [];
  const ordered = parts.ecu.get(code);
  if (ordered) return ordered;
  const takes: AudioBuffer[] = [];
  parts.ecu.set(code, takes);
  for (let index = 0; index < ECU_TAKES[code]; index++) {
    const seed = SEEDS.ecu + SEEDS.ecuStep * code.charCodeAt(0) + index;
    synthJob({ k: 'ecu', sr: ctx.sampleRate, code, seed }, (samples) => takes.push(monoBuffer(ctx, samples)));
  }
  return takes;
}

function needRel(parts: SoundPartsAudio, code: string): void {
  const ctx = parts.audio.context;
  const def = TURBO_TYPES[code]?.rel;
  if (!ctx || def?.kind !== 'bov' || parts.rel.has(code)) return;
  const takes: { long?: AudioBuffer; short?: AudioBuffer } = {};
  parts.rel.set(code, takes);
  for (const [index, length] of (['long', 'short'] as const).entries()) {
    const seed = SEEDS.release + SEEDS.releaseStep * code.charCodeAt(0) + index;
    synthJob({ k: 'rel', sr: ctx.sampleRate, def, seed, long: length === 'long' }, (samples) => {
      takes[length] = monoBuffer(ctx, samples);
    });
  }
}

function needChatter(parts: SoundPartsAudio): void {
  const ctx = parts.audio.context;
  if (!ctx || parts.chatterAsked) return;
  parts.chatterAsked = true;
  synthJob({ k: 'chat', sr: ctx.sampleRate, seed: SEEDS.chatter }, (samples) => {
    parts.chatterBuf = monoBuffer(ctx, samples);
  });
}

function take(parts: SoundPartsAudio, buffer: AudioBuffer, out: AudioNode, play: TakePlay): void {
  const { level, rate, key, hold } = play;
  const now = out.context.currentTime;
  if (key) stopVoice(parts, key);
  const voice = playSample(buffer, out, { level, pan: clamp(play.pan, -1, 1), rate: rate * parts.audio.timeWarp });
  if (hold > 0 && hold < buffer.duration / rate) {
    const fade = Math.max(CUT.shortestFade, CUT.fadeShare * hold);
    voice.gain.gain.setTargetAtTime(0, now + Math.max(0, hold - fade), fade / 4);
    voice.source.stop(now + hold + CUT.overrun);
  }
  if (key) keepVoice(parts.voices, key, voice);
}

/** One lift sets off both an ECU's rattle and a turbo's release, and neither may silence the other. */
const rattleKey = (carKey: string) => `${carKey}:ecu`;

export function stopPart(parts: SoundPartsAudio, carKey = PLAYER_KEY): void {
  stopVoice(parts, carKey);
  stopVoice(parts, rattleKey(carKey));
}

function stopVoice(parts: SoundPartsAudio, key: string): void {
  const voice = parts.voices.get(key);
  if (!voice) return;
  parts.voices.delete(key);
  const now = voice.gain.context.currentTime;
  voice.gain.gain.setTargetAtTime(0, now, STOP.tau);
  voice.source.stop(now + STOP.seconds);
}

function mayPlay(parts: SoundPartsAudio, other: OtherKit | undefined): boolean {
  return !other || (other.level > 0 && takeRemoteSlot(parts.audio));
}

/**
 * One pop of an ECU. With a `burst` other than 0 it can be stopped under its car's key, and a rattle is cut to that
 * many seconds when they are above 0.
 */
export function playEcu(parts: SoundPartsAudio, code: string, power: number, burst = 0, other?: OtherKit): void {
  const { audio, random } = parts;
  const takes = needEcu(parts, code);
  const graph = liveGraph(audio);
  if (!graph || !isEcuCode(code) || takes.length === 0 || !mayPlay(parts, other)) return;
  const { volume, thump } = audio.engineProfile.pops;
  const pitch = other ? 1 : clamp(ECU.pitch.base + ECU.pitch.perThumpHz * thump, ECU.pitch.lowest, ECU.pitch.highest);
  const carLevel = other ? ECU.otherVolume * other.level : volume;
  take(parts, pickOne(random, takes), graph.buses[other ? 'others' : 'exhaust'], {
    level: ECU.level * ECU_GAIN[code] * lerp(0.5, 1, clamp(power, 0, 1)) * carLevel,
    rate: pitch * (1 + between(random, -ECU.rateSpread, ECU.rateSpread)),
    pan: other?.pan ?? between(random, -ECU.panSpread, ECU.panSpread),
    key: burst === 0 ? null : rattleKey(other?.key ?? PLAYER_KEY),
    hold: burst > 0 && ECU_HOLD_CODES.includes(code) ? burst : 0,
  });
}

/** The turbo of the kit `sx` lets go of the pressure `press`, 0 to 1. */
export function release(parts: SoundPartsAudio, sx: string | undefined, press: number, other?: OtherKit): void {
  const { audio, random } = parts;
  const rel = turboTypeOf(sx)?.rel;
  const graph = liveGraph(audio);
  if (!graph || !rel || !mayPlay(parts, other)) return;
  prime(parts, sx);
  const strength = clamp(press, RELEASE.fromPress, 1);
  const length = strength > RELEASE.longAbove ? 'long' : 'short';
  const level = (RELEASE.base + RELEASE.perPress * strength) * turboGainOf(sx) * (other?.level ?? 1);
  const place = { pan: other?.pan ?? 0, key: other?.key ?? PLAYER_KEY };
  const out = graph.buses[other ? 'others' : 'turbo'];

  if (rel.kind === 'flutter') {
    const clip = fileBuffer(audio, 'turboFlutter');
    const volume = (other ? null : audio.engineProfile.turbo)?.volume ?? RELEASE.flutterVolume;
    const rate = rel.rate * (1 + between(random, -RELEASE.flutterSpread, RELEASE.flutterSpread));
    if (clip) take(parts, clip, out, { ...place, level: level * volume, rate, hold: rel[length] });
  } else {
    const hiss = parts.rel.get(soundKitSlot(sx, KIT_SLOT.turbo))?.[length];
    const rate = 1 + between(random, -RELEASE.valveSpread, RELEASE.valveSpread);
    if (hiss) take(parts, hiss, out, { ...place, level: level * RELEASE.valveVolume, rate, hold: 0 });
  }
}

/** Runs the player's parts for one step, and answers whether the turbo let go in it. */
export function updateParts(parts: SoundPartsAudio, dt: number, frame: PartsFrame): boolean {
  const { graph } = parts.audio;
  if (!graph) return false;
  prime(parts, frame.sx);
  parts.own ??= new PartVoice(graph.buses.turbo, graph.buses.engine, graph.noise);
  const loaded = frame.active && (frame.boosting || frame.throttle);
  const released = stepTurbo(parts, parts.own, frame, loaded, dt);

  parts.sinceWrite += dt;
  const due = parts.sinceWrite >= WRITE_EVERY || loaded !== parts.prevLoad || frame.active !== parts.prevActive;
  parts.prevLoad = loaded;
  parts.prevActive = frame.active;
  if (due && isRunning(parts.audio)) writeOwnVoice(parts, graph, parts.own, frame);
  return released;
}

function stepTurbo(parts: SoundPartsAudio, own: PartVoice, frame: PartsFrame, loaded: boolean, dt: number): boolean {
  const turbo = turboTypeOf(frame.sx);
  parts.releaseCooldown -= dt;
  if (!turbo) {
    own.spin.reset();
    return false;
  }
  own.spin.step(turbo, frame, frame.active, dt);
  if (loaded && !parts.prevLoad) stopPart(parts);
  if (loaded || !parts.prevLoad || own.spin.press <= RELEASE.fromPress || parts.releaseCooldown > 0) return false;
  release(parts, frame.sx, own.spin.press);
  parts.releaseCooldown = RELEASE.cooldown;
  return true;
}

function writeOwnVoice(parts: SoundPartsAudio, { ctx }: SoundGraph, own: PartVoice, frame: PartsFrame): void {
  const { audio } = parts;
  const profile = audio.engineProfile;
  parts.sinceWrite = 0;
  if (!frame.active || frame.mute) {
    silenceVoice(audio, own);
    return;
  }
  own.warp = audio.timeWarp;
  writeTurbo(audio, own, frame, parts.chatterBuf);
  writeIntake(audio, own, frame, profile.volume);

  const intake = intakeTypeOf(frame.sx);
  if (!intake || !own.intake) return;
  const firingHz = cycleRate(profile, frame.rpm) * cylindersOf(profile.layout) * audio.timeWarp;
  if (!parts.pulse) {
    parts.pulse = { osc: runningOscillator(ctx, 'sine', firingHz), depth: gainNode(ctx, 0) };
    parts.pulse.osc.connect(parts.pulse.depth).connect(own.intake.pulsing.gain);
  }
  rset(audio, parts.pulse.osc.frequency, firingHz, PULSE_TAU);
  rset(audio, parts.pulse.depth.gain, intake.pulse, PULSE_TAU);
  rset(audio, own.intake.pulsing.gain, 1 - intake.pulse / 2, PULSE_TAU);
}

/** Silences the player's parts and lets the turbo stand. */
export function quiet(parts: SoundPartsAudio): void {
  parts.prevLoad = false;
  if (!parts.own) return;
  parts.own.spin.reset();
  silenceVoice(parts.audio, parts.own);
}
