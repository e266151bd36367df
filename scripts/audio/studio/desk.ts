// The mixing desk: it has every part of a piece played onto a ring of tape, sets the parts against each other and
// masters the sum.
import { type Random, seededRandom } from '@/base/seededGenerators';
import { midiToHz } from '@/sound/music/ProceduralMusic';
import { white } from '@/sound/synth/sampleTools';
import { amplified, echo, limited, loudnessDb, lowCut, mixInto, narrowed, reverb } from './effects';
import type { Instrument } from './instruments';
import { BAR, type Phrase, type Written } from './notation';
import { fromDb, type Stereo, silence, toSamples } from './signal';

/** From which bar to which, counted from 1 and both included. */
type Entry = readonly [firstBar: number, lastBar: number, phrase: Phrase];

/** One player, and the channel of the desk that they play into. */
export interface Part {
  instrument: Instrument;
  /** How loud the part is while it plays, against the others, whatever its instrument puts out. */
  db: number;
  plays: readonly Entry[];
  /** From -1, left, to 1. */
  pan?: number;
  /** Played twice, once for each side. */
  doubled?: boolean;
  lowCutHz?: number;
  /** Shares sent to the echo and to the room. */
  echo?: number;
  room?: number;
  /** How far, up to 1, it gives way to each stroke of the part named `kick`. */
  pump?: number;
  /** How far each note may miss its time, in seconds. */
  loose?: number;
}

export interface Piece {
  bpm: number;
  bars: number;
  /** The share of a step by which every second sixteenth comes late. */
  swing?: number;
  roomSeconds: number;
  /** Against the other pieces. */
  db?: number;
  parts: Readonly<Record<string, Part>>;
}

/**
 * The ceiling leaves room for the overshoot of lossy coding. Sides that are a little drawn in leave it more bits for the
 * middle, which is all that a phone held upright plays.
 */
const MASTER = { loudnessDb: -10.5, ceilingDb: -2.2, lowCutHz: 30, width: 0.7, passes: 3 } as const;
/** A key comes up a little before the next goes down, and no two strokes are alike. */
const TOUCH = { liftSteps: 0.2, unevenness: 0.06 } as const;
const PUMP = { downSeconds: 0.005, beats: 0.62 } as const;
const ECHO_STEPS = { left: 3, right: 4 } as const;
const SEED = 0xc0de;

function stepSeconds({ bpm }: Piece): number {
  return 60 / bpm / 4;
}

export function produce(piece: Piece): Stereo {
  const step = stepSeconds(piece);
  const length = toSamples(piece.bars * BAR * step);
  const [mix, toEcho, toRoom] = [silence(length), silence(length), silence(length)];
  const random = seededRandom(SEED);
  for (const part of Object.values(piece.parts)) {
    const played = perform(piece, part, length, random);
    const tape = part.lowCutHz ? lowCut(played, part.lowCutHz) : played;
    if (part.pump) pump(tape, piece, part.pump);
    const fader = fromDb(part.db - loudnessDb(tape));
    mixInto(mix, tape, fader);
    mixInto(toEcho, tape, fader * (part.echo ?? 0));
    mixInto(toRoom, tape, fader * (part.room ?? 0));
  }
  mixInto(mix, echo(toEcho, [ECHO_STEPS.left * step, ECHO_STEPS.right * step]), 1);
  mixInto(mix, reverb(toRoom, piece.roomSeconds), 1);
  return master(lowCut(narrowed(mix, MASTER.width), MASTER.lowCutHz), MASTER.loudnessDb + (piece.db ?? 0));
}

function notesOf({ plays }: Part): Written[] {
  return plays.flatMap(([firstBar, lastBar, phrase]) => {
    const notes: Written[] = [];
    for (let from = (firstBar - 1) * BAR; from < lastBar * BAR; from += phrase.steps) {
      notes.push(...phrase.notes.map((note) => ({ ...note, at: from + note.at })));
    }
    return notes.filter(({ at }) => at < lastBar * BAR);
  });
}

function perform(piece: Piece, part: Part, length: number, random: Random): Stereo {
  const step = stepSeconds(piece);
  const tape = silence(length);
  const angle = (((part.pan ?? 0) + 1) * Math.PI) / 4;
  const sides = [Math.cos(angle), Math.sin(angle)];
  const notes = notesOf(part);
  for (const [index, { at, steps, pitch, force }] of notes.entries()) {
    const before = notes[index - 1];
    const slurred = before !== undefined && before.at + before.steps === at;
    const note = {
      hz: midiToHz(pitch),
      fromHz: midiToHz(slurred ? before.pitch : pitch),
      held: (steps - TOUCH.liftSteps) * step,
      force: force * (1 - TOUCH.unevenness * random()),
      random,
    };
    const start = length + toSamples((at + (at % 2) * (piece.swing ?? 0)) * step + (part.loose ?? 0) * white(random));
    const first = part.instrument(note);
    for (const [side, take] of [first, part.doubled ? part.instrument(note) : first].entries()) {
      const gain = sides[side] * note.force;
      for (let n = 0; n < take.length; n++) tape[side][(start + n) % length] += gain * take[n];
    }
  }
  return tape;
}

function pump(tape: Stereo, piece: Piece, depth: number): void {
  const [down, back] = [toSamples(PUMP.downSeconds), toSamples((PUMP.beats * 60) / piece.bpm)];
  const { length } = tape[0];
  for (const { at } of notesOf(piece.parts.kick)) {
    const stroke = length + toSamples(at * stepSeconds(piece));
    for (let n = -down; n < back; n++) {
      const dip = n < 0 ? 1 + n / down : Math.cos((Math.PI * n) / (2 * back)) ** 2;
      for (const side of tape) side[(stroke + n) % length] *= 1 - depth * dip;
    }
  }
}

/** The limiter takes some loudness away, so each pass makes up for what the one before lost. */
function master(mix: Stereo, targetDb: number): Stereo {
  let [mastered, gainDb] = [mix, 0];
  for (let pass = 0; pass < MASTER.passes; pass++) {
    gainDb += targetDb - loudnessDb(mastered);
    mastered = limited(amplified(mix, gainDb), fromDb(MASTER.ceilingDb));
  }
  return mastered;
}
