/**
 * Draws the game scene on the game canvas. This is the state and the frame; `renderQuality` chooses resolution and
 * effects, `shaderWarmup` compiles ahead, and `batch/hostedBatches` looks after the batches.
 */
import {
  ACESFilmicToneMapping,
  Matrix3,
  MeshBasicMaterial,
  type Object3D,
  type PerspectiveCamera,
  type RenderItem,
  type Scene,
  SRGBColorSpace,
  WebGLRenderer,
} from 'three';
import { roundTo } from '@/base/maths';
import { markHeavy, perfEvent } from '@/base/perfLog';
import { a11yState, cvdMatrix, onA11yChange } from '@/shell/a11y/a11yState';
import { beginBatching, endBatching, type MeshBatcher } from './batch/MeshBatcher';
import { BenchTargets } from './benchProbes';
import { uMoonA } from './bend/worldBend';
import { programIdOf, programsOf } from './engineInternals';
import { gapSuper, type RenderTier } from './pixelRatio';
import type { PostChain, PostEffects } from './post/PostChain';
import { detectUltraCapable, setUltraCapable } from './quality/gfxOptions';
import { AutoResolution, autoInfo } from './quality/governor/AutoResolution';
import { GpuTimes, gatherGpuTimes } from './quality/governor/adaptation';
import { GpuTimer } from './quality/governor/GpuTimer';
import { setLowTierFlags } from './quality/liteFlags';
import { applyQuality, applySaturation, setRatio } from './renderQuality';
import { WarmupState } from './warmup/shaderWarmup';
import { updateWorldMatrices } from './worldMatrices';

export interface RenderOptions extends PostEffects {
  /** 1 is 100 %; below lowers the pixel ratio, above supersamples. */
  scale: number;
  /** Multisamples of the scene target: 0, 2, 4 or 8. */
  aa: number;
  /** The governor leaves the resolution alone. */
  fixedScale?: boolean;
}

/** In layout pixels, from the canvas's bottom left corner. */
export interface VisibleRect {
  readonly x: number;
  readonly y: number;
  readonly w: number;
  readonly h: number;
}

const EXPOSURE = 1.05;
/** Squared roughness added under the moon light. */
const MOON_SIZE = 0.023;
const NOMINAL_FRAME_S = 1 / 60;
const HEAT = {
  weakest: 0.01,
  smallestRadius: 0.01,
  /** Whole waves, so that the shimmer goes on unbroken. After a day on one clock, the grain would turn into stripes. */
  clockWrapsS: 20 * Math.PI,
} as const;
/** Above every program id, so that batches are drawn after everything else. */
const BATCH_ORDER = 1_000_000_000;

export class GameRenderer {
  /** The engine's renderer on the game canvas. */
  readonly renderer: WebGLRenderer;
  /** Absent when the scene is drawn straight to the canvas. */
  post?: PostChain;
  /** Absent until the game gives options; the tier's own effects apply until then. */
  opts?: RenderOptions;
  lite = false;
  /** The camera is inside a car. */
  cabin = false;
  /** The primary pointer cannot hover. */
  touchDev = false;
  /** A capable device, which the governor never takes far below its ceiling. */
  good = false;

  /** The canvas in layout pixels. */
  width = 1;
  height = 1;
  /** The canvas's area when the pixel budget was last applied. */
  budgetArea = 1;
  /** The pixel ratio's ceiling, and the ratio in use. */
  maxRatio = 1;
  ratio = 1;
  readonly auto: AutoResolution = new AutoResolution((ratio) => setRatio(this, ratio));
  readonly gpu: GpuTimer;
  readonly gpuTimes = new GpuTimes();
  readonly bench = new BenchTargets();

  saturation = 1;
  /** The colour-vision correction. */
  readonly cvd = new Matrix3();
  cvdOn = false;

  /** What the game writes each frame. Strength of the boost's blur and of the gap camera's lens, 0..1. */
  speedFx = 0;
  fisheye = 0;
  /** The shimmer over hot asphalt, in screen units from the bottom left. */
  readonly heat = { x: 0.5, y: 0.3, rx: 0.1, ry: 0.06, strength: 0 };
  /** Metres that the world has scrolled. */
  worldScroll = 0;
  /** 0..1, already reduced inside tunnels. */
  roadWet = 0;
  /** What an opaque sheet leaves of the picture; without a post chain the rest is not drawn. */
  visibleRect: VisibleRect | null = null;
  /** The game is in the menu, where shaders may compile in slices. */
  idleWarm = false;
  /** Runs before the world matrices are updated; the streamer hides what lies behind the camera here. */
  beforeMatrices?: (camera: PerspectiveCamera) => void;
  /** Runs before the scene is drawn: a cabin's mirrors show what `drawView` has drawn here. */
  beforeScene: (() => void) | null = null;

