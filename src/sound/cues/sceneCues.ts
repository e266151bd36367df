/** The sounds of staged moments: the passengers' slapstick, the seasonal roadside, and the 500 km world event. */
import { within } from '../graph/soundGraph';
import { e5Noise, type Sweep, type Tone, toneAt } from '../oneShots';
import type { SoundEngine } from '../SoundEngine';
import { playScore, type Score } from './score';

/**
 * Timing joins the parts of a sound: the second half of `boing` enters at 0.16 s, just before the
 * first ends, at the 620 Hz the first has risen to, so the ear follows one spring. `satisfies`
 * checks the scores and still keeps the exact names for the type below.
 */
const PASSENGER_SOUNDS = {
  boing: [
    { wave: 'sine', hz: 180, toHz: 620, dur: 0.18, peak: 0.22 },
    { wave: 'sine', hz: 620, toHz: 240, dur: 0.22, peak: 0.14, delay: 0.16 },
  ],
  slap: [
    { filter: 'highpass', hz: 4200, toHz: 900, dur: 0.09, peak: 0.5, q: 1.4 },
    { wave: 'square', hz: 140, toHz: 90, dur: 0.05, peak: 0.18 },
  ],
  whistleUp: [{ wave: 'sine', hz: 260, toHz: 1500, dur: 0.4, peak: 0.16 }],
  whistleDown: [{ wave: 'sine', hz: 1300, toHz: 180, dur: 0.55, peak: 0.16 }],
  hornDuck: [0, 0.09, 0.18, 0.27].map((delay) => ({
    wave: 'square',
    hz: 310,
    toHz: 260,
    dur: 0.075,
    peak: 0.2,
    delay,
  })),
  hornClown: [
    { wave: 'sawtooth', hz: 392, dur: 0.16, peak: 0.18 },
    { wave: 'sawtooth', hz: 329.6, dur: 0.22, peak: 0.18, delay: 0.17 },
  ],
  pop: [
    { filter: 'bandpass', hz: 1800, toHz: 500, dur: 0.07, peak: 0.4, q: 1.6 },
    { wave: 'sine', hz: 880, toHz: 660, dur: 0.05, peak: 0.12 },
  ],
  snore: [
    { wave: 'sawtooth', hz: 70, toHz: 95, dur: 0.32, peak: 0.1 },
    { wave: 'sawtooth', hz: 60, toHz: 45, dur: 0.22, peak: 0.08, delay: 0.3 },
  ],
  alarm: [740, 520, 740, 520, 740, 520].map((hz, i) => ({
    wave: 'square',
    hz,
    dur: 0.08,
    peak: 0.16,
    delay: 0.09 * i,
  })),
  hiss: [{ filter: 'highpass', hz: 6000, toHz: 2200, dur: 0.35, peak: 0.22, q: 0.7 }],
  thud: [{ wave: 'sine', hz: 130, toHz: 55, dur: 0.18, peak: 0.3 }],
} satisfies Record<string, Score>;

export type PassengerSound = keyof typeof PASSENGER_SOUNDS;

export function playPassengerSound(audio: SoundEngine, name: PassengerSound): void {
  // The bus is named here, so the sound does not depend on which one is current at the call.
  playScore(audio, PASSENGER_SOUNDS[name], 'fx');
}

const LAUGH_HZ = [880, 820, 760, 700, 640, 600] as const;
/**
 * Outlasts the laugh, whose last syllable starts at 0.05 + 0.17 * 5 = 0.9 s and ends at 1.32 s.
 */
const LAUGH_HUSH_SECONDS = 1.9;

/**
 * Sounds with a `formantHz` have neither `wave` nor `filter`, and so `playScore` hands them to
 * `voice`. The keys are plain strings, so a kind that is not listed is no type error.
 */
const SURPRISES: Readonly<Record<string, Score>> = {
  laugh: LAUGH_HZ.map((hz, i) => {
    // The last syllable is drawn out to 0.42 s; the others stop 40 ms before the next begins.
    const dur = i === LAUGH_HZ.length - 1 ? 0.42 : 0.13;
    return { formantHz: 1500, hz, toHz: 0.86 * hz, dur, peak: 0.05, delay: 0.05 + 0.17 * i };
  }),
  boo: [
    { formantHz: 520, hz: 210, toHz: 150, dur: 0.9, peak: 0.05 },
    { filter: 'lowpass', hz: 700, toHz: 200, dur: 0.9, peak: 0.05, q: 0.7, offset: 0.53 },
  ],
  thunder: [
    { filter: 'lowpass', hz: 260, toHz: 45, dur: 2.6, peak: 0.22, pan: -0.2, q: 0.7, offset: 0.41 },
    { filter: 'lowpass', hz: 160, toHz: 40, dur: 2, peak: 0.14, pan: 0.25, q: 0.7, offset: 0.77 },
  ],
  ghost: [
    { filter: 'bandpass', hz: 300, toHz: 2600, dur: 1.5, peak: 0.28, q: 0.7, offset: 0.31 },
    { wave: 'sine', hz: 660, toHz: 330, dur: 1.7, peak: 0.045, delay: 0.05 },
    { wave: 'sine', hz: 622, toHz: 300, dur: 1.7, peak: 0.035, delay: 0.14 },
    { wave: 'triangle', hz: 82, toHz: 52, dur: 1.4, peak: 0.06, delay: 0.1 },
  ],
  balloon: [
    { wave: 'sine', hz: 520, toHz: 1040, dur: 0.8, peak: 0.05 },
    { wave: 'sine', hz: 1040, toHz: 780, dur: 0.4, peak: 0.04, delay: 0.82 },
    { wave: 'triangle', hz: 196, toHz: 392, dur: 0.3, peak: 0.035, delay: 1.25 },
  ],
};

