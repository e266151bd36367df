// "Baile na pista": a party at 128 in G minor. It begins on the hand drums of a baile funk, builds for eight bars and
// drops onto four to the floor with the drums still going.
import { MUSIC_TRACKS } from '@/sound/music/musicTracks';
import type { Piece } from '../studio/desk';
import { clap, crash, kick, openHat, rimClick, riser, shaker, snare, tom } from '../studio/drums';
import { anthemLead, bell, brassStab, drivingBass, electricPiano, pluck, strings } from '../studio/instruments';
import { arpeggio, bassLine, beat, chord, comp, melody, swelling } from '../studio/notation';

/**
 * The notes right of the slash lie close together from chord to chord. From Gm to Eb only D4
 * moves, up to Eb4, while Bb3 and G4 stay.
 */
const Gm = chord('G1 / Bb3 D4 G4');
const Eb = chord('Eb2 / Bb3 Eb4 G4');
const Bb = chord('Bb1 / Bb3 D4 F4');
const F = chord('F2 / A3 C4 F4');
const Cm = chord('C2 / C4 Eb4 G4');
/**
 * Differs from D only in its top note, G4, which falls to F#4 in the next bar and prepares the
 * return to Gm.
 */
const Dsus = chord('D2 / A3 D4 G4');
const D = chord('D2 / A3 D4 F#4');

/**
 * One chord to a bar, for bars 1 to 8 and again for 17 to 24. The four chords come twice, so
 * `slice(4)` gives the pad, which enters at bar 5, the right ones.
 */
const DANCE = [Gm, Eb, Bb, F, Gm, Eb, Bb, F];
/**
 * Bars 9 to 16. `slice(4)` leaves Bb, F, Dsus and D, the chords of bars 13 to 16, where the bass
 * changes to its swelling pattern.
 */
const LIFT = [Cm, Cm, Eb, Eb, Bb, F, Dsus, D];

/**
 * Three bars over Gm, Eb and Bb, kept as plain strings so that both tunes can spread them into
 * `melody` and add a fourth bar of their own. A change here is heard in the hook and in the lead.
 */
const call = [
  'G5:3 G5:3 D5:2 -:2 G5:2 A5:2 Bb5:2',
  'G5:3 G5:3 Eb5:2 -:4 Bb4:2 C5:2',
  'D5:3 D5:3 F5:2 -:2 Bb5:2 A5:2 G5:2',
];
/**
 * The fourth and eighth bars fall on F and use only its notes: first down through F, C and A, then
 * up to C6. Both rest for six steps.
 */
const hook = melody(...call, 'F5:3 C5:3 A4:4 -:6', ...call, 'A5:3 F5:3 C6:4 -:6');
/**
 * After the call it no longer rests in the fourth bar, but climbs on. Bars 5 and 6 keep the rhythm
 * of the call's first bar, 3+3+2, a rest of 2, then 2+2+2, starting from D6 and Eb6 instead of G5.
 */
const hookOnTop = melody(
  ...call,
  'F5:3 A5:3 C6:4 Bb5:2 A5:2 F5:2',
  'D6:3 D6:3 Bb5:2 -:2 G5:2 Bb5:2 D6:2',
  'Eb6:3 D6:3 Bb5:2 -:2 G5:2 Bb5:2 C6:2',
  'D6:3 F6:3 D6:2 C6:2 Bb5:2 C6:2 D6:2',
  'C6:6 A5:4 F5:2 G5:2 A5:2',
);
/**
 * A bar that opens with ~ holds the last note of the bar before, so these strings can't be
 * reordered freely: G5 lasts 4+8, or 12 steps. The final four steps are a rest, and the roll
 * leaves the same beat empty ahead of bar 17.
 */
const bridge = melody(
  'Eb5:6 D5:2 C5:4 G5:4',
  '~:8 F5:2 Eb5:2 D5:2 Eb5:2',
  'G5:6 F5:2 Eb5:4 Bb5:4',
  '~:8 A5:2 G5:2 F5:2 G5:2',
  'Bb5:3 F5:3 Bb5:2 D6:8',
  'C6:3 A5:3 C6:2 F6:8',
  'D6:3 A5:3 D6:2 D6:3 A5:3 D6:2',
  'D6:2 C6:2 A5:2 F#5:2 D5:4 -:4',
);

const fourOnTheFloor = beat('X... X... X... X...');
/**
 * Hits on steps 1, 4, 7, 11 and 13, with gaps of 3, 3, 4, 2 and 4. The claps have it up to bar 14;
 * from 17 the rim click takes it over and the claps move to the second and fourth beats.
 */
