/**
 * The showroom behind the shop: a hall with a lit corner for each pane, through which the camera flies, and the player's
 * own car on a turntable and on a lift. Loaded on demand; `shop/showcase` opens it, feeds it and parks it.
 */
import { Frustum, Matrix4 } from 'three';
import type { BuiltCar } from '@/cars/build/builtCar';
import { gfxUltra } from '@/render/quality/gfxOptions';
import { disposeStudio, parkStudio, type Studio3D, studioStats } from '@/render/stage/Studio3D';
import { compileNext, compileStudio, drawStudio, kickStudio, requestLayout } from '@/render/stage/stageFrames';
import { lightNight } from '@/render/stage/stageLights';
import { addStatic } from '@/render/stage/stageModels';
import { mediaMatches } from '@/shell/device';
import type { StageFrame, StageSlot } from '@/shop/showcase/showcaseLayout';
import type { ShopPane } from '@/shop/showcase/showcaseState';
import { FloorMirror } from './garage/floorMirror';
import { addFloorSkirt } from './garage/floorSkirt';
import { GarageCars, type GarageNeon } from './garage/GarageCars';
import { GarageEye } from './garage/GarageEye';
import { GarageProps } from './garage/GarageProps';
import { CAR_PLACES, CORNERS, cornerX } from './garage/garageCorners';
import { openStage, type Templates } from './openStage';
import { softGlowTexture } from './stageKit';
import { GARAGE_MODEL_URL, PRIZES_MODEL_URL, type StageOptions } from './stageOptions';

const IDLE_FPS = 30;
const LIGHT = { fog: 0.03, hemisphere: 1.9, lamps: 0x8b3dff } as const;
/** A corner this near moves, whether the camera looks at it or not. */
const NEAR_M = 8.4;
const TURN_RATE = 0.25;
const LIT = 0.5;

export class ShopGarage {
  /** The caller sets it while a pointer is down, so that the car does not spin on by itself. */
  dragging = false;
  private readonly props: GarageProps;
  private readonly cars: GarageCars;
  private readonly mirror: FloorMirror | null = null;
  private readonly eye: GarageEye;
  private readonly seen = new Frustum();
  private readonly projected = new Matrix4();
  private paused = false;
  /** Seconds that the things in the hall have been moving. */
  private phase = 0;
  private shownCar: BuiltCar | null = null;
  private shownKey = '';
  private readonly drawn: (() => void)[] = [];

