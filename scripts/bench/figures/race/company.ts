// Traffic, pursuits, rivals and roadblocks in Node: what goes wrong in a thousand kilometres.
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { driveCrowdedRoad } from '../../../../tests/support/driving/crowdedRoad';
import { installCanvas } from '../../../../tests/support/standIns/canvas';
import type { Figure, Measure } from '../../figure';

const SEEDS = 40;
/**
 * With 40 seeds this makes 1,000,000 m, the 1000 km that the name of the first figure promises.
 */
const METRES_A_SEED = 25_000;
const DENSEST = 1.5;
/**
 * These are also the keys of run.overlaps. A pair without an entry counts as 0, so a misspelt one
 * would look like a perfect result.
 */
const PAIRS = [
  'traffic with traffic',
  'police with traffic',
  'police with police',
  'rival with traffic',
  'police with rival',
  'rival with rival',
];

function thousandKilometres(): Figure[] {
  // Of every eight seeds, the first four pass true as the last argument, and the fourth and the
  // eighth drive at the densest. Over 40 seeds that gives 15 runs at density 1 and 5 at 1.5 for
  // either value of it. The seeded generator gives each run its own sequence.
  const runs = Array.from({ length: SEEDS }, (_, seed) =>
    withRandom(seededRandom(seed + 1), () => driveCrowdedRoad(METRES_A_SEED, seed % 4 < 3 ? 1 : DENSEST, seed % 8 < 4)),
  );
  // Adds up over all runs. The longest closure is a maximum instead, as every run has a road of
  // its own.
  const sum = (of: (run: (typeof runs)[number]) => number) => runs.reduce((total, run) => total + of(run), 0);
  return [
    { name: 'pursuits in 1000 km', value: sum((run) => run.pursuits), unit: '' },
    { name: 'rival races', value: sum((run) => run.rivalRaces), unit: '' },
    {
      name: 'all lanes closed, longest',
      value: Math.max(...runs.map((run) => run.closedLongest)),
      unit: 's',
    },
    { name: 'all lanes closed, in all', value: sum((run) => run.closedInAll), unit: 's' },
    { name: 'cars left behind', value: sum((run) => run.leftBehind), unit: '', budget: 0 },
    { name: 'things at no position', value: sum((run) => run.nowhere), unit: '', budget: 0 },
    ...PAIRS.map((pair) => ({ name: `overlaps, ${pair}`, value: sum((run) => run.overlaps[pair] ?? 0), unit: '' })),
  ];
}

export default (() => {
  installCanvas();
  return thousandKilometres();
}) satisfies Measure;
