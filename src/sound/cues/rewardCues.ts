/** The sounds of the prize wheel and of a new level. The better the reward, the longer and richer its figure. */
import { clamp } from '@/base/maths';
import { within } from '../graph/soundGraph';
import { sweep, tone } from '../oneShots';
import type { SoundEngine } from '../SoundEngine';
import { playScore, type Score, semitonesAbove } from './score';

const SPIN_START: Score = [
  { filter: 'bandpass', hz: 400, toHz: 2400, dur: 0.45, peak: 0.35, q: 1.2 },
  { wave: 'sine', hz: 220, toHz: 440, dur: 0.25, peak: 0.06 },
];

/**
 * The semitones count from the root, and a tier takes the first 2 + tier of them. Tier 5 uses all
 * seven; from `hauntedTier` on, none is used.
 */
const WIN = {
  rootHz: 523.25,
  semitones: [0, 4, 7, 12, 16, 19, 24],
  noteGap: 0.075,
  shimmerTier: 2,
  chordTier: 4,
  hauntedTier: 6,
} as const;
/**
 * A major chord built on the root: its octave, about a third above that (2.52) and a fifth (3),
 * over a bass two octaves below the root. The delay is added on playing, since it depends on the
 * number of notes.
 */
const WIN_CHORD = [
  { wave: 'sawtooth', hz: 130.8, dur: 0.9, peak: 0.08 },
  { wave: 'triangle', hz: 2 * WIN.rootHz, dur: 1.1, peak: 0.12 },
  { wave: 'triangle', hz: 2.52 * WIN.rootHz, dur: 1.1, peak: 0.1 },
  { wave: 'triangle', hz: 3 * WIN.rootHz, dur: 1.1, peak: 0.09 },
] as const;
/** The rarest prize falls where the others rise. */
const HAUNTED_WIN: Score = [
  ...[880, 831, 587, 554].map(
    (hz, i) => ({ wave: 'sine', hz, toHz: 0.94 * hz, dur: 0.9, peak: 0.09, delay: 0.16 * i }) as const,
  ),
  { wave: 'triangle', hz: 110, toHz: 55, dur: 1.6, peak: 0.14, delay: 0.2 },
  { filter: 'highpass', hz: 9000, toHz: 1500, dur: 1.4, peak: 0.3, q: 0.8 },
];

const LEVEL_UP = {
  rootHz: 392,
  semitones: [0, 7, 12, 16, 19, 24],
  chordAt: 0.37,
  shimmerTier: 2,
  bassTier: 3,
  topTier: 4,
} as const;
/**
 * The rise ends at 0.32 s and the click fills 0.33 to 0.37 s, which is just where `chordAt` lets
 * the chord in. Move one and the others must follow.
 */
const LEVEL_UP_RISE: Score = [
  { wave: 'sine', hz: 110, toHz: 220, dur: 0.32, peak: 0.05 },
  { wave: 'square', hz: 380, toHz: 240, dur: 0.04, peak: 0.035, delay: 0.33 },
];
const LEVEL_UP_BASS = { wave: 'sine', hz: 98, toHz: 49, dur: 0.9, peak: 0.16, delay: LEVEL_UP.chordAt } as const;
/**
 * Starts at 0.75 s, over the ringing chord, two octaves above its root, and climbs by semitones.
 */
const LEVEL_UP_SPARKLE: Score = [0, 1, 2, 3].map((step) => {
  return { wave: 'sine', hz: semitonesAbove(1568, step), dur: 0.3, peak: 0.03, delay: 0.75 + 0.09 * step };
});

export function playSpinStart(audio: SoundEngine): void {
  playScore(audio, SPIN_START);
}

/** One peg of the wheel; `pace`, 0 to 1, raises its pitch. */
export function playSpinTick(audio: SoundEngine, pace: number): void {
  // Gives 1500 Hz at a standstill and 2400 Hz at full pace. The sine sits an octave lower and
  // falls in the same proportion, so the two stay one click.
  const hz = 1500 + 900 * pace;
  tone(audio, { wave: 'square', hz, toHz: 0.7 * hz, dur: 0.025, peak: 0.035 });
  tone(audio, { wave: 'sine', hz: 0.5 * hz, toHz: 0.35 * hz, dur: 0.04, peak: 0.06 });
}

export function playSpinWin(audio: SoundEngine, tier: number): void {
  // The haunted figure replaces the rising one entirely, for this tier and any above it.
  if (tier >= WIN.hauntedTier) {
    playScore(audio, HAUNTED_WIN);
    return;
  }
  // Tier 0 gets two notes and tier 3 gets five, spread over 0.3 s.
  const notes = WIN.semitones.slice(0, 2 + tier);
  const shimmers = tier >= WIN.shimmerTier;
  for (const [index, semitones] of notes.entries()) {
    const hz = semitonesAbove(WIN.rootHz, semitones);
    const delay = WIN.noteGap * index;
    // The notes last longer than the gap between them, so they pile up into a chord; a higher tier
    // makes them longer and louder.
    tone(audio, { wave: 'triangle', hz, dur: 0.22 + 0.04 * tier, peak: 0.09 + 0.012 * tier, delay });
    if (shimmers) tone(audio, { wave: 'sine', hz: 2 * hz, dur: 0.18, peak: 0.04, delay: delay + 0.01 });
  }
  if (shimmers) {
    sweep(audio, { filter: 'highpass', hz: 6000, toHz: 12000, dur: 0.6 + 0.1 * tier, peak: 0.18 + 0.03 * tier });
  }
  if (tier < WIN.chordTier) return;
  // Lands one gap after the last note: at 0.45 s for the six notes of tier 4, at 0.525 s for the
  // seven of tier 5.
  for (const note of WIN_CHORD) tone(audio, { ...note, delay: WIN.noteGap * notes.length });
}

export function playLevelUp(audio: SoundEngine, levelTier: number): void {
  // A whole number from 0 to 4, so 2.7 becomes 2 and 9 becomes 4. The test for equality with
  // `topTier` below relies on this.
  const tier = clamp(Math.floor(levelTier), 0, LEVEL_UP.topTier);
  within(audio, 'fx', () => {
    sweep(audio, { filter: 'bandpass', hz: 280, toHz: 2600 + 500 * tier, dur: 0.34, peak: 0.16 + 0.03 * tier, q: 1.4 });
    playScore(audio, LEVEL_UP_RISE);
    for (const [index, semitones] of LEVEL_UP.semitones.slice(0, 2 + tier).entries()) {
      const hz = semitonesAbove(LEVEL_UP.rootHz, semitones);
      // Steps of 30 ms strum the chord; at tier 4 the sixth note enters at 0.52 s.
      const delay = LEVEL_UP.chordAt + 0.03 * index;
      tone(audio, { wave: 'triangle', hz, dur: 0.55 + 0.12 * tier, peak: 0.07 + 0.01 * tier, delay });
    }
    if (tier >= LEVEL_UP.shimmerTier) {
      sweep(audio, { filter: 'highpass', hz: 5000, toHz: 11000, dur: 0.7 + 0.1 * tier, peak: 0.12 + 0.02 * tier });
    }
    if (tier >= LEVEL_UP.bassTier) tone(audio, LEVEL_UP_BASS);
    // The top tier has this on top of the shimmer and the bass, because the thresholds add up.
    if (tier === LEVEL_UP.topTier) playScore(audio, LEVEL_UP_SPARKLE);
  });
}
