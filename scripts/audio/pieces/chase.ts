// "Giroflex": the race's chords over a broken beat. The lead wails between two notes like a siren, then runs for it.
import { MUSIC_TRACKS } from '@/sound/music/musicTracks';
import type { Piece } from '../studio/desk';
import { closedHat, crash, kick, openHat, riser, snare, tom } from '../studio/drums';
import { anthemLead, brassStab, growlingBass, pluck, reedLead, strings } from '../studio/instruments';
import { arpeggio, bassLine, beat, comp, melody, swelling } from '../studio/notation';
import { CHORUS, VERSE } from './highwayChords';

/**
 * Eight strings of one bar each, whose lengths must add up to sixteen steps, as in 3+3+3+3+2+2.
 * The two notes of each wail belong to the chord that VERSE has in that bar: B and E over Em, C
 * and E over C, D and G over G, D and A over D. A change to VERSE therefore means choosing new
 * pairs here.
 */
const siren = melody(
  'B5:3 E5:3 B5:3 E5:3 Bb5:2 A5:2',
  'G5:2 E5:4 -:4 E5:1 E5:1 G5:2 A5:2',
  'C6:3 E5:3 C6:3 E5:3 B5:2 A5:2',
  'G5:2 E5:4 -:4 E5:1 G5:1 A5:2 B5:2',
  'D6:3 G5:3 D6:3 G5:3 C6:2 B5:2',
  'A5:2 G5:4 -:4 G5:1 A5:1 B5:2 C6:2',
  'D6:3 A5:3 D6:3 A5:3 E6:2 D6:2',
  'A5:1 D6:1 A5:1 F#5:1 A5:1 F#5:1 D5:1 F#5:1 A5:6 -:2',
);
/**
 * Bars 2 and 6 repeat the rhythm of the bar before them at a higher pitch, following the step from
 * C to D in CHORUS. Bar 7 brings back the siren's rocking figure on E6 and B5, both notes of Bsus,
 * and the D#6 that opens bar 8 is the suspended E moving down into the B chord.
 */
const flight = melody(
  'E5:2 E5:1 G5:3 E5:2 B5:3 A5:3 G5:2',
  'F#5:2 F#5:1 A5:3 F#5:2 D6:3 C6:3 A5:2',
  'B5:6 G5:2 E6:4 D6:2 B5:2',
  'Bb5:1 A5:1 G5:2 E5:6 B4:1 D5:1 E5:1 G5:1 A5:1 B5:1',
  'C6:2 C6:1 G5:3 C6:2 E6:3 D6:3 C6:2',
  'D6:2 D6:1 A5:3 D6:2 F#6:3 E6:3 D6:2',
  'E6:3 B5:3 E6:3 B5:3 E6:2 B5:2',
  'D#6:4 C6:2 B5:2 A5:2 G5:2 F#5:2 D#5:2',
);

/**
 * One hit on the first of sixteen steps. It is placed in single bars, at the head of every group
 * of four.
 */
const cymbal = beat('X... .... .... ....');
/**
 * The second bar carries the A2 on, so the sound lasts 32 steps. Its spans end with bars 8 and 16,
 * just before the chorus and before the loop returns to bar 1.
 */
const wind = melody('A2:16', '~:16');

/**
 * Spans name their first and last bar, both included, and the sections split at bar 9: what
 * follows VERSE stops at 8, what follows CHORUS starts at 9. Pad and ostinato run through all
 * sixteen, so they join both lists, one chord to a bar. The snare's backbeat stops at 15 to leave
 * bar 16 to the roll.
 */
export const chase: Piece = {
  ...MUSIC_TRACKS.chase,
  roomSeconds: 1.4,
  parts: {
    kick: {
      instrument: kick(0.09, 1),
      db: -3,
      plays: [
        [1, 8, beat('X... ..x. ..X. ....  X.x. ..x. ..X. ..x.')],
        [9, 16, beat('X..x ..x. X.x. ..x.  X..x ..x. X.x. .x..')],
      ],
    },
    snare: {
      instrument: snare(215, 0.05),
      db: -3.5,
      room: 0.18,
      plays: [
        [1, 15, beat('.... X..o .o.. X...  .... X..o .o.. X.ox')],
        [16, 16, swelling(beat('X.xx X.xx Xxxx XXXX'))],
      ],
    },
    hat: { instrument: closedHat, db: -12.5, pan: 0.3, plays: [[1, 16, beat('Xoxo Xoxx Xoxo Xx.o')]] },
    openHat: {
      instrument: openHat,
      db: -13,
      pan: -0.3,
      plays: [
        [1, 8, beat('.... .... .... ..x.')],
        [9, 16, beat('..x. ..x. ..x. ..X.')],
      ],
    },
    warDrums: {
      instrument: tom,
      db: -8,
      pan: -0.2,
      room: 0.3,
      plays: [
        [1, 8, melody('-:16', '-:16', '-:16', '-:8 B3:1 B3:2 G3:1 G3:2 E3:1 E3:1')],
        [9, 16, melody('E3:3 E3:3 B2:2 E3:3 E3:3 B2:1 B2:1')],
      ],
    },
    crash: {
      instrument: crash,
      db: -10,
      doubled: true,
      plays: [
        [1, 1, cymbal],
        [5, 5, cymbal],
        [9, 9, cymbal],
        [13, 13, cymbal],
      ],
    },
    riser: {
      instrument: riser,
      db: -11,
      doubled: true,
      room: 0.3,
      plays: [
        [7, 8, wind],
        [15, 16, wind],
      ],
    },
    bass: {
      instrument: growlingBass,
      db: -3,
      pump: 0.45,
      plays: [
        [1, 8, bassLine(VERSE, '1--1 --8- 1-1- -85-  1--1 --8- 1--- 8181')],
        [9, 16, bassLine(CHORUS, '1-81 -18- 1-81 -158')],
      ],
    },
    stabs: {
      instrument: brassStab,
      db: -5,
      doubled: true,
      lowCutHz: 200,
      room: 0.3,
      plays: [
        [1, 8, comp(VERSE, 'X-.. .... .... ....  .... ..X- .x.X -...')],
        [9, 16, comp(CHORUS, 'X-.x -.x- ..X- .x..')],
      ],
    },
    pad: {
      instrument: strings(1500, 0.2, 0.25),
      db: -9,
      doubled: true,
      lowCutHz: 190,
      pump: 0.5,
      room: 0.3,
      plays: [[1, 16, comp([...VERSE, ...CHORUS])]],
    },
    ostinato: {
      instrument: pluck,
      db: -8.5,
      pan: -0.4,
      lowCutHz: 250,
      echo: 0.25,
      plays: [[1, 16, arpeggio([...VERSE, ...CHORUS], '6336 3353 6336 3454')]],
    },
    siren: { instrument: reedLead, db: -3.5, pan: 0.1, echo: 0.3, room: 0.2, plays: [[1, 8, siren]] },
    lead: {
      instrument: anthemLead,
      db: -2,
      doubled: true,
      lowCutHz: 240,
      echo: 0.2,
      room: 0.2,
      plays: [[9, 16, flight]],
    },
  },
};