  readonly batches: MeshBatcher[] = [];
  readonly batchGroups = new Set<Object3D>();
  readonly warm = new WarmupState();

  /** Of the last frame drawn. */
  readonly frameInfo = { calls: 0, triangles: 0, points: 0, lines: 0 };
  programs = 0;
  /** Frames drawn. */
  drawn = 0;
  /** The clock of the shimmer and the grain, in seconds. */
  heatTime = 0;
  /** Scroll and time of the previous frame, for the motion blur. */
  lastScroll = 0;
  lastDrawAt = 0;

  constructor(
    canvas: HTMLCanvasElement,
    public quality: RenderTier,
    readonly scene: Scene,
    readonly camera: PerspectiveCamera,
  ) {
    setLowTierFlags(quality === 'low');
    this.renderer = createEngine(canvas);
    this.renderer.setOpaqueSort((a: RenderItem, b: RenderItem) => compareOpaque(this, a, b));
    const gl = this.renderer.getContext();
    this.gpu = new GpuTimer(gl as WebGL2RenderingContext);
    setUltraCapable(detectUltraCapable(gl));
    applyQuality(this);
    onA11yChange(() => adoptColourVision(this));
  }
}

function createEngine(canvas: HTMLCanvasElement): WebGLRenderer {
  const engine = new WebGLRenderer({ canvas, antialias: false, powerPreference: 'high-performance' });
  // Asking for a shader's errors waits for its compilation.
  engine.debug.checkShaderErrors = false;
  engine.toneMapping = ACESFilmicToneMapping;
  engine.toneMappingExposure = EXPOSURE;
  engine.outputColorSpace = SRGBColorSpace;
  // A frame is several of the engine's draws.
  engine.info.autoReset = false;
  return engine;
}

function adoptColourVision(renderer: GameRenderer): void {
  const rows = cvdMatrix();
  renderer.cvdOn = Boolean(rows);
  if (rows) renderer.cvd.fromArray(rows).transpose();
  applySaturation(renderer);
}

function progKey(renderer: GameRenderer, item: RenderItem): number {
  return programIdOf(renderer.renderer, item.material);
}

function orderKey(renderer: GameRenderer, item: RenderItem): number {
  const { parent } = item.object;
  return parent && renderer.batchGroups.has(parent) ? BATCH_ORDER + parent.id : progKey(renderer, item);
}

const isUnlit = ({ material }: RenderItem): boolean => material instanceof MeshBasicMaterial;

/**
 * Keeps draws of one program together; on the low tier, where switching costs most, even across batches. Lit windows and
 * signs come first there: a pixel of theirs is cheap, and spares the one of the wall behind.
 */
function compareOpaque(renderer: GameRenderer, a: RenderItem, b: RenderItem): number {
  return (
    a.groupOrder - b.groupOrder ||
    a.renderOrder - b.renderOrder ||
    (renderer.quality === 'low'
      ? Number(isUnlit(b)) - Number(isUnlit(a)) || progKey(renderer, a) - progKey(renderer, b)
      : 0) ||
    orderKey(renderer, a) - orderKey(renderer, b) ||
    progKey(renderer, a) - progKey(renderer, b) ||
    a.material.id - b.material.id ||
    a.materialVariant - b.materialVariant ||
    // A fraction would be an object of its own at every comparison.
    Number(a.z > b.z) - Number(a.z < b.z) ||
    a.id - b.id
  );
}

function writeLook(renderer: GameRenderer, post: PostChain): void {
  const { uniforms } = post;
  const { heat, fisheye } = renderer;
  const blursWithSpeed = post.cfg.grade && !a11yState.reduceMotion && fisheye <= 0;
  renderer.heatTime = (renderer.heatTime + NOMINAL_FRAME_S) % HEAT.clockWrapsS;
  uniforms.uTime.value = renderer.heatTime;
  uniforms.uAspect.value = renderer.width / renderer.height;
  uniforms.uSpeed.value = blursWithSpeed ? renderer.speedFx : 0;
  uniforms.uFish.value = fisheye;
  uniforms.uCvdOn.value = renderer.cvdOn ? 1 : 0;
  uniforms.uCvd.value.copy(renderer.cvd);
  uniforms.uHeatS.value = heat.strength > HEAT.weakest ? heat.strength : 0;
  uniforms.uHeatC.value.set(heat.x, heat.y);
  uniforms.uHeatR.value.set(Math.max(HEAT.smallestRadius, heat.rx), Math.max(HEAT.smallestRadius, heat.ry));
}

