/**
 * The petrol station behind the summary of a run. It has no canvas of its own: for as long as the summary is up it
 * borrows the game's scene, car and camera. Loaded on demand.
 */
import { type Group, Mesh, type Object3D, type Scene } from 'three';
import { screenBox } from '@/base/dom/screenBox';
import type { ContainerTier } from '@/economy/containers/containerRecords';
import type { CameraOverride } from '@/player/camera/CameraRig';
import { loadModel, prefetchModel } from '@/render/stage/modelFiles';
import { OwnedResources } from '@/render/stage/OwnedResources';
import { buildPosto } from './result/postoModel';
import { ResultContainer } from './result/ResultContainer';
import { aimShot, type Framing, framingFor, ResultShot } from './result/resultFraming';
import { coveredRects, coveringParts } from './result/resultPanel';
import { type PosedCar, SceneLoan } from './result/SceneLoan';

export interface ResultHost {
  scene: Scene;
  /** Settles once the object can be drawn without a stall. */
  prepare(object: Object3D): Promise<void>;
  /** What stays visible. */
  keep(): readonly Object3D[];
  /** Null while the car is being built. */
  car(): PosedCar | null;
  setCam(pose: CameraOverride | null): void;
  getCam(): CameraOverride | null;
  darkCar(): boolean;
  /** Brightens the night for the car, more so for a dark one. */
  light(on: boolean, dark: boolean): void;
  canvas(): HTMLElement | null;
  panel(): HTMLElement | null;
  calm(): boolean;
  high(): boolean;
}

/** "off" keeps the station for the next summary; "never" frees it. */
export type ResultMode = 'on' | 'off' | 'never';

/** On the summary's screen: the backdrop is up, and the page keeps a window for the car. */
const CLASSES = { on: 'go-posto', room: 'go-palco' } as const;
const FADE_IN = 'opacity 0.45s ease-out';
const DRAW_INTERVAL_MS = 31;
/** How fast the camera makes room for a container, per second. */
const COMPANY_RATE = 2.5;
/** A stage this young came after the summary did, and a window would move what the player is reading. */
const ROOM_FROM_AGE_MS = 1000;

const modelUrl = (): string => new URL('./posto.glb', import.meta.url).href;

export class ResultPosto {
  readonly own = new OwnedResources();
  /** The station, once it is ready to be drawn. */
  private root: Group | null = null;
  /** Stands for the load in flight; a load that finds another here has been called off. */
  private loading: symbol | null = null;
  private failed = false;
  private wanted = false;
  private loan: SceneLoan | null = null;

  private readonly container: ResultContainer;
  private readonly cam = new ResultShot();
  private framing: Framing = { fx: 0.5, fy: 0.42, frac: 0.8, aspect: 1 };
  /** Seconds since the stage was entered. */
  private t = 0;
  /** How far the camera has made room for the container. */
  private company = 0;
  private lastDraw = 0;
  private readonly createdAt = performance.now();
  private makesRoom = false;
  private readonly panelSize = new ResizeObserver(() => this.layout());

  constructor(private readonly host: ResultHost) {
    this.container = new ResultContainer(host);
  }

  get on(): boolean {
    return this.loan !== null;
  }

  /** Drops a container beside the car as soon as the station is up. */
  showContainer(kind: ContainerTier): void {
    this.container.show(kind);
  }

  clearContainer(): void {
    this.container.clear();
  }

  preload(): void {
    // A failure shows again when the station is wanted.
    prefetchModel(modelUrl()).catch(() => {});
  }

  /** Every step, before the camera rig's. */
  frame(dt: number, mode: ResultMode): void {
    if (mode === 'on') this.show(dt);
    else if (mode === 'off') this.exit();
    else if (this.root || this.loading) this.dispose();
  }

  /** The slow sway needs no more than thirty frames a second. */
  skipDraw(now: number): boolean {
    if (!this.on) return false;
    if (now - this.lastDraw < DRAW_INTERVAL_MS) return true;
    this.lastDraw = now;
    return false;
  }

  stats() {
    let [tris, meshes] = [0, 0];
    this.root?.traverseVisible((node) => {
      if (!(node instanceof Mesh)) return;
      meshes++;
      tris += (node.geometry.index?.count ?? 0) / 3;
    });
    const container = this.container.shown;
    return { tris, meshes, container, carLights: this.loan?.carLights.length ?? 0, dark: this.loan?.dark ?? false };
  }

  dispose(): void {
    this.exit();
    this.container.dispose();
    this.own.dispose();
    this.root = this.loading = null;
  }

  private get guests(): number {
    return this.container.wanted ? 1 : 0;
  }

  private show(dt: number): void {
    if (!this.wanted) this.makesRoom = performance.now() - this.createdAt >= ROOM_FROM_AGE_MS;
    this.wanted = true;
    if (!this.root) {
      if (!this.loading && !this.failed) void this.load();
      return;
    }
    if (!this.loan) this.enter(this.root);
    if (!this.loan) return;
    this.t += dt;
    this.loan.hold();
    this.container.frame(this.root, dt);
    this.company += (this.guests - this.company) * (1 - Math.exp(-COMPANY_RATE * dt));
    aimShot(this.cam, this.framing, this.host.calm() ? 0 : this.t, this.company);
  }

  private async load(): Promise<void> {
    const thisLoad = Symbol();
    this.loading = thisLoad;
    try {
      const model = await loadModel(modelUrl());
      if (this.loading !== thisLoad) return;
      const root = buildPosto(model, this.host.high(), this.own);
      await this.host.prepare(root);
      if (this.loading === thisLoad) this.root = root;
    } catch {
      // The summary works without a backdrop.
      if (this.loading !== thisLoad) return;
      this.failed = true;
      this.dispose();
    } finally {
      if (this.loading === thisLoad) this.loading = null;
    }
  }

  private enter(root: Group): void {
    const { host } = this;
    const car = host.car();
    if (!car) return;
    const dark = host.darkCar();
    this.t = 0;
    this.container.tryAgain();
    this.company = this.guests;
    host.light(true, dark);
    this.loan = new SceneLoan(host.scene, host.keep(), car, dark);
    host.scene.add(root);

    const panel = host.panel();
    panel?.parentElement?.classList.add(CLASSES.on);
    panel?.parentElement?.classList.toggle(CLASSES.room, this.makesRoom);
    // The panel fills the screen, whatever comes and goes in it.
    for (const part of panel ? coveringParts(panel) : []) this.panelSize.observe(part);
    addEventListener('resize', this.layout);
    this.layout();
    host.setCam(this.cam);
    if (!host.calm()) this.fadeIn();
  }

  private exit(): void {
    const { host, loan } = this;
    this.wanted = false;
    if (!loan) return;
    this.loan = null;
    this.root?.removeFromParent();
    loan.giveBack();
    host.light(false, false);
    host.panel()?.parentElement?.classList.remove(...Object.values(CLASSES));
    if (host.getCam() === this.cam) host.setCam(null);
    this.panelSize.disconnect();
    removeEventListener('resize', this.layout);
    const style = host.canvas()?.style;
    if (style) style.transition = style.opacity = '';
  }

  private readonly layout = (): void => {
    const panel = this.host.panel();
    this.framing = framingFor(innerWidth, innerHeight, panel && coveredRects(panel));
  };

  private fadeIn(): void {
    const canvas = this.host.canvas();
    if (!canvas) return;
    canvas.style.transition = 'none';
    canvas.style.opacity = '0';
    // Measuring makes the browser take the 0, which the transition then starts from.
    screenBox(canvas);
    canvas.style.transition = FADE_IN;
    canvas.style.opacity = '1';
  }
}
