/**
 * The note of the player's engine. The layout's firing cycle is chopped by the cam, saturated, filtered by revs and
 * pedal and roughened with noise; the V8 kit enters the same path at the filter.
 */
import { lerp } from '@/base/maths';
import type { EngineSound } from '@/cars/catalogue/engineSounds';
import { fileLoop, parkedGain, runningNoise } from '../graph/loops';
import { chain, filterNode, gainNode, runningOscillator, shaperCurve } from '../graph/nodes';
import type { SoundGraph } from '../graph/soundGraph';
import { fileBuffer } from '../oneShots';
import { glide } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { CyclePair, fitCycle, turnPair } from './CyclePair';
import { cycleRate, HARMONICS } from './engineSpectrum';
import type { EngineDrive } from './engineVoice';
import { dropV8Voice, type V8Voice, v8GainOf, v8RpmOf, v8Voice } from './v8Voice';

/**
 * The nodes in the order the sound takes: pair, input gain, oscIn, shaper, filter, body, duck. The
 * cam modulates the input gain, and the rasp joins at the body.
 */
interface Synth {
  readonly pair: CyclePair;
  readonly cam: OscillatorNode;
  readonly camDepth: GainNode;
  /** Closed while the V8 kit sounds. */
  readonly oscIn: GainNode;
  readonly shaper: WaveShaperNode;
  readonly filter: BiquadFilterNode;
  readonly body: BiquadFilterNode;
  readonly raspBand: BiquadFilterNode;
  readonly rasp: GainNode;
  /** Dipped around a gear change. */
  readonly duck: GainNode;
  /**
   * Null until kitFrame gets a voice, and again after dropKit.
   */
  kitV8: V8Voice | null;
}

/** Either synthesised or, where a clip is listed for it, recorded. */
export interface EngineNote {
  /**
   * The gain is set by updateNote for both kinds. buildEngine leaves `synth` null when there is a
   * clip and `file` null when there is none.
   */
  readonly gain: GainNode;
  readonly synth: Synth | null;
  readonly file: AudioBufferSourceNode | null;
}

const DETUNE_CENTS = 9;
const PITCH = { tau: 0.035, snapTau: 0.008 } as const;
const SATURATION = { points: 1024, perDrive: 14 } as const;
const DEFAULT_BODY = { f: 150, g: 6, q: 0.9 } as const;
const TONE = { startHz: 400, q: 1.4, idleHz: 260, rpmHz: 3200, boostHz: 450, loadHz: 500, tau: 0.05 } as const;
/**
 * The depth falls to nothing at 1 / 1.6 = 0.625 of the rev range, so the lumpy beat belongs to low
 * revs.
 */
const CAM = { startHz: 10, depth: 0.55, fadePerRpm: 1.6, depthTau: 0.1, pitchTau: 0.05 } as const;
const RASP_BAND = { q: 1.2, baseHz: 600, harmonic: 12, topHz: 6000, tau: 0.05 } as const;
const RASP = { base: 0.05, perRpm: 0.12, perBoost: 0.5, floor: 0.004, idle: 0.005, tau: 0.06 } as const;
const LEVEL = {
  idle: 0.032,
  base: 0.055,
  perRpm: 0.06,
  perBoost: 0.012,
  coasting: 0.62,
  unloaded: 0.9,
  perLoad: 0.25,
  mostLoad: 1.1,
  tau: 0.08,
  forcedTau: 0.02,
} as const;
const CLIP_RATE = { base: 0.6, perRpm: 0.9, perBoost: 0.1, tau: 0.05 } as const;
const KIT = { seed: 333, openHz: 16000, inTau: 0.08, outTau: 0.05, rpmTau: 0.03, loadTau: 0.04, tau: 0.06 } as const;

/**
 * Dividing by tanh(hardness) maps an input of 1 to exactly 1 however hard the curve is. The
 * hardness must not be 0, which would give 0 / 0.
 */
export function saturationCurve(points: number, hardness: number): Float32Array<ArrayBuffer> {
  return shaperCurve(points, (x) => Math.tanh(hardness * x) / Math.tanh(hardness));
}

