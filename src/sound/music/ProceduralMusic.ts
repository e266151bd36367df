/**
 * The music that plays when the recorded loops cannot be had: eight bars in E minor, placed note by note a little
 * ahead on the audio clock. Its instruments are in `synthVoices`.
 */
import { clamp } from '@/base/maths';
import type { Random } from '@/base/seededGenerators';
import * as voices from './synthVoices';
import { LAYERS, type Layer, STEP_SECONDS, SynthRack } from './synthVoices';

const MINOR = [0, 3, 7] as const;
const MAJOR = [0, 4, 7] as const;

/** One for each bar; roots are MIDI notes. */
export const CHORDS = [
  { root: 52, triad: MINOR },
  { root: 48, triad: MAJOR },
  { root: 45, triad: MINOR },
  { root: 47, triad: MAJOR },
].flatMap((chord) => [chord, chord]);
type Chord = (typeof CHORDS)[number];

const OCTAVE = 12;
const BAR_STEPS = 16;
const PATTERN_STEPS = CHORDS.length * BAR_STEPS;

/** Semitones above the bass's root; null is a rest. */
const BASS_STEPS = [0, null, 0, null, 12, null, 0, 3, null, 0, null, 7, 0, null, 5, 3] as const;
/** Places in two octaves of the chord. */
const LEAD_STEPS = [0, 2, 4, 5, 4, 2, 3, 1, 0, 2, 4, 5, 3, 4, 2, 1] as const;
const KICK_STEPS = [0, 6, 10];
const SNARE_STEPS = [4, 12];
const STAB_STEPS = [3, 10];
/** Every second bar answers the first with these. */
const GHOST_STEPS = [7, 15];
const PICKUP_STEP = 14;
/** The hi-hat's level through one beat. It opens on the pickup. */
const HAT_LEVELS = [0.7, 0.4, 1, 0.4] as const;
const GHOST_LEVEL = 0.3;
const CRASH_EVERY_STEPS = 4 * BAR_STEPS;
const PAD_STEPS = 2 * BAR_STEPS;

const BASS = {
  /** Lower chords take their bass an octave higher, where a phone can still play it. */
  foldsBelow: 50,
  calm: { steps: 14, level: 0.14 },
  racing: { beforeRestSteps: 1.7, steps: 0.9, level: 0.2 },
} as const;

const LAYER_LEVELS: Readonly<Record<'racing' | 'calm', Readonly<Record<Layer, number>>>> = {
  racing: { pad: 0.45, keys: 0, drums: 1, bass: 1, stab: 0.85, lead: 0.8 },
  calm: { pad: 1, keys: 0.9, drums: 0, bass: 0.5, stab: 0, lead: 0 },
};
const MIX_TAU = { lead: 0.12, layer: 0.5, filter: 0.2 } as const;

/** In seconds. The look-ahead covers a frame and a half: it grows at once after a long frame and shrinks slowly. */
const AHEAD = { least: 0.25, most: 0.8, frames: 1.5, margin: 0.05, shrink: 0.0005, longestFrame: 1 } as const;
const TIMING = { firstStepIn: 0.1, lateAfter: 0.03, stalledAfter: 2, restartIn: 0.05 } as const;

export function midiToHz(note: number): number {
  return 440 * 2 ** ((note - 69) / OCTAVE);
}

export class ProceduralMusic {
  readonly rack: SynthRack;
  /** The next step of the pattern, and its time on the audio clock. */
  step = 0;
  nextTime: number;
  /** How many seconds ahead notes are placed. */
  ahead: number = AHEAD.least;
  /** In ms; 0 after a rest. */
  lastTick = 0;

  constructor(out: AudioNode, random: Random) {
    this.rack = new SynthRack(out, random);
    this.nextTime = out.context.currentTime + TIMING.firstStepIn;
  }
}

export function mixLayers({ rack }: ProceduralMusic, racing: boolean, boost: boolean): void {
  const now = rack.ctx.currentTime;
  const mood = racing ? 'racing' : 'calm';
  for (const layer of LAYERS) {
    const level = layer === 'lead' && !boost ? 0 : LAYER_LEVELS[mood][layer];
    rack.layers[layer].gain.setTargetAtTime(level, now, layer === 'lead' ? MIX_TAU.lead : MIX_TAU.layer);
  }
  const cutoffs = voices.CUTOFF_HZ[boost ? 'boost' : mood];
  rack.bassFilter.frequency.setTargetAtTime(cutoffs.bass, now, MIX_TAU.filter);
  rack.stabFilter.frequency.setTargetAtTime(cutoffs.stab, now, MIX_TAU.filter);
}

