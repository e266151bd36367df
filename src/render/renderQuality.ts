/**
 * Turns tier, options and canvas size into the renderer's resolution and its post chain. The chain is rebuilt only
 * when its configuration changes, since that means compiling its shaders again.
 */
import { clamp } from '@/base/maths';
import type { GameRenderer, RenderOptions } from './GameRenderer';
import { type RenderTier, ratioFloor, ratioForBudget, readDisplay, scaledRatio, tierCeiling } from './pixelRatio';
import { PostChain, type PostConfig, postKey } from './post/PostChain';
import type { GfxOptions } from './quality/gfxPresets';
import { configureAuto } from './quality/governor/AutoResolution';
import { setGfxLite, setLowTierFlags } from './quality/liteFlags';
import { setPictureSaturation } from './surfaces/directLight';

const SATURATION = { least: 0.5, most: 2 } as const;
/** A smaller change of the canvas's area, such as a browser bar sliding away, keeps the pixel ratio. */
const REBUDGET_SHARE = 0.15;
const SMALLEST_RATIO_STEP = 0.01;
const SSR_LEVELS = { off: 0, on: 1, hq: 2 } as const;

/** The renderer's share of the graphics options; `scale` is passed apart, since battery saving caps it. */
export function renderOptionsOf(gfx: Readonly<GfxOptions>, scale: number, fixedScale = false): RenderOptions {
  return {
    scale,
    fixedScale,
    aa: Number(gfx.aa),
    bloom: gfx.bloom !== 'off',
    bloomHq: gfx.bloom === 'hq',
    bloomLite: gfx.bloom === 'lite',
    grade: gfx.grade === 'on',
    cine: gfx.cine === 'on',
    mblur: gfx.mblur === 'on',
    ssr: SSR_LEVELS[gfx.ssr],
  };
}

/** The chain that the renderer should have; none when no effect needs one. */
function wantedPost({ quality, opts, touchDev }: GameRenderer): PostConfig | undefined {
  if (opts) return postConfigOf(opts, quality);
  const high = quality === 'high';
  const samples = touchDev && !high ? 2 : 4;
  const effects = { bloom: true, bloomHq: false, bloomLite: !high, grade: high, cine: false, mblur: false, ssr: 0 };
  return quality === 'low' ? undefined : { high, samples, ...effects };
}

export function postConfigOf(opts: RenderOptions, tier: RenderTier): PostConfig | undefined {
  const { aa: samples, bloom, grade, ssr, cine, mblur } = opts;
  if (!(samples > 0 || bloom || grade || ssr > 0 || cine || mblur)) return undefined;
  return {
    high: tier === 'high',
    samples,
    bloom,
    bloomHq: bloom && opts.bloomHq,
    bloomLite: bloom && opts.bloomLite,
    grade,
    cine,
    mblur,
    ssr,
  };
}

function choosePost(renderer: GameRenderer): void {
  const config = wantedPost(renderer);
  if (config && renderer.post?.key === postKey(config)) return;
  renderer.post?.dispose();
  renderer.post = config && new PostChain(config);
}

function chooseRatio(renderer: GameRenderer): void {
  const { quality, opts } = renderer;
  const display = readDisplay();
  const heavyPost = opts !== undefined && (opts.bloomHq || opts.ssr > 0 || opts.cine);
  renderer.touchDev = display.touch;
  renderer.budgetArea = renderer.width * renderer.height;
  const ceiling = tierCeiling(quality, display, renderer.lite && renderer.cabin);
  const base = ratioForBudget(ceiling, quality, display.touch, renderer.budgetArea, heavyPost);
  renderer.maxRatio = scaledRatio(base, opts?.scale ?? 1, display.screenArea);
  renderer.ratio = restartGovernor(renderer);
}

/** Answers the ratio to begin with, which is below the ceiling on a device that is known to be too slow for it. */
function restartGovernor({ auto, maxRatio, quality, good, opts }: GameRenderer): number {
  configureAuto(auto, maxRatio, ratioFloor(maxRatio, quality, good), !opts?.fixedScale, performance.now());
  return auto.ratio;
}

function sizeBuffers({ renderer: engine, post, width, height, ratio }: GameRenderer): void {
  engine.setDrawingBufferSize(width, height, ratio);
  post?.setSize(Math.floor(width * ratio), Math.floor(height * ratio));
}

export function applyQuality(renderer: GameRenderer): void {
  chooseRatio(renderer);
  choosePost(renderer);
  applySaturation(renderer);
  sizeBuffers(renderer);
}

/** The composite does saturation and colour-vision correction; without a chain, a filter on the canvas does. */
export function applySaturation({ renderer: engine, post, saturation, cvdOn }: GameRenderer): void {
  const filters: string[] = [];
  setPictureSaturation(saturation);
  if (post) post.uniforms.uSat.value = saturation;
  if (!post && saturation !== 1) filters.push(`saturate(${saturation})`);
  if (!post && cvdOn) filters.push('url(#a11y-cvd)');
  const { style } = engine.domElement;
  const filter = filters.join(' ');
  if (style.filter !== filter) style.filter = filter;
}

export function setQuality(renderer: GameRenderer, tier: RenderTier): void {
  if (tier === renderer.quality) return;
  renderer.quality = tier;
  setLowTierFlags(tier === 'low');
  applyQuality(renderer);
}

export function setOptions(renderer: GameRenderer, options: RenderOptions): void {
  const keys = Object.keys(options) as (keyof RenderOptions)[];
  if (keys.every((key) => renderer.opts?.[key] === options[key])) return;
  renderer.opts = { ...options };
  applyQuality(renderer);
}

export function setLite(renderer: GameRenderer, on: boolean): void {
  if (on === renderer.lite) return;
  renderer.lite = on;
  setGfxLite(on);
  applyQuality(renderer);
}

/** A cabin fills the screen, which the weakest devices can only bear at a lower resolution. */
export function setCabin(renderer: GameRenderer, on: boolean): void {
  if (on === renderer.cabin) return;
  renderer.cabin = on;
  if (renderer.lite && renderer.quality === 'low') applyQuality(renderer);
}

export function setGoodDevice(renderer: GameRenderer, good: boolean): void {
  if (good === renderer.good) return;
  renderer.good = good;
  setRatio(renderer, restartGovernor(renderer));
}

export function setSaturation(renderer: GameRenderer, saturation: number): void {
  renderer.saturation = clamp(saturation, SATURATION.least, SATURATION.most);
  applySaturation(renderer);
}

/** The canvas's new size in layout pixels. */
export function resizeRenderer(renderer: GameRenderer, layoutWidth: number, layoutHeight: number): void {
  const width = Math.max(1, layoutWidth);
  const height = Math.max(1, layoutHeight);
  if (width !== renderer.width || height !== renderer.height) renderer.post?.resetCapacity();
  renderer.width = width;
  renderer.height = height;
  if (Math.abs(width * height - renderer.budgetArea) > REBUDGET_SHARE * renderer.budgetArea) applyQuality(renderer);
  else sizeBuffers(renderer);
}

/** Draws at another resolution until quality is next applied. */
export function setRatio(renderer: GameRenderer, ratio: number): void {
  if (Math.abs(ratio - renderer.ratio) < SMALLEST_RATIO_STEP) return;
  renderer.ratio = ratio;
  sizeBuffers(renderer);
}