function writeMotion(renderer: GameRenderer, post: PostChain): void {
  const now = performance.now();
  post.scroll = renderer.worldScroll - renderer.lastScroll;
  post.frameDt = renderer.lastDrawAt > 0 ? (now - renderer.lastDrawAt) / 1000 : NOMINAL_FRAME_S;
  renderer.lastScroll = renderer.worldScroll;
  renderer.lastDrawAt = now;
}

function drawVisiblePart({ renderer: engine, scene, camera, visibleRect }: GameRenderer): void {
  if (visibleRect) engine.setScissor(visibleRect.x, visibleRect.y, visibleRect.w, visibleRect.h);
  engine.setScissorTest(visibleRect !== null);
  try {
    engine.render(scene, camera);
  } finally {
    engine.setScissorTest(false);
  }
}

function draw(renderer: GameRenderer): void {
  const { post, scene, camera, ratio } = renderer;
  if (!post) {
    drawVisiblePart(renderer);
    return;
  }
  const pixels = renderer.width * ratio * renderer.height * ratio;
  post.setSuper(renderer.fisheye > 0 ? gapSuper(renderer.quality, renderer.touchDev, pixels) : 1, renderer.touchDev);
  writeLook(renderer, post);
  if (post.cfg.mblur) writeMotion(renderer, post);
  post.wet = renderer.roadWet;
  try {
    post.render(renderer.renderer, scene, camera);
  } finally {
    // After a failure the target would stay bound, and a frame without a chain would never reach the canvas again.
    renderer.renderer.setRenderTarget(null);
  }
}

function countFrame(renderer: GameRenderer): void {
  const { frameInfo } = renderer;
  const counted = renderer.renderer.info.render;
  frameInfo.calls = counted.calls;
  frameInfo.triangles = counted.triangles;
  frameInfo.points = counted.points;
  frameInfo.lines = counted.lines;
  const programs = programsOf(renderer.renderer).length;
  if (programs > renderer.programs) {
    markHeavy();
    perfEvent('programa+', `${renderer.programs}→${programs}`);
  }
  renderer.programs = programs;
}

/** Draws one frame. */
export function renderFrame(renderer: GameRenderer): void {
  const { scene, camera, batches } = renderer;
  renderer.drawn++;
  renderer.renderer.info.reset();
  renderer.gpu.begin();
  gatherGpuTimes(renderer);
  renderer.beforeMatrices?.(camera);
  updateWorldMatrices(scene);
  try {
    uMoonA.value = MOON_SIZE;
    // The engine would update them all again, hidden ones included.
    scene.matrixWorldAutoUpdate = false;
    renderer.beforeScene?.();
    for (let nth = 0; nth < batches.length; nth++) beginBatching(batches[nth], camera);
    draw(renderer);
  } finally {
    uMoonA.value = 0;
    scene.matrixWorldAutoUpdate = true;
    for (let nth = 0; nth < batches.length; nth++) endBatching(batches[nth]);
    renderer.gpu.end();
    countFrame(renderer);
  }
}

/** The sheet is going. A run that begins now draws nothing for seconds, so the picture is made whole at once. */
export function uncoverPicture(renderer: GameRenderer): void {
  if (!renderer.visibleRect) return;
  renderer.visibleRect = null;
  renderFrame(renderer);
}

/** Draws something else in the place of the scene, and counts it as this frame. */
export function renderInstead(renderer: GameRenderer, draw: () => void): void {
  renderer.renderer.info.reset();
  try {
    draw();
  } finally {
    countFrame(renderer);
  }
}

export function maxAnisotropy({ renderer: engine }: GameRenderer): number {
  return engine.capabilities.getMaxAnisotropy();
}

/** A snapshot for the performance monitor. */
export function perfInfo(renderer: GameRenderer) {
  const { renderer: engine, width, height, ratio, post } = renderer;
  return {
    pixelRatio: roundTo(engine.getPixelRatio(), 3),
    css: [width, height],
    internal: [Math.floor(width * ratio), Math.floor(height * ratio)],
    maxRatio: renderer.maxRatio,
    floor: renderer.auto.floor,
    fixedScale: !renderer.auto.enabled,
    auto: autoInfo(renderer.auto, performance.now()),
    quality: renderer.quality,
    lite: renderer.lite,
    post: post && { ...post.cfg, gapSuper: post.ss },
    opts: renderer.opts && { ...renderer.opts },
    programs: programsOf(engine).length,
    geometries: engine.info.memory.geometries,
    textures: engine.info.memory.textures,
    gpuTimer: renderer.gpu.supported,
  };
}
