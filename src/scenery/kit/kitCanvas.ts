/** The canvases on which the scenery kits paint their textures, and the lettering that all their signs share. */
import { RepeatWrapping, type Texture } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { atlasTexture, halveCanvas, leaveToGpu } from '@/render/textures/canvasTextures';
import { fitSignFont } from '@/scenery/signs/signPainters';

let halving = false;

/** Low scenery: kit textures made from now on take a quarter of the memory. */
export function setKitTextureHalving(on: boolean): void {
  halving = on;
}

/** A new canvas. Without a 2D context the caller paints nothing and the texture stays blank. */
export function kitCanvas(width: number, height: number): [HTMLCanvasElement, CanvasRenderingContext2D | null] {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return [canvas, canvas.getContext('2d')];
}

/** With a way to paint it again, on a canvas of its own each time, the painting is left to the GPU. */
export function kitCanvasTexture(canvas: HTMLCanvasElement, repeat = true, repaint?: () => HTMLCanvasElement): Texture {
  const half = halving;
  const toSize = (painting: HTMLCanvasElement) =>
    half && painting.getContext('2d') ? halveCanvas(painting) : painting;
  const texture = atlasTexture(toSize(canvas));
  if (repaint) leaveToGpu(texture, () => toSize(repaint()));
  if (repeat) texture.wrapS = texture.wrapT = RepeatWrapping;
  return texture;
}

export interface Lettering {
  x: number;
  y: number;
  color: string;
  px: number;
  weight: number;
  /** The font shrinks until the text is no wider than this. */
  maxWidth?: number;
  align?: CanvasTextAlign;
}

/** Sets the largest font, up to `style.px`, in which the text fits, and answers its size. */
export function fitFont(
  ctx: CanvasRenderingContext2D,
  text: string,
  { px, weight, maxWidth = Infinity }: Pick<Lettering, 'px' | 'weight' | 'maxWidth'>,
): number {
  return runSync(fitSignFont(ctx, text, maxWidth, px, weight));
}

export function paintText(ctx: CanvasRenderingContext2D, text: string, style: Lettering): void {
  fitFont(ctx, text, style);
  ctx.fillStyle = style.color;
  ctx.textAlign = style.align ?? 'center';
  ctx.textBaseline = 'middle';
  ctx.fillText(text, style.x, style.y);
}
