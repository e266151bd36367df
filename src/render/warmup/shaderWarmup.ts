/**
 * Compiles shaders and uploads textures before an object is shown, since doing so at its first draw stalls that frame.
 * Nothing here fails towards its caller: what could not be prepared is simply compiled when it is drawn.
 */
import { Light, type Material, type Object3D, Scene, Texture, type WebGLProgram, type WebGLRenderTarget } from 'three';
import { nextFrame } from '@/base/frames';
import { type WarmLevel, warmBudget, warmReset, warmSpent, warmWhenFree } from '@/base/loading/warmGate';
import { finishLinking, programReady, programsOf } from '@/render/engineInternals';
import type { GameRenderer } from '@/render/GameRenderer';
import { type Drawable, drawablesOf, hangsUnder } from './sceneWalks';
import { settledWithin } from './timeLimit';

const LIMIT_MS = { object: 3000, otherTarget: 4000, sliced: 20_000 } as const;
/** Extras of this level always wait for the gate, even when a race is about to start. */
const DEFERRED_LEVEL = 2;

/** Answers whether it worked. */
type Compile = (item: Object3D) => boolean;

/** What is left to compile of one object, in traversal order. */
interface CompileList {
  items: Drawable[];
  next: number;
  compile: Compile;
}

interface SlicedJob extends CompileList {
  level: WarmLevel;
  release(): void;
}

export class WarmupState {
  /** Whether the driver compiles in the background; asked once. */
  parallel?: boolean;
  readonly slicedJobs = new Set<SlicedJob>();
  /** Programs known to be linked. */
  readonly touched = new WeakSet<WebGLProgram>();
}

/** Answers whether the work succeeded. */
function attempt(work: () => void): boolean {
  try {
    work();
    return true;
  } catch {
    return false;
  }
}

function hasVisibleLight(object: Object3D): boolean {
  return object.visible && (object instanceof Light || object.children.some(hasVisibleLight));
}

export function programCount(renderer: GameRenderer): number {
  return programsOf(renderer.renderer).length;
}

export function uploadTextures(renderer: GameRenderer, object: Object3D): void {
  const materials = new Set<Material>(drawablesOf(object).flatMap((drawable) => drawable.material));
  const textures = new Set([...materials].flatMap(Object.values).filter((value) => value instanceof Texture));
  for (const texture of textures) attempt(() => renderer.renderer.initTexture(texture));
}

/** Runs `work` with the target bound: a program compiled for another target is another program. */
function inTarget<Result>({ renderer: engine }: GameRenderer, target: WebGLRenderTarget, work: () => Result): Result {
  const previous = engine.getRenderTarget();
  engine.setRenderTarget(target);
  try {
    return work();
  } finally {
    engine.setRenderTarget(previous);
  }
}

function inFrameTarget<Result>(renderer: GameRenderer, work: () => Result): Result {
  return renderer.post ? inTarget(renderer, renderer.post.target, work) : work();
}

export function parallelShaders({ renderer: engine, warm }: GameRenderer): boolean {
  warm.parallel ??= engine.extensions.has('KHR_parallel_shader_compile');
  return warm.parallel;
}

/** Compiles the object with the scene's lights, at once. Answers whether that worked. */
export function compileNow(renderer: GameRenderer, object: Object3D): boolean {
  return attempt(() =>
    inFrameTarget(renderer, () => renderer.renderer.compile(object, renderer.camera, renderer.scene)),
  );
}

/** Compiles `root` with its own lights and those of `lights`. */
async function compileAsync(renderer: GameRenderer, root: Object3D, lights?: GameRenderer['scene']): Promise<void> {
  await inFrameTarget(renderer, () => renderer.renderer.compileAsync(root, renderer.camera, lights));
}

/** Compiles the next item; an error ends the list. */
function compileNext(list: CompileList): void {
  if (!list.compile(list.items[list.next++])) list.next = list.items.length;
}

const isDone = (list: CompileList): boolean => list.next >= list.items.length;