export function buildEngine(audio: SoundEngine, graph: SoundGraph): EngineNote {
  const clip = fileBuffer(audio, 'engine');
  if (clip) return { ...fileLoop(audio, graph, clip, graph.buses.engine), synth: null };

  const { ctx } = graph;
  const input = gainNode(ctx, 1);
  const synth: Synth = {
    pair: new CyclePair(input, DETUNE_CENTS),
    cam: runningOscillator(ctx, 'triangle', CAM.startHz),
    camDepth: gainNode(ctx, 0),
    oscIn: gainNode(ctx, 1),
    shaper: ctx.createWaveShaper(),
    filter: filterNode(ctx, 'lowpass', TONE.startHz, TONE.q),
    body: filterNode(ctx, 'peaking', DEFAULT_BODY.f),
    raspBand: filterNode(ctx, 'bandpass', RASP_BAND.baseHz, RASP_BAND.q),
    rasp: gainNode(ctx, 0),
    duck: gainNode(ctx, 1),
    kitV8: null,
  };
  // The curve adds harmonics; oversampling reduces those that would fold back as aliases.
  synth.shaper.oversample = '2x';
  const gain = parkedGain(audio, graph.buses.engine);
  // A signal connected to a gain parameter is added to its value. Around the input's 1, a depth of
  // 0.55 swings the gain between 0.45 and 1.55.
  synth.cam.connect(synth.camDepth).connect(input.gain);
  chain(input, synth.oscIn, synth.shaper, synth.filter, synth.body, synth.duck, gain);
  // The noise enters behind the low-pass, so closing that does not dull it, yet before the duck,
  // so a gear change dips it too. It also bypasses oscIn and therefore goes on beside the V8 kit.
  chain(runningNoise(audio, graph), synth.raspBand, synth.rasp, synth.body);
  return { gain, synth, file: null };
}

/**
 * Sets what stays fixed for one engine; updateNote moves the rest. A recorded note has nothing to
 * set.
 */
export function applyProfile(audio: SoundEngine, { synth }: EngineNote, profile: EngineSound): void {
  if (!synth) return;
  fitCycle(audio, synth.pair, profile, HARMONICS.player);
  // A drive of 0.5 gives a hardness of 1 + 7 = 8. The 1 keeps it above 0 for an engine without
  // drive.
  synth.shaper.curve = saturationCurve(SATURATION.points, 1 + SATURATION.perDrive * profile.drive);
  const { f, g, q } = profile.eq ?? DEFAULT_BODY;
  synth.body.frequency.value = f;
  synth.body.gain.value = g;
  synth.body.Q.value = q;
}

export function updateNote(audio: SoundEngine, note: EngineNote, drive: EngineDrive): void {
  const { profile } = audio.engine;
  if (note.file) {
    // The clip plays at 0.6 of its speed at idle and at 1.6 at the redline with full boost.
    const rate = CLIP_RATE.base + CLIP_RATE.perRpm * drive.rpm + CLIP_RATE.perBoost * drive.boost;
    glide(audio, note.file.playbackRate, rate * audio.timeWarp, drive.now, CLIP_RATE.tau);
  }
  if (note.synth) updateSynth(audio, note.synth, profile, drive);
  const tau = drive.forced ? LEVEL.forcedTau : LEVEL.tau;
  glide(audio, note.gain.gain, noteLevel(drive) * profile.volume, drive.now, tau);
}

