// Who the computer's drivers are: each has a car of their own, of those that everybody may drive.
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import type { Random } from '../Random';
import type { Card } from './identity';

/** Name, model, paint, wheels and neon. */
// biome-ignore format: one driver a line
const DRIVERS = [
  ['Faísca', 'kaze', 'lava', 'black', 'off'],
  ['Coruja', 'gemass', 'wine', 'silver', 'off'],
  ['Trovão', 'stallion', 'black', 'graphite', 'red'],
  ['Neblina', 'falke', 'arctic', 'black', 'white'],
  ['Cometa', 'vento', 'white', 'red', 'blue'],
  ['Pistão', 'tubarao', 'navy', 'silver', 'off'],
  ['Vagalume', 'ryu', 'lime', 'bronze', 'green'],
  ['Sereno', 'astro', 'silver', 'silver', 'off'],
  ['Corisco', 'aero', 'yellow', 'black', 'yellow'],
  ['Carcará', 'duna', 'concrete', 'white', 'off'],
  ['Rajada', 'falke2', 'sky', 'white', 'blue'],
  ['Garoa', 'perua', 'teal', 'white', 'off'],
  ['Tufão', 'aeroturbo', 'red', 'gold', 'red'],
  ['Brasa', 'quadrado', 'ssorange', 'black', 'off'],
  ['Lince', 'falke9', 'green', 'gold', 'off'],
  ['Farol', 'fulmine', 'gold', 'black', 'purple'],
] as const;

export function computerCards(random: Random, count: number): Card[] {
  const first = random.below(DRIVERS.length);
  return Array.from({ length: count }, (_, index) => {
    const [name, model, paint, wheels, neon] = DRIVERS[(first + index) % DRIVERS.length];
    return { name, look: { ...LOOK_DEFAULTS, model, paint, wheels, neon }, owned: [], line: {}, bot: true };
  });
}
