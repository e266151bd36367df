/**
 * The player's car in sound, frame by frame. From the speed and the controls it works out what the engine is doing,
 * and hands that to the engine's note and to the loops around it.
 */
import { clamp } from '@/base/maths';
import { ENGINE_SOUNDS, type EngineSound, POLICE_ENGINE_SOUND } from '@/cars/catalogue/engineSounds';
import { cambioState } from '@/player/gears/Gearbox';
import { autoGear, type GearState } from '@/player/gears/gearTables';
import { PLAYER_CAR_TUNING } from '@/track/tuning';
import { playBoostStart } from '../cues/gameCues';
import { oscillatorNode } from '../graph/nodes';
import type { SoundGraph } from '../graph/soundGraph';
import { sweepParks } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { buildEcho } from '../world/muffleStage';
import { buildSiren } from '../world/worldVoices';
import { cycleOf } from './CyclePair';
import { buildCarLoops, type CarLoops, updateCarLoops } from './carLoops';
import { applyProfile, buildEngine, dropKit, type EngineNote, updateNote } from './engineNote';
import { HARMONICS } from './engineSpectrum';
import { shiftBufsFor } from './exhaustSounds';
import { buildVoices } from './remoteEngines';
import { loadV8Worklet } from './v8Voice';

/** How a car sounds to whoever sits in it. */
export interface CarVoice {
  readonly profile: EngineSound;
  readonly gears: number;
  /** The V8 kit takes the place of the profile's oscillators. */
  readonly v8: boolean;
  /** The code of the sound parts that play along. */
  readonly sx?: string;
}

/** The player's car as the game describes it once a step. The caller keeps one record and fills it anew. */
export interface SoundFrame {
  /** The car is being driven; otherwise it idles. */
  active: boolean;
  speed: number;
  /** The speed that the automatic gears are spread over. */
  top?: number;
  boosting: boolean;
  braking: boolean;
  scraping: boolean;
  throttle?: boolean;
  /** 0 to 1. */
  pedal?: number;
  /** Revs forced whatever the speed, 0 to 1: launch control, a burnout, a blip in the garage. */
  rpmOverride?: number | null;
  /** The wheels are on the shoulder's strip. */
  rumble: boolean;
  /** Silences the engine, but not wind and tyres. */
  mute: boolean;
  /** How far the turbo has spun up, 0 to 1. */
  spool?: number;
}

export interface Gauge extends GearState {
  limiter: boolean;
  /** Frames counted, by which a reader tells a fresh reading from a stale one. */
  n: number;
}

/** What the engine does in this frame. */
export class EngineDrive {
  /** The context's time. */
  now = 0;
  speed = 0;
  metres = 0;
  /** Speed as a share of the top speed; 0 for an engine revved on the spot. */
  load = 0;
  /** 0 at idle, 1 at the redline. */
  rpm = 0;
  pedal = 0;
  /** 1 under nitro, else 0. */
  boost = 0;
  forced = false;
  /** Driven or revved, as opposed to idling. */
  driven = false;
  mute = false;
}

export const DEFAULT_VOICE: CarVoice = { profile: ENGINE_SOUNDS.falke12, gears: 8, v8: false };
const DEFAULT_TOP = PLAYER_CAR_TUNING.cruiseEnd + PLAYER_CAR_TUNING.boostExtra;
/** The revs bounce between `lowRpm` and 1. */
const LIMITER = { lowRpm: 0.965, radiansPerSecond: 90 } as const;
/** Under nitro the gears go by so fast that each is held a moment longer, or none would be heard to its end. */
const BOOST_HOLD = { seconds: 0.22, rpmPerSecond: 0.3 } as const;

export class EngineState {
  profile = DEFAULT_VOICE.profile;
  gears = DEFAULT_VOICE.gears;
  kitOn = DEFAULT_VOICE.v8;
  /** Null until the clips have settled. */
  note: EngineNote | null = null;
  loops: CarLoops | null = null;
  readonly drive = new EngineDrive();
  readonly gauge: Gauge = { rpm: 0, gear: 0, limiter: false, n: 0 };
  /** The previous frame's gear and revs, and the hold after an upshift under nitro. */
  readonly hang = { last: -1, lastRpm: 0, from: 0, until: 0, rpm: 0, gear: 0 };
  wasBoosting = false;
  /** How deep the car sits in a slipstream, 0 to 1. */
  draft = 0;
  /** Until this context time the pitch jumps rather than slides: a shift has just cut the engine. */
  shiftSnap = 0;
}

