/** What a recorded object looks like, packed into one number: its paint and lamps, or which of its parts show. */
import type { Material, Object3D } from 'three';
import { brakeMat } from '@/cars/paint/lampMaterials';
import { animateSiren } from '@/cars/traffic/policeSiren';
import { setBrakeLamps, type TrafficCar } from '@/cars/traffic/trafficCars';
import { updateTrafficLod } from '@/cars/traffic/trafficLod';
import { chooseDetail, type RivalDetail } from '@/traffic/rivals/rivalDetail';
import type { StreetRival } from '@/traffic/rivals/streetRivalCars';

export interface Costume {
  read(): number;
  /** `z` is where the object stands, and `rolledM` how far its wheels have turned since the last time. */
  wear(look: number, z: number, time: number, rolledM: number): void;
  /** Switches off what the next to use the object would not. */
  rest?(): void;
}

const LAMPS = { brake: 1, blinkL: 2, blinkR: 4, siren: 8, all: 16 } as const;
/** Wheels that roll farther than this in one step belong to a car that has been put elsewhere. */
const LONGEST_ROLL_M = 8;

/** The paints that traffic has worn: few, since all cars share them. */
const paints: Material[] = [];

function paintIndex(material: Material): number {
  const index = paints.indexOf(material);
  return index < 0 ? paints.push(material) - 1 : index;
}

export class TrafficCostume implements Costume {
  constructor(private readonly car: TrafficCar) {}

  read(): number {
    const { tailLights, blinkL, blinkR, siren, paintMeshes } = this.car;
    let lamps = 0;
    if (tailLights[0]?.material === brakeMat) lamps += LAMPS.brake;
    if (blinkL[0]?.visible) lamps += LAMPS.blinkL;
    if (blinkR[0]?.visible) lamps += LAMPS.blinkR;
    if (siren && siren.glowRed.material.opacity + siren.glowBlue.material.opacity > 0) lamps += LAMPS.siren;
    return lamps + LAMPS.all * paintIndex(paintMeshes[0]?.material as Material);
  }

  wear(look: number, z: number, time: number): void {
    const paint = paints[Math.floor(look / LAMPS.all)];
    for (const mesh of this.car.paintMeshes) mesh.material = paint;
    this.light(look, time);
    updateTrafficLod(this.car, z);
  }

  rest(): void {
    this.light(0, 0);
  }

  private light(lamps: number, time: number): void {
    const { car } = this;
    setBrakeLamps(car, (lamps & LAMPS.brake) !== 0);
    for (const lamp of car.blinkL) lamp.visible = (lamps & LAMPS.blinkL) !== 0;
    for (const lamp of car.blinkR) lamp.visible = (lamps & LAMPS.blinkR) !== 0;
    if (car.siren) animateSiren(car.siren, (lamps & LAMPS.siren) !== 0, time);
  }
}

export class RivalCostume implements Costume {
  private lastTime = 0;

  constructor(
    private readonly rival: StreetRival,
    private readonly detail: RivalDetail,
  ) {}

  read(): number {
    return Number(this.rival.boosting);
  }

  wear(look: number, _z: number, time: number, rolledM: number): void {
    const { build, exhaust } = this.rival;
    if (Math.abs(rolledM) < LONGEST_ROLL_M)
      for (const wheel of build.wheels) wheel.rotation.x -= rolledM / build.wheelR;
    chooseDetail(this.detail, this.rival);
    exhaust.setNitro(look === 1);
    exhaust.update(Math.max(0, time - this.lastTime));
    this.lastTime = time;
  }

  rest(): void {
    this.rival.exhaust.setNitro(false);
  }
}

/** A piece of a roadblock, which loses parts when it is hit. */
export class PropCostume implements Costume {
  constructor(private readonly object: Object3D) {}

  read(): number {
    const { children } = this.object;
    let shown = 0;
    for (let i = 0; i < children.length; i++) if (children[i].visible) shown += 2 ** i;
    return shown;
  }

  wear(look: number): void {
    const { children } = this.object;
    for (let i = 0; i < children.length; i++) children[i].visible = (look & (2 ** i)) !== 0;
  }
}
