// "Pista livre": four to the floor at 140. A plucked verse, a chorus that opens up, a breath without drums, and the
// chorus again in two voices.
import { MUSIC_TRACKS } from '@/sound/music/musicTracks';
import type { Piece } from '../studio/desk';
import { clap, closedHat, crash, kick, openHat, riser, snare, tom } from '../studio/drums';
import { anthemLead, bell, drivingBass, pluck, reedLead, strings } from '../studio/instruments';
import { arpeggio, bassLine, beat, comp, melody, swelling, transposed } from '../studio/notation';
import { CHORUS, VERSE } from './highwayChords';

/**
 * Eight bars over VERSE. The bell plays it again from bar 17, but its span has room for the first
 * four bars only, after which `climb` takes over. A change to those four is heard in both places.
 */
const verse = melody(
  'B4:3 E5:3 G5:2 F#5:3 E5:3 D5:2',
  'E5:6 B4:6 -:4',
  'C5:3 E5:3 G5:2 B5:3 A5:3 G5:2',
  'E5:10 -:2 D5:2 E5:2',
  'D5:3 G5:3 B5:2 A5:3 G5:3 F#5:2',
  'G5:6 D5:6 -:2 B4:2',
  'A4:3 D5:3 F#5:2 A5:3 G5:3 F#5:2',
  'F#5:6 -:2 D5:2 E5:2 F#5:2 A5:2',
);
/**
 * The last two bars follow the chords closely: B5 is held over Bsus, then F#, D# and B spell out
 * the B chord.
 */
const chorus = melody(
  'G5:6 E5:2 G5:4 B5:4',
  'A5:6 F#5:2 D5:4 A5:4',
  'B5:6 A5:2 G5:2 A5:4 G5:2',
  'E5:10 -:2 E5:2 F#5:2',
  'G5:6 E5:2 G5:4 C6:4',
  'B5:3 A5:3 F#5:2 A5:4 D6:4',
  'B5:12 A5:2 G5:2',
  'F#5:6 D#5:6 B4:4',
);
/**
 * Moves in the chorus's rhythm, mostly a third below it: E5 under G5, C5 under E5. It goes its own
 * way in bar 4, climbing to E6 while the chorus holds E5, and at the end of bar 7. If the chorus
 * changes, this has to change with it.
 */
const secondVoice = melody(
  'E5:6 C5:2 E5:4 G5:4',
  'F#5:6 D5:2 A4:4 F#5:4',
  'G5:6 F#5:2 E5:2 F#5:4 E5:2',
  'B4:4 G5:2 B5:2 E6:4 D6:2 B5:2',
  'E5:6 C5:2 E5:4 G5:4',
  'G5:3 F#5:3 D5:2 F#5:4 A5:4',
  'F#5:12 E5:4',
  'D#5:6 B4:6 F#4:4',
);
/** The verse's first figure, climbing into the last chorus. */
const climb = melody(
  'D5:3 G5:3 B5:2 D5:3 G5:3 B5:2',
  'D5:3 G5:3 B5:2 A5:2 G5:2 A5:2 B5:2',
  'F#5:3 A5:3 D6:2 F#5:3 A5:3 D6:2',
  'D5:1 E5:1 F#5:1 A5:1 E5:1 F#5:1 A5:1 B5:1 F#5:1 A5:1 B5:1 D6:1 E6:2 -:2',
);

/**
 * Absent in bars 17 to 20 and in 24, which makes the breath and the gap before the last chorus.
 */
const fourOnTheFloor = beat('X... X... X... X...');
/**
 * Two bars, with an extra hit on the very last step. Each span that uses it starts on an odd bar,
 * which keeps snare and clap on the same half.
 */
const backbeat = beat('.... X... .... X...  .... X... .... X..o');
const cymbal = beat('X... .... .... ....');
/**
 * Lasts two bars and is placed at 7 and 23, so that it ends where the choruses begin, at 9 and 25.
 */
const wind = melody('A2:16', '~:16');
/**
 * Each beat strikes its first, third and fourth step. Only the last beat differs, with an 8 as its
 * middle note.
 */
const gallop = '1.11 1.11 1.11 1.81';
/**
 * For the choruses. The 5 in the last beat breaks the row of 8s.
 */
const octaves = '1-88 1-88 1-88 1-58';

/**
 * The pad has 16 chords for 32 bars and goes round twice, so bars 17 to 24 are on VERSE again and
 * 25 to 32 on CHORUS. Bass, arpeggio and tunes must follow the same plan; where the bass splits
 * the verse at bar 21, it goes on from `VERSE.slice(4)`. In the last chorus each digit of the
 * arpeggio is three higher than in the first, 4567 for 1234, and the sparkle is moved up twelve
 * semitones, from G5 to G6. Snare roll and climb both leave the last two steps of bar 24 empty.
 */
