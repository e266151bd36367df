// How the pieces are written down. Time is counted in sixteenth notes, sixteen to a bar, and pitch in MIDI numbers.

export const BAR = 16;
export const OCTAVE = 12;

export interface Written {
  at: number;
  steps: number;
  pitch: number;
  force: number;
}

/** Notes with a length: a phrase that is too short for its section is repeated. */
export interface Phrase {
  steps: number;
  notes: readonly Written[];
}

export interface Chord {
  root: number;
  /** The voicing, from the lowest note up. */
  tones: readonly number[];
}

const SEMITONES: Readonly<Record<string, number>> = { C: 0, D: 2, E: 4, F: 5, G: 7, A: 9, B: 11 };
const FORCE = { accent: 1, plain: 0.8, ghost: 0.38 } as const;
const STROKES: Readonly<Record<string, number>> = { X: FORCE.accent, x: FORCE.plain, o: FORCE.ghost };

/** `F#4` or `Bb2`. Middle C is `C4`. */
function pitchOf(name: string): number {
  const [, letter, accidental, octave] = /^([A-G])([#b]?)(\d)$/.exec(name) ?? [];
  if (!letter) throw new Error(`"${name}" is no note`);
  return OCTAVE * (Number(octave) + 1) + SEMITONES[letter] + Number(accidental === '#') - Number(accidental === 'b');
}

/** The bass note, then the voicing: `E2 / G3 B3 E4`. */
export function chord(text: string): Chord {
  const [root, voicing] = text.split(' / ');
  return { root: pitchOf(root), tones: voicing.split(' ').map(pitchOf) };
}

/** One text for each bar, of notes with their lengths: `E5:6 -:2 B4:8`. A `-` rests, and a `~` holds the note before. */
export function melody(...bars: string[]): Phrase {
  const notes: Written[] = [];
  let at = 0;
  for (const [index, bar] of bars.entries()) {
    for (const word of bar.split(' ')) {
      const [name, length] = word.split(':');
      const steps = Number(length);
      if (name === '~') notes[notes.length - 1].steps += steps;
      else if (name !== '-')
        notes.push({ at, steps, pitch: pitchOf(name), force: steps > 2 ? FORCE.accent : FORCE.plain });
      at += steps;
    }
    if (at !== (index + 1) * BAR) throw new Error(`The bar "${bar}" is not ${BAR} steps long`);
  }
  return { steps: at, notes };
}

/** A grid has one sign for each step: `.` rests and `-` holds. Spaces only help the eye. */
function readGrid(grid: string): { steps: number; hits: { at: number; steps: number; sign: string }[] } {
  const signs = grid.replaceAll(' ', '');
  if (signs.length % BAR !== 0) throw new Error(`The grid "${grid}" does not fill whole bars`);
  const hits = [...signs.matchAll(/([^.-])-*/g)].map((hit) => ({ at: hit.index, steps: hit[0].length, sign: hit[1] }));
  return { steps: signs.length, hits };
}

/** A grid of strokes: `X` accented, `x` plain, `o` ghosted. */
export function beat(grid: string, note = 'A2'): Phrase {
  const { steps, hits } = readGrid(grid);
  return { steps, notes: hits.map((hit) => ({ ...hit, pitch: pitchOf(note), force: STROKES[hit.sign] })) };
}

/** Repeats a grid through the chords, one to a bar, and asks `voice` what each sign means under its chord. */
function follow(
  chords: readonly Chord[],
  grid: string,
  voice: (sign: string, chord: Chord, next: Chord) => readonly number[],
): Phrase {
  const { steps, hits } = readGrid(grid);
  const notes = chords.flatMap((now, bar) =>
    hits
      .filter(({ at }) => Math.floor(at / BAR) === bar % (steps / BAR))
      .flatMap((hit) => {
        const at = bar * BAR + (hit.at % BAR);
        const force = STROKES[hit.sign] ?? (at % 4 === 0 ? FORCE.accent : FORCE.plain);
        const pitches = voice(hit.sign, now, chords[(bar + 1) % chords.length]);
        return pitches.map((pitch) => ({ at, steps: hit.steps, pitch, force }));
      }),
  );
  return { steps: chords.length * BAR, notes };
}

/** The whole voicing on each stroke. `>` plays the next bar's chord ahead of its time. */
export function comp(chords: readonly Chord[], grid = 'X--- ---- ---- ----'): Phrase {
  return follow(chords, grid, (sign, now, next) => (sign === '>' ? next : now).tones);
}

/** A digit is a place in the voicing, counted from 1 and on into the octaves above. */
export function arpeggio(chords: readonly Chord[], grid: string): Phrase {
  return follow(chords, grid, (sign, { tones }) => {
    const place = Number(sign) - 1;
    return [tones[place % tones.length] + OCTAVE * Math.floor(place / tones.length)];
  });
}

const BASS_INTERVALS: Readonly<Record<string, number>> = { 1: 0, 5: 7, 8: OCTAVE };

/** `1` is the root, `5` the fifth and `8` the octave; `>` is the next bar's root ahead of its time. */
export function bassLine(chords: readonly Chord[], grid: string): Phrase {
  return follow(chords, grid, (sign, now, next) => [sign === '>' ? next.root : now.root + BASS_INTERVALS[sign]]);
}

export function transposed({ steps, notes }: Phrase, semitones: number): Phrase {
  return { steps, notes: notes.map((note) => ({ ...note, pitch: note.pitch + semitones })) };
}

/** A crescendo from the first step to the last. */
export function swelling({ steps, notes }: Phrase): Phrase {
  return { steps, notes: notes.map((note) => ({ ...note, force: note.force * (0.3 + (0.7 * note.at) / steps) })) };
}
