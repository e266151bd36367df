/** The text from which this device's passenger is made, so that the same person rides along every time. */
import { readText, writeText } from '@/base/storage';

const KEY = 'corvena.passenger.seed';
const BASE = 36;
/** On a device that stores nothing, they stay the same until the page closes. */
let seed = '';

export function passengerSeed(): string {
  seed = readText(KEY) || seed;
  if (!seed) {
    seed = Math.random().toString(BASE).slice(2) + Date.now().toString(BASE);
    writeText(KEY, seed);
  }
  return seed;
}
