// What a car can be besides a full body in plain paint: its cheaper forms, the kart, the livery and the light effects.
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { BuiltCar, DetailLevel } from '@/cars/build/builtCar';
import { setModelTier } from '@/cars/build/carLod';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { buildStandInModel } from '@/cars/build/standInModel';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { makeNeonFx, setNeonFxTime } from '@/cars/effects/neonFx';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { updateRgb } from '@/cars/paint/paintClock';
import { photographCar } from '../../cars/CarStudio';
import { liteCar } from '../../cars/liteCar';
import type { Scene } from '../../scene';

/**
 * What sets a form apart from the plain car. Without `build` the car is a normal one of the middle
 * tier. The whole form is also handed to photographCar, which is how `light` and `zoom` get there.
 */
interface Form {
  look?: Partial<CarLook>;
  build?: (look: CarLook) => BuiltCar;
  light?: 'night';
  zoom?: number;
}

/**
 * Answers a builder and builds nothing itself, so filling the table of forms costs no models. The
 * far forms are part of the car from buildPlayerModel, and setModelTier picks one: 0 near, 1 mid,
 * 2 far.
 */
function atLevel(level: DetailLevel): Form['build'] {
  return (look) => {
    // The mid model is made only of a body that is at hand.
    disposeCarModel(buildPlayerModel(look, 'low', { density: 'micro' }));
    const car = buildPlayerModel(look, 'low', { far: true });
    setModelTier(car, level);
    return car;
  };
}

/**
 * Black paint and a night light let the glow stand out; the look has no other light of its own.
 */
const neon = (id: string): Form => ({ look: { neon: id, paint: 'black', stance: 'stock' }, light: 'night' });
const laser = (id: string): Form => ({ look: { laser: id, paint: 'black' }, light: 'night', zoom: 0.7 });

const FORMS: Record<string, Form> = {
  full: {},
  near: { build: atLevel(0) },
  mid: { build: atLevel(1) },
  far: { build: atLevel(2) },
  lite: { build: liteCar },
  standIn: { build: buildStandInModel },
  kart: { look: { model: 'carriola' }, zoom: 0.85 },
  farKart: { look: { model: 'carriola' }, build: atLevel(2), zoom: 0.85 },
  livery: { look: { model: 'falke12', ...CAR_SPECS.falke12.signature } },
  aura: { look: { paint: 'phantom' }, light: 'night', zoom: 0.75 },
  sakura: neon('sakura'),
  toxico: neon('toxico'),
  tempestade: neon('tempestade'),
  redLaser: laser('red'),
  rgbLaser: laser('rgb'),
  sakuraLaser: laser('sakura'),
  toxicoLaser: laser('toxico'),
  tempestadeLaser: laser('tempestade'),
};

export default {
  about: `One car in one form (${Object.keys(FORMS).join(', ')}): form, model, view, time`,
  reusable: true,
  async show(params) {
    await loadSimplifier();
    const form = FORMS[params.text('form', 'full')];
    const model = params.text('model', LOOK_DEFAULTS.model);
    // The form's look is spread last and wins over the address: form=kart with model=falke12 still
    // shows the carriola. Red paint and no neon hold only where the form says nothing else.
    const look: CarLook = { ...LOOK_DEFAULTS, paint: 'red', neon: 'off', model, ...form.look };
    const car = form.build?.(look) ?? buildPlayerModel(look, 'mid');
    const cloud = makeNeonFx(car.neonFx, car.width, car.length);
    // A look without such an effect may give no cloud. Otherwise it joins the car's group and is
    // photographed with it.
    if (cloud) car.group.add(cloud);
    // Both clocks are set to the same fixed second, so that moving colours and effects look alike
    // in each run.
    const seconds = params.number('time', 3);
    updateRgb(seconds);
    setNeonFxTime(seconds);
    const drawn = await photographCar(car, params, form);
    disposeCarModel(car);
    return drawn;
  },
} satisfies Scene;
