/** Everything that is lettered at the petrol station: the brand, the shop, the prices and the face of a pump. */
import { type Context2d, fillDisc, fillRect, withStops } from '@/render/textures/brush';

/**
 * The atlas module also turns this into the colour of the canopy's lit band, so the logo's
 * background and the band around it change together.
 */
export const PURPLE = '#4a2f86';

const PAPER = '#e4dff0';
const PANEL = '#1b1e2b';
const WINE = '#7d1e26';
const FONT = '"Barlow Condensed", "Arial Narrow", Arial, sans-serif';

const PRICES = [
  { fuel: 'GASOLINA', price: '6,29', y: 322 },
  { fuel: 'ETANOL', price: '4,19', y: 374 },
  { fuel: 'DIESEL', price: '6,09', y: 426 },
] as const;

/**
 * Alignment and baseline come from the context: the atlas sets centre and middle, so `x` and `y`
 * mean the middle of the text unless a caller switches.
 */
function write(context: Context2d, colour: string, font: string, text: string, x: number, y: number): void {
  context.fillStyle = colour;
  context.font = `${font} ${FONT}`;
  context.fillText(text, x, y);
}

/** As large as fits the width. */
function writeFitted(context: Context2d, text: string, x: number, y: number, width: number): void {
  // The font set for the last measurement stays in force for the drawing. If even 30 px is too
  // wide, the text is drawn at 30 and runs over.
  for (let sizePx = 60; sizePx >= 30; sizePx -= 2) {
    context.font = `800 ${sizePx}px ${FONT}`;
    if (context.measureText(text).width <= width) break;
  }
  context.fillText(text, x, y);
}

function paintCrescent(context: Context2d, x: number, y: number, radius: number): void {
  fillDisc(context, PAPER, x, y, radius);
  // The second disc bites the crescent out by painting over it, so this works only on a purple
  // ground. For a radius of 34 it has a radius of about 27.9 and sits 14.3 to the right and 7.5
  // up.
  fillDisc(context, PURPLE, x + 0.42 * radius, y - 0.22 * radius, 0.82 * radius);
}

export function paintBrandBand(context: Context2d): void {
  fillRect(context, PURPLE, 0, 0, 1024, 128);
  paintCrescent(context, 318, 64, 34);
  write(context, PAPER, 'italic 900 92px', 'CORVENA', 560, 68);
}

export function paintStoreBand(context: Context2d): void {
  fillRect(context, '#d3c9b2', 0, 128, 1024, 96);
  for (const y of [128, 215]) fillRect(context, WINE, 0, y, 1024, 9);
  // `writeFitted` sets no colour of its own, so it must be chosen before the two calls.
  context.fillStyle = '#1f2440';
  writeFitted(context, '24 HORAS', 300, 178, 270);
  writeFitted(context, 'CONVENIÊNCIA', 690, 178, 380);
  fillDisc(context, WINE, 470, 176, 8);
}

export function paintTotem(context: Context2d): void {
  fillRect(context, PANEL, 0, 224, 192, 256);
  fillRect(context, PURPLE, 0, 224, 192, 70);
  paintCrescent(context, 40, 259, 16);
  write(context, PAPER, 'italic 900 34px', 'CORVENA', 114, 261);
  for (const { fuel, price, y } of PRICES) {
    fillRect(context, '#2a2e3d', 8, y - 20, 176, 42);
    context.textAlign = 'left';
    write(context, '#cfd3dc', '700 17px', fuel, 14, y);
    context.textAlign = 'right';
    write(context, '#d99a3a', '800 36px', price, 182, y + 1);
  }
  // The painters that follow expect centred text, as on the pump's displays, so the alignment has
  // to be put back.
  context.textAlign = 'center';
}

export function paintPumpFace(context: Context2d, hi: boolean): void {
  fillRect(context, '#30333c', 192, 224, 128, 160);
  fillRect(context, PURPLE, 192, 224, 128, 26);
  fillRect(context, '#0d2621', 204, 260, 104, 34);
  fillRect(context, '#0d2621', 204, 302, 104, 22);
  // The sum agrees with the totem: 11,51 litres at 6,29 make 72,40. A new petrol price needs new
  // figures here.
  write(context, '#5fc9a4', '700 22px', 'R$ 72,40', 256, 278);
  write(context, '#5fc9a4', '700 16px', '11,51 L', 256, 314);
  for (let row = 0; row < 3; row++) {
    for (let column = 0; column < 4; column++) {
      fillRect(context, '#9aa0ad', 216 + 20 * column, 334 + 14 * row, 12, 9);
      if (hi) fillRect(context, 'rgba(255,255,255,0.4)', 216 + 20 * column, 334 + 14 * row, 12, 1.2);
    }
  }
  fillRect(context, '#c3a43a', 204, 376, 104, 4);
  if (hi) detailPumpFace(context);
}

function detailPumpFace(context: Context2d): void {
  // The sheen fades out halfway along the diagonal and stays clear from there on. It is laid over
  // the digits, like a reflection on the glass.
  const sheen = withStops(context.createLinearGradient(204, 260, 308, 294), [
    [0, 'rgba(255,255,255,0.10)'],
    [0.5, 'rgba(255,255,255,0)'],
  ]);
  fillRect(context, sheen, 204, 260, 104, 34);
  context.strokeStyle = 'rgba(160,166,178,0.8)';
  context.lineWidth = 0.8;
  context.strokeRect(204, 260, 104, 34);
  context.strokeRect(204, 302, 104, 22);
  fillRect(context, '#c94a2a', 286, 336, 16, 20);
  write(context, '#f2e6c8', '700 9px', '!', 294, 346);
  for (const x of [198, 314]) for (const y of [256, 380]) fillDisc(context, '#6a6e78', x, y, 1.6);
}
