/** Paints the placards: a warning sticker, a riveted plate, a neon sign or a board from the paddock. */
import type { Texture } from 'three';
import { atlasTexture, makeCanvas } from '@/render/textures/canvasTextures';
import type { Plaque } from './plaqueCatalogue';

/** Width over height. */
export const PLAQUE_ASPECT = 3.4;

/**
 * The board is 1360 by 1360 / 3.4 = 400 pixels. The painters use literal coordinates made for that
 * size, so a change of `W` or the aspect means going through them too.
 */
const W = 1360;
const H = W / PLAQUE_ASPECT;
const FONTS = '"Barlow Condensed", "Arial Narrow", "Segoe UI", Arial, sans-serif';
const SHRINK = { stepPx: 4, leastPx: 20 } as const;

/**
 * A painter may count on centred text and a middle baseline, which `drawPlaque` sets beforehand.
 */
type Painter = (context: CanvasRenderingContext2D, plaque: Plaque) => void;

/**
 * `size` is the largest font size to try and `width` the most room the text may take, both in
 * pixels. `x` is the text's centre or its left edge, as `textAlign` stands, and falls back to the
 * middle of the board.
 */
interface Line {
  x?: number;
  y: number;
  width: number;
  size: number;
  weight: number;
}

/** Sets a line as large as it fits. */
function fitText(context: CanvasRenderingContext2D, text: string, { x = W / 2, y, width, size, weight }: Line): void {
  // The font is set before each measurement, so the size that ends the loop is the one painted.
  // The floor ends it even if the text is still too wide: from 66 the steps pass 22 and stop at
  // 18.
  for (let px = size; ; px -= SHRINK.stepPx) {
    context.font = `${weight} ${px}px ${FONTS}`;
    if (context.measureText(text).width <= width || px <= SHRINK.leastPx) break;
  }
  context.fillText(text, x, y);
}

/**
 * Leaves only a path behind; the caller decides whether to clip, fill or stroke it.
 */
function board(
  context: CanvasRenderingContext2D,
  [x, y, width, height]: readonly [number, number, number, number],
  corner: number,
): void {
  context.beginPath();
  context.roundRect(x, y, width, height, corner);
}

const WHOLE = [0, 0, W, H] as const;

const paintAlert: Painter = (context, { lines: [first, second] }) => {
  const [yellow, black] = ['#f2c21b', '#141414'];
  // The clip rounds the corners of the yellow and the stripes. It lasts until `restore`, which the
  // frame and text below need in order to be free of it.
  context.save();
  board(context, WHOLE, 34);
  context.clip();
  context.fillStyle = yellow;
  context.fillRect(...WHOLE);
  context.fillStyle = black;
  for (const zone of [0, W - 170]) paintHazardStripes(context, zone, 170);
  context.restore();

  context.strokeStyle = black;
  context.lineWidth = 10;
  context.strokeRect(186, 26, 988, 348);
  context.fillStyle = black;
  context.beginPath();
  context.moveTo(300, 108);
  context.lineTo(392, 272);
  context.lineTo(208, 272);
  context.fill();
  context.fillStyle = yellow;
  fitText(context, '!', { x: 300, y: 214, width: 100, size: 120, weight: 900 });

  context.fillStyle = black;
  // Set only now, because the exclamation mark is centred on the triangle at x = 300.
  context.textAlign = 'left';
  // A single line moves to 200, half the board's height.
  fitText(context, first, { x: 420, y: second ? 150 : 200, width: 740, size: 136, weight: 900 });
  if (second) fitText(context, second, { x: 424, y: 282, width: 740, size: 66, weight: 800 });
};

function paintHazardStripes(context: CanvasRenderingContext2D, x: number, width: number): void {
  // Each zone needs its own `save` and `restore`: clips intersect, so the second zone would come
  // out empty within the first one's clip. The fill colour is the caller's.
  context.save();
  context.beginPath();
  context.rect(x, 0, width, H);
  context.clip();
  context.beginPath();
  // Stripes lean by the full height, so they start that far to the left to fill the upper left
  // corner too. Each is 32 px wide in a step of 64, and the clip cuts off what passes the zone.
  for (let offset = -H; offset <= 560; offset += 64) {
    context.moveTo(x + offset, H);
    context.lineTo(x + offset + H, 0);
    context.lineTo(x + offset + H + 32, 0);
    context.lineTo(x + offset + 32, H);
  }
  context.fill();
  context.restore();
}