/** For every surprise without a sound of its own. */
const WING_BEATS: Score = [0.1, 0.17, 0.24, 0.31].map((offset, i) => {
  return { filter: 'lowpass', hz: 900, toHz: 300, dur: 0.18, peak: 0.12, q: 0.8, pan: i % 2 ? 0.4 : -0.4, offset };
});

export function playEventSurprise(audio: SoundEngine, kind: string): void {
  // The hush below needs the context's clock, so without a context nothing is played or hushed.
  if (!audio.context) return;
  // The laugh is sung right where the siren wails.
  if (kind === 'laugh') audio.world.sirenHushUntil = audio.context.currentTime + LAUGH_HUSH_SECONDS;
  // `Object.hasOwn` keeps a kind such as `constructor` from finding what all objects inherit,
  // which is no score; it gets the wing beats like other unknown kinds.
  playScore(audio, Object.hasOwn(SURPRISES, kind) ? SURPRISES[kind] : WING_BEATS, 'ambient');
}

/** What a world-event sound plays with. `ring` and `burst` scale each peak by the event's intensity. */
interface EventKit {
  /**
   * Each call moves the one sequence on, so a value depends on how many draws came before it.
   */
  draw(from: number, to: number): number;
  ring(sound: Tone): void;
  /**
   * Takes a draw of its own for the place in the noise, after those in its argument; `ring` takes
   * none.
   */
  burst(sound: Sweep): void;
}

/** Every player must hear the same event, so the draws are seeded, and their order is part of the sound. */
const EVENT_DRAWS = { seed: 24064, seedPerIntensity: 997, times: 1103515245, plus: 12345, mask: 0x7fffffff } as const;
const LATEST_NOISE_START = 0.9;

/** The event's countdown, which is the same at any intensity. */
const EVENT_SIGNALS = {
  tick: [
    { wave: 'triangle', hz: 620, toHz: 600, dur: 0.16, peak: 0.07 },
    { wave: 'sine', hz: 1240, toHz: 1200, dur: 0.1, peak: 0.025 },
  ],
  go: [
    { wave: 'triangle', hz: 930, toHz: 900, dur: 0.3, peak: 0.08 },
    { wave: 'sine', hz: 1860, toHz: 1800, dur: 0.22, peak: 0.03 },
  ],
} as const;

const CHIME_BELLS = [
  { hz: 1568, delay: 0 },
  { hz: 2093, delay: 0.05 },
  { hz: 2637, delay: 0.1 },
  { hz: 3136, delay: 0.16 },
] as const;

/**
 * Adding, removing or reordering a draw or a `burst` changes what follows it within that sound.
 * That includes the order of properties in an object, as they are evaluated as written. Each sound
 * gets a fresh kit, so the others are not affected.
 */
