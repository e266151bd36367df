/** The police helicopter over the shop: it hovers unsteadily, and sweeps its searchlight across the player's car. */
import { Camera, Group, Vector3 } from 'three';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { HeliSearchlight } from '@/traffic/helicopter/HeliSearchlight';
import { buildHeliModel, heliLightBar, spinRotors } from '@/traffic/helicopter/heliModel';
import type { BackdropFrame } from '../backdropScene';
import { CYCLE_S } from './film/siegeCamera';

const BEAM = { halfAngle: 0.085, strength: 0.6, onCarWithinM: 3.2 } as const;
/** Once a cycle, in the wide shot, the beam swings into the camera. */
const FLARE = { fromS: 39.6, lasts: 1.6, reach: 0.92 } as const;

/** The searchlight's flare toward the camera, 0 to 1, at a time in seconds. */
export function flareAt(time: number): number {
  const share = ((time % CYCLE_S) - FLARE.fromS) / FLARE.lasts;
  return share > 0 && share < 1 ? Math.sin(Math.PI * share) ** 2 : 0;
}

export class SiegeHeli {
  readonly group = new Group();
  /** How squarely the light lies on the car, 0 to 1. */
  sweep = 0;
  private readonly model;
  private readonly light;
  private readonly lamp = new Vector3();
  private readonly aim = new Vector3();
  private readonly eye = new Camera();

  constructor(lite: boolean) {
    this.model = buildHeliModel(lite);
    this.light = new HeliSearchlight(lite, BEAM.halfAngle);
    this.group.add(this.model.root, this.light.group);
  }

  get position(): Vector3 {
    return this.model.root.position;
  }

  /** `time` is the scene's clock; with a `flare` the beam turns from the car toward the camera. */
  update(time: number, { dt, calm, photo }: BackdropFrame, car: Vector3, cam: CameraOverride, flare: number): void {
    const { aim, eye } = this;
    heliLightBar(time, photo, photo || calm);
    this.hover(time, dt, car);
    aim.set(car.x + 4.2 * Math.sin(0.31 * time), 0, car.z + 3.2 * Math.sin(0.62 * time + 0.4) - 0.5);
    aim.lerp(cam.pos, FLARE.reach * flare);
    const missedByM = Math.hypot(aim.x - car.x, aim.z - car.z);
    this.sweep = Math.max(0, 1 - missedByM / BEAM.onCarWithinM) * (1 - flare);
    eye.position.copy(cam.pos);
    eye.lookAt(cam.look);
    this.light.update(this.lamp, aim, BEAM.strength, eye, 1);
  }

  dispose(): void {
    this.light.dispose();
  }

  private hover(t: number, dt: number, car: Vector3): void {
    const { root, body, lampAt } = this.model;
    const { position, rotation } = root;
    position.x = 5.5 + 0.9 * Math.sin(0.23 * t);
    position.y = 15.5 + 0.28 * Math.sin(0.61 * t) + 0.35 * Math.sin(0.17 * t);
    position.z = -15.5 + 0.7 * Math.sin(0.19 * t + 1);
    rotation.y = Math.atan2(position.x - car.x, position.z - car.z) + 0.08 * Math.sin(0.13 * t);
    body.rotation.set(0.07 + 0.015 * Math.sin(0.43 * t), 0, 0.03 * Math.sin(0.29 * t));
    spinRotors(this.model, dt);
    this.lamp.copy(lampAt).applyQuaternion(body.quaternion).applyQuaternion(root.quaternion).add(position);
  }
}
