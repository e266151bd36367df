// The sixteen bars in E minor on which both the race and the chase are written. The game crosses from one to the other
// at any moment, and they must agree bar for bar.
import { chord } from '../studio/notation';

const Em = chord('E2 / G3 B3 E4');
const C = chord('C2 / G3 C4 E4');
const G = chord('G1 / G3 B3 D4');
const D = chord('D2 / A3 D4 F#4');
const Bsus = chord('B1 / F#3 B3 E4');
const B = chord('B1 / F#3 B3 D#4');

export const VERSE = [Em, Em, C, C, G, G, D, D];
export const CHORUS = [C, D, Em, Em, C, D, Bsus, B];