const EVENT_SOUNDS = {
  crack({ draw, ring, burst }) {
    for (let i = 0; i < 7; i++) {
      // The first split has i = 0 and so no delay, yet its draw is still taken. The seventh falls
      // between 0.12 and 0.36 s. With `pan` and the noise start, a split uses six draws.
      const split = { delay: i * draw(0.02, 0.06), hz: draw(1800, 3600), toHz: draw(500, 900), dur: draw(0.04, 0.09) };
      burst({ ...split, filter: 'bandpass', peak: 0.16, pan: draw(-0.5, 0.5), q: 3 });
    }
    burst({ filter: 'lowpass', hz: 1600, toHz: 90, dur: 0.9, peak: 0.3, q: 1.2, delay: 0.05 });
    burst({ filter: 'bandpass', hz: 600, toHz: 160, dur: 0.6, peak: 0.18, pan: draw(-0.3, 0.3), q: 2, delay: 0.12 });
    ring({ wave: 'sine', hz: 82, toHz: 34, dur: 0.7, peak: 0.32, delay: 0.03 });
  },
  rumble({ draw, ring, burst }) {
    burst({ filter: 'lowpass', hz: 140, toHz: 50, dur: 3.2, peak: 0.26, q: 0.8 });
    burst({ filter: 'lowpass', hz: 220, toHz: 60, dur: 2.6, peak: 0.16, pan: draw(-0.3, 0.3), q: 0.8, delay: 0.4 });
    ring({ wave: 'sine', hz: 48, toHz: 36, dur: 3, peak: 0.18 });
    for (let i = 0; i < 6; i++) {
      // The spread grows with i: the first stone falls at 0.3 s, the sixth between 1.55 and 2.55
      // s, still inside the long rumble of 3.2 s.
      const stone = { delay: 0.3 + i * draw(0.25, 0.45), hz: draw(900, 2200), toHz: 300, dur: 0.08 };
      burst({ ...stone, filter: 'bandpass', peak: 0.06, pan: draw(-0.6, 0.6), q: 4 });
    }
  },
  chime({ draw, ring, burst }) {
    for (const { hz, delay } of CHIME_BELLS) {
      // The bell starts up to 0.5% off and settles on its true pitch: 1568 Hz may begin anywhere
      // from about 1560 to 1576. The quieter partial below starts slightly above the octave, which
      // adds a shimmer.
      ring({ wave: 'sine', hz: hz * draw(0.995, 1.005), toHz: hz, dur: 0.9, peak: 0.035, delay });
      ring({ wave: 'sine', hz: 2.01 * hz, toHz: 2 * hz, dur: 0.35, peak: 0.01, delay });
    }
    burst({ filter: 'highpass', hz: 6000, toHz: 3000, dur: 0.12, peak: 0.05, pan: draw(-0.4, 0.4) });
  },
  boom({ draw, ring, burst }) {
    ring({ wave: 'sine', hz: 70, toHz: 22, dur: 1.8, peak: 0.45 });
    ring({ wave: 'triangle', hz: 140, toHz: 40, dur: 0.5, peak: 0.12 });
    burst({ filter: 'lowpass', hz: 3200, toHz: 60, dur: 2.2, peak: 0.42 });
    burst({ filter: 'bandpass', hz: 1200, toHz: 200, dur: 0.8, peak: 0.2, q: 1.5, delay: 0.02 });
    for (let i = 0; i < 18; i++) {
      // The debris waits half a second, so the blast is heard alone first, and may fall until 2.7
      // s, after the deep noise has ended at 2.2 s.
      const debris = { delay: draw(0.5, 2.7), hz: draw(1500, 4200), toHz: draw(600, 1200), dur: draw(0.03, 0.08) };
      burst({ ...debris, filter: 'bandpass', peak: draw(0.03, 0.08), pan: draw(-0.8, 0.8), q: 3 });
    }
  },
  crumble({ draw, ring, burst }) {
    burst({ filter: 'lowpass', hz: 900, toHz: 80, dur: 2.2, peak: 0.24 });
    ring({ wave: 'sine', hz: 60, toHz: 30, dur: 1.6, peak: 0.16 });
    for (let i = 0; i < 14; i++) {
      // The rocks may start at once, unlike the debris of `boom`, so the fall has no separate
      // first blow.
      const rock = { delay: draw(0, 1.8), hz: draw(700, 2400), toHz: draw(250, 600), dur: draw(0.05, 0.14) };
      burst({ ...rock, filter: 'bandpass', peak: draw(0.05, 0.12), pan: draw(-0.6, 0.6), q: 2.5 });
    }
  },
} satisfies Record<string, (kit: EventKit) => void>;

export type WorldEventSound = keyof typeof EVENT_SIGNALS | keyof typeof EVENT_SOUNDS;

export function playE5(audio: SoundEngine, kind: WorldEventSound, intensity = 1): void {
  within(audio, 'fx', () => {
    // The countdown takes neither kit nor intensity. This test also narrows `kind`, which is what
    // allows the lookup in `EVENT_SOUNDS` on the other branch.
    if (kind === 'tick' || kind === 'go') for (const signal of EVENT_SIGNALS[kind]) toneAt(audio, signal);
    else EVENT_SOUNDS[kind](eventKit(audio, intensity));
  });
}

/**
 * Makes the state anew at each call, so a repeated event at the same intensity repeats its draws
 * exactly.
 */
function eventKit(audio: SoundEngine, intensity: number): EventKit {
  // An intensity of 1 gives 24064 + 997 = 25061, and 0.5 gives 24064 + 498 = 24562. The floor
  // keeps the state whole.
  let state = EVENT_DRAWS.seed + Math.floor(EVENT_DRAWS.seedPerIntensity * intensity);
  const draw = (from: number, to: number): number => {
    // The product can exceed 2 ** 53 and is then rounded, in the same way wherever numbers are
    // doubles. Exact integer arithmetic, as with `Math.imul`, would yield another sequence and so
    // other sounds. The mask keeps 31 bits, so the state is never negative.
    state = (state * EVENT_DRAWS.times + EVENT_DRAWS.plus) & EVENT_DRAWS.mask;
    // The state runs from 0 to the mask itself, so both `from` and `to` can be reached.
    return from + ((to - from) * state) / EVENT_DRAWS.mask;
  };
  return {
    draw,
    ring: (sound) => toneAt(audio, { ...sound, peak: sound.peak * intensity }),
    // The offset comes after the spread and so replaces any that the sound brings along. Starting
    // at different places in the noise keeps bursts of the same shape from sounding like copies.
    burst: (sound) => e5Noise(audio, { ...sound, peak: sound.peak * intensity, offset: draw(0, LATEST_NOISE_START) }),
  };
}
