// The trunk of one car, cut from its body or standing behind it, with everything in it that it can hold.
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { CarTier } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadUniqueParts } from '@/cars/build/uniquePartsLoader';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { loadTrunkModels, TrunkInterior } from '@/economy/trunk/model/TrunkInterior';
import { buildTrunkCase } from '@/economy/trunk/model/trunkCase';
import { cutTrunkLid } from '@/economy/trunk/model/trunkLid';
import type { TrunkStuff } from '@/economy/trunk/trunkStuff';
import { photographCar } from '../../cars/CarStudio';
import type { Scene } from '../../scene';
import { plainRenderer } from '../../stage';

const FULL: TrunkStuff = {
  rims: 3,
  paints: [0xff2bd6, 0x2de2ff, 0xffb02e, 0x37d67a],
  parts: 3,
  neon: 0x3ad8ff,
  plate: true,
  cars: 6,
  extras: 1,
  containers: ['mochila', 'container', 'cheio'],
};
/**
 * Spreads FULL and then empties every field but cars, so the two fillings have the same number of
 * cars.
 */
const BARE: TrunkStuff = {
  ...FULL,
  rims: 0,
  paints: [],
  parts: 0,
  neon: null,
  plate: false,
  extras: 0,
  containers: [],
};

export default {
  about:
    'A car with its trunk: model, open (0 to 1), view (deck, trunk and those of the scene car), bare, light, paint',
  reusable: true,
  async show(params) {
    const [models] = await Promise.all([loadTrunkModels(), loadSimplifier(), loadUniqueParts()]);
    const model = params.text('model', LOOK_DEFAULTS.model);
    // The model's signature replaces the defaults, and its paint, if it has one, becomes the
    // fallback when the query names none.
    const look = { ...LOOK_DEFAULTS, ...CAR_SPECS[model].signature, model };
    const car = buildPlayerModel(
      { ...look, paint: params.text('paint', look.paint) },
      params.text<CarTier>('tier', 'mid'),
    );
    const open = params.number('open', 1);
    const options = { low: params.flag('low'), calm: true };
    // A lid cut from the body comes first. A car that gives none gets a separate case instead.
    let lid = cutTrunkLid(car) ?? buildTrunkCase(car);
    let interior = TrunkInterior.create(car, lid, models, options);
    // An interior may not be possible with the first lid. That lid is then disposed of before its
    // variable is overwritten, since nothing would hold it afterwards, and a case is tried in its
    // place. The second try can also yield nothing, which is why the calls on the interior below
    // are optional.
    if (!interior) {
      lid.dispose();
      lid = buildTrunkCase(car);
      interior = TrunkInterior.create(car, lid, models, options);
    }
    interior?.setStuff(params.flag('bare') ? BARE : FULL);
    // A moment before it shuts, the whole body is open under the lid.
    interior?.setOpen(0.001);
    interior?.setOpen(open);
    // The lid and the interior don't tell each other how far they are open, at least not from
    // here, so both get the same value.
    lid.setOpen(open);

    // The trunk would ask for it only while its first picture is drawn.
    plainRenderer().localClippingEnabled = true;
    const drawn = await photographCar(car, params, { view: 'deck' });
    // Interior and lid were made apart from the car and are disposed of separately, once the
    // picture is taken.
    interior?.dispose();
    lid.dispose();
    disposeCarModel(car);
    // The case is tested first, so a lid that is a case is reported as such even if it is winged
    // too.
    return { ...drawn, lid: lid.isCase ? 'case' : lid.winged ? 'winged' : 'cut' };
  },
} satisfies Scene;
