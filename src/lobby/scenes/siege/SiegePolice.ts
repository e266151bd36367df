/** The police cars that box the player in, and how they light the night in red and blue. */
import { Box3, Color, type Material, Mesh, MeshBasicMaterial, Vector3 } from 'three';
import { damp } from '@/base/maths';
import { sirenMats } from '@/cars/paint/lampMaterials';
import { animateSiren, type Siren } from '@/cars/traffic/policeSiren';
import type { TrafficCar } from '@/cars/traffic/trafficCars';
import { setTrafficFar } from '@/cars/traffic/trafficLod';
import { softenSiren } from '@/core/graphics/sirenGlare';
import type { BackdropFrame } from '../backdropScene';
import type { FilmedCar } from './film/siegeFraming';
import type { Footprint, SirenSpot } from './siegeGround';

type Beat = readonly (readonly [from: number, to: number])[];

/** Behind the player's car, to its left and right, with their noses turned a little inward. */
const STAND = { gapM: 2.5, behindShare: 0.48, behindM: 1.2, turned: 0.3, heightM: 1.75 } as const;
const SHADOW = { width: 1.5, length: 1.25 } as const;

/** Two flashes of each colour in every period. Each car is a little later than the one before. */
const FLASH: { readonly periodS: number; readonly lateS: number; readonly red: Beat; readonly blue: Beat } = {
  periodS: 1.1,
  lateS: 0.27,
  red: [
    [0, 0.07],
    [0.13, 0.2],
  ],
  blue: [
    [0.55, 0.62],
    [0.68, 0.75],
  ],
};
const CALM = { rate: 1.4, phase: 1.6, share: 0.5 } as const;
const PHOTO = { rate: 2.5, level: 0.25 } as const;
const LAMP_LEVEL = 0.5;
const GLOW_OPACITY = 0.55;
const EASING = 22;
/** What shines more brightly than this is a headlamp. */
const HEADLAMP = new Color(2, 2, 1.8);

function isHeadlamp(material: Material | Material[]): boolean {
  if (!(material instanceof MeshBasicMaterial) || material.transparent) return false;
  const { r, g, b } = material.color;
  return r > HEADLAMP.r && g > HEADLAMP.g && b > HEADLAMP.b;
}

function isLit(beat: Beat, moment: number): boolean {
  for (let i = 0; i < beat.length; i++) if (moment >= beat[i][0] && moment < beat[i][1]) return true;
  return false;
}

export class SiegePolice {
  /** How much of each colour is in the air, 0 to 1. */
  red = 0;
  blue = 0;
  private readonly wanted = { red: 0, blue: 0 };
  private readonly redOn = new MeshBasicMaterial({ color: new Color(3.2, 0.16, 0.12) });
  private readonly blueOn = new MeshBasicMaterial({ color: new Color(0.2, 0.45, 3.8) });
  /** The headlamps look into the camera, and at full strength would hide the cars. */
  private readonly headDim = new MeshBasicMaterial({ color: new Color(1.05, 1, 0.92) });

  constructor(readonly cars: readonly TrafficCar[]) {
    for (const car of cars) {
      setTrafficFar(car, false);
      car.reflection.visible = false;
      car.group.traverse((part) => {
        if (part instanceof Mesh && isHeadlamp(part.material)) part.material = this.headDim;
      });
    }
  }

  /** Parks them around the player's car. The lists are added to. */
  park({ carC, carL, carW }: FilmedCar, shadows: Footprint[], spots: SirenSpot[], obstacles: Box3[]): void {
    this.cars.forEach(({ group, width, length, siren }, index) => {
      const side = index === 0 ? -1 : 1;
      const x = carC.x + side * (carW / 2 + STAND.gapM + width / 2);
      const z = carC.z - STAND.behindShare * carL - STAND.behindM;
      const ry = Math.PI - STAND.turned * side;
      group.position.set(x, 0, z);
      group.rotation.y = ry;
      group.updateMatrix();
      shadows.push({ x, z, w: SHADOW.width * width, l: SHADOW.length * length, ry });
      const body = new Box3(new Vector3(-width / 2, 0, -length / 2), new Vector3(width / 2, STAND.heightM, length / 2));
      obstacles.push(body.applyMatrix4(group.matrix));
      if (!siren) return;
      for (const [kind, glow] of [
        ['red', siren.glowRed],
        ['blue', siren.glowBlue],
      ] as const) {
        const at = glow.position.clone().applyMatrix4(group.matrix);
        spots.push({ x: at.x, z: at.z, kind });
      }
    });
  }

  /** `time` is the scene's clock. */
  flash(time: number, { dt, calm, photo }: BackdropFrame, eye: Vector3): void {
    const { cars, wanted } = this;
    wanted.red = wanted.blue = 0;
    for (let i = 0; i < cars.length; i++) {
      const { siren, group } = cars[i];
      if (!siren) continue;
      if (photo) animateSiren(siren, true, time, i);
      else if (calm) this.alternate(siren, Math.sin(CALM.rate * time + CALM.phase * i) > 0);
      else this.strobe(siren, (time + FLASH.lateS * i) % FLASH.periodS);
      softenSiren(siren, group.position, eye, true);
    }
    if (photo && cars.length > 0) this.swell(time);
    this.red = damp(this.red, wanted.red, EASING, dt);
    this.blue = damp(this.blue, wanted.blue, EASING, dt);
  }

  dispose(): void {
    for (const { group, siren, reflection } of this.cars) {
      group.removeFromParent();
      for (const owned of [siren?.glowRed, siren?.glowBlue, reflection]) owned?.material.dispose();
    }
    for (const material of [this.redOn, this.blueOn, this.headDim]) material.dispose();
  }

  private strobe(siren: Siren, moment: number): void {
    this.show(siren, isLit(FLASH.red, moment), isLit(FLASH.blue, moment), LAMP_LEVEL);
  }

  private alternate(siren: Siren, red: boolean): void {
    this.show(siren, red, !red, CALM.share * LAMP_LEVEL);
  }

  /** Photosensitive players get one slow wave from red to blue and back. */
  private swell(time: number): void {
    const share = 0.5 + 0.5 * Math.sin(PHOTO.rate * time);
    this.wanted.red = PHOTO.level * share;
    this.wanted.blue = PHOTO.level * (1 - share);
  }

  private show(siren: Siren, red: boolean, blue: boolean, level: number): void {
    siren.red.material = red ? this.redOn : sirenMats.redOff;
    siren.blue.material = blue ? this.blueOn : sirenMats.blueOff;
    siren.glowRed.material.opacity = red ? GLOW_OPACITY : 0;
    siren.glowBlue.material.opacity = blue ? GLOW_OPACITY : 0;
    if (red) this.wanted.red += level;
    if (blue) this.wanted.blue += level;
  }
}
