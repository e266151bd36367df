/**
 * The sounds of what happens in a race. The caller decides when; a cue plays its recorded clip where one is listed, and
 * its score otherwise.
 */
import { clamp } from '@/base/maths';
import { between } from '@/base/seededGenerators';
import { liveGraph } from '../contextLife';
import { takeRemoteSlot } from '../engine/exhaustSounds';
import { toneLoop } from '../graph/loops';
import { SILENCE } from '../graph/nodes';
import { within } from '../graph/soundGraph';
import { ATTACK, playFile, shapeSlide, sweep, sweepAt, tone, toneAt } from '../oneShots';
import { forgetWritten, glide } from '../paramWriter';
import type { SoundEngine } from '../SoundEngine';
import { hornOrStd, hornVoice } from './horns';
import { playScore, type Score, semitonesAbove } from './score';

/**
 * Shared with `playRemoteNitro`, which spreads these values and replaces the peaks, so a change of
 * pitch or length is heard in both boosts, while 0.35 and 0.3 hold for the player's own.
 */
const NITRO_RUSH = { filter: 'bandpass', hz: 350, toHz: 3200, dur: 0.55, peak: 0.35, q: 0.8 } as const;
const NITRO_KICK = { wave: 'sine', hz: 55, toHz: 110, dur: 0.4, peak: 0.3 } as const;

/** The cues that never vary, by the key of their clip: the clip's level, and the score that stands in for it. */
const CUES = {
  beep: { level: 0.7, score: [{ wave: 'square', hz: 660, dur: 0.16, peak: 0.08 }] },
  go: { level: 0.7, score: [{ wave: 'square', hz: 1320, dur: 0.35, peak: 0.08 }] },
  boostStart: { level: 0.8, score: [NITRO_RUSH, NITRO_KICK] },
  busted: {
    level: 0.9,
    score: [
      { wave: 'square', hz: 520, toHz: 260, dur: 0.35, peak: 0.09 },
      { wave: 'square', hz: 390, toHz: 180, dur: 0.5, peak: 0.09, delay: 0.3 },
      { wave: 'sine', hz: 90, toHz: 40, dur: 0.6, peak: 0.5, delay: 0.05 },
    ],
  },
  escape: {
    level: 0.9,
    score: [660, 880, 1320].map((hz, i) => ({ wave: 'triangle', hz, dur: 0.16, peak: 0.12, delay: 0.09 * i })),
  },
  detectorAlert: {
    level: 0.8,
    score: [1900, 2300, 2800].map((hz, i) => ({ wave: 'square', hz, dur: 0.07, peak: 0.07, delay: 0.09 * i })),
  },
} satisfies Record<string, { level: number; score: Score }>;

/**
 * Both layers start at once. The metal that rings after them is kept apart, because its delays are
 * drawn anew for each hit and a score is fixed.
 */
const BREAK_IMPACT: Score = [
  { filter: 'lowpass', hz: 2600, toHz: 300, dur: 0.45, peak: 0.7, q: 0.8 },
  { wave: 'sine', hz: 140, toHz: 60, dur: 0.25, peak: 0.5 },
];
const BREAK_METAL_HZ = [820, 1240, 1710] as const;

/**
 * A falling thump, a closing noise, and five quiet square tones that each sink to 86% of their
 * pitch, as from 310 to 266.6 Hz. Those five are not whole multiples of one another, so they clang
 * instead of forming a chord.
 */
const CRASH_IMPACT: Score = [
  { wave: 'sine', hz: 110, toHz: 34, dur: 0.7, peak: 1 },
  { filter: 'lowpass', hz: 2600, toHz: 120, dur: 1.1, peak: 0.95, q: 0.7 },
  ...[310, 457, 693, 1021, 1370].map(
    (hz) => ({ wave: 'square', hz, toHz: 0.86 * hz, dur: 0.32, peak: 0.028 }) as const,
  ),
];
/**
 * Nineteen voices in all, on top of the seven of `CRASH_IMPACT`.
 */
const CRASH_DEBRIS = { crunches: 4, shards: 9, pings: 6 } as const;

/**
 * The delays let the click of the lever in `playShift` speak first; the two notes then rise over
 * its end.
 */
