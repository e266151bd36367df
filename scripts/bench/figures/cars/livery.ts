// What stripes and the tow strap cost, over every body: a repaint in the editor, and the fitting of four straps.
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadLookModules } from '@/cars/build/lookModules';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { elementCount } from '@/cars/geometry/vertexBuffers';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { updateFaixas } from '@/cars/stripes/faixas';
import { ensureTowStrap, towMounts } from '@/cars/towStrap/towStrap';
import { stripeFields } from '../../../../tests/support/cars/liveries';
import { type Measure, percentile, timeEach } from '../../figure';

/**
 * Builds every catalogue car at 'low' with stripes on, changes the stripes, fits the tow straps,
 * and counts what came of both before disposing of the car. Times and triangles are reported as
 * medians over the cars, the bare corners as a sum. The look modules are loaded for this same
 * striped look before the first build.
 */
const STRIPED = { ...LOOK_DEFAULTS, ...stripeFields('d1-h') };
const CORNERS = 4;

function dress(model: string) {
  const car = buildPlayerModel({ ...STRIPED, model }, 'low');
  const { faixas } = car;
  // The new fields differ from those the car was built with. A car without faixas still gives a
  // time, of doing nothing, and 0 triangles, and both enter the medians.
  const [repaintMs] = timeEach(1, () => faixas && updateFaixas(faixas, stripeFields('a-b-k0')));
  const [fitMs] = timeEach(1, () => ensureTowStrap(car, 'ab1', false));
  // Counted after the fitting: three mounts leave one bare corner.
  const bareCorners = CORNERS - towMounts(car, { where: 'a', side: 'b', color: '1' }).length;
  const triangles = faixas ? elementCount(faixas.mesh.geometry) / 3 : 0;
  disposeCarModel(car);
  return { repaintMs, fitMs, bareCorners, triangles };
}

export default (async () => {
  await Promise.all([loadSimplifier(), loadLookModules(STRIPED)]);
  const cars = Object.keys(CAR_SPECS).map(dress);
  const median = (field: keyof (typeof cars)[number]) =>
    percentile(
      cars.map((car) => car[field]),
      0.5,
    );
  // The corners are summed, since a median would hide a single car that lacks a strap.
  return [
    {
      name: `three stripe layers repainted, median of ${cars.length}`,
      value: median('repaintMs'),
      unit: 'ms',
    },
    { name: 'three stripe layers', value: median('triangles'), unit: 'triangles' },
    { name: 'four straps measured and built', value: median('fitMs'), unit: 'ms' },
    {
      name: 'corners without a strap',
      value: cars.reduce((sum, car) => sum + car.bareCorners, 0),
      unit: 'corners',
      budget: 0,
    },
  ];
}) satisfies Measure;