/** Items whose program exists cost next to nothing, so this takes about as long as one compilation. */
function compileOneProgram(renderer: GameRenderer, list: CompileList): void {
  const before = programCount(renderer);
  while (!isDone(list) && programCount(renderer) <= before) compileNext(list);
}

/**
 * Makes the driver finish linking up to `max` compiled programs now instead of in a race frame, and answers how many.
 * With a level, the time is paid for through the warm gate.
 */
export function touchPrograms(renderer: GameRenderer, max = Number.POSITIVE_INFINITY, level?: WarmLevel): number {
  const { touched } = renderer.warm;
  const gated = level !== undefined;
  let count = 0;
  for (const program of programsOf(renderer.renderer)) {
    if (touched.has(program)) continue;
    if (count >= max || (gated && warmBudget(level) <= 0)) break;
    const startedAt = performance.now();
    if (programReady(program)) {
      touched.add(program);
      attempt(() => finishLinking(program));
      count++;
    }
    if (gated) warmSpent(performance.now() - startedAt);
  }
  return count;
}

export function untouchedPrograms(renderer: GameRenderer): boolean {
  return programsOf(renderer.renderer).some((program) => !renderer.warm.touched.has(program));
}

function finishJob(renderer: GameRenderer, job: SlicedJob): void {
  if (!renderer.warm.slicedJobs.delete(job)) return;
  warmReset(job.level);
  job.release();
}

/** Links what is waiting, or else compiles up to one program. Answers whether it did heavy work. */
function workBurst(renderer: GameRenderer, job: SlicedJob, grantedMs: number): boolean {
  const startedAt = performance.now();
  if (touchPrograms(renderer, Number.POSITIVE_INFINITY, job.level) > 0) return true;
  const before = programCount(renderer);
  let worked = false;
  while (!worked && !isDone(job) && warmBudget(job.level) > 0) {
    compileNext(job);
    worked = programCount(renderer) > before || performance.now() - startedAt >= grantedMs;
  }
  warmSpent(performance.now() - startedAt);
  return worked;
}

/** In the menu: compiles in the bursts that the warm gate grants. */
function prepareSliced(
  renderer: GameRenderer,
  object: Object3D,
  level: WarmLevel,
  compile: Compile = (item) => compileNow(renderer, item),
): Promise<void> {
  return new Promise((release) => {
    const job: SlicedJob = { items: drawablesOf(object), next: 0, compile, level, release };
    const burst = (grantedMs: number): void => {
      if (!renderer.warm.slicedJobs.has(job)) return;
      if (workBurst(renderer, job, grantedMs) || !isDone(job)) warmWhenFree(level, burst);
      else finishJob(renderer, job);
    };
    renderer.warm.slicedJobs.add(job);
    warmWhenFree(level, burst);
  });
}

/** During a race: one compilation or one link per frame. */
async function prepareFramewise(renderer: GameRenderer, object: Object3D): Promise<void> {
  const list = { items: drawablesOf(object), next: 0, compile: (item: Object3D) => compileNow(renderer, item) };
  for (;;) {
    await nextFrame();
    if (touchPrograms(renderer, 1) > 0) continue;
    compileOneProgram(renderer, list);
    if (isDone(list)) return;
  }
}

/** Prepares one object before it is shown, in the way that disturbs this driver and this moment least. */
export function prepareObject(
  renderer: GameRenderer,
  object: Object3D,
  limitMs: number = LIMIT_MS.object,
  { level = 1, framewise = false }: { level?: WarmLevel; framewise?: boolean } = {},
): Promise<void> {
  const { scene, idleWarm } = renderer;
  uploadTextures(renderer, object);
  const bringsLight = hasVisibleLight(object);
  // A light in the scene changes the program of everything that it shines on.
  if (bringsLight && hangsUnder(object, scene)) return settledWithin(compileAsync(renderer, scene), limitMs);
  if (!bringsLight && !parallelShaders(renderer)) {
    if (idleWarm) return settledWithin(prepareSliced(renderer, object, level), Math.max(limitMs, LIMIT_MS.sliced));
    if (framewise) return prepareFramewise(renderer, object);
  }
  return settledWithin(compileAsync(renderer, object, scene), limitMs);
}

