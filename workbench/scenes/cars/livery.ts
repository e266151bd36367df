// One car with stripes, stickers or a tow strap, for judging how they lie on its body.
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { CarTier } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { livery } from '@/cars/build/liveryLoader';
import { loadLookModules } from '@/cars/build/lookModules';
import { fontArrival } from '@/cars/decals/stickerPlacement';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { type CarLook, LOOK_DEFAULTS } from '@/cars/look/carLook';
import { FULL_SIDES, PipeTips } from '@/render/exhaust/pipeTips';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { EVERY_FACE, stickerFields, stripeFields } from '../../../tests/support/cars/liveries';
import { photographCar } from '../../cars/CarStudio';
import type { Scene, SceneParams } from '../../scene';

/** Long enough for a strap to settle in the wind. */
const SETTLE_SECONDS = 5;

/**
 * Turns the query into a look. The stripe and sticker fields are spread last, so they win over the
 * defaults and the named fields.
 */
function lookOf(params: SceneParams): CarLook {
  // Each face is kept when its letter occurs in this text, so lhb keeps the faces l, h and b in
  // any order. A falsy text ends the && below early, and spreading it adds no fields.
  const stickers = params.text('stickers', '');
  return {
    ...LOOK_DEFAULTS,
    model: params.text('model', 'aero'),
    paint: params.text('paint', '#2a5aa8'),
    hood: params.text('hood', 'stock'),
    neon: 'off',
    ts: params.text('ts', ''),
    ...stripeFields(params.text('stripes', ''), params.flag('widest') ? { w: 35 } : {}),
    ...(stickers && stickerFields(EVERY_FACE.filter(({ f }) => stickers.includes(f)))),
  };
}

export default {
  about:
    'A car in its livery: model, paint, hood, view, zoom, tier, stripes (up to three of kind and design, as a-g42-k2), ' +
    'widest, stickers (faces, as lhb), ts (a strap code), speed',
  reusable: true,
  async show(params) {
    takeLaunchSwitches({ adesivos: true, s2: true });
    const look = lookOf(params);
    // The look has to exist before this, since it decides which modules are loaded. The build
    // below is synchronous and can't wait for them.
    await Promise.all([loadSimplifier(), loadLookModules(look), fontArrival(0, 54)]);
    const car = buildPlayerModel(look, params.text<CarTier>('tier', 'mid'));
    // The module is read after the loads and may be absent. In that case, as when no strap comes
    // back, the car is photographed without one.
    const strap = livery.module?.ensureTowStrap(car, look.ts || null, false);
    // The whole settling time is passed in one call, not frame by frame.
    if (strap) livery.module?.animateTowStrap(strap, SETTLE_SECONDS, params.number('speed', 0), 0, false);
    if (car.pipes.length > 0) car.group.add(new PipeTips(car.pipes, FULL_SIDES).group);
    // The decals have a promise of their own, separate from the build, so the picture waits for
    // it. A car without decals goes straight on.
    await car.decals?.ready;
    await photographCar(car, params);
    disposeCarModel(car);
  },
} satisfies Scene;
