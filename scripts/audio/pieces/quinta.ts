// "Quinta no pátio": a bossa at 84 in D major for the weekly meet, with bonnets up and nobody in a hurry. The piano
// has the tune first, and a flute takes it through the bridge and home.
import { MUSIC_TRACKS } from '@/sound/music/musicTracks';
import type { Piece } from '../studio/desk';
import { kick, openHat, rimClick, shaker, tom } from '../studio/drums';
import { electricPiano, flute, nylonGuitar, roundBass, strings } from '../studio/instruments';
import { bassLine, beat, chord, comp, melody } from '../studio/notation';

/**
 * Shares its four upper notes with Fsharpm7, so the bass alone separates the two. Em9 and A13 are
 * nearly as close: only D4 moves, down to C#4.
 */
const Dmaj9 = chord('D2 / F#3 A3 C#4 E4');
const Bm9 = chord('B1 / A3 C#4 D4 F#4');
const Em9 = chord('E2 / G3 B3 D4 F#4');
const A13 = chord('A1 / G3 B3 C#4 F#4');
const Fsharpm7 = chord('F#2 / F#3 A3 C#4 E4');
const B7b9 = chord('B1 / A3 C4 D#4 F#4');
const Gmaj9 = chord('G1 / F#3 A3 B3 D4');
/**
 * Keeps the bass of Gmaj9 but has Bb3 where that has B3. The flute plays Bb5 at this very bar.
 */
const Gm6 = chord('G1 / G3 Bb3 D4 E4');
const Asus = chord('A1 / G3 B3 D4 E4');

/**
 * From Fsharpm7 on, the bass goes F#, B, E, A, each a fourth above or a fifth below the last.
 */
const THEME = [Dmaj9, Bm9, Em9, A13, Fsharpm7, B7b9, Em9, A13];
/**
 * The bridge takes the same path from its third bar and reaches D in its seventh. Asus then leads
 * back to the top.
 */
const BRIDGE = [Gmaj9, Gm6, Fsharpm7, B7b9, Em9, A13, Dmaj9, Asus];
const CHORDS = [...THEME, ...BRIDGE];

/**
 * Notes are held across the bar line with ~: the E5 that ends bar 1 lasts 3+2, or five steps.
 */
const theme = melody(
  '-:2 F#5:1 A5:2 F#5:2 E5:3 C#5:2 D5:1 E5:3',
  '~:2 F#5:3 D5:2 C#5:7 -:2',
  '-:2 G5:1 B5:2 G5:2 F#5:3 D5:2 E5:1 F#5:3',
  '~:2 G5:3 F#5:2 E5:7 -:2',
  '-:2 A5:1 C#6:2 A5:2 E5:3 F#5:2 A5:1 C6:3',
  '~:2 B5:3 A5:2 F#5:4 D#5:3 F#5:2',
  'G5:3 F#5:3 E5:2 B4:3 D5:3 F#5:2',
  'E5:10 -:6',
);
/**
 * The A5 in bars 1 and 3 lasts nine steps, and the piano enters three steps into it. The flute is
 * silent in the last bar, which the piano fills.
 */
const bridge = melody(
  '-:2 B4:1 D5:2 F#5:2 A5:9',
  'Bb5:3 A5:3 G5:2 E5:3 D5:3 E5:2',
  '-:2 A4:1 C#5:2 E5:2 A5:9',
  'C6:3 B5:3 A5:2 F#5:3 D#5:3 F#5:2',
  'G5:2 B5:1 D6:4 B5:3 G5:2 F#5:1 G5:3',
  '~:2 F#5:3 E5:2 C#5:3 B4:2 C#5:1 E5:3',
  '~:2 F#5:14',
  '-:16',
);
/** The piano answers the flute in its long notes, and leads back to the top. */
const replies = melody(
  '-:10 F#5:1 D5:2 B4:3',
  '-:16',
  '-:10 E5:1 C#5:2 A4:3',
  '-:16',
  '-:16',
  '-:16',
  '-:6 A4:1 C#5:2 E5:2 A5:2 C#6:3',
  'B5:3 G5:3 E5:2 D5:3 B4:3 A4:2',
);

/**
 * Kick and bass strike on the same eight steps, 1, 4, 5, 8, 9, 12, 13 and 16, so a change to one
 * pattern should be matched in the other. The strings enter at bar 5 with `CHORDS.slice(4)`, the
 * congas at 8, and flute and cymbal at 9, where the piano turns from the theme to its replies.
 */
export const quinta: Piece = {
  ...MUSIC_TRACKS.quinta,
  swing: 0.08,
  roomSeconds: 1.9,
  parts: {
    kick: { instrument: kick(0.1, 0.15), db: -8.5, plays: [[1, 16, beat('x..o X..o x..o X..o')]] },
    rim: {
      instrument: rimClick,
      db: -11,
      pan: -0.25,
      loose: 0.004,
      room: 0.3,
      plays: [[1, 16, beat('X..x ..X. ..x. .X..')]],
    },
    shaker: { instrument: shaker, db: -15, pan: 0.4, loose: 0.004, plays: [[1, 16, beat('Xoox Xoox Xoox Xoxx')]] },
    cymbal: { instrument: openHat, db: -19, pan: -0.4, room: 0.3, plays: [[9, 16, beat('x.xo x.xo x.xo x.xo')]] },
    congas: {
      instrument: tom,
      db: -13,
      pan: 0.3,
      loose: 0.005,
      room: 0.2,
      plays: [[8, 16, melody('-:2 D4:1 -:3 A3:1 A3:1 -:2 D4:1 D4:1 -:2 A3:2')]],
    },
    bass: { instrument: roundBass, db: -5, loose: 0.004, plays: [[1, 16, bassLine(CHORDS, '1--1 5--5 1--1 5-.>')]] },
    guitar: {
      instrument: nylonGuitar,
      db: -2,
      pan: -0.2,
      loose: 0.009,
      room: 0.2,
      plays: [[1, 16, comp(CHORDS, 'X-x- .X-x -.x- X-..  .X-x -.X- x-.x -.>-')]],
    },
    strings: {
      instrument: strings(1300, 0.9),
      db: -11,
      doubled: true,
      lowCutHz: 200,
      room: 0.5,
      plays: [[5, 16, comp(CHORDS.slice(4))]],
    },
    piano: {
      instrument: electricPiano,
      db: -2,
      pan: 0.2,
      loose: 0.006,
      echo: 0.12,
      room: 0.3,
      plays: [
        [1, 8, theme],
        [9, 16, replies],
      ],
    },
    flute: { instrument: flute, db: -1.5, loose: 0.006, echo: 0.12, room: 0.35, plays: [[9, 16, bridge]] },
  },
};