const PERFECT_SHIFT: Score = [
  { wave: 'sine', hz: 1320, dur: 0.06, peak: 0.035, delay: 0.03 },
  { wave: 'sine', hz: 1760, dur: 0.08, peak: 0.025, delay: 0.07 },
];
/**
 * The second buzz starts 0.09 s in and the first lasts 0.07 s, so a gap of 20 ms keeps them apart
 * as two knocks.
 */
const SHIFT_DENIED: Score = [
  { wave: 'square', hz: 95, toHz: 80, dur: 0.07, peak: 0.03 },
  { wave: 'square', hz: 95, toHz: 80, dur: 0.07, peak: 0.025, delay: 0.09 },
];

/** Up to ten beeps a second come from one oscillator. */
const DETECTOR = {
  K: [{ hz: 1750, toHz: 1750, at: 0, dur: 0.06 }],
  Ka: [0, 0.065].map((at) => ({ hz: 2350, toHz: 2950, at, dur: 0.045 })),
  tau: 0.01,
} as const;

/** The chime of a near miss climbs a semitone with each step of the combo, up to a fifth. */
const MOST_COMBO_SEMITONES = 7;

/**
 * The score is a fallback and never sounds on top of the clip. It is given no bus, so it goes to
 * whatever `audio.cur` holds when this is called.
 */
function playCue(audio: SoundEngine, key: keyof typeof CUES): void {
  if (!playFile(audio, key, CUES[key].level)) playScore(audio, CUES[key].score);
}

export function playCountdown(audio: SoundEngine, go: boolean): void {
  playCue(audio, go ? 'go' : 'beep');
}

export function playBoostStart(audio: SoundEngine): void {
  // The call has to stay inside the callback, since `playScore` reads its default bus at the
  // moment it is called.
  within(audio, 'nitro', () => playCue(audio, 'boostStart'));
}

export function playBusted(audio: SoundEngine): void {
  playCue(audio, 'busted');
}

/** The jingle of any success. */
export function playEscape(audio: SoundEngine): void {
  playCue(audio, 'escape');
}

export function playDetectorAlert(audio: SoundEngine): void {
  playCue(audio, 'detectorAlert');
}

/** `side` is -1 for the left and 1 for the right. */
export function playNearMiss(audio: SoundEngine, side: number, combo: number): void {
  // A side of -1 or 1 gives 0.75, short of a hard left or right; the clamp matters for a side
  // beyond about 1.33.
  const pan = clamp(0.75 * side, -1, 1);
  // The clip replaces the whoosh alone. The chime below plays in both cases, as its pitch depends
  // on the combo and no fixed recording could follow it.
  if (!playFile(audio, 'nearMiss', 0.9, pan)) {
    sweep(audio, { filter: 'bandpass', hz: 2600, toHz: 420, dur: 0.42, peak: 0.6, q: 1.3, pan });
  }
  // A combo of 1 gives 0 semitones, 4 gives 3 (1175 Hz becomes about 1397), and from 8 on it stays
  // at 7. There is no lower limit: a combo of 0 would sound a semitone below the first chime.
  const semitones = Math.min(combo - 1, MOST_COMBO_SEMITONES);
  tone(audio, { wave: 'sine', hz: semitonesAbove(1175, semitones), dur: 0.09, peak: 0.1 });
  // Both notes move by the same number of semitones, so the interval between them, about a fourth,
  // survives any combo.
  tone(audio, { wave: 'sine', hz: semitonesAbove(1568, semitones), dur: 0.14, peak: 0.1, delay: 0.07 });
}

/** A hit that the car survives. */
export function playBreak(audio: SoundEngine): void {
  // Here the clip stands for the whole sound, unlike in `playNearMiss`.
  if (playFile(audio, 'breakThrough', 0.9)) return;
  playScore(audio, BREAK_IMPACT);
  for (const hz of BREAK_METAL_HZ) {
    // Each piece sinks to 80% of its pitch, as from 820 to 656 Hz, and its random delay keeps two
    // hits from sounding alike.
    tone(audio, { wave: 'square', hz, toHz: 0.8 * hz, dur: 0.12, peak: 0.04, delay: 0.08 * audio.random() });
  }
}

