/**
 * A small 3D stage that a menu screen drops into one of its elements: its own canvas, renderer, scene and camera. It
 * knows nothing of what it shows. stageFrames.ts runs it, stageModels.ts fills it and stageLights.ts lights it.
 */
import {
  type BufferGeometry,
  type DirectionalLight,
  type Material,
  PerspectiveCamera,
  Scene,
  SRGBColorSpace,
  type Texture,
  WebGLRenderer,
} from 'three';
import { onLostPicture } from '@/base/dom/lostPicture';
import { roundTo } from '@/base/maths';
import { studioEnvScene } from '@/render/surfaces/envMaps';
import { programsOf } from '../engineInternals';
import type { RenderTier } from '../pixelRatio';
import { OwnedResources } from './OwnedResources';
import { trackRendererRefs } from './rendererRefs';
import { StageBloom } from './StageBloom';
import { requestLayout, runStageFrame } from './stageFrames';
import { ShadowSignature, STAGE_NIGHT } from './stageLights';
import { solidMaterial } from './stageModels';

export interface StudioOptions {
  quality: RenderTier;
  /** The page shows through. Such a stage has no bloom. */
  transparent?: boolean;
  /** The bloom's multisampled target smooths the edges, so the canvas need not. */
  postAA?: boolean;
  /** Reduced motion and the photosensitive mode, carried for the owner. */
  calm?: boolean;
  photo?: boolean;
}

const LENS = { fov: 32, near: 0.1, far: 80 } as const;
const MOST_PIXEL_RATIO = { low: 1, medium: 1.5, high: 2 } as const;
const ENVIRONMENT_INTENSITY = 0.6;
const IDLE_FPS = 30;
/** Every stage's canvas has it, beside any name of its own: `studio.css` gives it its size. */
const CANVAS_CLASS = 'st3d-canvas';

const counts = { live: 0, parked: 0 };
/** What the last stage's renderer still held when it was let go. */
const leftBehind = { geometries: 0, textures: 0, programs: 0 };

export class Studio3D {
  readonly scene = new Scene();
  readonly camera = new PerspectiveCamera(LENS.fov, 1, LENS.near, LENS.far);
  readonly own = new OwnedResources();
  /** The opaque material of every template mesh. */
  readonly base: Material;
  readonly dprMax: number;
  post?: StageBloom;
  /** The key light, which casts the shadows. */
  key?: DirectionalLight;
  shadowOn = false;
  readonly shadowSig = new ShadowSignature();
  /** The materials that `compileNext` has yet to do. */
  warmList?: Material[];

  /** Answers whether something visible has changed. */
  onFrame?: (dt: number, now: number) => boolean;
  /** The host has a new size: time for `fitCanvas` and the camera's projection. */
  onLayout?: () => void;
  afterRender?: () => void;

  /** While it is busy, or before `busyUntil`, the stage is not held to `idleFps` (0: no cap). */
  busy = false;
  busyUntil = 0;
  idleFps = IDLE_FPS;
  /** A draw is owed, whatever `onFrame` answers. */
  dirty = true;
  /** When the last frame ran, and when the menu's cap allows the next. */
  last = 0;
  lobbyNext = 0;
  /** Of the loop's last draw. */
  lastMs = 0;
  readonly lastInfo = { calls: 0, triangles: 0 };

  raf = 0;
  layoutQueued = false;
  isParked = false;
  disposed = false;
  readonly refs: ReturnType<typeof trackRendererRefs>;
  readonly ro = new ResizeObserver(() => requestLayout(this));
  readonly frame: FrameRequestCallback = (now) => runStageFrame(this, now);
  /** Ends the watch over the picture. */
  unwatch?: () => void;
  readonly markDirty = (): void => {
    this.dirty = true;
  };

  /** Owners call `createStudio`. */
  constructor(
    readonly host: HTMLElement,
    readonly opts: StudioOptions,
    readonly renderer: WebGLRenderer,
  ) {
    this.refs = trackRendererRefs(renderer);
    this.dprMax = Math.min(devicePixelRatio || 1, MOST_PIXEL_RATIO[opts.quality]);
    this.base = solidMaterial(this);
  }

  get low(): boolean {
    return this.opts.quality === 'low';
  }

  get rich(): boolean {
    return !this.low;
  }

  /** To be asked after every wait. */
  get closed(): boolean {
    return this.disposed;
  }

