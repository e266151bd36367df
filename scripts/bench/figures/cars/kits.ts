// What the factory parts add to a car's build, over every model that has any, each wearing all of its own.
import { runSync } from '@/base/loading/slicedJobs';
import { openBuild } from '@/cars/build/buildContext';
import type { CarTier } from '@/cars/build/builtCar';
import { planBody } from '@/cars/build/plan/bodyPlan';
import { bodyPanelSteps } from '@/cars/build/steps/bodyPanels';
import {
  buildUniquePartsIfLoaded,
  loadUniqueParts,
  resolveUniqueLook,
  uniqueFailures,
} from '@/cars/build/uniquePartsLoader';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { elementCount, meshesUnder } from '@/cars/geometry/vertexBuffers';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { FACTORY_KITS } from '@/cars/parts/factoryKits';
import { UNICA, UNICA_SLOTS } from '@/cars/parts/partSlots';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { type Figure, type Measure, percentile, timeEach } from '../../figure';

/**
 * Dresses every model that has a factory kit in all its slots, at the low tier and then at the mid
 * one, and reports time and triangles. A dressing prepares plan, look and panels untimed, then
 * times the slots one by one. It is tried several times per model and the quickest try stands for
 * the car. The loads in the default export have to finish before the first dressing, and the
 * failures are read after the last.
 */
const STEP_BUDGET_MS = 12;
/** The quickest counts: a step is so short that one pause of a busy machine would be most of it. */
const TRIES = 3;
const EVERY_PART = Object.fromEntries(UNICA_SLOTS.map((slot) => [slot, UNICA]));

function dress(model: string, tier: CarTier) {
  const plan = planBody(CAR_SPECS[model], tier);
  // The model comes last in the spread so that it replaces the one from the defaults.
  const { look, state } = resolveUniqueLook({ ...LOOK_DEFAULTS, ...EVERY_PART, model });
  const build = openBuild(plan, runSync(bodyPanelSteps(plan)), look, {}, state);
  const slots = buildUniquePartsIfLoaded(build);
  // One call per key of the state. Without a state there are no steps, and the sum below starts at
  // 0 to allow for that.
  const steps = [...timeEach(state?.keys.length ?? 0, () => slots.next())];
  const corners = meshesUnder(build.body).reduce((sum, { geometry }) => sum + elementCount(geometry), 0);
  return { steps, ms: steps.reduce((sum, ms) => sum + ms, 0), triangles: corners / 3 };
}

function figuresAt(tier: CarTier): Figure[] {
  const cars = Object.keys(FACTORY_KITS).map((model) => {
    const tries = Array.from({ length: TRIES }, () => dress(model, tier));
    // A try is kept whole, by its sum, rather than the best of each step: sums of 9, 7 and 8 ms
    // keep the second try with all its steps. On a tie the earlier one stays.
    return tries.reduce((best, other) => (other.ms < best.ms ? other : best));
  });
  const median = (field: 'ms' | 'triangles') =>
    percentile(
      cars.map((car) => car[field]),
      0.5,
    );
  const steps = cars.flatMap((car) => car.steps);
  return [
    { name: `${tier}: a whole kit, median of ${cars.length}`, value: median('ms'), unit: 'ms' },
    { name: `${tier}: one slot's step, 95 %`, value: percentile(steps, 0.95), unit: 'ms', budget: STEP_BUDGET_MS },
    { name: `${tier}: a whole kit, median`, value: median('triangles'), unit: 'triangles' },
  ];
}

export default (async () => {
  await Promise.all([loadSimplifier(), loadUniqueParts()]);
  takeLaunchSwitches({ s2: true });
  const figures = (['low', 'mid'] as const).flatMap(figuresAt);
  return [...figures, { name: 'recipes that failed', value: uniqueFailures.length, unit: 'parts', budget: 0 }];
}) satisfies Measure;
