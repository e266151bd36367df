/** Short forms for the few strokes that the city's textures are painted with. */
import type { GradientStops } from './GradTex';

export type Context2d = CanvasRenderingContext2D;

export interface Rect {
  x: number;
  y: number;
  w: number;
  h: number;
}

export function fillRect(
  context: Context2d,
  style: string | CanvasGradient,
  x: number,
  y: number,
  w: number,
  h: number,
): void {
  context.fillStyle = style;
  context.fillRect(x, y, w, h);
}

export function fillDisc(
  context: Context2d,
  style: string | CanvasGradient,
  x: number,
  y: number,
  radius: number,
): void {
  context.fillStyle = style;
  context.beginPath();
  context.arc(x, y, radius, 0, Math.PI * 2);
  context.fill();
}

export function withStops(gradient: CanvasGradient, stops: GradientStops): CanvasGradient {
  for (const [position, colour] of stops) gradient.addColorStop(position, colour);
  return gradient;
}

/** A gradient from one colour at `top` to another `height` below it. */
export function verticalFade(
  context: Context2d,
  top: number,
  height: number,
  from: string,
  to: string,
): CanvasGradient {
  return withStops(context.createLinearGradient(0, top, 0, top + height), [
    [0, from],
    [1, to],
  ]);
}

export function hsl(hue: number, saturation: number, lightness: number): string {
  return `hsl(${hue}, ${saturation}%, ${lightness}%)`;
}
