/** The canvases on which the scenery kits paint their textures, and the lettering that all their signs share. */
import { RepeatWrapping, type Texture } from 'three';
import { atlasTexture, halveCanvas } from '@/render/textures/canvasTextures';

const SIGN_FONTS = '"Segoe UI", Roboto, Arial, sans-serif';
const SMALLEST_FONT_PX = 12;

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

export function kitCanvasTexture(canvas: HTMLCanvasElement, repeat = true): Texture {
  const texture = atlasTexture(halving && canvas.getContext('2d') ? halveCanvas(canvas) : canvas);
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
  style: Pick<Lettering, 'px' | 'weight' | 'maxWidth'>,
): number {
  const { weight, maxWidth = Infinity } = style;
  for (let px = style.px; ; px -= 2) {
    ctx.font = `${weight} ${px}px ${SIGN_FONTS}`;
    if (px <= SMALLEST_FONT_PX || ctx.measureText(text).width <= maxWidth) return px;
  }
}

export function paintText(ctx: CanvasRenderingContext2D, text: string, style: Lettering): void {
  fitFont(ctx, text, style);
  ctx.fillStyle = style.color;
  ctx.textAlign = style.align ?? 'center';
  ctx.textBaseline = 'middle';
  ctx.fillText(text, style.x, style.y);
}

export type Fill = string | CanvasGradient;

export function paintRect(ctx: CanvasRenderingContext2D, fill: Fill, x: number, y: number, w: number, h: number): void {
  ctx.fillStyle = fill;
  ctx.fillRect(x, y, w, h);
}

export function paintDisc(ctx: CanvasRenderingContext2D, fill: Fill, x: number, y: number, radius: number): void {
  ctx.fillStyle = fill;
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, 2 * Math.PI);
  ctx.fill();
}

export function paintPolygon(
  ctx: CanvasRenderingContext2D,
  fill: Fill,
  points: readonly (readonly [number, number])[],
): void {
  ctx.fillStyle = fill;
  ctx.beginPath();
  for (const [x, y] of points) ctx.lineTo(x, y);
  ctx.fill();
}

/** The border of a sign: a line whose middle runs `inset` pixels inside the edge of a `width` × `height` plate. */
export function paintBorder(
  ctx: CanvasRenderingContext2D,
  border: { color: string; line: number; inset: number; width: number; height: number },
): void {
  const { inset } = border;
  ctx.strokeStyle = border.color;
  ctx.lineWidth = border.line;
  ctx.strokeRect(inset, inset, border.width - 2 * inset, border.height - 2 * inset);
}