export function playRivalPass(audio: SoundEngine, side: number): void {
  const pan = clamp(0.8 * side, -1, 1);
  within(audio, 'others', () => {
    // The pan is given to the rush of air and not to the low tone under it.
    sweep(audio, { filter: 'bandpass', hz: 1800, toHz: 300, dur: 0.7, peak: 0.35, q: 0.8, pan });
    tone(audio, { wave: 'sawtooth', hz: 190, toHz: 110, dur: 0.6, peak: 0.05 });
  });
}

export function playCrash(audio: SoundEngine): void {
  // Comes before the clip is tried, because the early return would otherwise leave the hiss
  // running under a recorded crash.
  cutNitroHiss(audio);
  if (playFile(audio, 'crash', 1)) return;
  playScore(audio, CRASH_IMPACT);
  const draw = (from: number, to: number) => between(audio.random, from, to);
  for (let i = 0; i < CRASH_DEBRIS.crunches; i++) {
    // The crunches come at a steady 50 ms, at 0.04, 0.09, 0.14 and 0.19 s; pitch and place are
    // what vary.
    const crunch = { hz: draw(900, 1600), toHz: draw(300, 500), pan: draw(-0.4, 0.4), delay: 0.04 + 0.05 * i };
    sweepAt(audio, { ...crunch, filter: 'bandpass', dur: 0.12, peak: 0.35 });
  }
  for (let i = 0; i < CRASH_DEBRIS.shards; i++) {
    // The shards are scattered in time as well, and the last can start 0.46 s in, well after the
    // crunches.
    const shard = { hz: draw(5000, 8000), toHz: 3500, pan: draw(-0.7, 0.7), delay: draw(0.06, 0.46) };
    sweepAt(audio, { ...shard, filter: 'highpass', dur: 0.05, peak: 0.16 });
  }
  for (let i = 0; i < CRASH_DEBRIS.pings; i++) {
    // Start and end pitch are drawn independently, so one ping may rise while another falls.
    const ping = { hz: draw(2800, 5200), toHz: draw(2600, 5000), delay: draw(0.08, 0.43) };
    toneAt(audio, { ...ping, wave: 'sine', dur: 0.09, peak: 0.05 });
  }
}

function cutNitroHiss(audio: SoundEngine): void {
  // Without running loops there is no hiss to cut, and the crash goes on as usual.
  const hiss = audio.engine.loops?.hiss.gain;
  if (!hiss) return;
  // Changes already scheduled from now on must go first, or one of them would bring the hiss back
  // after the zero is set.
  hiss.gain.cancelScheduledValues(hiss.context.currentTime);
  hiss.gain.setValueAtTime(0, hiss.context.currentTime);
  // The gain was changed directly and not through `glide`, so what the writer last noted for it no
  // longer holds.
  forgetWritten(audio, hiss.gain);
}

/** One beep of the radar detector: `Ka` for a police car, `K` for a roadblock. `strength` is its nearness, 0 to 1. */
export function playDetector(audio: SoundEngine, band: 'Ka' | 'K', strength: number): void {
  // The clip's level runs from 0.5 to 0.9 with nearness; the synthesised beep below follows the
  // same strength with peaks from 0.05 to 0.11.
  if (playFile(audio, 'detector', 0.5 + 0.4 * strength)) return;
  const { world } = audio;
  const graph = liveGraph(audio);
  if (!graph) return;
  // Built at the first beep that needs it and kept in `world` for the later ones. The pitch given
  // here is merely a start, as the slides below set it for either band.
  world.detector ??= toneLoop(audio, 'square', DETECTOR.K[0].hz, graph.buses.fx);
  const { osc, gain } = world.detector;
  const now = graph.ctx.currentTime;
  // Beeps can overlap: at ten a second the next one comes after 0.1 s, while `Ka` ends at 0.065 +
  // 0.045 = 0.11 s. The closing fade of the previous beep is then still pending and would mute the
  // new one just after its start.
  osc.frequency.cancelScheduledValues(now);
  gain.gain.cancelScheduledValues(now);
  // Back into the graph, which it leaves again once the last chirp has died away.
  glide(audio, gain.gain, SILENCE, now, DETECTOR.tau);
  let end = now;
  for (const { hz, toHz, at, dur } of DETECTOR[band]) {
    shapeSlide(osc.frequency, gain.gain, { hz, toHz, dur, peak: 0.05 + 0.06 * strength }, now + at, ATTACK.tone);
    // The last chirp listed decides the end, so the chirps of a band must stay in order of time.
    end = now + at + dur;
  }
  glide(audio, gain.gain, 0, end, DETECTOR.tau);
}

