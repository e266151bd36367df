/**
 * The lasting sounds of one car's sound parts: the turbo's whistle and chatter, which follow a small model of pressure
 * and shaft speed, and the roar of the intake. The player has one such voice, and other cars share two.
 */
import { clamp, lerp } from '@/base/maths';
import { parkedGain, type ToneLoop, toneLoop } from '../graph/loops';
import { chain, filterNode, gainNode, runningLoop } from '../graph/nodes';
import { glide, lastWritten } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { CHATTER_RATE } from '../synth/partSamples';
import { type IntakeType, intakeTypeOf, type TurboType, turboGainOf, turboTypeOf } from './soundPartTables';

/** What a car with sound parts is doing. */
export interface PartsDrive {
  /** The look's sound-kit code. */
  sx: string | undefined;
  /** 0 to 1. */
  rpm: number;
  /** 0 to 1; taken as 1 for a car whose pedal is unknown. */
  pedal?: number;
  throttle: boolean;
  boosting: boolean;
}

interface Intake {
  readonly band: BiquadFilterNode;
  readonly pulsing: GainNode;
  readonly gain: GainNode;
}

/**
 * Without boosting the target tops out at 0.4 + 0.35 = 0.75, at `rpm` 1 with the pedal fully down;
 * boosting asks for 1.
 */
const BOOST = { base: 0.4, perRpm: 0.35, nitroHaste: 0.45, pressFallTau: 0.12, shaftFallTau: 0.9 } as const;
const WHISTLE = { level: 0.009, curve: 1.6, offLoad: 0.35, twinLevel: 0.6, twinPitch: 1.031 } as const;
const CHATTER = { fromPress: 0.15, fullPress: 0.8, level: 0.3, curve: 1.3, slowest: 27, fastest: 36 } as const;
const INTAKE = { cutoffHz: 2800, closedPedal: 0.3, offLoad: 0.3 } as const;
const TAU = { level: 0.05, pitch: 0.06, chatterIn: 0.06, chatterOut: 0.02, chatterRate: 0.08 } as const;
/**
 * Whistle levels peak near 0.009 before the turbo's gain, so the fixed step has to be tiny; above
 * a last value of about 0.0017 the 0.6% share takes over.
 */
const LEAST_CHANGE = { share: 0.006, value: 0.00001 } as const;

/** Both run from 0 to 1. The pressure is gone at once when the throttle shuts; the shaft spins on. */
export class TurboSpin {
  press = 0;
  shaft = 0;

  reset(): void {
    this.press = 0;
    this.shaft = 0;
  }

  /**
   * Boosting outranks the throttle and shortens the rise. `stepTurbo` calls this before it checks
   * for a lift, so a release sees a pressure that has already fallen for one step.
   */
  step(turbo: TurboType, drive: PartsDrive, active: boolean, dt: number): void {
    let target = 0;
    if (active && drive.boosting) target = 1;
    else if (active && drive.throttle) target = BOOST.base + BOOST.perRpm * drive.rpm * (drive.pedal ?? 1);
    const riseTau = drive.boosting ? turbo.tau * BOOST.nitroHaste : turbo.tau;
    // The share of the gap closed in a step is capped at 1, so a long `dt` lands on the target
    // instead of overshooting. After a lift from 1 with `dt` 1/60, the pressure falls to about
    // 0.86 and the shaft to about 0.98.
    this.press = lerp(this.press, target, Math.min(1, dt / (target > this.press ? riseTau : BOOST.pressFallTau)));
    this.shaft = lerp(this.shaft, target, Math.min(1, dt / (target > this.shaft ? riseTau : BOOST.shaftFallTau)));
  }
}

/** Each sound is made when a kit first has it. */
export class PartVoice {
  readonly spin = new TurboSpin();
  /** Factor on every pitch. */
  warp = 1;
  whistles: readonly ToneLoop[] | null = null;
  chatter: { readonly source: AudioBufferSourceNode; readonly gain: GainNode } | null = null;
  intake: Intake | null = null;

  constructor(
    readonly turboOut: AudioNode,
    readonly intakeOut: AudioNode,
    readonly noise: AudioBuffer,
    readonly noiseOffset = 0,
  ) {}
}

/** A glide that is skipped when nobody could hear the change. */
export function rset(audio: SoundEngine, param: AudioParam, value: number, tau: number): void {
  const last = lastWritten(audio, param);
  const slight = Math.abs(value - last) <= Math.max(LEAST_CHANGE.value, LEAST_CHANGE.share * Math.abs(last));
  // A zero goes through however slight the change, because the countdown that parks a silent node
  // starts when `glide` writes a level that is not above 0. Repeated zeros are dropped by `glide`
  // itself.
  if (!slight || value === 0) glide(audio, param, value, audio.context?.currentTime ?? 0, tau);
}

export function silenceVoice(audio: SoundEngine, voice: PartVoice): void {
  silenceTurbo(audio, voice);
  if (voice.intake) rset(audio, voice.intake.gain.gain, 0, TAU.level);
}

