/**
 * The sounds of opening things, written as small scores: the rarer the prize, the longer the riser and the fuller the
 * chime. Without a running context they are silent, and still answer their times.
 */
import { clamp } from '@/base/maths';
import { filterNode, gainNode, oscillatorNode, rampBetween, SILENCE, strike } from '@/sound/graph/nodes';
import { CHARGE_SECONDS } from './rarities';
import type { RevealAudio } from './revealVoices';
import { creakSweep, noiseBurst, playThrough, thumpSound, toneBlip } from './revealVoices';

/** C major, from C5 to C7. */
const CHIME_NOTES = [523.25, 659.25, 783.99, 1046.5, 1318.5, 1568, 2093] as const;
const CHIME_STEP_S = 0.065;
/**
 * The ratios give a major chord with its octave: about 262, 330, 392 and 523 Hz. The drone lies
 * two octaves below the root.
 */
const CHORD = { rootHz: 261.6, ratios: [1, 1.26, 1.5, 2], droneHz: 65.4 } as const;
/**
 * Each note glides down to 94% of its pitch, the first from 880 to about 827 Hz.
 */
const SECRET_MOTIF = { notesHz: [880, 831, 587, 554], stepS: 0.13, sinksTo: 0.94 } as const;
/** The level from which each ornament plays. */
const FROM_LEVEL = { sparkle: 2, thump: 3, chord: 4, secret: 6 } as const;
/** A sound is scheduled this far ahead, so that its start is not cut. */
const LEAD_S = { short: 0.005, charge: 0.02, lidOpen: 0.03, lidClose: 0.02 } as const;
/**
 * Seconds that the lid's movement should take; they differ a little between a sounding and a
 * silent context.
 */
const LID_S = { open: 1.75, openSilent: 1.7, close: 0.95, closeSilent: 1 } as const;

function canPlay(audio: RevealAudio | null): audio is RevealAudio {
  // Null, a suspended context and a closed one all fail here, so past this check the callers may
  // use audio without testing it again.
  return audio?.ctx.state === 'running';
}

export function popSound(audio: RevealAudio | null): void {
  if (!canPlay(audio)) return;
  const at = audio.ctx.currentTime + LEAD_S.short;
  toneBlip(audio, at, { wave: 'triangle', hz: 720, dur: 0.08, peak: 0.05 });
  // The higher blip starts 50 ms in, while the first, 80 ms long, still sounds, so the two are
  // heard as one rising pop.
  toneBlip(audio, at + 0.05, { wave: 'triangle', hz: 960, dur: 0.1, peak: 0.04 });
}

export function whooshSound(audio: RevealAudio | null): void {
  if (!canPlay(audio)) return;
  const at = audio.ctx.currentTime + LEAD_S.short;
  noiseBurst(audio, at, { filter: 'bandpass', hz: 1400, q: 0.9, dur: 0.22, peak: 0.09 });
  noiseBurst(audio, at + 0.08, { filter: 'highpass', hz: 3200, q: 0.7, dur: 0.18, peak: 0.05 });
}

/** One tick of a roll of `count`, which rises by 1.6 octaves. */
export function tickSound(audio: RevealAudio | null, index = 0, count = 1): void {
  if (!canPlay(audio)) return;
  // The last tick, index count - 1, reaches 1. A roll of one would divide by zero without the max.
  // Index 5 of 11 is halfway, so its pitch is 330 × 2^0.8, about 575 Hz.
  const progress = clamp(index / Math.max(1, count - 1), 0, 1);
  const hz = 330 * 2 ** (1.6 * progress);
  const at = audio.ctx.currentTime + LEAD_S.short;
  toneBlip(audio, at, { wave: 'triangle', hz, toHz: 1.02 * hz, dur: 0.045, peak: 0.018 + 0.04 * progress });
}

/** The charge and the hit that ends it. Answers the seconds until the hit. */
export function chargeSound(audio: RevealAudio | null, rarityLevel: number, { skipCharge = false } = {}): number {
  // Keeps the level within the tables, whatever number comes in.
  const level = clamp(rarityLevel, 0, FROM_LEVEL.secret);
  // Worked out before the check for sound, so that a silent reveal waits just as long as one that
  // is heard.
  const chargeS = skipCharge ? 0 : CHARGE_SECONDS[level];
  if (!canPlay(audio)) return chargeS;
  const start = audio.ctx.currentTime + LEAD_S.charge;
  if (chargeS > 0) riser(audio, start, chargeS, level);
  // Charge and hit are both scheduled now, on the audio clock. The highest level has its motif in
  // place of the chime, not on top of it.
  if (level === FROM_LEVEL.secret) secretMotif(audio, start + chargeS);
  else chime(audio, start + chargeS, level);
  return chargeS;
}

