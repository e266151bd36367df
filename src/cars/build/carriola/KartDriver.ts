/**
 * Who drives a kart: a simple figure from afar, and close by the owner's own doll. People are made above this floor, so
 * the game hands in what makes them.
 */
import { type Camera, type Mesh, type Object3D, PerspectiveCamera, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { trafficTierLow } from '@/cars/traffic/trafficLod';

/** The player, or another one with the doll that the server knows of them, if any. */
export type KartOwner = 'self' | { readonly av: object | null };

export interface KartDoll {
  readonly root: Object3D;
  update(dt: number, speedK: number, camera: Vector3): void;
  allowed(): boolean;
  /** Its owner looks different by now. */
  outdated?(): boolean;
  dispose(): void;
}

/** Answers null where no doll may be shown, or none could be made. */
type KartDollMaker = (owner: KartOwner, steering: Mesh) => Promise<KartDoll | null>;

/** A doll that is there stays for a little longer, or it would flicker at the edge. */
const SEEN_WITHIN_M = { before: 38, already: 46 } as const;
/** A kart is drawn more than once a frame, by its mirrors. */
const LEAST_MS = 4;
const LONGEST_STEP_S = 0.05;
const FIRST_STEP_S = 0.016;
const SPEED = { full: 60, rate: 3, atFirst: 0.6 } as const;
/** A cube's faces are drawn at this angle, and no player's view is. */
const CUBE_FOV = 90;

let makeDoll: KartDollMaker | null = null;

export function setKartDolls(make: KartDollMaker): void {
  makeDoll = make;
}

/** By the car's group. */
const drivers = new WeakMap<Object3D, KartDriver>();
const eye = new Vector3();
const place = new Vector3();

interface KartParts {
  readonly root: Object3D;
  readonly body: Object3D;
  readonly tray: Mesh;
  readonly steering: Mesh;
  readonly figure: Mesh;
}

export class KartDriver {
  owner: KartOwner | null = null;
  private doll: KartDoll | null = null;
  private tried = false;
  /** The doll could not be fetched: whoever comes close again asks for it once more. */
  private failed = false;
  /** Somebody looks out of the kart. */
  private inside = false;
  private dead = false;
  private last = 0;
  private readonly lastPos = new Vector3();
  private speedK: number = SPEED.atFirst;

  constructor(private readonly parts: KartParts) {
    drivers.set(parts.root, this);
    parts.tray.onBeforeRender = (_renderer, _scene, camera) => this.drive(camera);
  }

  setOwner(owner: KartOwner | null): void {
    if (owner === this.owner) return;
    this.owner = owner;
    this.tried = false;
    this.dropDoll();
  }

  /** The cabin brings a driver and a steering wheel of its own. */
  hide(): void {
    const { figure, steering } = this.parts;
    this.inside = true;
    figure.visible = steering.visible = false;
    if (this.doll) this.doll.root.visible = false;
  }

  show(): void {
    const { figure, steering } = this.parts;
    this.inside = false;
    steering.visible = true;
    figure.visible = !this.doll?.root.visible;
  }

  dispose(): void {
    this.dead = true;
    this.dropDoll();
  }

  private dropDoll(): void {
    this.doll?.dispose();
    this.doll = null;
    this.parts.figure.visible = !this.inside;
  }

  private drive(camera: Camera): void {
    if (this.dead || this.inside || !this.owner) return;
    if (!(camera instanceof PerspectiveCamera) || camera.fov === CUBE_FOV) return;
    const now = performance.now();
    if (now - this.last < LEAST_MS) return;
    const dt = this.last === 0 ? FIRST_STEP_S : Math.min(LONGEST_STEP_S, (now - this.last) / 1000);
    this.last = now;
    this.feelSpeed(dt);
    eye.setFromMatrixPosition(camera.matrixWorld);

    const near = this.isNear();
    if (this.doll?.outdated?.()) {
      this.tried = false;
      this.dropDoll();
    }
    if (this.doll) this.showDoll(this.doll, near, dt);
    else if (near && !this.tried) void this.takeSeat(this.owner);
    else if (!near && this.failed) this.tried = this.failed = false;
  }

  private isNear(): boolean {
    const sight = this.doll?.root.visible ? SEEN_WITHIN_M.already : SEEN_WITHIN_M.before;
    return !trafficTierLow() && eye.distanceTo(this.lastPos) <= sight;
  }

  private showDoll(doll: KartDoll, near: boolean, dt: number): void {
    const shown = near && doll.allowed();
    doll.root.visible = shown;
    this.parts.figure.visible = !shown;
    if (shown) doll.update(dt, this.speedK, eye);
  }

  private feelSpeed(dt: number): void {
    place.setFromMatrixPosition(this.parts.tray.matrixWorld);
    const speed = place.distanceTo(this.lastPos) / dt;
    this.lastPos.copy(place);
    this.speedK += (Math.min(1, speed / SPEED.full) - this.speedK) * clamp(SPEED.rate * dt, 0, 1);
  }

  private async takeSeat(owner: KartOwner): Promise<void> {
    this.tried = true;
    const doll = await this.fetchDoll(owner);
    if (!doll) return;
    if (this.dead || this.owner !== owner || this.doll) {
      doll.dispose();
      return;
    }
    doll.root.visible = false;
    this.parts.body.add(doll.root);
    this.doll = doll;
  }

  private async fetchDoll(owner: KartOwner): Promise<KartDoll | null> {
    try {
      return (await makeDoll?.(owner, this.parts.steering)) ?? null;
    } catch {
      this.failed = true;
      return null;
    }
  }
}

/** Nothing happens to any other car. */
export function setCarriolaOwner(car: BuiltCar, owner: KartOwner | null): void {
  drivers.get(car.group)?.setOwner(owner);
}

export function carriolaOwner(car: BuiltCar): KartOwner | null {
  return drivers.get(car.group)?.owner ?? null;
}