/** The lever of the manual gearbox. */
export function playShift(audio: SoundEngine, direction: number, perfect = false): void {
  // A direction of 0 counts as a shift down. Up gives a click from 380 to 190 Hz over a thud from
  // 190 to 114 Hz; down starts them at 260 and 130 Hz.
  const hz = direction > 0 ? 190 : 130;
  tone(audio, { wave: 'square', hz: 2 * hz, toHz: hz, dur: 0.045, peak: 0.03 });
  tone(audio, { wave: 'sine', hz, toHz: 0.6 * hz, dur: 0.07, peak: 0.05 });
  if (perfect) playScore(audio, PERFECT_SHIFT);
}

export function playShiftDenied(audio: SoundEngine): void {
  playScore(audio, SHIFT_DENIED);
}

export function playRemoteNitro(audio: SoundEngine, level: number, pan: number): void {
  // Without a slot the boost is dropped, not put off until later.
  if (!takeRemoteSlot(audio)) return;
  within(audio, 'others', () => {
    // The overrides must follow the spread, or the player's own peak would win. At a level of 1
    // the rush peaks at 0.3 and the kick at 0.22, both below the player's own boost.
    sweep(audio, { ...NITRO_RUSH, peak: 0.3 * level, pan: clamp(pan, -1, 1), offset: 0.29 });
    tone(audio, { ...NITRO_KICK, peak: 0.22 * level });
  });
}

export function playHornAt(audio: SoundEngine, id: unknown, level = 1, pan = 0): void {
  const graph = liveGraph(audio);
  // The id may be anything, so it passes through `hornOrStd` before it is used to look up tones.
  if (graph) hornVoice(graph.buses.fx, hornOrStd(id), level, pan);
}

/** Both axles over a bump, `gap` seconds apart, and with `scrape` above 0 the floor of the car after them. */
export function playBump(audio: SoundEngine, strength: number, gap: number, scrape: number): void {
  // The level runs from 0.16 for the faintest bump to 0.5 at a strength of 1, and 0.5 gives 0.33.
  // The cap is on the upper side only.
  const level = 0.16 + 0.34 * Math.min(1, strength);
  within(audio, 'fx', () => {
    playAxle(audio, level, 0);
    playAxle(audio, 0.85 * level, gap);
    if (scrape > 0) playScrape(audio, scrape, gap);
  });
}

/**
 * Thump, knock and thud of air share one delay, so they fuse into a single hit. Their peaks keep
 * the ratio 1 to 0.35 to 0.6 at any level.
 */
function playAxle(audio: SoundEngine, level: number, delay: number): void {
  toneAt(audio, { wave: 'sine', hz: 118, toHz: 42, dur: 0.17, peak: level, delay });
  toneAt(audio, { wave: 'triangle', hz: 210, toHz: 70, dur: 0.07, peak: 0.35 * level, delay });
  sweepAt(audio, { filter: 'lowpass', hz: 900, toHz: 120, dur: 0.12, peak: 0.6 * level, delay });
}

function playScrape(audio: SoundEngine, scrape: number, gap: number): void {
  const grind = { dur: 0.2 + 0.08 * scrape, peak: 0.14 + 0.2 * scrape, delay: 0.17 };
  sweepAt(audio, { ...grind, filter: 'bandpass', hz: 4200, toHz: 1600 });
  sweepAt(audio, { filter: 'highpass', hz: 6500, toHz: 3000, dur: 0.14, peak: 0.08 + 0.12 * scrape, delay: 0.2 + gap });
  // These peaks have no fixed part, unlike those of the noise above, so the metallic ring vanishes
  // in a light scrape.
  for (const hz of [1870, 2630]) {
    toneAt(audio, { wave: 'square', hz, toHz: 0.93 * hz, dur: 0.09, peak: 0.012 * scrape, delay: 0.18 });
  }
}
