// One model wearing all its factory parts. On a contact sheet it shows what floats, sinks, or hides a lamp or a plate.
import { buildPlayerModel } from '@/cars/build/buildPlayerModel';
import type { CarTier } from '@/cars/build/builtCar';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { loadUniqueParts, uniqueFailures } from '@/cars/build/uniquePartsLoader';
import { loadSimplifier } from '@/cars/geometry/meshSimplifier';
import { LOOK_DEFAULTS } from '@/cars/look/carLook';
import { UNICA, UNICA_SLOTS } from '@/cars/parts/partSlots';
import { FULL_SIDES, PipeTips } from '@/render/exhaust/pipeTips';
import { takeLaunchSwitches } from '@/shell/launch/launchSwitches';
import { photographCar } from '../../cars/CarStudio';
import type { Scene } from '../../scene';

/**
 * Gives each slot in UNICA_SLOTS the same value, UNICA, so a slot added to that list is worn here
 * with no edit to the scene.
 */
const EVERY_PART = Object.fromEntries(UNICA_SLOTS.map((slot) => [slot, UNICA]));

export default {
  about: 'A car in all its factory parts: model, view, tier, zoom, paint, colour (of the parts)',
  reusable: true,
  async show(params) {
    // Both loads must finish first, because the model is built in one synchronous call that cannot
    // wait for them.
    await Promise.all([loadSimplifier(), loadUniqueParts()]);
    takeLaunchSwitches({ s2: true });
    const model = params.text('model', 'aero');
    const colour = params.text('colour', 'stock');
    const colours = { wingColor: colour, bumperFColor: colour, bumperRColor: colour, skirtColor: colour };
    // The order of the spreads matters: the factory parts replace the default slots, and model,
    // neon and paint come last so that nothing spread before them can win.
    const look = {
      ...LOOK_DEFAULTS,
      ...EVERY_PART,
      ...colours,
      model,
      neon: 'off',
      paint: params.text('paint', '#e8b81c'),
    };
    const car = buildPlayerModel(look, params.text<CarTier>('tier', 'mid'));
    // The tips join the car's own group, so they are placed and drawn with it. A car without pipes
    // gets none.
    if (car.pipes.length > 0) car.group.add(new PipeTips(car.pipes, FULL_SIDES).group);
    await photographCar(car, params);
    disposeCarModel(car);
    // This is the length of the loader's shared list, not a count kept for this one car.
    return { failures: uniqueFailures.length };
  },
} satisfies Scene;
