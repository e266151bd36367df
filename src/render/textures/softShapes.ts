/**
 * Anti-aliased shapes blended straight into a byte image. Unlike a 2D canvas they give the same bytes on every
 * device and need no page, which is what lets the asphalt be cached.
 */
import { clamp } from '@/base/maths';
import type { Rect } from './brush';
import type { ByteImage } from './byteImages';

export type Rgb = readonly [red: number, green: number, blue: number];

export interface Point {
  x: number;
  y: number;
}

export interface Ellipse extends Point {
  radiusX: number;
  radiusY: number;
  tilt: number;
}

/** Blends `colour` into every pixel that `bounds` touches, at the opacity answered for that pixel. */
function blendWithin(image: ByteImage, bounds: Rect, colour: Rgb, opacityAt: (x: number, y: number) => number): void {
  const { width, height, data } = image;
  const endX = Math.min(width, Math.ceil(bounds.x + bounds.w));
  const endY = Math.min(height, Math.ceil(bounds.y + bounds.h));
  for (let y = Math.max(0, Math.floor(bounds.y)); y < endY; y++) {
    for (let x = Math.max(0, Math.floor(bounds.x)); x < endX; x++) {
      const opacity = opacityAt(x, y);
      if (opacity <= 0) continue;
      const at = (y * width + x) * 4;
      for (let channel = 0; channel < 3; channel++) {
        data[at + channel] = data[at + channel] * (1 - opacity) + colour[channel] * opacity;
      }
    }
  }
}

function spanCoverage(pixel: number, start: number, length: number): number {
  return Math.max(0, Math.min(pixel + 1, start + length) - Math.max(pixel, start));
}

function rectCoverage(rect: Rect, x: number, y: number): number {
  return spanCoverage(x, rect.x, rect.w) * spanCoverage(y, rect.y, rect.h);
}

function grown({ x, y, w, h }: Rect, by: number): Rect {
  return { x: x - by, y: y - by, w: w + 2 * by, h: h + 2 * by };
}

/** `opacityAt` is asked with the centre of each pixel column. */
export function fillSoftRect(image: ByteImage, rect: Rect, colour: Rgb, opacityAt: (x: number) => number): void {
  blendWithin(image, rect, colour, (x, y) => opacityAt(x + 0.5) * rectCoverage(rect, x, y));
}

export function outlineSoftRect(image: ByteImage, rect: Rect, lineWidth: number, colour: Rgb, opacity: number): void {
  const outer = grown(rect, lineWidth / 2);
  const inner = grown(rect, -lineWidth / 2);
  blendWithin(image, outer, colour, (x, y) => opacity * (rectCoverage(outer, x, y) - rectCoverage(inner, x, y)));
}

/** `opacityAt` is asked with each pixel's distance from the centre. */
export function fillSoftEllipse(
  image: ByteImage,
  ellipse: Ellipse,
  colour: Rgb,
  opacityAt: (distance: number) => number,
): void {
  const reach = Math.max(ellipse.radiusX, ellipse.radiusY) + 1;
  const cos = Math.cos(ellipse.tilt);
  const sin = Math.sin(ellipse.tilt);
  blendWithin(image, grown({ x: ellipse.x, y: ellipse.y, w: 0, h: 0 }, reach), colour, (x, y) => {
    const dx = x + 0.5 - ellipse.x;
    const dy = y + 0.5 - ellipse.y;
    const across = (dx * cos + dy * sin) / ellipse.radiusX;
    const along = (dy * cos - dx * sin) / ellipse.radiusY;
    const shareOfRim = Math.sqrt(across * across + along * along);
    const distance = Math.sqrt(dx * dx + dy * dy);
    const insideRim = shareOfRim > 1e-6 ? distance / shareOfRim - distance : reach;
    return opacityAt(distance) * clamp(insideRim + 0.5, 0, 1);
  });
}

function distanceToSegment(x: number, y: number, from: Point, to: Point): number {
  const dx = to.x - from.x;
  const dy = to.y - from.y;
  const along = clamp(((x - from.x) * dx + (y - from.y) * dy) / (dx * dx + dy * dy || 1), 0, 1);
  return Math.sqrt((x - from.x - dx * along) ** 2 + (y - from.y - dy * along) ** 2);
}

/** Each pixel is blended once, by its nearest segment, so the joints are no darker than the line. */
export function strokeSoftLine(
  image: ByteImage,
  points: readonly Point[],
  lineWidth: number,
  colour: Rgb,
  opacity: number,
): void {
  const xs = points.map((point) => point.x);
  const ys = points.map((point) => point.y);
  const left = Math.min(...xs);
  const top = Math.min(...ys);
  const bounds = { x: left, y: top, w: Math.max(...xs) - left, h: Math.max(...ys) - top };
  blendWithin(image, grown(bounds, lineWidth), colour, (x, y) => {
    let nearest = Number.POSITIVE_INFINITY;
    for (let i = 1; i < points.length; i++) {
      nearest = Math.min(nearest, distanceToSegment(x + 0.5, y + 0.5, points[i - 1], points[i]));
    }
    return opacity * clamp(lineWidth / 2 + 0.5 - nearest, 0, 1);
  });
}