  /** These three hand a resource over: it is freed with the stage. */
  geo<Owned extends BufferGeometry>(geometry: Owned): Owned {
    this.own.geo.add(geometry);
    return geometry;
  }

  mat<Owned extends Material>(material: Owned): Owned {
    this.own.mat.add(material);
    return material;
  }

  tex<Owned extends Texture>(texture: Owned): Owned {
    this.own.tex.add(texture);
    return texture;
  }
}

function createEngine({ quality, transparent = false, postAA }: StudioOptions, canvasClass: string): WebGLRenderer {
  const canvas = document.createElement('canvas');
  canvas.classList.add(CANVAS_CLASS, canvasClass);
  canvas.setAttribute('aria-hidden', 'true');
  return new WebGLRenderer({
    canvas,
    antialias: quality !== 'low' && !(postAA && !transparent),
    powerPreference: quality === 'low' ? 'low-power' : 'default',
    alpha: transparent,
    premultipliedAlpha: true,
    stencil: false,
  });
}

function open(stage: Studio3D): void {
  const { host, opts, renderer, scene, camera } = stage;
  renderer.setPixelRatio(stage.dprMax);
  renderer.outputColorSpace = SRGBColorSpace;
  renderer.setClearColor(opts.transparent ? 0x000000 : STAGE_NIGHT, opts.transparent ? 0 : 1);
  // With bloom a frame is several of the engine's draws.
  renderer.info.autoReset = false;
  host.append(renderer.domElement);
  if (stage.rich) {
    scene.environment = stage.tex(studioEnvScene(renderer));
    scene.environmentIntensity = ENVIRONMENT_INTENSITY;
    if (!opts.transparent) stage.post = new StageBloom(renderer, scene, camera);
  }
  stage.ro.observe(host);
  stage.unwatch = onLostPicture(renderer.domElement, () => {
    // The shadow map is gone too.
    stage.shadowSig.clear();
    stage.markDirty();
  });
  stage.raf = requestAnimationFrame(stage.frame);
}

/** A running stage, or null when the device has no GPU context to spare. */
export function createStudio(host: HTMLElement, opts: StudioOptions, canvasClass = CANVAS_CLASS): Studio3D | null {
  let stage: Studio3D | undefined;
  try {
    stage = new Studio3D(host, opts, createEngine(opts, canvasClass));
    counts.live++;
    open(stage);
    return stage;
  } catch {
    if (stage) disposeStudio(stage);
    return null;
  }
}

/** A parked stage keeps all that it has, and runs no frames. */
export function parkStudio(stage: Studio3D, parked: boolean): void {
  if (stage.disposed || stage.isParked === parked) return;
  stage.isParked = parked;
  counts.parked += parked ? 1 : -1;
  cancelAnimationFrame(stage.raf);
  stage.raf = parked ? 0 : requestAnimationFrame(stage.frame);
}

/** From now on the stage draws straight to its canvas. */
export function noPost(stage: Studio3D): void {
  stage.post?.dispose();
  stage.post = undefined;
}

function memoryOf({ renderer }: Studio3D): typeof leftBehind {
  const { geometries, textures } = renderer.info.memory;
  return { geometries, textures, programs: programsOf(renderer).length };
}

export function studioStats(stage: Studio3D) {
  const { frame: draws } = stage.renderer.info.render;
  return { ...stage.lastInfo, ms: roundTo(stage.lastMs, 2), draws, ...memoryOf(stage) };
}

/** For owners that would rather not open one more GPU context. */
export function studiosAlive() {
  const running = counts.live - counts.parked;
  return { rooms: running, contexts: running, parked: counts.parked, ...leftBehind };
}

export function disposeStudio(stage: Studio3D): void {
  if (stage.disposed) return;
  const { renderer } = stage;
  stage.disposed = true;
  cancelAnimationFrame(stage.raf);
  stage.raf = 0;
  stage.ro.disconnect();
  stage.unwatch?.();
  stage.onFrame = stage.onLayout = stage.afterRender = undefined;

  noPost(stage);
  stage.own.dispose();
  stage.key?.dispose();
  stage.scene.clear();
  Object.assign(leftBehind, memoryOf(stage));

  renderer.renderLists.dispose();
  stage.refs.release();
  renderer.dispose();
  renderer.forceContextLoss();
  renderer.domElement.remove();
  counts.live--;
  if (stage.isParked) counts.parked--;
  stage.isParked = false;
}
