// Twenty minutes of the game's own time under rough hands: random keys, taps and turns of the device, junk in every
// stored record, and a server that is killed now and then. `npm run bench -- roughHands` tells each fault with the moves
// that led to it; ROUGH_SEEDS="7" repeats one visit, and ROUGH_SECONDS says how long a visit lasts.
import { mkdtempSync, readFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Figure, Measure } from '../../figure';
import { runHeadless } from '../../headlessPrograms';

const { ROUGH_SEEDS = '1,2,3,4', ROUGH_SECONDS = '300' } = process.env;

export interface RoughVisit {
  seed: number;
  faults: { times: number; atS: number; what: string; after: string[] }[];
  seconds: number;
  races: number;
  kills: number;
  /** The answer of the admin tool's `check`. */
  check: string;
}

export default (async () => {
  const folder = mkdtempSync(join(tmpdir(), 'corvena-rough-'));
  const figures: Figure[] = [];
  // One after the other, since each finds the records that the one before has left, and spoils them.
  for (const seed of ROUGH_SEEDS.split(',')) {
    await runHeadless('scripts/bench/rough/roughVisit.ts', [{ ROUGH_SEED: seed, ROUGH_SECONDS, ROUGH_FOLDER: folder }]);
    const visit: RoughVisit = JSON.parse(readFileSync(join(folder, `visit-${seed}.json`), 'utf8'));
    for (const { times, atS, what, after } of visit.faults)
      console.log(`  ${times} times, first at ${atS} s: ${what}\n    after ${after.join(', ')}`);
    console.log(`  ${visit.check}`);
    const name = `visit ${seed}`;
    figures.push(
      { name: `${name}: page errors`, value: visit.faults.length, unit: '', budget: 0 },
      { name: `${name}: races begun`, value: visit.races, unit: '' },
      { name: `${name}: the server killed`, value: visit.kills, unit: 'times' },
    );
  }
  return figures;
}) satisfies Measure;
