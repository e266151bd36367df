// The names and cars of computer drivers.
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import type { Random } from '../Random';
import type { Card } from './identity';

// biome-ignore format: a list of names reads better in rows
const NAMES = [
  'Faísca', 'Coruja', 'Trovão', 'Neblina', 'Cometa', 'Pistão', 'Sereno', 'Vagalume',
  'Corisco', 'Rajada', 'Carcará', 'Garoa', 'Tufão', 'Brasa', 'Lince', 'Farol',
];
const PAINTS = ['black', 'white', 'red', 'blue'];

export function computerCards(random: Random, count: number): Card[] {
  const first = random.below(NAMES.length);
  return Array.from({ length: count }, (_, index) => ({
    name: NAMES[(first + index) % NAMES.length],
    look: { ...LOOK_DEFAULTS, paint: PAINTS[(first + index) % PAINTS.length] },
    owned: [],
    line: {},
    bot: true,
  }));
}