/** Compiles `root`, with its own lights, for a target that is not the frame's, unless that is disposed of before. */
export function prepareFor(renderer: GameRenderer, target: WebGLRenderTarget, root: Object3D): Promise<void> {
  const { renderer: engine, camera } = renderer;
  if (parallelShaders(renderer)) {
    const compiling = inTarget(renderer, target, () => engine.compileAsync(root, camera));
    return settledWithin(compiling, LIMIT_MS.otherTarget);
  }
  let isWanted = true;
  target.addEventListener('dispose', () => {
    isWanted = false;
  });
  const lights = root instanceof Scene ? root : null;
  const compile: Compile = (item) =>
    isWanted && attempt(() => inTarget(renderer, target, () => engine.compile(item, camera, lights)));
  return settledWithin(prepareSliced(renderer, root, DEFERRED_LEVEL, compile), LIMIT_MS.sliced);
}

/** Uploads, compiles and links in one go, for moments when nobody is watching. */
export function prepareNow(renderer: GameRenderer, object: Object3D): void {
  uploadTextures(renderer, object);
  compileNow(renderer, object);
  touchPrograms(renderer);
}

/** Compiles a whole scene or group with its own lights, and a new post chain's passes with it. */
export function prewarmAsync(renderer: GameRenderer, root: Object3D, limitMs: number): Promise<void> {
  const { post } = renderer;
  const compiling = [compileAsync(renderer, root)];
  if (post && !post.warmed) {
    post.warmed = true;
    compiling.push(compileAsync(renderer, post.warmGroup()));
  }
  return settledWithin(Promise.allSettled(compiling), limitMs);
}

function urgentJobs(renderer: GameRenderer): SlicedJob[] {
  return [...renderer.warm.slicedJobs].filter((job) => job.level < DEFERRED_LEVEL);
}

/** Before a race: compiles at most one program of the waiting jobs. True once none of them has work left. */
export function flushSlicedStep(renderer: GameRenderer): boolean {
  const before = programCount(renderer);
  for (const job of urgentJobs(renderer)) {
    compileOneProgram(renderer, job);
    if (!isDone(job)) return false;
    finishJob(renderer, job);
    if (programCount(renderer) > before) return false;
  }
  return true;
}

/** Runs the waiting jobs to their end now. */
export function flushSliced(renderer: GameRenderer): void {
  for (const job of urgentJobs(renderer)) {
    while (!isDone(job)) compileNext(job);
    finishJob(renderer, job);
  }
}

function drawOnePixel({ renderer: engine, camera }: GameRenderer, root: Object3D): void {
  const { autoClear } = engine;
  const scissorTest = engine.getScissorTest();
  engine.autoClear = false;
  engine.setScissor(0, 0, 1, 1);
  engine.setScissorTest(true);
  try {
    engine.render(root, camera);
  } finally {
    engine.setScissorTest(scissorTest);
    engine.autoClear = autoClear;
  }
}

/** A real draw of `root`, or of its child `only`, into one pixel: it uploads every buffer that a frame would. */
export function warmDraw(renderer: GameRenderer, root: Object3D, only?: Object3D): void {
  const others = only
    ? root.children.filter((child) => child !== only && child.visible && !hasVisibleLight(child))
    : [];
  const culled = drawablesOf(only ?? root).filter((drawable) => drawable.frustumCulled);
  for (const child of others) child.visible = false;
  for (const drawable of culled) drawable.frustumCulled = false;
  attempt(() => inFrameTarget(renderer, () => drawOnePixel(renderer, root)));
  for (const drawable of culled) drawable.frustumCulled = true;
  for (const child of others) child.visible = true;
}
