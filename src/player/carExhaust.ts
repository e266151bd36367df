/** The exhaust on the player's car: made anew for each model's pipes, and told when the nitro burns. */
import type { BuiltCar } from '@/cars/build/builtCar';
import type { CarLook } from '@/cars/look/carLook';
import { flameKitOf } from '@/cars/look/fittedSoundKit';
import { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import type { PlayerCar } from './PlayerCar';

const SHOWN_NITRO_S = 1.6;

/** The player's choice of flame. It is a setting, so it outlives every model. */
export class NitroStyle {
  flames = true;
  colour = 'blue';
  /** Seconds left of a flame that is only shown off, and burns no nitro. */
  nitroShow = 0;
}

/** The race copy of a model has the same pipes, and keeps its exhaust. */
export function fitExhaust(car: PlayerCar, model: BuiltCar, look: CarLook): void {
  car.exhaust?.group.removeFromParent();
  car.exhaust?.dispose();
  car.exhaust = new ExhaustFx(model.pipes);
  car.exhaust.setFire(flameKitOf(look));
  car.exhaust.setNitroStyle(car.nitroStyle.flames, car.nitroStyle.colour);
  car.visual.add(car.exhaust.group);
}

export function setNitroStyle(car: PlayerCar, flames: boolean, colour: string): void {
  car.nitroStyle.flames = flames;
  car.nitroStyle.colour = colour;
  car.exhaust?.setNitroStyle(flames, colour);
}

export function showNitro(car: PlayerCar, seconds = SHOWN_NITRO_S): void {
  car.nitroStyle.nitroShow = seconds;
}

export function tickExhaust({ exhaust, nitroStyle, boosting }: PlayerCar, dt: number): void {
  nitroStyle.nitroShow = Math.max(0, nitroStyle.nitroShow - dt);
  exhaust?.setNitro(boosting || nitroStyle.nitroShow > 0);
  exhaust?.update(dt);
}