const paintPlate: Painter = (context, { lines: [first, second] }) => {
  const metal = context.createLinearGradient(0, 0, 0, H);
  metal.addColorStop(0, '#e6e9ee');
  metal.addColorStop(0.5, '#b9bec6');
  metal.addColorStop(1, '#d4d8de');
  context.save();
  board(context, WHOLE, 22);
  context.clip();
  context.fillStyle = metal;
  context.fillRect(...WHOLE);
  context.globalAlpha = 0.18;
  for (let y = 0; y < H; y += 3) {
    // Steps of 3 alternate between even and odd, so dark and light hairlines take turns: 0 dark, 3
    // light, 6 dark. The low alpha ends with `restore`.
    context.fillStyle = y % 2 ? '#ffffff' : '#7d838c';
    context.fillRect(0, y, W, 1);
  }
  context.restore();

  context.strokeStyle = '#80868f';
  context.lineWidth = 8;
  board(context, [16, 16, 1328, 368], 14);
  context.stroke();
  for (const x of [56, 1304]) for (const y of [56, 344]) paintScrew(context, x, y);

  // Twice, for letters that are pressed into the metal.
  for (const [colour, lower] of [
    ['rgba(255,255,255,0.7)', 3],
    ['#23262b', 0],
  ] as const) {
    // The light copy goes first and 3 px lower, so that the dark letters cover all but a bright
    // lower edge.
    context.fillStyle = colour;
    const size = second ? 118 : 150;
    fitText(context, first, { y: (second ? 148 : 200) + lower, width: 1140, size, weight: 800 });
    if (second) fitText(context, second, { y: 272 + lower, width: 1140, size: 100, weight: 800 });
  }
};

function paintScrew(context: CanvasRenderingContext2D, x: number, y: number): void {
  // The bright spot sits 6 px up and to the left of the centre, as if lit from there.
  const head = context.createRadialGradient(x - 6, y - 6, 2, x, y, 20);
  head.addColorStop(0, '#ffffff');
  head.addColorStop(1, '#6f757e');
  context.fillStyle = head;
  context.beginPath();
  context.arc(x, y, 18, 0, 2 * Math.PI);
  context.fill();
}

const paintNeon: Painter = (context, { lines: [first, second], glow = '#3fe0ff' }) => {
  context.fillStyle = '#07070c';
  board(context, WHOLE, 40);
  context.fill();
  context.strokeStyle = 'rgba(255,255,255,0.12)';
  context.lineWidth = 6;
  board(context, [10, 10, 1340, 380], 32);
  context.stroke();

  // Set after the board and its frame, so that only the letters glow.
  context.shadowColor = glow;
  for (const [colour, blur, alpha] of [
    [glow, 46, 0.9],
    [glow, 18, 1],
    ['#ffffff', 0, 1],
  ] as const) {
    // From wide to tight: two passes in the glow colour build the halo, then white with no blur
    // draws the sharp tube on top.
    context.fillStyle = colour;
    context.shadowBlur = blur;
    context.globalAlpha = alpha;
    fitText(context, first, { y: second ? 144 : 200, width: 1160, size: second ? 132 : 170, weight: 800 });
    if (second) fitText(context, second, { y: 272, width: 1160, size: 116, weight: 800 });
  }
};

const paintPaddock: Painter = (context, { lines: [first, second] }) => {
  context.fillStyle = '#f4f2ec';
  board(context, WHOLE, 18);
  context.fill();
  context.strokeStyle = '#121212';
  context.lineWidth = 22;
  // Half of the 22 px stroke falls to each side, so an inset of 11 brings the frame exactly to the
  // board's edge.
  board(context, [11, 11, 1338, 378], 12);
  context.stroke();
  context.fillStyle = '#d4202a';
  context.fillRect(22, 330, 1316, 40);
  context.fillStyle = '#121212';
  fitText(context, first, { y: second ? 142 : 182, width: 1200, size: second ? 128 : 160, weight: 900 });
  if (second) fitText(context, second, { y: 248, width: 1160, size: 92, weight: 800 });
};

/**
 * The `Record` type makes a new style in the catalogue fail to compile until it has a painter
 * here.
 */
const PAINTERS: Readonly<Record<Plaque['style'], Painter>> = {
  alert: paintAlert,
  silver: paintPlate,
  neon: paintNeon,
  race: paintPaddock,
};

function drawPlaque(plaque: Plaque): Texture {
  const [canvas, context] = makeCanvas(W, H);
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  PAINTERS[plaque.style](context, plaque);
  const texture = atlasTexture(canvas);
  texture.anisotropy = 8;
  return texture;
}

/**
 * Holds one placard, compared by identity. That works because `plaqueOf` hands out the catalogue's
 * own objects; an equal copy would be painted again. Another placard takes its place, and the
 * former texture is not disposed of here.
 */
let latest: { plaque: Plaque; texture: Texture } | null = null;

/** One painted before the font arrived is not kept, so that the next cabin gets a better one. */
export function plaqueTexture(plaque: Plaque): Texture {
  if (latest?.plaque === plaque) return latest.texture;
  const texture = drawPlaque(plaque);
  // Only a plain `false` prevents keeping: where `document.fonts` is absent the result is
  // `undefined`, and the texture is kept. The caller gets the texture in either case.
  latest = document.fonts?.check(`800 100px ${FONTS}`) === false ? null : { plaque, texture };
  return texture;
}