export const race: Piece = {
  ...MUSIC_TRACKS.race,
  roomSeconds: 2,
  parts: {
    kick: {
      instrument: kick(0.11, 0.7),
      db: -2.5,
      plays: [
        [1, 16, fourOnTheFloor],
        [21, 23, fourOnTheFloor],
        [25, 32, fourOnTheFloor],
      ],
    },
    snare: {
      instrument: snare(190, 0.06),
      db: -5.5,
      room: 0.22,
      plays: [
        [1, 16, backbeat],
        [23, 24, swelling(beat('x.x. x.x. x.x. x.xx  xxxx xxxx XXXX XX..'))],
        [25, 32, backbeat],
      ],
    },
    clap: {
      instrument: clap,
      db: -10,
      doubled: true,
      room: 0.3,
      plays: [
        [9, 16, backbeat],
        [19, 22, beat('.... .... X... ....')],
        [25, 32, backbeat],
      ],
    },
    hat: {
      instrument: closedHat,
      db: -14,
      pan: 0.3,
      plays: [
        [1, 16, beat('xoXo xoXo xoXo xoXx')],
        [19, 32, beat('xoXo xoXo xoXo xoXx')],
      ],
    },
    openHat: {
      instrument: openHat,
      db: -14,
      pan: -0.25,
      plays: [
        [9, 16, beat('..x. ..x. ..x. ..x.')],
        [25, 32, beat('..x. ..x. ..x. ..x.')],
      ],
    },
    toms: {
      instrument: tom,
      db: -7,
      pan: -0.15,
      room: 0.25,
      plays: [
        [8, 8, melody('-:10 B3:1 B3:1 G3:1 G3:1 D3:1 D3:1')],
        [16, 16, melody('-:12 F#3:2 B2:2')],
        [32, 32, melody('-:8 B3:1 B3:2 F#3:1 F#3:2 B2:1 B2:1')],
      ],
    },
    crash: {
      instrument: crash,
      db: -11,
      doubled: true,
      room: 0.2,
      plays: [
        [1, 1, cymbal],
        [9, 9, cymbal],
        [17, 17, cymbal],
        [25, 25, cymbal],
        [29, 29, cymbal],
      ],
    },
    riser: {
      instrument: riser,
      db: -12,
      doubled: true,
      room: 0.4,
      plays: [
        [7, 8, wind],
        [23, 24, wind],
      ],
    },
    bass: {
      instrument: drivingBass,
      db: -4,
      pump: 0.6,
      plays: [
        [1, 8, bassLine(VERSE, gallop)],
        [9, 16, bassLine(CHORUS, octaves)],
        [17, 20, swelling(bassLine(VERSE, '1--- ---- ---- ----'))],
        [21, 24, swelling(bassLine(VERSE.slice(4), '1111 1111 1111 1111'))],
        [25, 32, bassLine(CHORUS, octaves)],
      ],
    },
    pad: {
      instrument: strings(2100, 0.06, 0.25),
      db: -5.5,
      doubled: true,
      lowCutHz: 170,
      pump: 0.65,
      room: 0.3,
      plays: [[1, 32, comp([...VERSE, ...CHORUS])]],
    },
    arpeggio: {
      instrument: pluck,
      db: -9,
      pan: -0.35,
      lowCutHz: 250,
      pump: 0.35,
      echo: 0.4,
      plays: [
        [5, 8, swelling(arpeggio(VERSE.slice(4), '1234 2345 3456 5432'))],
        [9, 16, arpeggio(CHORUS, '1234 2345 3456 5432')],
        [17, 24, swelling(arpeggio(VERSE, '1341 3413 4134 5432'))],
        [25, 32, arpeggio(CHORUS, '4567 5678 6789 8765')],
      ],
    },
    verse: {
      instrument: reedLead,
      db: -3,
      echo: 0.3,
      room: 0.2,
      plays: [
        [1, 8, verse],
        [21, 24, climb],
      ],
    },
    bell: { instrument: bell, db: -4, pan: 0.15, echo: 0.45, room: 0.4, plays: [[17, 20, verse]] },
    lead: {
      instrument: anthemLead,
      db: -1.5,
      doubled: true,
      lowCutHz: 220,
      echo: 0.25,
      room: 0.25,
      plays: [
        [9, 16, chorus],
        [25, 32, chorus],
      ],
    },
    secondVoice: { instrument: reedLead, db: -6.5, pan: 0.4, echo: 0.2, room: 0.25, plays: [[25, 32, secondVoice]] },
    sparkle: {
      instrument: bell,
      db: -13,
      pan: -0.3,
      room: 0.4,
      plays: [[29, 32, transposed(melody('G5:8 E5:8', 'A5:8 D6:8', 'B5:16', 'F#5:16'), 12)]],
    },
  },
};
