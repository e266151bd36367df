/** The chequered banners over a venue's lines: a row for each word, which stands on a dark box of `boxPx`. */
import type { Texture } from 'three';
import { fillRect } from '@/render/textures/brush';
import { colourTexture, makeCanvas } from '@/render/textures/canvasTextures';

const ROW = { width: 512, height: 64, squarePx: 16, textY: 34, boxY: 6, boxHeight: 52 } as const;
const INK = { dark: '#111', light: '#e9e6df', word: '#f3efe6' } as const;

/**
 * The canvas grows by 64 px for each word, so two words make it 512 by 128.
 */
export function bannerTexture(words: readonly string[], boxPx: number): Texture {
  const { width, height, squarePx, textY, boxY, boxHeight } = ROW;
  const [canvas, context] = makeCanvas(width, height * words.length);
  context.font = 'bold 40px "Barlow Condensed", "Arial Narrow", Arial, sans-serif';
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  words.forEach((word, row) => {
    const top = row * height;
    for (let x = 0; x < width; x += squarePx) {
      for (let y = 0; y < height; y += squarePx) {
        // Here `y` counts from the row's own top. A row is four squares high, an even number, so
        // the chequers run on unbroken into the next one.
        fillRect(context, ((x + y) / squarePx) % 2 === 1 ? INK.dark : INK.light, x, top + y, squarePx, squarePx);
      }
    }
    // A `boxPx` of 200 covers 156 to 356 across. It must come after the squares and before the
    // word.
    fillRect(context, INK.dark, (width - boxPx) / 2, top + boxY, boxPx, boxHeight);
    context.fillStyle = INK.word;
    context.fillText(word, width / 2, top + textY);
  });
  return colourTexture(canvas);
}