/**
 * Fades the gains but keeps the nodes, so a later kit with a turbo takes up the same loops.
 */
function silenceTurbo(audio: SoundEngine, { whistles, chatter }: PartVoice): void {
  for (let i = 0; whistles && i < whistles.length; i++) rset(audio, whistles[i].gain.gain, 0, TAU.level);
  if (chatter) rset(audio, chatter.gain.gain, 0, TAU.chatterOut);
}

export function writeTurbo(audio: SoundEngine, voice: PartVoice, drive: PartsDrive, chatter: AudioBuffer | null): void {
  const turbo = turboTypeOf(drive.sx);
  if (!turbo) {
    silenceTurbo(audio, voice);
    return;
  }
  const loaded = drive.boosting || drive.throttle;
  const gain = turboGainOf(drive.sx);
  const { shaft, press } = voice.spin;

  const hz = lerp(turbo.f0, turbo.f1, shaft) * voice.warp;
  // Half shaft speed gives 0.5 ** 1.6 = 0.33 of the full level, and off load 0.35 of that, about
  // 0.12.
  const level = shaft ** WHISTLE.curve * (loaded ? 1 : WHISTLE.offLoad) * WHISTLE.level * gain;
  // Both tones are made even for a single turbo, whose second one is held at 0, so a change to a
  // twin needs no new nodes.
  voice.whistles ??= [1, 2].map(() => toneLoop(audio, 'sine', hz, voice.turboOut));
  rset(audio, voice.whistles[0].gain.gain, level, TAU.level);
  rset(audio, voice.whistles[1].gain.gain, turbo.twin ? WHISTLE.twinLevel * level : 0, TAU.level);
  rset(audio, voice.whistles[0].osc.frequency, hz, TAU.pitch);
  rset(audio, voice.whistles[1].osc.frequency, hz * WHISTLE.twinPitch, TAU.pitch);

  // The buffer is null until its samples have arrived, so this is tried again on each write while
  // the whistle already sounds.
  if (turbo.chatter && chatter && !voice.chatter) {
    voice.chatter = { source: runningLoop(voice.turboOut.context, chatter), gain: parkedGain(audio, voice.turboOut) };
    voice.chatter.source.connect(voice.chatter.gain);
  }
  if (!voice.chatter) return;
  // Pressure 0.15 maps to 0 and 0.8 to 1; at 0.5 the surge is 0.35 / 0.65 = 0.54.
  const surge = clamp((press - CHATTER.fromPress) / (CHATTER.fullPress - CHATTER.fromPress), 0, 1);
  // A kit without chatter still gets here when an earlier one built the loop; it counts as not
  // surging, and the loop fades out.
  const surging = turbo.chatter && loaded;
  const chatterLevel = surging ? surge ** CHATTER.curve * CHATTER.level * gain : 0;
  const rate = (lerp(CHATTER.slowest, CHATTER.fastest, surge) / CHATTER_RATE) * voice.warp;
  rset(audio, voice.chatter.gain.gain, chatterLevel, surging ? TAU.chatterIn : TAU.chatterOut);
  rset(audio, voice.chatter.source.playbackRate, rate, TAU.chatterRate);
}

/** `volume` is that of the car's engine. */
export function writeIntake(audio: SoundEngine, voice: PartVoice, drive: PartsDrive, volume: number): void {
  const type = intakeTypeOf(drive.sx);
  if (type) voice.intake ??= buildIntake(audio, voice, type);
  if (!voice.intake) return;
  if (!type) {
    rset(audio, voice.intake.gain.gain, 0, TAU.level);
    return;
  }
  const { rpm, pedal = 1 } = drive;
  // Engine speed counts squared: at `rpm` 0.5 with the pedal up, 0.25 * 0.3 = 0.075 of `type.top`
  // is added to the base.
  const roar = type.base + type.top * rpm * rpm * lerp(INTAKE.closedPedal, 1, pedal);
  const load = drive.boosting || drive.throttle ? 1 : INTAKE.offLoad;
  rset(audio, voice.intake.gain.gain, roar * load * volume, TAU.level);
  rset(audio, voice.intake.band.frequency, lerp(type.f0, type.f1, rpm), TAU.pitch);
  // Q is written as well, since the nodes are built once and a later filter type reuses them.
  rset(audio, voice.intake.band.Q, type.q, TAU.pitch);
}

/**
 * `pulsing` is a stage of its own ahead of `gain`, so the oscillator that `writeOwnVoice` connects
 * to it can swing the sound while `gain` carries the level and fades to 0.
 */
function buildIntake(audio: SoundEngine, { intakeOut, noise, noiseOffset }: PartVoice, type: IntakeType): Intake {
  const ctx = intakeOut.context;
  const band = filterNode(ctx, 'bandpass', type.f0, type.q);
  const pulsing = gainNode(ctx, 1);
  const gain = parkedGain(audio, intakeOut);
  chain(runningLoop(ctx, noise, noiseOffset), band, filterNode(ctx, 'lowpass', INTAKE.cutoffHz, 0), pulsing, gain);
  return { band, pulsing, gain };
}
