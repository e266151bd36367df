/** The showroom's camera: where the shop sends it, and how the player's hand turns the car that wears a preview. */
import { Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { Studio3D } from '@/render/stage/Studio3D';
import { fitCanvas } from '@/render/stage/stageFrames';
import type { StageFrame, StageSlot } from '@/shop/showcase/showcaseLayout';
import type { ShopPane } from '@/shop/showcase/showcaseState';
import { aimCamera } from '../stageKit';
import type { GarageCars } from './GarageCars';
import { aimPoint, type CameraPose, GarageFlight, type GarageView, garageFov, placeCamera, ZOOM } from './garageCamera';
import { CAR_PLACES } from './garageCorners';

/** Angles are in radians, pushes in pixels. */
// biome-ignore format: a table
const HAND = { turn: 0.008, raise: 0.004, lowest: -0.6, highest: 1.2, keepSpin: 0.6, addSpin: 0.048, brake: 4, atRest: 0.02 } as const;
/** A change of a rectangle that is worth moving the camera for, in pixels. */
const NOTICEABLE = { slot: 0.5, focus: 2 } as const;

const FRAME_SIDES = ['cx', 'cy', 'w', 'h'] as const;

/** The sum of the differences; without end when only one is there. */
function frameChange(a: StageFrame | null, b: StageFrame | null): number {
  if (!a || !b) return a === b ? 0 : Infinity;
  return FRAME_SIDES.reduce((sum, side) => sum + Math.abs(a[side] - b[side]), 0);
}

const newPose = (): CameraPose => ({ at: new Vector3(), look: new Vector3() });

export class GarageEye {
  readonly view: GarageView;
  private readonly flight = new GarageFlight();
  private readonly now = newPose();
  private readonly target = newPose();
  private readonly aimed = { x: 0, y: 0 };
  private readonly offset = { x: 0, y: 0 };
  /** The car still turns from the last push, in radians a second. */
  private vAz = 0;

  constructor(
    private readonly stage: Studio3D,
    private readonly cars: GarageCars,
    cat: ShopPane,
  ) {
    const { carLen, carH } = cars;
    this.view = { W: 1, H: 1, cat, pv: null, stageR: null, focusR: null, uAz: 0, uEl: 0, uZoom: 1, carLen, carH };
  }

  get at(): Readonly<Vector3> {
    return this.now.at;
  }

  get isFlying(): boolean {
    return this.flight.moving;
  }

  get calm(): boolean {
    return this.stage.opts.calm === true;
  }

  layout(): void {
    const { stage, view } = this;
    Object.assign(view, fitCanvas(stage));
    stage.camera.fov = garageFov(view);
    placeCamera(view, this.target);
    if (!this.isFlying) this.snap();
  }

  goTo(cat: ShopPane): void {
    this.view.cat = cat;
    this.moveToTarget();
  }

  showSlot(slot: StageSlot | null): void {
    const { view } = this;
    const change = frameChange(slot, view.stageR);
    if (change < NOTICEABLE.slot && slot?.show === view.stageR?.show) return;
    view.stageR = slot;
    placeCamera(view, this.target);
    if (!this.isFlying && view.pv === null && !view.focusR) this.snap();
  }

  showBeside(area: StageFrame | null): void {
    if (frameChange(area, this.view.focusR) < NOTICEABLE.focus) return;
    this.view.focusR = area;
    this.moveToTarget();
  }

  showPart(part: string | null): void {
    if (part === this.view.pv) return;
    this.view.pv = part;
    this.resetView();
  }

  /** Another car stands there, perhaps of another size. */
  onCar(): void {
    const { view, cars } = this;
    view.carLen = cars.carLen;
    view.carH = cars.carH;
    this.turnCar();
    placeCamera(view, this.target);
    if (view.cat === 'carros' && !this.isFlying && view.pv === null) this.snap();
  }

  /** In pixels. */
  orbit(dx: number, dy: number): void {
    const { view } = this;
    view.uAz -= HAND.turn * dx;
    view.uEl = clamp(view.uEl + HAND.raise * dy, HAND.lowest, HAND.highest);
    this.vAz = HAND.keepSpin * this.vAz - HAND.addSpin * dx;
    this.snapToTarget();
  }

  /** The hand lets go, and the car turns on a little. */
  release(): void {
    if (this.calm) this.vAz = 0;
    this.stage.markDirty();
  }

  zoom(factor: number): void {
    this.view.uZoom = clamp(this.view.uZoom * factor, ZOOM.nearest, ZOOM.farthest);
    this.snapToTarget();
  }

  resetView(): void {
    this.view.uAz = 0;
    this.view.uEl = 0;
    this.view.uZoom = 1;
    this.vAz = 0;
    this.turnCar();
    this.moveToTarget();
  }

  /** Answers whether the camera has moved. */
  fly(dt: number): boolean {
    const { flight, stage } = this;
    if (!flight.moving) return false;
    flight.step(dt, this.target, this.now);
    this.aim();
    stage.busy = flight.moving;
    return true;
  }

  /** Answers whether the car has turned on. */
  spinOn(dt: number): boolean {
    if (Math.abs(this.vAz) <= HAND.atRest) return false;
    this.view.uAz += this.vAz * dt;
    this.vAz *= Math.exp(-HAND.brake * dt);
    this.snapToTarget();
    return true;
  }

  private moveToTarget(): void {
    placeCamera(this.view, this.target);
    if (this.calm) {
      this.snap();
      return;
    }
    this.flight.start(this.now, this.target);
    this.stage.busy = true;
  }

  private snapToTarget(): void {
    placeCamera(this.view, this.target);
    this.turnCar();
    this.snap();
  }

  private snap(): void {
    this.flight.stop();
    this.stage.busy = false;
    this.now.at.copy(this.target.at);
    this.now.look.copy(this.target.look);
    this.aim();
    this.stage.markDirty();
  }

  private aim(): void {
    const { stage, view, aimed, offset } = this;
    const { W, H } = view;
    aimPoint(view, aimed);
    offset.x = W / 2 - aimed.x;
    offset.y = H / 2 - aimed.y;
    stage.camera.position.copy(this.now.at);
    aimCamera({ camera: stage.camera, W, H }, this.now.look, offset);
  }

  /** By hand while something is tried on, else as it stands. */
  private turnCar(): void {
    const { view, cars } = this;
    if (view.pv !== null) cars.turntable.turn(-view.uAz);
    else if (cars.turntable.holder.rotation.y === 0) cars.turntable.turn(CAR_PLACES.turntable.yaw);
  }
}