  /** Null when the device has no GPU context to spare, a file is missing, or the host has left the page meanwhile. */
  static create(host: HTMLElement, options: StageOptions, pane: ShopPane): Promise<ShopGarage | null> {
    const models = [GARAGE_MODEL_URL, PRIZES_MODEL_URL];
    const request = { ...options, postAA: true, canvasClass: 'sg-canvas', models };
    return openStage(host, request, (stage, templates) => new ShopGarage(stage, templates, pane));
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
      const built = addStatic(studio, hall, LIGHT.lamps);
      if (studio.rich) this.mirror = new FloorMirror(studio, built);
    }
    const glow = studio.tex(softGlowTexture());
    this.props = new GarageProps(studio, templates, glow);
    this.cars = new GarageCars(studio, templates.get('carro_capa'));
    this.eye = new GarageEye(studio, this.cars, cat);
    for (const corner of this.props.alpha.keys()) this.props.setAlpha(corner, corner === CORNERS[cat].index ? 1 : 0);
    this.props.moveGems(this.still ? null : 0);
    if (this.allCorners) this.showAll();
    studio.onFrame = (dt) => this.frame(dt);
    studio.onLayout = () => studio.closed || this.eye.layout();
    studio.afterRender = () => {
      // The first frame still lacks what the floor mirrors.
      if (this.mirror?.takePicture()) studio.markDirty();
      else for (const callback of this.drawn.splice(0)) callback();
    };
    this.eye.layout();
    this.showCars();
  }

  /** The camera is on its way. */
  get walking(): boolean {
    return this.eye.isFlying;
  }

  /** The player's car, or its cover, is in the picture. */
  get carOn(): boolean {
    return this.cars.carOn;
  }

  /** A part is tried on: only then can the car be turned. */
  private get isPreviewing(): boolean {
    return this.eye.view.pv !== null;
  }

  private get still(): boolean {
    return this.eye.calm || this.studio.low;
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
    if (cat === this.eye.view.cat || this.studio.closed) return;
    this.eye.goTo(cat);
    if (!this.eye.calm) return;
    this.fadeProps(1);
    this.showCars();
  }

  /** The slot that the visible pane keeps free for the car. */
  stage(slot: StageSlot | null): void {
    if (!this.studio.closed) this.eye.showSlot(slot);
  }

  /** A free area beside an open sheet, in which the corner is shown instead. */
  focus(area: StageFrame | null): void {
    if (!this.studio.closed) this.eye.showBeside(area);
  }

  /** Shows a part on the car, which the player can then turn. */
  preview(part: string | null): void {
    if (!this.studio.closed) this.eye.showPart(part);
  }

  useCar(car: BuiltCar, key: string): void {
    if (this.studio.closed || !car.group || (car === this.shownCar && key === this.shownKey)) return;
    this.shownCar = car;
    this.shownKey = key;
    const previous = this.cars.setCar(car);
    if (previous) this.whenDrawn(() => this.cars.forget(previous));
    this.eye.onCar();
    this.showCars();
    this.studio.markDirty();
  }

  setNeon(neon: GarageNeon | null): void {
    if (!this.studio.closed && this.cars.setNeon(neon)) this.studio.markDirty();
  }

  /** In pixels. Only a car that wears a preview can be turned. */
  orbit(dx: number, dy: number): void {
    if (this.isPreviewing) this.eye.orbit(dx, dy);
  }

  /** The hand lets go, and the car turns on a little. */
  release(): void {
    this.eye.release();
  }

  zoom(factor: number): void {
    if (this.isPreviewing) this.eye.zoom(factor);
  }

  resetView(): void {
    if (this.isPreviewing) this.eye.resetView();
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
    if (!this.studio.closed && !this.paused && !this.walking) this.prime();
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
    this.mirror?.takePicture();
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
    const { at, view } = this.eye;
    return [at.x, at.y, at.z, view.uAz, view.uZoom].map((value) => Math.round(value * 100) / 100);
  }

  dispose(): void {
    this.drawn.length = 0;
    disposeStudio(this.studio);
  }

  private showCanvas(shown: boolean): void {
    this.studio.renderer.domElement.style.visibility = shown ? '' : 'hidden';
  }

  /** Answers whether anything has changed. */
  private frame(dt: number): boolean {
    if (this.paused) {
      // What has changed meanwhile is drawn when it goes on.
      this.studio.dirty = false;
      return false;
    }
    let changed = this.eye.fly(dt);
    this.lookAround();
    if (this.fadeProps(dt)) changed = true;
    if (this.showCars()) changed = true;
    if (this.isPreviewing && !this.dragging && this.eye.spinOn(dt)) changed = true;
    if (!this.still && this.animate(dt)) changed = true;
    return changed;
  }

  private lookAround(): void {
    const { camera } = this.studio;
    camera.updateMatrixWorld();
    this.seen.setFromProjectionMatrix(
      this.projected.multiplyMatrices(camera.projectionMatrix, camera.matrixWorldInverse),
    );
  }

  private fadeProps(dt: number): boolean {
    const { eye, props } = this;
    const target = CORNERS[this.isPreviewing ? 'destaques' : eye.view.cat].index;
    return props.fade(dt, target, this.seen, eye.isFlying, this.allCorners);
  }

  private showCars(): boolean {
    const { cars, props, isPreviewing } = this;
    const all = this.allCorners;
    const lit = (pane: ShopPane) => props.alpha[CORNERS[pane].index] > LIT;
    const onTurntable = all || isPreviewing || (lit('destaques') && cars.isSeen(cars.turntable, this.seen));
    const onLift = !isPreviewing && (all || (lit('carros') && cars.isSeen(cars.lift, this.seen)));
    const turntableChanged = cars.turntable.show(onTurntable);
    return cars.lift.show(onLift) || turntableChanged;
  }

  private animate(dt: number): boolean {
    const { cars, props } = this;
    this.phase += dt;
    let changed = false;
    if (this.isNear('destaques')) {
      if (!this.isPreviewing) {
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
    return Math.abs(this.eye.at.x - cornerX(pane)) <= NEAR_M;
  }
}
