// A small renderer off the page, for scenes that measure instead of showing.
import { PerspectiveCamera, Scene } from 'three';
import { installWorldBend } from '@/render/bend/installWorldBend';
import { GameRenderer, type RenderOptions } from '@/render/GameRenderer';
import { gfxPreset } from '@/render/quality/gfxPresets';
import { renderOptionsOf, resizeRenderer, setOptions } from '@/render/renderQuality';

const SIZE = { width: 160, height: 96 } as const;
/** Two ways to the same colour may round differently. */
const ROUNDING = 2;

/** With no effect but those asked for. */
export function probeRenderer(
  effects: Partial<RenderOptions> = {},
  canvas = document.createElement('canvas'),
): GameRenderer {
  installWorldBend();
  const camera = new PerspectiveCamera(60, SIZE.width / SIZE.height, 0.1, 600);
  const renderer = new GameRenderer(canvas, 'medium', new Scene(), camera);
  renderer.renderer.debug.checkShaderErrors = true;
  setOptions(renderer, { ...renderOptionsOf(gfxPreset('low'), 1), ...effects });
  resizeRenderer(renderer, SIZE.width, SIZE.height);
  return renderer;
}

/** RGBA of the frame just drawn, bottom row first. */
export function readPicture({ renderer: engine }: GameRenderer): Uint8Array {
  const gl = engine.getContext();
  const pixels = new Uint8Array(gl.drawingBufferWidth * gl.drawingBufferHeight * 4);
  gl.readPixels(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, pixels);
  return pixels;
}

/** Without `b`, the pixels that are not black. */
export function differentPixels(a: Uint8Array, b: Uint8Array = new Uint8Array(a.length)): number {
  let count = 0;
  for (let at = 0; at < a.length; at += 4) {
    if ([0, 1, 2].some((channel) => Math.abs(a[at + channel] - b[at + channel]) > ROUNDING)) count++;
  }
  return count;
}
