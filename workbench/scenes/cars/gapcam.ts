// The camera on its pole, on one car: how its cups sit, and what the pole clears.
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { CarTier } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadUniqueParts } from '@/cars/build/uniquePartsLoader';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { GAPCAM_DEFAULT } from '@/cars/look/accessoryCodes';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { fitGapcam, loadGapcamParts, puffGapcam, setGapcamLod, swingGapcam } from '@/cockpit/gapcam/gapcamDoor';
import type { GapcamInst } from '@/cockpit/gapcam/gapcamModel';
import { photographCar } from '../../cars/CarStudio';
import type { Scene } from '../../scene';

const STEP_S = 1 / 60;

/**
 * Reads the numbers of the fitted mount for the report. The length becomes text with two decimals,
 * the pitch goes from radians to whole degrees (0.5 gives 28.6, so 29), and of each cup only its
 * height is kept.
 */
function measured({ mount: { len, pitch, base, cups } }: GapcamInst) {
  return { len: len.toFixed(2), deg: Math.round((pitch * 180) / Math.PI), base, cups: cups.map(({ pos }) => pos.y) };
}

export default {
  about:
    'The pole camera: model, gc (its code), gt (s, t, e), view, light, zoom, wing, lod, speed and steer after a second',
  reusable: true,
  async show(params) {
    await Promise.all([loadSimplifier(), loadUniqueParts(), loadGapcamParts()]);
    const model = params.text('model', 'aero');
    // Neon and wing follow the signature's spread, so they replace whatever the model's signature
    // says about them.
    const signature = { ...CAR_SPECS[model].signature, neon: 'off', wing: params.text('wing', 'stock') };
    // Silver is only a fallback: the signature is spread after it, so a model whose signature has
    // a paint keeps that paint.
    const look: CarLook = { ...LOOK_DEFAULTS, paint: 'silver', ...signature, model } as CarLook;
    const car = buildPlayerModel(look, params.text<CarTier>('tier', 'mid'));
    const pole = fitGapcam(car, params.text('gc', GAPCAM_DEFAULT), params.text('gt', '') || null);
    // Without a pole there is nothing to swing or measure, so the scene stops here rather than
    // photograph a bare car.
    if (!pole) throw new Error('There is no pole with this code');
    // Plays one second in steps of a sixtieth before the picture, so speed and steer have time to
    // act on the pole. The sum is a floating one, so do not rely on exactly sixty steps.
    for (let at = 0; at < 1; at += STEP_S) {
      swingGapcam(pole, STEP_S, params.number('speed', 0), params.number('steer', 0), false);
    }
    puffGapcam(pole, STEP_S, false);
    setGapcamLod(pole, params.number('lod', 0) as GapcamInst['lod']);
    await photographCar(car, params, { view: 'deck' });
    disposeCarModel(car);
    return measured(pole);
  },
} satisfies Scene;