function riser(audio: RevealAudio, at: number, length: number, level: number): void {
  const { ctx, out } = audio;
  const source = oscillatorNode(ctx, 'sawtooth', 110);
  const [filter, gain] = [filterNode(ctx, 'lowpass', 300), gainNode(ctx, SILENCE)];
  // At level 4 the pitch climbs from 110 to 380 Hz while the filter opens from 300 to 4000 Hz, so
  // the riser grows brighter as it rises.
  rampBetween(source.frequency, 110, 220 + 40 * level, at, length);
  rampBetween(filter.frequency, 300, 1200 + 700 * level, at, length);
  strike(gain.gain, at, 0.035 + 0.006 * level, 0.9 * length, length + 0.05);
  // The source runs 0.1 s past the charge, longer than the 0.05 s given to the gain, so that its
  // stop is not heard as a click.
  playThrough(source, [filter, gain], out, at, at + length + 0.1);

  // A heartbeat that quickens towards the hit.
  const beats = level >= FROM_LEVEL.sparkle ? 2 + level : 0;
  for (let beat = 0; beat < beats; beat++) {
    const share = beat / beats;
    // The square brings the beats closer together. Of six beats at level 4, the first falls at 0,
    // the second at 0.31 and the last at 0.97 of the length, each stronger than the one before.
    thumpSound(audio, at + length * (1 - (1 - share) ** 2), 0.05 + 0.015 * level * share);
  }
}

function chime(audio: RevealAudio, at: number, level: number): void {
  // Two notes at level 0 and all seven at level 5, so each level up to there climbs one note
  // higher.
  const notes = CHIME_NOTES.slice(0, 2 + level);
  const sparkles = level >= FROM_LEVEL.sparkle;
  notes.forEach((hz, note) => {
    const noteAt = at + CHIME_STEP_S * note;
    toneBlip(audio, noteAt, { wave: 'triangle', hz, dur: 0.26 + 0.05 * level, peak: 0.07 + 0.01 * level });
    // A short, quiet echo an octave above each note.
    if (sparkles) toneBlip(audio, noteAt + 0.01, { wave: 'sine', hz: 2 * hz, dur: 0.2, peak: 0.025 });
  });
  if (sparkles) {
    const [dur, peak] = [0.35 + 0.12 * level, 0.035 + 0.01 * level];
    noiseBurst(audio, at, { filter: 'highpass', hz: 5200, q: 0.6, dur, peak });
  }
  if (level >= FROM_LEVEL.thump) thumpSound(audio, at, 0.12 + 0.02 * level);
  // The chord enters one step after the last note: at level 4, six notes put it 0.39 s after the
  // hit, and it lasts 1.1 s. Level 5 holds it for 1.4 s.
  if (level >= FROM_LEVEL.chord) chord(audio, at + CHIME_STEP_S * notes.length, 1.1 + 0.3 * (level - FROM_LEVEL.chord));
}

function chord(audio: RevealAudio, at: number, length: number): void {
  for (const ratio of CHORD.ratios) {
    toneBlip(audio, at, { wave: 'triangle', hz: CHORD.rootHz * ratio, dur: length, peak: 0.035 });
  }
  // The drone keeps its 0.9 s at each level, so the chord rings on above it.
  toneBlip(audio, at, { wave: 'sawtooth', hz: CHORD.droneHz, dur: 0.9, peak: 0.04 });
}

function secretMotif(audio: RevealAudio, at: number): void {
  const { notesHz, stepS, sinksTo } = SECRET_MOTIF;
  for (const [note, hz] of notesHz.entries()) {
    // The notes start 0.13 s apart but last 0.8 s, so all four overlap.
    toneBlip(audio, at + stepS * note, { wave: 'sine', hz, toHz: sinksTo * hz, dur: 0.8, peak: 0.07 });
  }
  // A low voice falls an octave beneath the motif; at 1.4 s it outlasts the last note, which ends
  // at 1.19 s.
  toneBlip(audio, at, { wave: 'triangle', hz: 110, toHz: 55, dur: 1.4, peak: 0.1 });
}

/** The latch, the hinge and the stop. Answers the seconds that the lid should take. */
export function lidOpenSound(audio: RevealAudio | null): number {
  if (!canPlay(audio)) return LID_S.openSilent;
  const at = audio.ctx.currentTime + LEAD_S.lidOpen;
  noiseBurst(audio, at, { filter: 'highpass', hz: 2400, q: 1, dur: 0.05, peak: 0.16 });
  thumpSound(audio, at + 0.04, 0.12);
  // The creak ends at 0.22 + 1.35 = 1.57 s, just before the noise and thump of the stop. These
  // times belong together: a longer creak would run into the stop.
  creakSweep(audio, at + 0.22, 1.35, 'rises');
  noiseBurst(audio, at + 1.58, { filter: 'bandpass', hz: 3200, q: 0.8, dur: 0.32, peak: 0.06 });
  thumpSound(audio, at + 1.62, 0.08);
  return LID_S.open;
}

export function lidCloseSound(audio: RevealAudio | null): number {
  if (!canPlay(audio)) return LID_S.closeSilent;
  const at = audio.ctx.currentTime + LEAD_S.lidClose;
  creakSweep(audio, at, 0.7, 'falls');
  // The thump and the click share one moment, 0.02 s after the creak ends, so they are heard as a
  // single impact.
  thumpSound(audio, at + 0.72, 0.2);
  noiseBurst(audio, at + 0.72, { filter: 'highpass', hz: 2000, q: 1, dur: 0.06, peak: 0.12 });
  return LID_S.close;
}
