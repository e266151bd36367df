// What the catalogue's cars cost to build at medium detail, and to draw at each level of detail.
import { InstancedMesh, Mesh } from 'three';
import { __dropBodies } from '@/cars/body/bodyCache';
import { buildPlayerModel, buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar, DetailLevel } from '@/cars/build/builtCar';
import { setModelTier } from '@/cars/build/carLod';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { elementCount } from '@/cars/geometry/vertexBuffers';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { liteCar } from '../../../../workbench/cars/liteCar';
import { type Figure, type Measure, percentile, timeEach } from '../../figure';

/**
 * Loads the simplifier, then measures the cars in two passes, first by time and then by what they
 * draw. The timing pass builds every look without a fixed paint at 'mid', step by step after the
 * cached bodies are dropped, and builds it again in another paint. The counting pass takes a
 * sample of the same looks, builds each in six forms and counts the visible meshes and their
 * triangles. Both passes reduce their numbers to percentiles over the cars, so a figure does not
 * say which car it came from.
 */
const BUDGET_MS = { cold: 400, step: 12, repaint: 60 } as const;
/** The levels of detail are counted on every so-manieth model. */
const COUNTED_EVERY = 6;

/** The editions and the kart have no body of their own to build. */
const LOOKS = Object.values(CAR_SPECS)
  .filter(({ fixedPaint }) => !fixedPaint)
  .map(({ id }): CarLook => ({ ...LOOK_DEFAULTS, model: id }));

/**
 * The call that reports done is timed too, because the generator runs whatever follows its last
 * yield in it: three yields give four times. The list therefore has at least one entry, which the
 * sum without a start value in buildFigures needs.
 */
function stepTimes(look: CarLook): number[] {
  const steps = buildPlayerModelSteps(look, 'mid');
  const times: number[] = [];
  for (let done = false; !done; ) {
    const start = performance.now();
    done = steps.next().done === true;
    times.push(performance.now() - start);
  }
  return times;
}

function buildFigures(): Figure[] {
  const builds = LOOKS.map((look) => {
    // Without this, a body kept from an earlier build could shorten the cold time. The repaint
    // below deliberately follows without another drop.
    __dropBodies();
    const steps = stepTimes(look);
    // The time covers disposing of the repainted model as well as building it.
    const [repaint] = timeEach(1, () => disposeCarModel(buildPlayerModel({ ...look, paint: '#2060c0' }, 'mid')));
    return { steps, cold: steps.reduce((sum, ms) => sum + ms), longest: Math.max(...steps), repaint };
  });
  const at = (share: number, field: 'cold' | 'longest' | 'repaint') =>
    percentile(
      builds.map((build) => build[field]),
      share,
    );
  // Steps of all cars are pooled, so a build of many steps weighs more here than a short one.
  const steps = builds.flatMap((build) => build.steps);
  return [
    { name: `cold build, median of ${builds.length}`, value: at(0.5, 'cold'), unit: 'ms', budget: BUDGET_MS.cold },
    { name: 'build step, 99 %', value: percentile(steps, 0.99), unit: 'ms', budget: BUDGET_MS.step },
    { name: "a build's longest step, median", value: at(0.5, 'longest'), unit: 'ms' },
    { name: 'another paint, median', value: at(0.5, 'repaint'), unit: 'ms', budget: BUDGET_MS.repaint },
    { name: 'another paint, 95 %', value: at(0.95, 'repaint'), unit: 'ms', budget: BUDGET_MS.repaint },
  ];
}

function drawn({ group }: BuiltCar): { calls: number; triangles: number } {
  const counts = { calls: 0, triangles: 0 };
  // Hidden objects are skipped with everything below them, so the level has to be set before
  // counting.
  group.traverseVisible((mesh) => {
    if (!(mesh instanceof Mesh)) return;
    counts.calls++;
    // An instanced mesh is one call, but its triangles count once per instance: 36 elements and 10
    // instances make 120.
    counts.triangles += (elementCount(mesh.geometry) / 3) * (mesh instanceof InstancedMesh ? mesh.count : 1);
  });
  return counts;
}

function shownAt(level: DetailLevel, car: BuiltCar): BuiltCar {
  setModelTier(car, level);
  return car;
}

/** In this order: the mid model is made of the body that the lite copy leaves in the cache. */
const FORMS: Record<string, (look: CarLook) => BuiltCar> = {
  'medium car': (look) => buildPlayerModel(look, 'mid'),
  'its race copy': (look) => buildPlayerModel(look, 'mid', { density: 'low' }),
  'lite copy': liteCar,
  'low car, near': (look) => buildPlayerModel(look, 'low', { far: true }),
  'low car, mid': (look) => shownAt(1, buildPlayerModel(look, 'low', { far: true })),
  'low car, far': (look) => shownAt(2, buildPlayerModel(look, 'low', { far: true })),
};

function drawFigures(): Figure[] {
  const counted = LOOKS.filter((_, i) => i % COUNTED_EVERY === 0);
  const cars = counted.map((look) => Object.values(FORMS).map((build) => drawn(build(look))));
  // Rows are cars and columns are forms. The index fits because Object.keys and Object.values list
  // FORMS in the same order.
  return Object.keys(FORMS).flatMap((name, form) =>
    (['calls', 'triangles'] as const).map((unit) => ({
      name: `${name}, median`,
      value: percentile(
        cars.map((forms) => forms[form][unit]),
        0.5,
      ),
      unit,
    })),
  );
}

export default (async () => {
  await loadSimplifier();
  return [...buildFigures(), ...drawFigures()];
}) satisfies Measure;
