/** The rivals' cars: a body in its signature colours, an exhaust, a name over the roof. The last few are kept. */
import { CanvasTexture, Group, SRGBColorSpace } from 'three';
import { runSliced } from '@/base/loading/slicedJobs';
import { randPick } from '@/base/maths';
import { preloadBody } from '@/cars/body/bodyCache';
import { buildPlayerModelSteps } from '@/cars/build/buildPlayerModel';
import type { BuiltCar } from '@/cars/build/builtCar';
import { otherCarDensity, otherCarLod } from '@/cars/build/carDetail';
import { atEveryLevel, screenScaleAt, setModelFar } from '@/cars/build/carLod';
import { disposeCarModel } from '@/cars/build/disposeCarModel';
import { CAR_SPECS } from '@/cars/catalogue/carCatalogue';
import { PAINTS } from '@/cars/cosmetics/paints';
import { WHEEL_COLORS } from '@/cars/cosmetics/wheels';
import { drawNamePlate } from '@/cars/effects/namePlate';
import type { CarLook } from '@/cars/look/carLook';
import { lookFrom } from '@/cars/owned/pageLooks';
import { trafficTierLow } from '@/cars/traffic/trafficLod';
import type { Game } from '@/core/Game';
import { prepareRemoteCar } from '@/core/start/carWarmup';
import { ExhaustFx } from '@/render/exhaust/ExhaustFx';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { makePlate, PLATE } from '@/traffic/rivals/streetRivalCars';

/** Drives in the place of a model that is not there, or cannot be built. */
const FALLBACK_MODEL = 'falke8';
const KEPT_CARS = 6;
const NITRO_COLOURS = ['blue', 'purple', 'green', 'orange'] as const;
const EXHAUST_SIDES = 12;
/**
 * A car turns to its far form below 24 pixels and comes back from 30 on. At 27 it stays as it is,
 * so a car near the limit does not flicker between the two.
 */
const FAR = { belowPx: 24, backAbovePx: 30, nearestM: 0.5 } as const;
const PLATE_WITHIN_M = 80;

/** The oldest first: a car that is used again moves to the end. */
const kept = new Map<string, BuiltCar>();

/**
 * The model is lent, not owned. While its group hangs in this car's group it counts as in use;
 * taking it out in `dispose` is what lets `modelFor` hand it out again.
 */
export class RivalCar {
  readonly group = new Group();
  readonly exhaust: ExhaustFx;
  private readonly tag = new CanvasTexture(makeCanvas(PLATE.pixelsWide, PLATE.pixelsHigh)[0]);
  private readonly plate = makePlate(this.tag);

  constructor(
    readonly model: BuiltCar,
    slot: number,
    name: string,
  ) {
    this.tag.colorSpace = SRGBColorSpace;
    drawNamePlate(this.tag, name);
    this.exhaust = new ExhaustFx(model.pipes, EXHAUST_SIDES);
    this.exhaust.others = true;
    // The colours go round by slot: slot 5 gives 5 % 4 = 1, purple.
    this.exhaust.setNitroStyle(true, NITRO_COLOURS[slot % NITRO_COLOURS.length]);
    this.group.add(model.group, this.exhaust.group, this.plate);
    // It starts hidden. `show` sets the place and the plate but not this flag, so whoever drives
    // the car must turn it on.
    this.group.visible = false;
  }

  /** At (x, z), turned by `yaw`, its wheels rolled on by `turnM`. */
  show(x: number, z: number, yaw: number, turnM: number, { rig, app }: Game): void {
    const { group, model, plate } = this;
    group.position.set(x, 0, z);
    group.rotation.y = yaw;
    // Metres rolled divided by the wheel's radius give radians: 1 m on a wheel of 0.33 m is a turn
    // of about 3.
    for (let i = 0; i < model.wheels.length; i++) model.wheels[i].rotation.x -= turnM / model.wheelR;
    plate.visible = Math.abs(z) < PLATE_WITHIN_M;
    const pixels = model.width * app.clientHeight * screenScaleAt(rig.camera, group.position, FAR.nearestM);
    // On the low tier every car that is not exactly at z = 0 gets the far form. Otherwise the
    // limit depends on the form that the model has now.
    setModelFar(model, trafficTierLow() ? z !== 0 : pixels < (model.far?.on ? FAR.backAbovePx : FAR.belowPx));
  }

