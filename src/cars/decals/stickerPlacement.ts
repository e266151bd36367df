/** Where a sticker goes and how its text is set. Free of 3D: the editor's flat pad follows the same rules as the car. */
import { once } from '@/base/loading/once';
import { clamp } from '@/base/maths';
import { DECAL_FONTS, type DecalSet, type Sticker } from '@/cars/look/decals';
import { settledWithin } from '@/render/warmup/timeLimit';
import type { Rect } from './paintSurfaces';

/** The strip of the atlas that holds the text, in pixels. */
export const TEXT_BAND = { width: 512, height: 128 } as const;
const TEXT = { px: 92, leastPx: 24, widestPx: 500, outlinePx: 20, marginPx: 10 } as const;
const FONT_WAIT_MS = 2500;

/** Centre and size in the face's metres, and the turn in radians. */
export interface StickerPlace {
  cu: number;
  cv: number;
  w: number;
  h: number;
  rot: number;
}

/** A sticker too large for its face shrinks, and none leaves it. */
export function placeSticker(sticker: Sticker, [uMin, uMax, vMin, vMax]: Readonly<Rect>, aspect: number): StickerPlace {
  const [halfU, halfV] = [(uMax - uMin) / 2, (vMax - vMin) / 2];
  const rot = (sticker.r * Math.PI) / 180;
  const [cos, sin] = [Math.abs(Math.cos(rot)), Math.abs(Math.sin(rot))];
  const [wide, tall] = [(aspect * cos + sin) / 2, (aspect * sin + cos) / 2];
  const h = Math.min(sticker.s / 100, halfU / wide, halfV / tall);
  return {
    cu: clamp(uMin + halfU * (1 + sticker.x / 100), uMin + h * wide, uMax - h * wide),
    cv: clamp(vMin + halfV * (1 + sticker.y / 100), vMin + h * tall, vMax - h * tall),
    w: h * aspect,
    h,
    rot,
  };
}

export function decalFontCss(font: number, px: number): string {
  return (DECAL_FONTS[font] ?? DECAL_FONTS[0]).css.replace('{px}', String(px));
}

/** Completes when the font is there, or is not worth waiting for any longer. */
export async function fontArrival(font: number, px: number): Promise<void> {
  const loading = globalThis.document?.fonts?.load(decalFontCss(font, px));
  if (loading) await settledWithin(loading, FONT_WAIT_MS);
}

/** Gives the pen the font at its size, or as much smaller as the text needs; answers that size. */
export function fitFont(
  pen: CanvasRenderingContext2D,
  text: string,
  { font, px, leastPx, widestPx }: { font: number; px: number; leastPx: number; widestPx: number },
): number {
  pen.font = decalFontCss(font, px);
  const fitted = clamp(Math.floor((px * widestPx) / pen.measureText(text).width), leastPx, px);
  pen.font = decalFontCss(font, fitted);
  return fitted;
}

/** Readies the pen for the set's text. `widthPx` is what the text will take of its band. */
export function setDecalText(pen: CanvasRenderingContext2D, { text, font, outlineOn }: DecalSet) {
  const outlinePx = outlineOn ? TEXT.outlinePx : 0;
  const px = fitFont(pen, text, { ...TEXT, font, widestPx: TEXT.widestPx - outlinePx });
  const widthPx = Math.min(TEXT_BAND.width, Math.ceil(pen.measureText(text).width + outlinePx + TEXT.marginPx));
  return { px, outlinePx, widthPx };
}

const scratchPen = once(() => globalThis.document?.createElement('canvas').getContext('2d'));

/** How the text will be set on the car, for whoever draws it elsewhere. */
export function decalTextLayout(set: DecalSet): ReturnType<typeof setDecalText> {
  const pen = scratchPen();
  return pen ? setDecalText(pen, set) : { px: TEXT.px, outlinePx: 0, widthPx: TEXT_BAND.width };
}

export const decalTextAspect = (set: DecalSet): number => decalTextLayout(set).widthPx / TEXT_BAND.height;
