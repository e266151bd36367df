/**
 * Draws the real scene as another tier would, into targets of its own, and times it. The renderer's own resolution
 * and post chain are left as they are.
 */
import { HalfFloatType, WebGLRenderTarget } from 'three';
import { markHeavy } from '@/base/perfLog';
import { QUALITY_TIERS, type QualityTier } from '@/shell/gpuTier';
import { beginBatching, endBatching } from './batch/MeshBatcher';
import type { GameRenderer } from './GameRenderer';
import { ratioForBudget, readDisplay, scaledRatio, tierCeiling } from './pixelRatio';
import { PostChain, type PostConfig, postKey } from './post/PostChain';
import { gfxLevelOf, gfxPreset } from './quality/gfxPresets';
import { postConfigOf, renderOptionsOf } from './renderQuality';
import { prepareFor } from './warmup/shaderWarmup';
import { updateWorldMatrices } from './worldMatrices';

export interface BenchTier {
  q: QualityTier;
  /**
   * Factor on the renderer's width and height that gives the tier's target size.
   */
  ratio: number;
  /** Absent for a tier that draws without effects. */
  post?: PostConfig;
}

const RGBA_BYTES = 4;

/** What a bench draws into, from its first use until `benchDispose`. */
export class BenchTargets {
  /**
   * Chains by their config's key, so tiers with equal effects share one.
   */
  readonly benchPosts = new Map<string, PostChain>();
  benchPlain: WebGLRenderTarget | null = null;
  readonly benchPx = new Uint8Array(RGBA_BYTES);
}

/**
 * Each ratio is worked out from the renderer's present width and height, so a list made before a
 * resize holds old ratios.
 */
export function benchTiers({ width, height }: GameRenderer): BenchTier[] {
  const display = readDisplay();
  return QUALITY_TIERS.map((q) => {
    const preset = gfxPreset(q);
    const options = renderOptionsOf(preset, Number(preset.scale) / 100);
    const tier = gfxLevelOf(q, 'off');
    const base = ratioForBudget(tierCeiling(tier, display), tier, display.touch, width * height);
    return { q, ratio: scaledRatio(base, options.scale, display.screenArea), post: postConfigOf(options, tier) };
  });
}

function benchPost({ benchPosts }: BenchTargets, config: PostConfig): PostChain {
  const chain = benchPosts.get(postKey(config)) ?? new PostChain(config);
  // Stored under the chain's own key but looked up by `postKey`: the two must agree, or each call
  // would build another chain.
  benchPosts.set(chain.key, chain);
  return chain;
}

function benchTarget(renderer: GameRenderer, tier: BenchTier): { post?: PostChain; target: WebGLRenderTarget } {
  const { bench } = renderer;
  // Rounded down but kept at 1 or more: 801 at ratio 0.5 gives 400, and 1 gives 0, lifted to 1.
  const width = Math.max(1, Math.floor(renderer.width * tier.ratio));
  const height = Math.max(1, Math.floor(renderer.height * tier.ratio));
  if (tier.post) {
    const post = benchPost(bench, tier.post);
    post.setSize(width, height);
    return { post, target: post.target };
  }
  // Tiers without effects share this target, resized to whichever is asked for last.
  bench.benchPlain ??= new WebGLRenderTarget(width, height, { type: HalfFloatType });
  bench.benchPlain.setSize(width, height);
  return { target: bench.benchPlain };
}

/** Compiles what the tier's probe will draw. */
export async function benchPrepare(renderer: GameRenderer, tier: BenchTier): Promise<void> {
  const { post, target } = benchTarget(renderer, tier);
  const roots = post ? [renderer.scene, post.warmGroup()] : [renderer.scene];
  await Promise.all(roots.map((root) => prepareFor(renderer, target, root)));
}

/** Reading a pixel back is the one call that really waits for the GPU. */
function waitForGpu({ renderer: engine, bench }: GameRenderer): void {
  const gl = engine.getContext();
  // Unbinds the caller's target, so `benchProbe` has to set its own after the first wait.
  engine.setRenderTarget(null);
  gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, bench.benchPx);
}

/** Draws one frame and answers its ms. */
export function benchProbe(renderer: GameRenderer, tier: BenchTier): number {
  const { renderer: engine, scene, camera, batches } = renderer;
  const { post, target } = benchTarget(renderer, tier);
  // Read before the first wait, which already changes it.
  const previous = engine.getRenderTarget();
  // Must come before batching, since placing a mesh in a batch copies its world matrix.
  updateWorldMatrices(scene);
  try {
    for (const batcher of batches) beginBatching(batcher, camera);
    // The matrices are fresh, and another update during the render would count towards the time.
    scene.matrixWorldAutoUpdate = false;
    // Finishes work queued earlier, which would otherwise be charged to this tier.
    waitForGpu(renderer);
    const startedAt = performance.now();
    engine.setRenderTarget(target);
    if (post) post.render(engine, scene, camera);
    else engine.render(scene, camera);
    // Draw calls only queue work; without this wait the time would cover little more than
    // submitting them.
    waitForGpu(renderer);
    markHeavy();
    // Worked out before `finally` runs, so the restoring is not timed.
    return performance.now() - startedAt;
  } finally {
    // Runs even when drawing throws, or meshes hidden for their batches would stay hidden.
    scene.matrixWorldAutoUpdate = true;
    for (const batcher of batches) endBatching(batcher);
    engine.setRenderTarget(previous);
  }
}

/**
 * The emptied map and the null let a later probe build its targets anew.
 */
export function benchDispose({ bench }: GameRenderer): void {
  for (const chain of bench.benchPosts.values()) chain.dispose();
  bench.benchPosts.clear();
  bench.benchPlain?.dispose();
  bench.benchPlain = null;
}
