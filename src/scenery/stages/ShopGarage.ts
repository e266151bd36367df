/**
 * The showroom behind the shop: a hall with a lit corner for each pane, through which the camera flies, and the player's
 * own car on a turntable and on a lift. Loaded on demand; `shop/showcase` opens it, feeds it and parks it.
 */
import { Frustum, Matrix4, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { BuiltCar } from '@/cars/build/builtCar';
import { gfxUltra } from '@/render/quality/gfxOptions';
import { createStudio, disposeStudio, parkStudio, type Studio3D, studioStats } from '@/render/stage/Studio3D';
import {
  compileNext,
  compileStudio,
  drawStudio,
  fitCanvas,
  kickStudio,
  requestLayout,
} from '@/render/stage/stageFrames';
import { lightNight } from '@/render/stage/stageLights';
import { addStatic, loadTemplates } from '@/render/stage/stageModels';
import { mediaMatches } from '@/shell/device';
import type { StageFrame, StageSlot } from '@/shop/showcase/showcaseLayout';
import type { ShopPane } from '@/shop/showcase/showcaseState';
import { addFloorSkirt } from './garage/floorSkirt';
import { GarageCars, type GarageNeon } from './garage/GarageCars';
import { GarageProps, type Templates } from './garage/GarageProps';
import {
  aimPoint,
  type CameraPose,
  GarageFlight,
  type GarageView,
  garageFov,
  placeCamera,
  ZOOM,
} from './garage/garageCamera';
import { CAR_PLACES, CORNERS, cornerX } from './garage/garageCorners';
import { aimCamera, softGlowTexture } from './stageKit';
import { GARAGE_MODEL_URL, PRIZES_MODEL_URL, type StageOptions } from './stageOptions';

const IDLE_FPS = 30;
const LIGHT = { fog: 0.03, hemisphere: 1.9, lamps: 0x8b3dff } as const;
/** A corner this near moves, whether the camera looks at it or not. */
const NEAR_M = 8.4;
const TURN_RATE = 0.25;
const LIT = 0.5;
/** The player's hand on the car. Angles are in radians, pushes in pixels. */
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

export class ShopGarage {
  /** The caller sets it while a pointer is down, so that the car does not spin on by itself. */
  dragging = false;
  private readonly props: GarageProps;
  private readonly cars: GarageCars;
  private readonly view: GarageView;
  private readonly flight = new GarageFlight();
  private readonly now = newPose();
  private readonly target = newPose();
  private readonly aimed = { x: 0, y: 0 };
  private readonly offset = { x: 0, y: 0 };
  private readonly seen = new Frustum();
  private readonly projected = new Matrix4();
  private vAz = 0;
  private paused = false;
  /** Seconds that the things in the hall have been moving. */
  private phase = 0;
  private shownCar: BuiltCar | null = null;
  private shownKey = '';
  private readonly drawn: (() => void)[] = [];

  /** Null when the device has no GPU context to spare, a file is missing, or the host has left the page meanwhile. */
  static async create(host: HTMLElement, options: StageOptions, pane: ShopPane): Promise<ShopGarage | null> {
    const stage = createStudio(host, { ...options, postAA: true }, 'sg-canvas');
    if (!stage) return null;
    try {
      const files = await Promise.all([GARAGE_MODEL_URL, PRIZES_MODEL_URL].map((url) => loadTemplates(stage, url)));
      if (!stage.closed && host.isConnected)
        return new ShopGarage(stage, new Map(files.flatMap((file) => [...file])), pane);
    } catch (error) {
      console.warn('[vitrine] o salão não carregou', error);
    }
    disposeStudio(stage);
    return null;
  }

  private constructor(
    private readonly studio: Studio3D,
    templates: Templates,
    cat: ShopPane,
  ) {
    studio.idleFps = IDLE_FPS;
    lightNight(studio, LIGHT.fog).hemi.intensity = LIGHT.hemisphere;
    const hall = templates.get('garagem');
    if (hall) {
      addFloorSkirt(hall);
      addStatic(studio, hall, LIGHT.lamps);
    }
    const glow = studio.tex(softGlowTexture());
    this.props = new GarageProps(studio, templates, glow);
    this.cars = new GarageCars(studio, templates.get('carro_capa'));
    const { carLen, carH } = this.cars;
    this.view = { W: 1, H: 1, cat, pv: null, stageR: null, focusR: null, uAz: 0, uEl: 0, uZoom: 1, carLen, carH };
    for (const corner of this.props.alpha.keys()) this.props.setAlpha(corner, corner === CORNERS[cat].index ? 1 : 0);
    this.props.moveGems(this.still ? null : 0);
    if (this.allCorners) this.showAll();
    studio.onFrame = (dt) => this.frame(dt);
    studio.onLayout = () => this.layout();
    studio.afterRender = () => {
      for (const callback of this.drawn.splice(0)) callback();
    };
    this.layout();
    this.showCars();
  }

  /** The camera is on its way. */
  get walking(): boolean {
    return this.flight.moving;
  }

  /** The player's car, or its cover, is in the picture. */
  get carOn(): boolean {
    return this.cars.carOn;
  }

  private get calm(): boolean {
    return this.studio.opts.calm === true;
  }

  private get still(): boolean {
    return this.calm || this.studio.low;
  }

  /** A strong desktop shows the whole hall at once. */
  private get allCorners(): boolean {
    return !this.studio.low && gfxUltra() !== 'off' && mediaMatches('(hover: hover)');
  }

  private showAll(): void {
    for (const corner of this.props.alpha.keys()) this.props.setAlpha(corner, 1);
  }

  /** Flies to the corner of another pane. */
  go(cat: ShopPane): void {
    if (cat === this.view.cat || this.studio.closed) return;
    this.view.cat = cat;
    this.moveToTarget();
    if (!this.calm) return;
    this.fadeProps(1);
    this.showCars();
  }

  /** The slot that the visible pane keeps free for the car. */
  stage(slot: StageSlot | null): void {
    const { view } = this;
    const change = frameChange(slot, view.stageR);
    if (change < NOTICEABLE.slot && slot?.show === view.stageR?.show) return;
    view.stageR = slot;
    placeCamera(view, this.target);
    if (!this.flight.moving && view.pv === null && !view.focusR) this.snap();
  }

  /** A free area beside an open sheet, in which the corner is shown instead. */
  focus(area: StageFrame | null): void {
    if (frameChange(area, this.view.focusR) < NOTICEABLE.focus) return;
    this.view.focusR = area;
    this.moveToTarget();
  }

  /** Shows a part on the car, which the player can then turn. */
  preview(part: string | null): void {
    if (part === this.view.pv) return;
    this.view.pv = part;
    this.dropOrbit();
    this.moveToTarget();
  }

  useCar(car: BuiltCar, key: string): void {
    if (this.studio.closed || !car.group || (car === this.shownCar && key === this.shownKey)) return;
    this.shownCar = car;
    this.shownKey = key;
    const previous = this.cars.setCar(car);
    if (previous) this.whenDrawn(() => this.cars.forget(previous));
    const { view, cars } = this;
    view.carLen = cars.carLen;
    view.carH = cars.carH;
    this.turnCar();
    placeCamera(view, this.target);
    if (view.cat === 'carros' && !this.flight.moving && view.pv === null) this.snap();
    this.showCars();
    this.studio.markDirty();
  }

  setNeon(neon: GarageNeon | null): void {
    if (this.studio.closed) return;
    this.cars.setNeon(neon);
    this.studio.markDirty();
  }

  /** In pixels. Only a car that wears a preview can be turned. */
  orbit(dx: number, dy: number): void {
    const { view } = this;
    if (view.pv === null) return;
    this.flight.stop();
    view.uAz -= HAND.turn * dx;
    view.uEl = clamp(view.uEl + HAND.raise * dy, HAND.lowest, HAND.highest);
    this.vAz = HAND.keepSpin * this.vAz - HAND.addSpin * dx;
    this.snapToTarget();
  }

  /** The hand lets go, and the car turns on a little. */
  release(): void {
    if (this.calm) this.vAz = 0;
    this.studio.markDirty();
  }

  zoom(factor: number): void {
    const { view } = this;
    if (view.pv === null) return;
    view.uZoom = clamp(view.uZoom * factor, ZOOM.nearest, ZOOM.farthest);
    this.flight.stop();
    this.snapToTarget();
  }

  resetView(): void {
    if (this.view.pv === null) return;
    this.dropOrbit();
    this.moveToTarget();
  }

  relayout(): void {
    requestLayout(this.studio);
  }

  /** Compiles one more material, and draws everything once when that was the last. True when nothing is left to do. */
  warmStep(): boolean {
    if (this.studio.closed) return true;
    if (!compileNext(this.studio)) return false;
    this.prime();
    return true;
  }

  /** Compiles in the background, then draws once if nothing else does. */
  async primeSoon(): Promise<void> {
    await compileStudio(this.studio).catch(() => {});
    if (!this.studio.closed && !this.paused && !this.flight.moving) this.prime();
  }

  /** What has never been drawn is uploaded now, and not in a flight. */
  private prime(): void {
    const { scene } = this.studio;
    const hidden: { visible: boolean }[] = [];
    const culled: { frustumCulled: boolean }[] = [];
    scene.traverse((node) => {
      if (!node.visible) hidden.push(node);
      if (node.frustumCulled) culled.push(node);
      node.visible = true;
      node.frustumCulled = false;
    });
    drawStudio(this.studio);
    for (const node of hidden) node.visible = false;
    for (const node of culled) node.frustumCulled = true;
    drawStudio(this.studio);
  }

  /** After the next frame. */
  whenDrawn(callback: () => void): void {
    this.drawn.push(callback);
    this.studio.markDirty();
  }

  /** Full rate for a moment. */
  kick(): void {
    kickStudio(this.studio);
    this.studio.markDirty();
  }

  park(on: boolean): void {
    parkStudio(this.studio, on);
    this.showCanvas(!on);
    if (!on) this.studio.markDirty();
  }

  pause(on: boolean): void {
    if (on === this.paused) return;
    this.paused = on;
    this.showCanvas(!on);
    if (!on) this.studio.markDirty();
  }

  stats() {
    return studioStats(this.studio);
  }

  debugView(): number[] {
    const { at } = this.now;
    return [at.x, at.y, at.z, this.view.uAz, this.view.uZoom].map((value) => Math.round(value * 100) / 100);
  }

  dispose(): void {
    this.drawn.length = 0;
    disposeStudio(this.studio);
  }

  private showCanvas(shown: boolean): void {
    this.studio.renderer.domElement.style.visibility = shown ? '' : 'hidden';
  }

  private layout(): void {
    const { studio, view } = this;
    if (studio.closed) return;
    Object.assign(view, fitCanvas(studio));
    studio.camera.fov = garageFov(view);
    placeCamera(view, this.target);
    if (!this.flight.moving) this.snap();
  }

  private moveToTarget(): void {
    if (this.studio.closed) return;
    placeCamera(this.view, this.target);
    if (this.calm) {
      this.flight.stop();
      this.snap();
      return;
    }
    this.flight.start(this.now, this.target);
    this.studio.busy = true;
  }

  private snapToTarget(): void {
    placeCamera(this.view, this.target);
    this.turnCar();
    this.snap();
  }

  private snap(): void {
    this.now.at.copy(this.target.at);
    this.now.look.copy(this.target.look);
    this.aim();
    this.studio.markDirty();
  }

  private aim(): void {
    const { studio, view, aimed, offset } = this;
    const { W, H } = view;
    aimPoint(view, aimed);
    offset.x = W / 2 - aimed.x;
    offset.y = H / 2 - aimed.y;
    studio.camera.position.copy(this.now.at);
    aimCamera({ camera: studio.camera, W, H }, this.now.look, offset);
  }

  private dropOrbit(): void {
    Object.assign(this.view, { uAz: 0, uEl: 0, uZoom: 1 });
    this.vAz = 0;
    this.turnCar();
  }

  /** By hand while something is tried on, else as it stands. */
  private turnCar(): void {
    const { view, cars } = this;
    if (view.pv !== null) cars.turntable.turn(-view.uAz);
    else if (cars.turntable.holder.rotation.y === 0) cars.turntable.turn(CAR_PLACES.turntable.yaw);
  }

  /** Answers whether anything has changed. */
  private frame(dt: number): boolean {
    if (this.paused) return false;
    let changed = this.fly(dt);
    this.lookAround();
    if (this.fadeProps(dt)) changed = true;
    if (this.showCars()) changed = true;
    if (this.spinOn(dt)) changed = true;
    if (!this.still && this.animate(dt)) changed = true;
    return changed;
  }

  private fly(dt: number): boolean {
    const { flight, studio } = this;
    if (!flight.moving) return false;
    flight.step(dt, this.target, this.now);
    this.aim();
    studio.busy = flight.moving;
    return true;
  }

  private lookAround(): void {
    const { camera } = this.studio;
    camera.updateMatrixWorld();
    this.seen.setFromProjectionMatrix(
      this.projected.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    );
  }

  private fadeProps(dt: number): boolean {
    const { view, props, flight } = this;
    const target = view.pv === null ? CORNERS[view.cat].index : CORNERS.destaques.index;
    return props.fade(dt, target, this.seen, flight.moving, this.allCorners);
  }

  private showCars(): boolean {
    const { cars, props, view } = this;
    const all = this.allCorners;
    const lit = (pane: ShopPane) => props.alpha[CORNERS[pane].index] > LIT;
    const onTurntable = all || view.pv !== null || (lit('destaques') && cars.isSeen(cars.turntable, this.seen));
    const onLift = view.pv === null && (all || (lit('carros') && cars.isSeen(cars.lift, this.seen)));
    const turntableChanged = cars.turntable.show(onTurntable);
    return cars.lift.show(onLift) || turntableChanged;
  }

  private spinOn(dt: number): boolean {
    const { view } = this;
    if (view.pv === null || this.dragging || Math.abs(this.vAz) <= HAND.atRest) return false;
    view.uAz += this.vAz * dt;
    this.vAz *= Math.exp(-HAND.brake * dt);
    this.snapToTarget();
    return true;
  }

  private animate(dt: number): boolean {
    const { cars, props, view } = this;
    this.phase += dt;
    let changed = false;
    if (this.isNear('destaques')) {
      if (view.pv === null) {
        cars.turntable.turn(CAR_PLACES.turntable.yaw + TURN_RATE * this.phase);
        changed = true;
      }
      if (!this.studio.opts.photo && cars.cycleNeon(this.phase)) changed = true;
    }
    if (this.isNear('diamantes')) {
      props.moveGems(this.phase);
      changed = true;
    }
    return changed;
  }

  private isNear(pane: ShopPane): boolean {
    return Math.abs(this.now.at.x - cornerX(pane)) <= NEAR_M;
  }
}
