/**
 * A stage's own loop, its size and its shaders. It lives beside the running game, so it draws only when something
 * has changed, and seldom when nothing much is going on.
 */
import type { Material } from 'three';
import { clamp } from '@/base/maths';
import { drawablesOf } from '@/render/warmup/sceneWalks';
import { withFlatWorld } from '../bend/worldBend';
import { lobbyFpsCap } from '../quality/gfxOptions';
import type { Studio3D } from './Studio3D';
import { checkShadows, markShadows } from './stageLights';

/** `earlyMs` lets a frame through that comes a little before its time; `capSlackMs` does so for the menu's cap. */
const PACE = { weakIntervalMs: 31, earlyMs: 2, capSlackMs: 4, kickMs: 250 } as const;
const STEP_S = { first: 0.016, longest: 0.1 } as const;
const PIXELS = { budget: 2_400_000, noticeableRatio: 0.01 } as const;

/** Lifts the idle caps for a while, for an animation. */
export function kickStudio(stage: Studio3D, ms: number = PACE.kickMs): void {
  stage.busyUntil = Math.max(stage.busyUntil, performance.now() + ms);
}

function shortestIntervalMs({ busy, busyUntil, idleFps, opts: { quality } }: Studio3D, now: number): number {
  const active = busy || now < busyUntil;
  const byQuality = quality === 'low' || (quality === 'medium' && !active) ? PACE.weakIntervalMs : 0;
  return active || idleFps === 0 ? byQuality : Math.max(byQuality, 1000 / idleFps - PACE.earlyMs);
}

/** Keeps to a schedule, so that the rate holds on any display, but never catches up after a stall. */
function passMenuCap(stage: Studio3D, now: number): boolean {
  const cap = lobbyFpsCap();
  if (cap === 0) return true;
  if (now < stage.lobbyNext - PACE.capSlackMs) return false;
  const periodMs = 1000 / cap;
  const due = (now - stage.lobbyNext > 2 * periodMs ? now : stage.lobbyNext) + periodMs;
  stage.lobbyNext = clamp(due, now + periodMs - PACE.capSlackMs, now + periodMs + PACE.capSlackMs);
  return true;
}

export function runStageFrame(stage: Studio3D, now: number): void {
  if (stage.disposed || stage.isParked) {
    stage.raf = 0;
    return;
  }
  stage.raf = requestAnimationFrame(stage.frame);
  if (document.hidden || now - stage.last < shortestIntervalMs(stage, now) || !passMenuCap(stage, now)) return;
  const dt = stage.last === 0 ? STEP_S.first : Math.min(STEP_S.longest, (now - stage.last) / 1000);
  stage.last = now;
  const changed = stage.onFrame?.(dt, now);
  // The owner may have closed the stage from its hook.
  if (stage.disposed || !(changed || stage.dirty)) return;

  stage.dirty = false;
  const startedAt = performance.now();
  drawStudio(stage);
  stage.lastMs = performance.now() - startedAt;
  stage.lastInfo.calls = stage.renderer.info.render.calls;
  stage.lastInfo.triangles = stage.renderer.info.render.triangles;
  stage.afterRender?.();
}

export function drawStudio(stage: Studio3D): void {
  const { renderer, scene, camera, post } = stage;
  if (stage.shadowOn) {
    markShadows(stage);
    checkShadows(stage);
  }
  renderer.info.reset();
  withFlatWorld(() => (post ? post.render() : renderer.render(scene, camera)));
}

/** One `onLayout` on the next frame, however often it is asked for. */
export function requestLayout(stage: Studio3D): void {
  if (stage.disposed || stage.layoutQueued) return;
  stage.layoutQueued = true;
  requestAnimationFrame(() => {
    stage.layoutQueued = false;
    stage.onLayout?.();
  });
}

/** Lays the stage out again whenever its host or one of these changes size. */
export function observeSizes({ ro, host }: Studio3D, elements: readonly Element[]): void {
  ro.disconnect();
  for (const element of [host, ...elements]) ro.observe(element);
}

/** Sizes the drawing buffer to the host. Updating the camera's projection is left to the owner. */
export function fitCanvas(stage: Studio3D): { W: number; H: number } {
  const { host, renderer } = stage;
  const [W, H] = [Math.max(1, host.clientWidth), Math.max(1, host.clientHeight)];
  const ratio = Math.max(1, Math.min(stage.dprMax, Math.sqrt(PIXELS.budget / (W * H))));
  if (Math.abs(ratio - renderer.getPixelRatio()) > PIXELS.noticeableRatio) renderer.setPixelRatio(ratio);
  renderer.setSize(W, H, false);
  stage.post?.setSize(W, H, ratio);
  stage.camera.aspect = W / H;
  stage.dirty = true;
  return { W, H };
}

/** Runs `work` with the target bound that the scene is drawn into. */
export function onTarget<Result>({ renderer, post }: Studio3D, work: () => Result): Result {
  const previous = renderer.getRenderTarget();
  renderer.setRenderTarget(post?.sceneTarget ?? null);
  try {
    return work();
  } finally {
    renderer.setRenderTarget(previous);
  }
}

export async function compileStudio(stage: Studio3D): Promise<void> {
  await onTarget(stage, () => stage.renderer.compileAsync(stage.scene, stage.camera));
}

/** Compiles one more material, so that the work can be spread over frames. True when none is left. */
export function compileNext(stage: Studio3D): boolean {
  if (stage.disposed) return true;
  const { renderer, scene, camera } = stage;
  const drawables = drawablesOf(scene);
  stage.warmList ??= [...new Set<Material>(drawables.flatMap(({ material }) => material))];
  const next = stage.warmList.shift();
  // The engine compiles hidden meshes too, so it is given the users of this material instead of the scene.
  const users = drawables.filter(({ material }) => next && [material].flat().includes(next));
  onTarget(stage, () => {
    for (const user of users) renderer.compile(user, camera, scene);
  });
  return stage.warmList.length === 0;
}
