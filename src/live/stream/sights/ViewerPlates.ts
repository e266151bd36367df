/** Viewers' names over the cars of the traffic. A name keeps to its car until that leaves the road. */
import { CanvasTexture, type Sprite, SRGBColorSpace } from 'three';
import { clamp } from '@/base/maths';
import { drawNamePlate } from '@/cars/effects/namePlate';
import type { Game } from '@/core/Game';
import { makeCanvas } from '@/render/textures/canvasTextures';
import { prepareObject } from '@/render/warmup/shaderWarmup';
import { EFFECT_LOOKS } from '@/site/stream/overlay/effectLooks';
import type { TrafficKind, TrafficVehicle } from '@/traffic/looks/trafficTypes';
import { makePlate, PLATE } from '@/traffic/rivals/streetRivalCars';

const MOST = 6;
/** Metres ahead: a car that is nearer would take its name away before anybody has read it. */
const REACH = { from: 55, to: 190 } as const;
/** Larger than a rival's, since it has to be read on a stream, and larger still from afar. */
const SIZE = { near: 1.4, far: 3.4, perM: 1 / 32 } as const;
/** How much higher than over a car. */
const LIFT: Partial<Record<TrafficKind, number>> = { suv: 0.2, van: 0.7, truck: 1.9 };
/** A record that jumps so far is another car by now. */
const JUMP_M = 30;
const COLORS = { from: EFFECT_LOOKS.viewer.a, to: EFFECT_LOOKS.viewer.b } as const;

interface ViewerPlate {
  sprite: Sprite;
  texture: CanvasTexture<HTMLCanvasElement>;
  car: TrafficVehicle | null;
  lastZ: number;
}

export class ViewerPlates {
  private readonly plates: readonly ViewerPlate[];
  /** The next to be lettered when all are in use. */
  private oldest = 0;

  constructor(private readonly game: Game) {
    this.plates = Array.from({ length: MOST }, () => {
      const texture = new CanvasTexture(makeCanvas(PLATE.pixelsWide, PLATE.pixelsHigh)[0]);
      texture.colorSpace = SRGBColorSpace;
      const sprite = makePlate(texture);
      sprite.visible = false;
      game.scene.add(sprite);
      void prepareObject(game.renderer, sprite);
      return { sprite, texture, car: null, lastZ: 0 };
    });
  }

  /** Answers whether there is a car for this viewer. */
  show(name: string): boolean {
    const car = this.nextCar();
    if (!car) return false;
    const plate = this.plates.find((each) => !each.car) ?? this.plates[this.oldest];
    this.oldest = (this.plates.indexOf(plate) + 1) % MOST;
    plate.car = car;
    plate.lastZ = car.z;
    drawNamePlate(plate.texture, name, { role: COLORS }, 'player');
    return true;
  }

  /** Once the traffic has moved. */
  frame(): void {
    const { cars } = this.game.traffic;
    for (let i = 0; i < this.plates.length; i++) {
      const plate = this.plates[i];
      const { car, sprite } = plate;
      if (!car) continue;
      if (!cars.includes(car) || Math.abs(car.z - plate.lastZ) > JUMP_M) {
        plate.car = null;
        sprite.visible = false;
        continue;
      }
      plate.lastZ = car.z;
      hang(sprite, car);
    }
  }

  clear(): void {
    for (const plate of this.plates) {
      plate.car = null;
      plate.sprite.visible = false;
    }
  }

  /** The nearest one ahead that has no name yet. */
  private nextCar(): TrafficVehicle | null {
    let next: TrafficVehicle | null = null;
    for (const car of this.game.traffic.cars) {
      const isInReach = -car.z > REACH.from && -car.z < REACH.to;
      if (!isInReach || car.kind === 'police' || this.plates.some((plate) => plate.car === car)) continue;
      if (!next || car.z > next.z) next = car;
    }
    return next;
  }
}

/** Over the roof, by its lower edge. */
function hang(sprite: Sprite, { x, z, kind }: TrafficVehicle): void {
  const size = clamp(-z * SIZE.perM, SIZE.near, SIZE.far);
  sprite.scale.set(PLATE.width * size, PLATE.height * size, 1);
  sprite.position.set(x, PLATE.y + (LIFT[kind] ?? 0) + (PLATE.height / 2) * (size - 1), z);
  sprite.visible = true;
}
