/**
 * Paints gradients into a float buffer. A 2D canvas would premultiply and dither them, which shows as rings and
 * coloured fringes once a faint glow is added to a dark picture.
 */
import { type DataTexture, MathUtils } from 'three';
import { flippedBytes } from './byteImages';
import { dataTexture } from './canvasTextures';

/** Red, green and blue on 0..255, alpha on 0..1. */
export type Rgba = [red: number, green: number, blue: number, alpha: number];
/** Pairs of position and colour (`#rgb`, `#rrggbb`, `rgb(…)` or `rgba(…)`), in ascending position. */
export type GradientStops = readonly (readonly [position: number, colour: string])[];
export type PaintBox = readonly [x: number, y: number, width: number, height: number];

type ParsedStops = readonly { position: number; colour: Rgba }[];

function parseColour(text: string): Rgba {
  const compact = text.replace(/\s/g, '');
  const channels = /^rgba?\((.*)\)$/.exec(compact);
  if (channels) {
    const [red, green, blue, alpha = 1] = channels[1].split(',').map(Number);
    return [red, green, blue, alpha];
  }
  const digits = compact.replace('#', '');
  const hex = Number.parseInt(digits.length === 3 ? digits.replace(/./g, '$&$&') : digits, 16);
  return [(hex >> 16) & 255, (hex >> 8) & 255, hex & 255, 1];
}

function colourAt(stops: ParsedStops, position: number, out: Rgba): Rgba {
  const last = stops[stops.length - 1];
  if (position <= stops[0].position) return stops[0].colour;
  if (!(position < last.position)) return last.colour;
  let next = 1;
  while (stops[next].position < position) next++;
  const from = stops[next - 1];
  const to = stops[next];
  const share = (position - from.position) / (to.position - from.position);
  for (let channel = 0; channel < 4; channel++) {
    out[channel] = MathUtils.lerp(from.colour[channel], to.colour[channel], share);
  }
  return out;
}

export class GradTex {
  /** Straight RGBA, top row first, on the scales of `Rgba`. */
  readonly d: Float32Array;
  private readonly tmp: Rgba = [0, 0, 0, 0];

  constructor(
    readonly w: number,
    readonly h: number,
  ) {
    this.d = new Float32Array(w * h * 4);
  }

  fill(colour: string): this {
    const parsed = parseColour(colour);
    for (let at = 0; at < this.d.length; at += 4) this.over(at, parsed);
    return this;
  }

  /** Source-over onto the pixel whose first value is `d[at]`. */
  over(at: number, colour: Readonly<Rgba>): void {
    const alpha = colour[3];
    if (alpha <= 0) return;
    const { d } = this;
    const below = d[at + 3] * (1 - alpha);
    const total = alpha + below;
    for (let channel = 0; channel < 3; channel++) {
      d[at + channel] = (colour[channel] * alpha + d[at + channel] * below) / total;
    }
    d[at + 3] = total;
  }

  /** Centre, radii and box are in units; the scales are pixels per unit, and make an ellipse when they differ. */
  radial(
    centreX: number,
    centreY: number,
    inner: number,
    outer: number,
    stops: GradientStops,
    box?: PaintBox,
    scaleX = 1,
    scaleY = 1,
  ): this {
    return this.paint(
      this.box(box, scaleX, scaleY),
      stops,
      (x, y) => (Math.hypot(x / scaleX - centreX, y / scaleY - centreY) - inner) / (outer - inner),
    );
  }

  linear(startX: number, startY: number, endX: number, endY: number, stops: GradientStops, box?: PaintBox): this {
    const dx = endX - startX;
    const dy = endY - startY;
    const lengthSquared = dx * dx + dy * dy || 1;
    return this.paint(this.box(box), stops, (x, y) => ((x - startX) * dx + (y - startY) * dy) / lengthSquared);
  }

  /** The pixels [x0, y0, x1, y1] that a box covers; without a box, all of them. */
  box(box?: PaintBox, scaleX = 1, scaleY = 1): [number, number, number, number] {
    if (!box) return [0, 0, this.w, this.h];
    const [x, y, width, height] = box;
    const column = (units: number): number => MathUtils.clamp(Math.round(units * scaleX), 0, this.w);
    const row = (units: number): number => MathUtils.clamp(Math.round(units * scaleY), 0, this.h);
    return [column(x), row(y), column(x + width), row(y + height)];
  }

  /** Bottom row first. */
  bytes(): Uint8Array {
    return flippedBytes({ width: this.w, height: this.h, data: this.quantised() });
  }

  imageData(): ImageData {
    return new ImageData(this.quantised(), this.w, this.h);
  }

  /** A new texture, which the caller owns. */
  texture(srgb = true): DataTexture {
    return dataTexture(this.bytes(), this.w, this.h, { srgb });
  }

  private paint(pixels: readonly number[], stops: GradientStops, positionAt: (x: number, y: number) => number): this {
    const [x0, y0, x1, y1] = pixels;
    const parsed = stops.map(([position, colour]) => ({ position, colour: parseColour(colour) }));
    for (let y = y0; y < y1; y++) {
      for (let x = x0; x < x1; x++) {
        this.over((y * this.w + x) * 4, colourAt(parsed, positionAt(x + 0.5, y + 0.5), this.tmp));
      }
    }
    return this;
  }

  private quantised(): Uint8ClampedArray<ArrayBuffer> {
    const { d } = this;
    const out = new Uint8ClampedArray(d.length);
    for (let at = 0; at < d.length; at += 4) {
      const alpha = Math.round(d[at + 3] * 255);
      if (alpha <= 0) continue;
      for (let channel = 0; channel < 3; channel++) out[at + channel] = Math.round(d[at + channel]);
      out[at + 3] = alpha;
    }
    return out;
  }
}

/** A round sprite in one call. */
export function radialTexture(
  size: number,
  stops: GradientStops,
  { srgb = true, inner = 0, outer = size / 2 } = {},
): DataTexture {
  return new GradTex(size, size).radial(size / 2, size / 2, inner, outer, stops).texture(srgb);
}