/** Makes the sounds that run for the life of the page. */
export function buildLoops(audio: SoundEngine, graph: SoundGraph): void {
  const { engine } = audio;
  engine.note = buildEngine(audio, graph);
  engine.loops = buildCarLoops(audio, graph);
  if (engine.kitOn) void loadV8Worklet(graph.ctx);
  fitProfile(audio);
  buildSiren(audio, graph);
  buildEcho(audio, graph, engine.note.gain);
  buildVoices(audio, graph);
  prepareForRace(audio, graph);
}

/** Made on first use, each of these would cost a weak phone a frame of the race. */
function prepareForRace(audio: SoundEngine, { ctx }: SoundGraph): void {
  cycleOf(audio, ctx, POLICE_ENGINE_SOUND, HARMONICS.others);
  // The browser draws up a wave with its first oscillator. The engines have had the others.
  for (const wave of ['square', 'sawtooth'] as const) oscillatorNode(ctx, wave, 0);
}

/** Called in every step; nothing happens while the voice stays the same. */
export function setEngine(audio: SoundEngine, { profile, gears, v8 }: CarVoice): void {
  const { engine } = audio;
  engine.gears = gears;
  if (v8 !== engine.kitOn) setKit(audio, v8);
  if (profile === engine.profile) return;
  engine.profile = profile;
  fitProfile(audio);
}

function fitProfile(audio: SoundEngine): void {
  const { note, profile } = audio.engine;
  if (note) applyProfile(audio, note, profile);
  // Asked for now, so that the bursts are there for the first shift.
  shiftBufsFor(audio, profile);
}

function setKit(audio: SoundEngine, on: boolean): void {
  audio.engine.kitOn = on;
  if (on && audio.graph) void loadV8Worklet(audio.graph.ctx);
  if (!on && audio.engine.note) dropKit(audio.engine.note);
}

export function setDraft(audio: SoundEngine, draft: number): void {
  audio.engine.draft = draft;
}

export function updateSound(audio: SoundEngine, frame: SoundFrame): void {
  const { graph, engine } = audio;
  if (!graph || !engine.note || !engine.loops) return;
  const now = graph.ctx.currentTime;
  sweepParks(audio, now);
  readGauge(engine, frame, now);
  readDrive(engine, frame, now);
  updateNote(audio, engine.note, engine.drive);
  updateCarLoops(audio, graph, engine.loops, frame);
  if (frame.boosting && !engine.wasBoosting) playBoostStart(audio);
  engine.wasBoosting = frame.boosting;
}

function readGauge(engine: EngineState, frame: SoundFrame, now: number): void {
  const { gauge } = engine;
  const manual = cambioState.on && frame.active;
  gauge.limiter = manual && cambioState.limiter;
  if (manual) {
    gauge.gear = cambioState.gear;
    if (gauge.limiter) gauge.rpm = Math.sin(LIMITER.radiansPerSecond * now) > 0 ? 1 : LIMITER.lowRpm;
    else gauge.rpm = Math.min(1, cambioState.rpm);
  } else {
    autoGear(frame.active ? frame.speed : 0, engine.gears, frame.top ?? DEFAULT_TOP, gauge);
    holdBoostUpshift(engine, frame.boosting && frame.active, now);
  }
  if (typeof frame.rpmOverride === 'number') {
    gauge.rpm = frame.rpmOverride;
    gauge.limiter = true;
  }
  gauge.n++;
}

function holdBoostUpshift({ gauge, hang }: EngineState, boosting: boolean, now: number): void {
  if (boosting && hang.last >= 0 && gauge.gear > hang.last) {
    hang.from = now;
    hang.until = now + BOOST_HOLD.seconds;
    hang.gear = hang.last;
    hang.rpm = hang.lastRpm;
  }
  hang.last = gauge.gear;
  hang.lastRpm = gauge.rpm;
  if (now >= hang.until) return;
  gauge.gear = hang.gear;
  gauge.rpm = Math.min(1, hang.rpm + BOOST_HOLD.rpmPerSecond * (now - hang.from));
}

function readDrive({ drive, gauge }: EngineState, frame: SoundFrame, now: number): void {
  drive.speed = frame.active ? frame.speed : 0;
  drive.metres += drive.speed * (now - drive.now);
  drive.now = now;
  drive.forced = typeof frame.rpmOverride === 'number';
  drive.driven = frame.active || drive.forced;
  drive.load = drive.forced ? 0 : Math.max(0, drive.speed / (frame.top ?? DEFAULT_TOP));
  drive.rpm = gauge.rpm;
  drive.boost = frame.boosting ? 1 : 0;
  drive.mute = frame.mute;
  if (drive.forced) drive.pedal = 1;
  else drive.pedal = frame.active ? clamp(frame.pedal ?? Number(frame.throttle ?? true), 0, 1) : 0;
}
