// One car in a studio, for judging its shape. It wears its signature colours unless the address says otherwise.
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { CarTier } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadUniqueParts } from '@/cars/build/uniquePartsLoader';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { sanitizeLook } from '@/cars/look/sanitizeLook';
import { lookSwitches } from '@/cars/owned/lookSwitches';
import { brakeMat } from '@/cars/paint/lampMaterials';
import { updateRgb } from '@/cars/paint/paintClock';
import { FULL_SIDES, PipeTips } from '@/render/exhaust/pipeTips';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { photographCar } from '../../cars/CarStudio';
import { PART_SETS } from '../../cars/partSets';
import type { Scene, SceneParams } from '../../scene';

/**
 * Values in an address are text. These fields of the look are turned into numbers, and the others
 * stay as they are.
 */
const NUMBER_FIELDS = new Set(['rimSize', 'offset', 'cb', 'esc', 'k3']);

function lookOf(params: SceneParams): CarLook {
  // "aero:red" gives the model aero in red. Without a colon `paint` is undefined and adds nothing
  // to the look below.
  const [model, paint] = params.text('model', LOOK_DEFAULTS.model).split(':');
  const spec = CAR_SPECS[model];
  if (!spec) throw new Error(`There is no model "${model}"`);
  // Every value of the query goes in, `view` and `tier` included. In the merge below the later
  // entry wins: signature, part set, paint after the colon, single fields. `model` comes last
  // because the query still holds it with its paint attached. The default of -1 for `parts` finds
  // no set and changes nothing.
  const asked = [...params.query].map(([field, value]) => [field, NUMBER_FIELDS.has(field) ? Number(value) : value]);
  // The sanitiser hides the models that are switched off; here they may all be seen.
  return {
    ...sanitizeLook(
      {
        ...spec.signature,
        ...PART_SETS[params.number('parts', -1)],
        ...(paint && { paint }),
        ...Object.fromEntries(asked),
        model,
      },
      lookSwitches(),
    ),
    model,
  };
}

export default {
  about:
    'One car: model (or model:paint), view (frontQuarter, rearQuarter, side, front, rear, top, chase), tier, density, ' +
    'light (studio, night, showroom), zoom, brake, halo, time, parts (0 to 11), and any field of the look',
  reusable: true,
  async show(params) {
    await Promise.all([loadSimplifier(), loadUniqueParts()]);
    // Comes before `lookOf`, which asks for the look switches while it puts the look together.
    takeLaunchSwitches({ escape2: true });
    const tier = params.text<CarTier>('tier', 'high');
    // `density` follows the tier unless it is given, so the two can also be judged apart.
    const car = buildPlayerModel(lookOf(params), tier, { density: params.text<CarTier>('density', tier) });
    if (car.pipes.length > 0) car.group.add(new PipeTips(car.pipes, FULL_SIDES).group);
    if (params.flag('brake')) for (const lamp of car.tailLights) lamp.material = brakeMat;
    updateRgb(params.number('time', 0));
    // The car may be disposed of only after this await, since the picture is drawn from its
    // geometry and materials.
    const drawn = await photographCar(car, params);
    disposeCarModel(car);
    return drawn;
  },
} satisfies Scene;