/** For a frame without music, so that the silence is not taken for a long frame. */
export function restSynth(synth: ProceduralMusic): void {
  synth.lastTick = 0;
}

export function scheduleSynth(synth: ProceduralMusic, racing: boolean, boost: boolean): void {
  adaptLookAhead(synth);
  const clock = synth.rack.ctx.currentTime;
  if (synth.nextTime < clock - TIMING.stalledAfter) synth.nextTime = clock + TIMING.restartIn;
  while (synth.nextTime < clock + synth.ahead) {
    const { rack, step, nextTime } = synth;
    if (step % PAD_STEPS === 0) playPads(rack, step, nextTime);
    // A pad can come in late; a drum cannot.
    if (nextTime >= clock - TIMING.lateAfter) {
      if (racing) playRacing(rack, step, nextTime, boost);
      else playCalm(rack, step, nextTime);
    }
    synth.step = (step + 1) % PATTERN_STEPS;
    synth.nextTime += STEP_SECONDS;
  }
}

function adaptLookAhead(synth: ProceduralMusic): void {
  const now = performance.now();
  const gap = (now - synth.lastTick) / 1000;
  if (synth.lastTick > 0 && gap < AHEAD.longestFrame) {
    const needed = clamp(AHEAD.frames * gap + AHEAD.margin, AHEAD.least, AHEAD.most);
    synth.ahead = Math.max(synth.ahead - AHEAD.shrink, needed);
  }
  synth.lastTick = now;
}

const barOf = (step: number) => Math.floor(step / BAR_STEPS);

/** The chord's notes counted upward from its root, on through the octaves. */
function chordHz({ root, triad }: Chord, place: number, octave: number): number {
  return midiToHz(root + triad[place % triad.length] + OCTAVE * (octave + Math.floor(place / triad.length)));
}

function bassHz({ root }: Chord, semitones: number): number {
  return midiToHz(root - (root < BASS.foldsBelow ? 1 : 2) * OCTAVE + semitones);
}

function playPads(rack: SynthRack, step: number, time: number): void {
  const chord = CHORDS[barOf(step)];
  for (const place of chord.triad.keys()) voices.pad(rack, chordHz(chord, place, 0), time, PAD_STEPS * STEP_SECONDS);
}

function playCalm(rack: SynthRack, step: number, time: number): void {
  const bar = barOf(step);
  const chord = CHORDS[bar];
  const position = step % BAR_STEPS;
  if (position % 2 === 0) voices.keys(rack, chordHz(chord, (position / 2 + bar) % 4, 1), time);
  if (position === 0) voices.bass(rack, bassHz(chord, 0), time, BASS.calm.steps * STEP_SECONDS, BASS.calm.level);
}

function playRacing(rack: SynthRack, step: number, time: number, boost: boolean): void {
  const chord = CHORDS[barOf(step)];
  const position = step % BAR_STEPS;
  const semitones = BASS_STEPS[position];
  if (semitones !== null) {
    const steps = BASS_STEPS[(position + 1) % BAR_STEPS] === null ? BASS.racing.beforeRestSteps : BASS.racing.steps;
    voices.bass(rack, bassHz(chord, semitones), time, steps * STEP_SECONDS, BASS.racing.level);
  }
  if (STAB_STEPS.includes(position)) {
    const notes = chord.triad.map((_, place) => chordHz(chord, place, 1));
    voices.stab(rack, notes, time);
  }
  playDrums(rack, step, time);
  if (boost) voices.lead(rack, chordHz(chord, LEAD_STEPS[position], 2), time);
}

function playDrums(rack: SynthRack, step: number, time: number): void {
  const position = step % BAR_STEPS;
  const answering = barOf(step) % 2 === 1;
  if (KICK_STEPS.includes(position) || (answering && position === PICKUP_STEP)) voices.kick(rack, time);
  if (SNARE_STEPS.includes(position)) voices.snare(rack, time, 1);
  if (answering && GHOST_STEPS.includes(position)) voices.snare(rack, time, GHOST_LEVEL);
  voices.hat(rack, time, HAT_LEVELS[position % HAT_LEVELS.length], position === PICKUP_STEP);
  if (step % CRASH_EVERY_STEPS === 0) voices.crash(rack, time);
}