  /**
   * On the low tier the exhaust shows only while nitro burns, but it is updated all the same.
   */
  burn(dt: number, nitro: boolean): void {
    const { exhaust } = this;
    exhaust.setNitro(nitro);
    exhaust.group.visible = nitro || !trafficTierLow();
    exhaust.update(dt);
  }

  /**
   * Frees what was made for this car alone. The model is only taken out, since `kept` may hold it
   * for the next race.
   */
  dispose(): void {
    this.group.removeFromParent();
    this.model.group.removeFromParent();
    this.exhaust.dispose();
    this.tag.dispose();
    this.plate.material.dispose();
  }
}

/**
 * Even slots wear the model's signature, if it has one; the others draw paint and wheels by
 * chance. A kept car keeps what it once drew.
 */
function lookOf(model: string, slot: number): CarLook {
  const signature = slot % 2 === 0 ? CAR_SPECS[model].signature : undefined;
  const paint = signature?.paint ?? randPick(PAINTS).id;
  return lookFrom({ model, paint, wheels: signature?.wheels ?? randPick(WHEEL_COLORS).id, neon: 'off' });
}

async function buildModel(game: Game, model: string, slot: number): Promise<BuiltCar> {
  const tier = otherCarLod();
  const density = otherCarDensity(model);
  // The body can also be made here.
  await preloadBody(model, tier, density).catch(() => undefined);
  const steps = buildPlayerModelSteps(lookOf(model, slot), tier, { far: true, density });
  // An error in any slice rejects the promise, and so leads to the fallback in `buildRivalCar`.
  const car = await new Promise<BuiltCar>((done, onError) => runSliced(steps, done, { onError }));
  await atEveryLevel(car, () => prepareRemoteCar(game, car.group, false).catch(() => undefined));
  return car;
}

function keep(key: string, car: BuiltCar): void {
  // A Map runs in the order of insertion, and setting a known key does not move it. Hence the key
  // is deleted first.
  kept.delete(key);
  kept.set(key, car);
  for (const [oldKey, old] of kept) {
    if (kept.size <= KEPT_CARS) return;
    kept.delete(oldKey);
    // A car that still hangs in a group is dropped from the map but not disposed of, because it is
    // in use.
    if (!old.group.parent) disposeCarModel(old);
  }
}

async function modelFor(game: Game, model: string, slot: number): Promise<BuiltCar> {
  // The slot belongs to the key because it decides the look.
  const key = `${model}|${slot}`;
  const known = kept.get(key);
  const isFree = known && !known.group.parent;
  const car = isFree ? known : await buildModel(game, model, slot);
  // If the known car is in use, the second one built for the same key stays out of the map, so
  // that the first keeps its entry.
  if (isFree || !known) keep(key, car);
  return car;
}

/** A rival's car by its place in the fase. */
export async function buildRivalCar(game: Game, model: string, slot: number, name: string): Promise<RivalCar> {
  const wanted = model in CAR_SPECS ? model : FALLBACK_MODEL;
  // The fallback is tried once. If that fails too, the error reaches the caller.
  const built = await modelFor(game, wanted, slot).catch((error) => {
    console.warn('[carreira] carro do adversário', wanted, error);
    return modelFor(game, FALLBACK_MODEL, slot);
  });
  return new RivalCar(built, slot, name);
}

export function forgetRivalCars(): void {
  for (const car of kept.values()) if (!car.group.parent) disposeCarModel(car);
  kept.clear();
}
