/** Short forms for the few strokes that textures are painted with. */
import type { GradientStops } from './GradTex';

export type Context2d = CanvasRenderingContext2D;

export interface Rect {
  x: number;
  y: number;
  w: number;
  h: number;
}

export type Point = readonly [x: number, y: number];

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

export function tracePolygon(context: Context2d, points: readonly Point[], [left, top]: Point, scale = 1): void {
  context.beginPath();
  for (const [x, y] of points) context.lineTo(left + x * scale, top + y * scale);
  context.closePath();
}

export function fillPolygon(
  context: Context2d,
  style: string | CanvasGradient,
  points: readonly Point[],
  origin: Point = [0, 0],
  scale = 1,
): void {
  tracePolygon(context, points, origin, scale);
  context.fillStyle = style;
  context.fill();
}

/** The border of a sign: a line whose middle runs `inset` pixels inside the edge of a `width` × `height` plate. */
export function strokeBorder(
  context: Context2d,
  border: { color: string; line: number; inset: number; width: number; height: number },
): void {
  const { inset } = border;
  context.strokeStyle = border.color;
  context.lineWidth = border.line;
  context.strokeRect(inset, inset, border.width - 2 * inset, border.height - 2 * inset);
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
