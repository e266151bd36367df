// One step of route, car, traffic and police, in Node.
import { seededRandom, withRandom } from '@/base/seededGenerators';
import { installCanvas } from '../../../tests/support/canvas';
import { HeadlessRace } from '../../../tests/support/headlessRace';
import { type Measure, percentile, timeEach } from '../figure';

const TEN_MINUTES_OF_STEPS = 36_000;

export default (() => {
  installCanvas();
  const race = new HeadlessRace(1);
  const steps = withRandom(seededRandom(1), () => timeEach(TEN_MINUTES_OF_STEPS, () => race.step(1 / 60)));
  return [
    { name: 'simulation step, median', value: percentile(steps, 0.5), unit: 'ms', budget: 0.3 },
    { name: 'simulation step, 99 %', value: percentile(steps, 0.99), unit: 'ms', budget: 0.3 },
  ];
}) satisfies Measure;