const funkClave = beat('X..X ..X. ..X. X...');
const handDrums = melody('G2:3 D4:3 D4:1 -:1 G3:2 D4:2 D4:2 G3:1 G3:1', 'G2:3 D4:3 D4:2 G3:1 G3:1 D4:2 D4:1 G3:1 D3:2');
const cymbal = beat('X... .... .... ....');

/**
 * The kick is out in bars 9 to 12 and again in 16, so that its return at 17 makes the drop. A part
 * that starts late needs its chords cut to match: the pad covers bars 5 to 24, twenty bars, with
 * 4+8+8 chords.
 */
export const event: Piece = {
  ...MUSIC_TRACKS.event,
  swing: 0.06,
  roomSeconds: 1.8,
  parts: {
    kick: {
      instrument: kick(0.12, 0.7),
      db: -2,
      plays: [
        [1, 8, beat('X... ..x. X... x...')],
        [13, 15, fourOnTheFloor],
        [17, 24, fourOnTheFloor],
      ],
    },
    clap: {
      instrument: clap,
      db: -6.5,
      doubled: true,
      room: 0.25,
      plays: [
        [1, 14, funkClave],
        [17, 24, beat('.... X... .... X...')],
      ],
    },
    clave: { instrument: rimClick, db: -12, pan: 0.35, room: 0.2, plays: [[17, 24, funkClave]] },
    handDrums: {
      instrument: tom,
      db: -6.5,
      pan: -0.25,
      loose: 0.003,
      room: 0.15,
      plays: [
        [1, 8, handDrums],
        [17, 24, handDrums],
      ],
    },
    roll: {
      instrument: snare(220, 0.045),
      db: -7,
      room: 0.3,
      plays: [
        [15, 16, swelling(beat('x.x. x.x. x.xx x.xx  xxxx xxxx XXXX ....'))],
        [24, 24, beat('.... .... ..x. xxXX')],
      ],
    },
    shaker: { instrument: shaker, db: -14, pan: 0.4, loose: 0.003, plays: [[1, 24, beat('XoxX XoxX XoxX XoxX')]] },
    openHat: {
      instrument: openHat,
      db: -13,
      pan: -0.3,
      plays: [
        [5, 8, beat('..x. ..x. ..x. ..x.')],
        [17, 24, beat('..X. ..X. ..X. ..X.')],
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
        [21, 21, cymbal],
      ],
    },
    riser: {
      instrument: riser,
      db: -10,
      doubled: true,
      room: 0.4,
      plays: [[13, 16, melody('A2:16', '~:16', '~:16', '~:16')]],
    },
    bass: {
      instrument: drivingBass,
      db: -4,
      pump: 0.55,
      plays: [
        [1, 8, bassLine(DANCE, '1--1 --1- ..8- 1-5-')],
        [9, 12, bassLine(LIFT, '1--- ---- ---- --8-')],
        [13, 16, swelling(bassLine(LIFT.slice(4), '1-1- 1-1- 1-1- 1-1-'))],
        [17, 24, bassLine(DANCE, '..1- .11- ..1- .18-')],
      ],
    },
    piano: {
      instrument: electricPiano,
      db: -5,
      pan: 0.2,
      lowCutHz: 180,
      room: 0.25,
      plays: [[1, 16, comp([...DANCE, ...LIFT], 'X-.x -.x- ..x- x-..')]],
    },
    brass: {
      instrument: brassStab,
      db: -4.5,
      doubled: true,
      lowCutHz: 200,
      pump: 0.3,
      room: 0.3,
      plays: [[17, 24, comp(DANCE, 'X-.X -.X- ..x- X-..')]],
    },
    pad: {
      instrument: strings(2300, 0.15, 0.3),
      db: -6.5,
      doubled: true,
      lowCutHz: 200,
      pump: 0.7,
      room: 0.35,
      plays: [[5, 24, comp([...DANCE.slice(4), ...LIFT, ...DANCE])]],
    },
    arpeggio: {
      instrument: pluck,
      db: -9,
      pan: -0.4,
      lowCutHz: 280,
      echo: 0.4,
      plays: [[9, 16, swelling(arpeggio(LIFT, '1231 2342 3453 4564'))]],
    },
    hook: { instrument: pluck, db: -2.5, echo: 0.3, room: 0.25, plays: [[1, 8, hook]] },
    bridge: { instrument: bell, db: -3, echo: 0.35, room: 0.35, plays: [[9, 16, bridge]] },
    lead: {
      instrument: anthemLead,
      db: -1.5,
      doubled: true,
      lowCutHz: 240,
      echo: 0.25,
      room: 0.25,
      plays: [[17, 24, hookOnTop]],
    },
  },
};