function updateSynth(audio: SoundEngine, synth: Synth, profile: EngineSound, drive: EngineDrive): void {
  const { now, rpm } = drive;
  // An engine that is not driven turns at its idle speed, whatever the revs say.
  const cycleHz = cycleRate(profile, drive.driven ? rpm : 0) * audio.timeWarp;
  // Until shiftSnap the pitch follows with the shorter time constant, so the revs jump instead of
  // sliding.
  turnPair(audio, synth.pair, cycleHz, now, now < audio.engine.shiftSnap ? PITCH.snapTau : PITCH.tau);

  // kitFrame also steers the kit, so it has to run every frame. While the kit sounds, the low-pass
  // is opened to let it through almost untouched.
  const cutoffHz = kitFrame(audio, synth, drive) ? KIT.openHz : cutoffOf(profile, drive);
  glide(audio, synth.filter.frequency, cutoffHz, now, TONE.tau);

  const camDepth = profile.cam * CAM.depth * Math.max(0, 1 - CAM.fadePerRpm * rpm);
  // One swing of the cam spans two engine cycles, so neighbouring cycles differ in loudness.
  glide(audio, synth.cam.frequency, cycleHz / 2, now, CAM.pitchTau);
  glide(audio, synth.camDepth.gain, camDepth, now, CAM.depthTau);

  // At 7200 rpm the cycle rate is 60 Hz and the band sits at 600 + 720 = 1320 Hz. The cap is
  // reached at a cycle rate of 450 Hz.
  const raspHz = Math.min(RASP_BAND.topHz, RASP_BAND.baseHz + RASP_BAND.harmonic * cycleHz);
  glide(audio, synth.raspBand.frequency, raspHz, now, RASP_BAND.tau);
  glide(audio, synth.rasp.gain, raspLevel(profile, drive), now, RASP.tau);
}

/** Lifting off halves the cut-off, which is most of what makes an engine sound off load. */
function cutoffOf(profile: EngineSound, { rpm, pedal, boost, load }: EngineDrive): number {
  // With a `bright` of 0.5 this runs from 260 Hz at idle to 3460 Hz at the redline. Only this part
  // is halved off the pedal, not the shares of boost and load.
  const openHz = TONE.idleHz + TONE.rpmHz * rpm * (0.5 + profile.bright);
  return openHz * lerp(0.5, 1, pedal) + TONE.boostHz * boost + TONE.loadHz * Math.min(1, load);
}

function raspLevel(profile: EngineSound, { mute, driven, rpm, boost, pedal }: EngineDrive): number {
  if (mute) return 0;
  if (!driven) return RASP.idle;
  // The floor stands outside the product, so some noise is left with the pedal lifted.
  return profile.rasp * (RASP.base + RASP.perRpm * rpm) * (1 + RASP.perBoost * boost) * pedal + RASP.floor;
}

function noteLevel({ mute, driven, rpm, boost, pedal, load }: EngineDrive): number {
  if (mute) return 0;
  if (!driven) return LEVEL.idle;
  const byRevs = LEVEL.base + LEVEL.perRpm * rpm + LEVEL.perBoost * boost;
  // At the redline without boost the revs give 0.115. Coasting takes that to 0.071 before load;
  // full pedal at a load of 1.1 or more makes it 0.135.
  return byRevs * lerp(LEVEL.coasting, 1, pedal) * (LEVEL.unloaded + LEVEL.perLoad * Math.min(LEVEL.mostLoad, load));
}

/** Drives the V8 kit, and answers whether it has the voice. Until its module has loaded, the oscillators play on. */
function kitFrame(audio: SoundEngine, synth: Synth, { now, rpm, pedal }: EngineDrive): boolean {
  // This leaves an existing voice and the closed oscIn as they are; dropKit is what ends the one
  // and reopens the other.
  if (!audio.engine.kitOn) return false;
  if (!synth.kitV8) {
    // Tried again each frame until there is a voice.
    synth.kitV8 = v8Voice(synth.filter, KIT.seed);
    if (!synth.kitV8) return false;
    // Runs only in the frame the voice appears, fading the oscillators out as the kit comes in.
    synth.oscIn.gain.setTargetAtTime(0, now, KIT.inTau);
  }
  glide(audio, synth.kitV8.rpm, v8RpmOf(rpm) * audio.timeWarp, now, KIT.rpmTau);
  glide(audio, synth.kitV8.load, pedal, now, KIT.loadTau);
  glide(audio, synth.kitV8.gain.gain, v8GainOf(rpm), now, KIT.tau);
  return true;
}

/**
 * Does nothing without a kit voice, so it can be called repeatedly. Clearing the field lets
 * kitFrame make a new voice later.
 */
export function dropKit({ synth, gain }: EngineNote): void {
  if (!synth?.kitV8) return;
  dropV8Voice(synth.kitV8);
  synth.kitV8 = null;
  synth.oscIn.gain.setTargetAtTime(1, gain.context.currentTime, KIT.outTau);
}
