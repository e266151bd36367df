/** A charm on the rear-view mirror: it swings as the car steers, speeds up and brakes, and never through the glass. */
import {
  Box3,
  BufferGeometry,
  DoubleSide,
  Group,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Vector3,
} from 'three';
import { once } from '@/base/loading/once';
import { clamp, damp } from '@/base/maths';
import { CHARM_HANG, type CharmId } from './charmCatalogue';
import { charmGeometry } from './charmShapes';

/** Angles in radians, in the frame of the mirror, which looks down at the driver: a charm hangs straight at `rest`. */
const SWING = { rest: -0.3, most: 1.1, back: -1, forward: 0.6, gravity: 9.8, damping: 3.2, steps: 3 } as const;
/** Smoothed loads, each between −1 and 1. */
const LOADS = { perS: 9, fullAccel: 16, braking: 0.45, fullSteerSpeed: 36, side: 8, along: 5.5 } as const;
const SHAKE = { strength: 0.35, fullSpeed: 50, side: 6, along: 3 } as const;
const LONGEST_STEP_S = 0.05;
const GLASS = { gapM: 0.008, step: 0.05 } as const;

const charmMaterial = once(
  () => new MeshBasicMaterial({ name: 'interior:charm', vertexColors: true, side: DoubleSide }),
);

export interface CharmDrive {
  steer: number;
  speed: number;
  braking: boolean;
}

export class CharmPendulum {
  /** Hangs on the mirror. */
  readonly group = new Group();
  readonly meshObject: Mesh;
  /** With reduced motion it hangs still. */
  calm = false;
  /** The farthest that it may swing towards the windscreen. */
  maxFwd: number = SWING.forward;
  /** To the side and along the car: angle and rate. */
  private th = 0;
  private thV = 0;
  private ph: number = SWING.rest;
  private phV = 0;
  private prevSpeed = -1;
  private longSm = 0;
  private latSm = 0;
  private t = 0;

  constructor(readonly id: CharmId) {
    this.meshObject = new Mesh(charmGeometry(id) ?? new BufferGeometry(), charmMaterial());
    this.group.add(this.meshObject);
    this.tryPose(this.ph, this.th);
  }

  get tris(): number {
    return Math.round((this.meshObject.geometry.attributes.position?.count ?? 0) / 3);
  }

  tryPose(ph: number, th: number): void {
    this.meshObject.rotation.set(ph, 0.6 * th, th);
  }

  update(elapsed: number, { steer, speed, braking }: CharmDrive): void {
    const dt = Math.min(LONGEST_STEP_S, elapsed);
    if (dt <= 0) return;
    this.t += dt;
    const acceleration = this.prevSpeed < 0 ? 0 : (speed - this.prevSpeed) / dt;
    this.prevSpeed = speed;
    const along = clamp(acceleration / LOADS.fullAccel - (braking ? LOADS.braking : 0), -1, 1);
    const aside = clamp(steer * Math.min(1, speed / LOADS.fullSteerSpeed), -1, 1);
    this.longSm = damp(this.longSm, along, LOADS.perS, dt);
    this.latSm = damp(this.latSm, aside, LOADS.perS, dt);
    if (this.calm) this.hangStill();
    else this.swing(dt, speed);
    this.tryPose(this.ph, this.th);
  }

  /** What it is made of stays for the next one. */
  dispose(): void {
    this.group.removeFromParent();
  }

  private hangStill(): void {
    this.th = 0;
    this.thV = 0;
    this.ph = SWING.rest;
    this.phV = 0;
  }

  private swing(dt: number, speed: number): void {
    const length = CHARM_HANG[this.id];
    const pull = SWING.gravity / length;
    const road = Math.sin(37 * this.t) * Math.sin(23.3 * this.t + 1.3);
    const shake = SHAKE.strength * Math.min(1, speed / SHAKE.fullSpeed) * road;
    const h = dt / SWING.steps;
    for (let step = 0; step < SWING.steps; step++) {
      const toSide = (LOADS.side * this.latSm) / length;
      this.thV += (-pull * this.th - SWING.damping * this.thV - toSide + SHAKE.side * shake) * h;
      this.th += this.thV * h;
      const toFront = (LOADS.along * this.longSm) / length;
      this.phV += (-pull * (this.ph - SWING.rest) - SWING.damping * this.phV - toFront + SHAKE.along * shake) * h;
      this.ph += this.phV * h;
    }
    this.th = clamp(this.th, -SWING.most, SWING.most);
    this.ph = clamp(this.ph, SWING.back, this.maxFwd);
  }
}

const corner = new Vector3();
const toCabin = new Matrix4();

function clearsGlass(charm: CharmPendulum, cabin: Object3D, glassZ: (y: number) => number): boolean {
  const { meshObject } = charm;
  meshObject.updateWorldMatrix(true, false);
  toCabin.copy(cabin.matrixWorld).invert().multiply(meshObject.matrixWorld);
  const { min, max } = meshObject.geometry.boundingBox ?? new Box3();
  for (let i = 0; i < 8; i++) {
    corner.set(i & 1 ? max.x : min.x, i & 2 ? max.y : min.y, i & 4 ? max.z : min.z).applyMatrix4(toCabin);
    if (corner.z < glassZ(corner.y) + GLASS.gapM) return false;
  }
  return true;
}

/** Lets a charm swing ahead only as far as the windscreen allows, which is at `glassZ` for a height in the cabin. */
export function fitCharmSwing(charm: CharmPendulum, cabin: Object3D, glassZ: (y: number) => number): void {
  for (let limit: number = SWING.forward; limit > SWING.rest; limit -= GLASS.step) {
    charm.maxFwd = limit;
    const clears = [-SWING.most, 0, SWING.most].every((th) => {
      charm.tryPose(limit, th);
      return clearsGlass(charm, cabin, glassZ);
    });
    if (clears) break;
  }
  charm.tryPose(SWING.rest, 0);
}
