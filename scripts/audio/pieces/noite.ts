// "Madrugada": the menu's tune, slowed down until it has no beat, over an empty road. This file is looped whole,
// decoder's padding and all, so its last bar is left to die away and the seam falls into silence.
import type { Piece } from '../studio/desk';
import { passingCar } from '../studio/drums';
import { bell, electricPiano, roundBass, strings } from '../studio/instruments';
import { arpeggio, bassLine, chord, comp, melody } from '../studio/notation';

const Am9 = chord('A1 / E3 G3 B3 C4');
const Fmaj9 = chord('F2 / E3 G3 A3 C4');
const Cmaj7 = chord('C2 / E3 G3 B3 D4');
const G6 = chord('G1 / D3 G3 B3 E4');
const Dm9 = chord('D2 / F3 A3 C4 E4');
const Esus = chord('E2 / E3 A3 B3 D4');

const CHORDS = [Am9, Fmaj9, Cmaj7, G6, Am9, Fmaj9, Dm9, Esus, Fmaj9, G6, Am9];

const tune = melody(
  '-:6 E5:2 A5:2 B5:6',
  'A5:6 E5:10',
  '-:6 E5:2 G5:2 B5:6',
  'G5:6 D5:10',
  '-:4 E5:2 A5:2 B5:4 C6:4',
  'E6:6 C6:4 A5:6',
  '-:8 E6:4 D6:4',
  'B5:16',
  '-:4 C6:4 A5:4 E5:4',
  'D5:8 G5:4 B5:4',
  'A5:16',
);
const car = melody('-:4 A2:12', '~:12 -:4');

export const noite: Piece = {
  bpm: 60,
  bars: 12,
  roomSeconds: 4,
  db: -4,
  parts: {
    pad: { instrument: strings(750, 1.6, 2.2), db: 0, doubled: true, room: 0.5, plays: [[1, 11, comp(CHORDS)]] },
    bass: { instrument: roundBass, db: -4, plays: [[1, 11, bassLine(CHORDS, '1--- ---- ---- ----')]] },
    piano: {
      instrument: electricPiano,
      db: -4,
      pan: -0.3,
      loose: 0.02,
      echo: 0.3,
      room: 0.4,
      plays: [[3, 10, arpeggio(CHORDS.slice(2), '1-2- 4-5- ---- 3---')]],
    },
    bells: { instrument: bell, db: -2, pan: 0.2, echo: 0.5, room: 0.6, plays: [[1, 11, tune]] },
    carOnTheLeft: { instrument: passingCar, db: -11, pan: -0.6, room: 0.3, plays: [[2, 3, car]] },
    carOnTheRight: { instrument: passingCar, db: -12, pan: 0.6, room: 0.3, plays: [[8, 9, car]] },
  },
};
