/** Draws the scene from a second camera into a small picture of its own, as a mirror shows it. */
import { HalfFloatType, type PerspectiveCamera, SRGBColorSpace, WebGLRenderTarget } from 'three';
import { beginBatching, endBatching } from './batch/MeshBatcher';
import { treatAsScreen } from './engineInternals';
import type { GameRenderer } from './GameRenderer';

/**
 * Every program is compiled for the kind of target that it draws into. This one is of the frame's kind, so that a
 * first look into a mirror compiles nothing. Without a post chain it therefore holds finished colours, as the canvas
 * does, and its texture says so by its colour space.
 */
export function createViewTarget({ post }: GameRenderer, width: number, height: number): WebGLRenderTarget {
  if (post) return new WebGLRenderTarget(width, height, { type: HalfFloatType });
  return treatAsScreen(
    // The plain format, or the GPU would encode the colours a second time.
    new WebGLRenderTarget(width, height, { colorSpace: SRGBColorSpace, internalFormat: 'RGBA8' }),
  );
}

/** Call it from `beforeScene`, where the world matrices are up to date. */
export function drawView(renderer: GameRenderer, camera: PerspectiveCamera, target: WebGLRenderTarget): void {
  const { renderer: engine, scene, batches } = renderer;
  const previous = engine.getRenderTarget();
  try {
    for (let nth = 0; nth < batches.length; nth++) beginBatching(batches[nth], camera);
    engine.setRenderTarget(target);
    engine.render(scene, camera);
  } finally {
    for (let nth = 0; nth < batches.length; nth++) endBatching(batches[nth]);
    engine.setRenderTarget(previous);
  }
}
