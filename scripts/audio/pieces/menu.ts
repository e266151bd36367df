// "Posto à meia-noite": the engine idles at 92 in A minor. Bells state the tune over an electric piano, and a
// synthesiser answers as the beat fills out.
import { MUSIC_TRACKS } from '@/sound/music/musicTracks';
import type { Piece } from '../studio/desk';
import { clap, closedHat, crash, kick, openHat, snare, tom } from '../studio/drums';
import { bell, electricPiano, pluck, reedLead, roundBass, strings } from '../studio/instruments';
import { arpeggio, bassLine, beat, chord, comp, melody } from '../studio/notation';

/**
 * E4 is the top note of all eight chords, and what moves is beneath it. Am9 and Cmaj7 even share
 * their four upper notes, as do G6 and Em7, so there the bass alone tells them apart.
 */
const Am9 = chord('A1 / G3 B3 C4 E4');
const Fmaj9 = chord('F2 / G3 A3 C4 E4');
const Cmaj7 = chord('C2 / G3 B3 C4 E4');
const G6 = chord('G1 / G3 B3 D4 E4');
const Dm9 = chord('D2 / F3 A3 C4 E4');
const Em7 = chord('E2 / G3 B3 D4 E4');
/**
 * Its A3 falls to G#3 in E7. The first half ends on this chord with that step still to come; E7
 * makes it at the end of the second half.
 */
const Esus = chord('E2 / A3 B3 D4 E4');
const E7 = chord('E2 / G#3 B3 D4 E4');

/**
 * Bars 1 to 8, one chord to a bar. The arpeggio enters at bar 5 and so starts from `slice(4)`.
 */
const WAITING = [Am9, Fmaj9, Cmaj7, G6, Am9, Fmaj9, Dm9, Esus];
/**
 * Bars 9 to 16. E7 stands last because it leads back to the Am9 of bar 1 when the piece loops.
 */
const LEAVING = [Fmaj9, G6, Em7, Am9, Dm9, G6, Fmaj9, E7];

/**
 * Bars 1, 3 and 5 rest for a whole beat, so the chord sounds before the bells come in. The lengths
 * in each bar add up to sixteen, as in 4+2+2+3+3+2.
 */
const tune = melody(
  '-:4 E5:2 A5:2 B5:3 C6:3 B5:2',
  'A5:6 E5:10',
  '-:4 E5:2 G5:2 B5:3 C6:3 B5:2',
  'G5:6 D5:10',
  '-:4 E5:2 A5:2 B5:3 C6:3 D6:2',
  'E6:6 C6:4 A5:6',
  '-:2 F5:2 A5:2 C6:2 E6:3 D6:3 C6:2',
  'B5:16',
);
/**
 * Starts on the downbeat, where the tune had rested. The G#4 near the end belongs to E7 and would
 * clash with the G3 that the other chords of LEAVING contain or the C4 of Fmaj9.
 */
const answer = melody(
  'A4:3 C5:3 E5:6 D5:2 C5:2',
  'D5:6 B4:2 G4:4 -:2 B4:2',
  'G4:3 B4:3 D5:6 E5:2 G5:2',
  'E5:12 -:2 E5:2',
  'F5:3 E5:3 F5:2 A5:6 G5:2',
  'G5:3 E5:3 D5:6 B4:2 D5:2',
  'E5:6 C5:2 A4:4 C5:4',
  'B4:8 G#4:4 -:4',
);
/** The bells fill the answer's long notes with scraps of their own tune. */
const scraps = melody(
  '-:16',
  '-:8 B5:3 D6:3 B5:2',
  '-:16',
  '-:4 E5:2 A5:2 B5:3 C6:3 B5:2',
  '-:16',
  '-:16',
  'A5:8 E6:8',
  'D6:6 B5:10',
);

/**
 * Two bars long: hits on beats 2 and 4, with an extra one on step 8 of the second bar. The clap
 * joins at bar 9, an odd bar, so its extra hits fall together with the snare's.
 */
const backbeat = beat('.... X... .... X...  .... X..o .... X...');

/**
 * The layers arrive in fours: open hat and arpeggio at bar 5, clap and lead at bar 9. The toms
 * fill only bars 8 and 16, the ends of the two halves. The bells play throughout and give the tune
 * to the lead at 9, so `scraps` has to leave room for `answer`.
 */
export const menu: Piece = {
  ...MUSIC_TRACKS.menu,
  swing: 0.12,
  roomSeconds: 2.6,
  parts: {
    kick: {
      instrument: kick(0.14, 0.35),
      db: -4.5,
      plays: [
        [1, 8, beat('X... .... ..x. ....  X... ..x. ..x. ....')],
        [9, 16, beat('X... ..x. X.x. ....  X... ..x. ..x. ..x.')],
      ],
    },
    snare: { instrument: snare(175, 0.07), db: -7, room: 0.35, plays: [[1, 16, backbeat]] },
    clap: { instrument: clap, db: -12, doubled: true, room: 0.4, plays: [[9, 16, backbeat]] },
    hat: {
      instrument: closedHat,
      db: -16,
      pan: 0.3,
      loose: 0.003,
      plays: [
        [1, 4, beat('x.o. x.o. x.o. x.o.')],
        [5, 16, beat('X.xo X.xo X.xo Xoxo')],
      ],
    },
    openHat: {
      instrument: openHat,
      db: -17,
      pan: 0.3,
      plays: [[5, 16, beat('.... .... .... ....  .... .... .... ..x.')]],
    },
    toms: {
      instrument: tom,
      db: -9,
      pan: -0.2,
      room: 0.4,
      plays: [
        [8, 8, melody('-:10 A3:2 E3:1 E3:1 B2:2')],
        [16, 16, melody('-:13 E3:1 B2:2')],
      ],
    },
    crash: { instrument: crash, db: -15, doubled: true, room: 0.3, plays: [[9, 9, beat('x... .... .... ....')]] },
    bass: {
      instrument: roundBass,
      db: -4.5,
      pump: 0.3,
      plays: [
        [1, 8, bassLine(WAITING, '1--- --.1 ..1- --..  1--- --1- ..8- 5->-')],
        [9, 16, bassLine(LEAVING, '1--. .11- 1-8- ..5-  1--. .11- ..8- 5->-')],
      ],
    },
    piano: {
      instrument: electricPiano,
      db: -3,
      pan: -0.15,
      loose: 0.007,
      lowCutHz: 130,
      room: 0.25,
      plays: [
        [1, 8, comp(WAITING, 'X--- --x- ---- ....  X--- ---- ..x- -o..')],
        [9, 16, comp(LEAVING, 'X--x --x- ---. x-..')],
      ],
    },
    pad: {
      instrument: strings(1200, 0.7),
      db: -8,
      doubled: true,
      lowCutHz: 180,
      pump: 0.35,
      room: 0.45,
      plays: [[1, 16, comp([...WAITING, ...LEAVING])]],
    },
    arpeggio: {
      instrument: pluck,
      db: -13,
      pan: 0.45,
      lowCutHz: 300,
      echo: 0.5,
      plays: [[5, 16, arpeggio([...WAITING.slice(4), ...LEAVING], '1.45 .47. 1.45 .874')]],
    },
    bells: {
      instrument: bell,
      db: -3.5,
      pan: 0.1,
      echo: 0.35,
      room: 0.35,
      plays: [
        [1, 8, tune],
        [9, 16, scraps],
      ],
    },
    lead: { instrument: reedLead, db: -3, echo: 0.3, room: 0.35, plays: [[9, 16, answer]] },
  },
};
