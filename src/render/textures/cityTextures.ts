/**
 * The night city's textures, painted at start-up instead of downloaded. Most are seeded, so every player drives past
 * the same windows; `half` gives a weak device a quarter of the pixels.
 */
import type { CanvasTexture, DataTexture } from 'three';
import { lcgRandom, type Random } from '@/base/seededGenerators';
import { type Context2d, fillRect, hsl, type Rect, verticalFade } from './brush';
import { byteImage, flippedBytes } from './byteImages';
import { atlasTexture, dataTexture, halveCanvas, leaveToGpu, makeCanvas, tiledTexture } from './canvasTextures';
import { FACADE, type FacadeStyle, paintFacade } from './facadePainter';
import { paintShopFronts, SHOP_ATLAS } from './shopFrontPainter';

type PaintedTexture = CanvasTexture<HTMLCanvasElement>;

/**
 * A cell is 128 / 8 = 16 pixels wide and 256 / 20 = 12.8 high. The 10 × 7.8 dot drawn 3 pixels in
 * stays inside it, so no dot is cut where the texture repeats.
 */
const DISTANT = { width: 128, height: 256, rows: 20, columns: 8, litChance: 0.34 } as const;
/**
 * A floor is 1024 / 20 = 51.2 pixels high and holds 512 / 64 = 8 bays. The width must stay a
 * multiple of `bay`, or the last window is cut at the seam between tiles.
 */
const OFFICE = { width: 512, height: 1024, floors: 20, bay: 64, litChance: 0.36, blindChance: 0.35 } as const;
const WARM_CHANCE = 0.7;
const GROUND = { size: 128, base: [11, 15, 13], noise: [9.6, 16, 11.2] } as const;

/** The windows of the skyline, too far away for anything but dots. */
export function distantWindowsTexture(): PaintedTexture {
  const { width, height, rows, columns, litChance } = DISTANT;
  const [canvas, context] = makeCanvas(width, height);
  fillRect(context, '#07090f', 0, 0, width, height);
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      // Drawn from `Math.random`, so a second painting would not match the first; this canvas
      // stays with its texture instead of going through `leaveToGpu`.
      if (Math.random() >= litChance) continue;
      const warm = Math.random() < WARM_CHANCE;
      const lightness = 45 + 30 * Math.random();
      const colour = warm ? hsl(38, 80, lightness) : hsl(200, 60, lightness);
      fillRect(context, colour, (width / columns) * column + 3, (height / rows) * row + 3, 10, 7.8);
    }
  }
  return tiledTexture(canvas);
}

/**
 * The number of draws depends on the outcome: a dark window takes two, a lit one four, or five
 * with a blind. Changing a chance therefore shifts every window painted after it.
 */
function paintOfficeWindow(context: Context2d, random: Random, { x, y, w, h }: Rect): void {
  const lit = random() < OFFICE.litChance;
  if (lit) {
    const warm = random() < WARM_CHANCE;
    const lightness = 50 + 28 * random();
    const top = warm ? hsl(38, 85, lightness) : hsl(205, 70, lightness);
    const bottom = warm ? hsl(30, 80, lightness - 14) : hsl(215, 60, lightness - 14);
    fillRect(context, verticalFade(context, y, h, top, bottom), x, y, w, h);
  } else {
    fillRect(context, random() < 0.5 ? '#141a26' : '#0e121b', x, y, w, h);
  }
  fillRect(context, 'rgba(0, 0, 0, 0.55)', x + w / 2 - 1, y, 2, h);
  if (lit && random() < OFFICE.blindChance)
    fillRect(context, 'rgba(0, 0, 0, 0.35)', x, y, w, h * (0.2 + 0.5 * random()));
}

/**
 * Paints once right away and hands the same closure to `leaveToGpu`, which may call it again
 * later. `paint` must therefore give the same picture on every call and keep no state between
 * calls.
 */
function cityTexture(
  textureOf: (canvas: HTMLCanvasElement) => PaintedTexture,
  { width, height }: { width: number; height: number },
  half: boolean,
  paint: (context: Context2d) => void,
): PaintedTexture {
  const painting = () => {
    const [canvas, context] = makeCanvas(width, height);
    paint(context);
    // Halving comes after painting at full size, so the painters' pixel measures hold for both
    // sizes: 512 × 1024 becomes 256 × 512.
    return half ? halveCanvas(canvas) : canvas;
  };
  return leaveToGpu(textureOf(painting()), painting);
}

/** Twenty floors of plain office windows. */
export function windowGridTexture(seed = 3, half = false): PaintedTexture {
  const { width, height, floors, bay } = OFFICE;
  return cityTexture(tiledTexture, OFFICE, half, (context) => {
    // Created inside the callback, so that a repaint starts again from the seed; a generator made
    // outside would carry on and change the windows.
    const random = lcgRandom(seed);
    fillRect(context, '#0a0c12', 0, 0, width, height);
    for (let floor = 0; floor < floors; floor++) {
      const top = (height / floors) * floor;
      fillRect(context, '#12151d', 0, top, width, 4);
      // In a bay of 64 the window leaves 6 pixels on either side; it ends 45.2 below the floor's
      // top, 6 short of the next floor.
      for (let x = 0; x < width; x += bay) paintOfficeWindow(context, random, { x: x + 6, y: top + 8, w: 52, h: 37.2 });
    }
  });
}

export function facadeTexture(style: FacadeStyle, seed = 3, half = false): PaintedTexture {
  // Gives each style its own sequence for the same seed: with seed 3, flats get 94, glass 101 and
  // brick 108.
  return cityTexture(tiledTexture, FACADE, half, (context) =>
    paintFacade(context, lcgRandom(seed * 31 + style * 7 + 1), style),
  );
}

/** An atlas of four by two shop fronts. */
export function shopFrontTexture(half = false): PaintedTexture {
  const { cell, columns, rows } = SHOP_ATLAS;
  const size = { width: cell * columns, height: cell * rows };
  return cityTexture(atlasTexture, size, half, (context) => paintShopFronts(context, lcgRandom(21)));
}

/** Grass in the dark. */
export function groundNoiseTexture(): DataTexture {
  const { size, base, noise } = GROUND;
  const image = byteImage(size, size);
  for (let at = 0; at < image.data.length; at += 4) {
    const grain = Math.random();
    // One grain serves all three channels, so pixels differ in brightness more than in hue. The
    // clamped array rounds: a grain of 0.5 makes red 11 + 4.8 = 15.8, stored as 16.
    for (let channel = 0; channel < 3; channel++) image.data[at + channel] = base[channel] + noise[channel] * grain;
    image.data[at + 3] = 255;
  }
  return dataTexture(flippedBytes(image), size, size, { srgb: true, repeat: true });
}
