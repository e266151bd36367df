/** Every sign and screen of the avenue on one canvas, and the rectangles that show its cells. */
import { type BufferGeometry, PlaneGeometry } from 'three';
import { keysOf } from '@/base/fields';
import { fillDisc, fillPolygon, fillRect, strokeBorder } from '@/render/textures/brush';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { paintText } from '@/scenery/kit/kitCanvas';
import { remapUv } from '@/scenery/kit/kitGeometry';
import { SignSheet } from '@/scenery/kit/SignSheet';

/**
 * Side of the square canvas. The cells reach its right and lower edges (led1 ends at 1024 on both
 * axes), and cityAtlasPlane divides by it to get texture coordinates.
 */
const ATLAS_PX = 1024;
const POSTO = { navy: '#10264f', orange: '#ff7a1a' } as const;
/**
 * The price cell has room for three rows: their boxes end at 98, 156 and 214 of its 256 pixels,
 * and a fourth would end at 272.
 */
const FUEL_PRICES = [
  ['GAS', '6,29'],
  ['ETA', '4,19'],
  ['DSL', '6,09'],
] as const;

/** In canvas pixels, y downward. */
const CITY_ATLAS_CELLS = {
  street: { x: 0, y: 0, width: 512, height: 128 },
  ped: { x: 896, y: 0, width: 128, height: 128 },
  shopping: { x: 0, y: 128, width: 512, height: 128 },
  teatro: { x: 512, y: 128, width: 512, height: 128 },
  shop0: { x: 0, y: 256, width: 512, height: 128 },
  shop1: { x: 512, y: 256, width: 512, height: 128 },
  shop2: { x: 0, y: 384, width: 512, height: 128 },
  shop3: { x: 512, y: 384, width: 512, height: 128 },
  posto: { x: 0, y: 512, width: 512, height: 128 },
  price: { x: 512, y: 512, width: 128, height: 256 },
  pump: { x: 640, y: 512, width: 128, height: 128 },
  led0: { x: 0, y: 640, width: 512, height: 256 },
  led1: { x: 512, y: 768, width: 512, height: 256 },
  shop4: { x: 0, y: 896, width: 512, height: 128 },
  logo: { x: 768, y: 512, width: 256, height: 256 },
} as const;

/**
 * Taken from the table above, so a cell added there without a painter in PAINTERS does not
 * compile.
 */
export type CityCell = keyof typeof CITY_ATLAS_CELLS;

/**
 * The order matters. Entry i must name the cell `shop` + i, because PAINTERS fills those cells by
 * index while addStoreBlock looks up the cell through the entry. It wraps the number round: shop 7
 * gives 7 % 5 = 2, CERRADO AUTOS.
 */
export const CITY_SHOPS = [
  { cell: 'shop0', name: 'VELOX MOTORS', fill: '#0e2a4a' },
  { cell: 'shop1', name: 'AURORA VEÍCULOS', fill: '#3a0f14' },
  { cell: 'shop2', name: 'CERRADO AUTOS', fill: '#0f3a26' },
  { cell: 'shop3', name: 'ACADEMIA PULSO', fill: '#2a2a2a' },
  { cell: 'shop4', name: 'MÓVEIS IPÊ', fill: '#4a2a0a' },
] as const;

type Context = CanvasRenderingContext2D;
/** Paints one cell of `w` × `h` pixels, with the origin at its corner. */
type CellPainter = (ctx: Context, w: number, h: number) => void;

/**
 * A five-pointed star: ten corners 36° apart, by turns on the outer radius `tips` and the inner
 * radius `notches`.
 */
function paintStar(ctx: Context, color: string, x: number, y: number, tips: number, notches: number): void {
  const corners = Array.from({ length: 10 }, (_, i): [number, number] => {
    const radius = i % 2 ? notches : tips;
    // Angle 0 points straight up, hence the minus: canvas y grows downward. For the logo's star at
    // (168, 148) with tips of 30, the first corner is (168, 118).
    return [x + radius * Math.sin((i * Math.PI) / 5), y - radius * Math.cos((i * Math.PI) / 5)];
  });
  fillPolygon(ctx, color, corners);
}

const shopPainter =
  ({ name, fill }: (typeof CITY_SHOPS)[number]): CellPainter =>
  (ctx, w, h) => {
    fillRect(ctx, fill, 0, 0, w, h);
    fillRect(ctx, 'rgba(255,255,255,0.1)', 0, 0, w, 8);
    paintText(ctx, name, { x: w / 2, y: h / 2 + 4, color: '#f6f3ea', px: 66, weight: 800, maxWidth: w - 40 });
  };

/**
 * Each painter covers its whole cell first and then draws on top. Nothing clips it, so whatever it
 * draws past `w` or `h` lands on a neighbouring cell.
 */
const PAINTERS: Record<CityCell, CellPainter> = {
  street(ctx, w, h) {
    fillRect(ctx, '#1b4fa3', 0, 0, w, h);
    strokeBorder(ctx, { width: w, height: h, color: '#f2f2f2', line: 6, inset: 6 });
    paintText(ctx, 'Av. Velmir', { x: w / 2, y: h / 2 + 2, color: '#f5f5f5', px: 64, weight: 800, maxWidth: w - 50 });
  },
  ped(ctx, w, h) {
    fillRect(ctx, '#5b5f66', 0, 0, w, h);
    // Set before the save, so it outlives the restore and colours the limbs as well as the border.
    ctx.strokeStyle = '#111';
    ctx.save();
    ctx.translate(w / 2, h / 2);
    // The diamond is a square turned by 45°. Its corners lie 42 × √2 ≈ 59 px from the centre,
    // inside the cell's half width of 64.
    ctx.rotate(Math.PI / 4);
    fillRect(ctx, '#f2c200', -42, -42, 84, 84);
    ctx.lineWidth = 4;
    ctx.strokeRect(-38, -38, 76, 76);
    // The figure below is given in plain cell pixels, so the turn and the shift to the centre must
    // be undone first.
    ctx.restore();
    fillDisc(ctx, '#111', 64, 36, 7);
    // biome-ignore format: body, legs and arms, each from one point to another
    const limbs = [[64, 46, 62, 72], [62, 72, 52, 94], [62, 72, 74, 92], [64, 54, 50, 66], [64, 54, 78, 64]];
    // The restore has dropped the border's line width of 4 as well, so the limbs set their own.
    ctx.lineWidth = 7;
    ctx.lineCap = 'round';
    ctx.beginPath();
    for (const [fromX, fromY, toX, toY] of limbs) {
      // Starts a new subpath for every limb; otherwise the single stroke would also join the end
      // of one limb to the start of the next.
      ctx.moveTo(fromX, fromY);
      ctx.lineTo(toX, toY);
    }
    ctx.stroke();
  },
  shopping(ctx, w, h) {
    const paper = '#e9e7e2';
    fillRect(ctx, paper, 0, 0, w, h);
    fillDisc(ctx, '#6d28d9', 70, 64, 40);
    // A disc in the background's colour bites into the purple one and leaves a crescent. The star
    // then fits inside the bite: its tips stay within about 31 px of this disc's centre, whose
    // radius is 34.
    fillDisc(ctx, paper, 86, 54, 34);
    paintStar(ctx, '#f59e0b', 92, 70, 14, 6);
    const lettering = { x: 136, y: h / 2 + 2, color: '#2c2c34', px: 60, weight: 800, maxWidth: w - 160 };
    paintText(ctx, 'SHOPPING CORVENA', { ...lettering, align: 'left' });
  },
  teatro(ctx, w, h) {
    fillRect(ctx, '#121214', 0, 0, w, h);
    const lettering = { x: w / 2, y: h / 2 + 2, color: '#f2f2f2', px: 58, weight: 600, maxWidth: w - 40 };
    paintText(ctx, 'TEATRO MUNICIPAL', lettering);
  },
  shop0: shopPainter(CITY_SHOPS[0]),
  shop1: shopPainter(CITY_SHOPS[1]),
  shop2: shopPainter(CITY_SHOPS[2]),
  shop3: shopPainter(CITY_SHOPS[3]),
  shop4: shopPainter(CITY_SHOPS[4]),
  posto(ctx, w, h) {
    fillRect(ctx, POSTO.navy, 0, 0, w, h);
    fillRect(ctx, POSTO.orange, 0, h - 26, w, 26);
    // Ten pixels above the middle, because the orange bar takes up the lowest 26.
    paintText(ctx, 'POSTO CERRADO', { x: w / 2, y: h / 2 - 10, color: '#fff', px: 64, weight: 900, maxWidth: w - 40 });
  },
  price(ctx, w, h) {
    fillRect(ctx, POSTO.navy, 0, 0, w, h);
    fillRect(ctx, POSTO.orange, 0, 0, w, 40);
    paintText(ctx, 'CERRADO', { x: 64, y: 21, color: '#fff', px: 24, weight: 900, maxWidth: w - 4 });
    FUEL_PRICES.forEach(([fuel, price], row) => {
      // Rows lie 58 px apart, at 76, 134 and 192, below the 40 px header.
      const y = 76 + 58 * row;
      fillRect(ctx, '#0b1836', 8, y - 22, 112, 44);
      paintText(ctx, fuel, { x: 14, y, color: '#ffd34d', px: 18, weight: 800, align: 'left' });
      paintText(ctx, price, { x: 116, y: y + 1, color: '#ff4a3a', px: 24, weight: 900, align: 'right' });
    });
  },
  pump(ctx, w, h) {
    fillRect(ctx, '#e8e8e8', 0, 0, w, h);
    fillRect(ctx, POSTO.navy, 0, 0, w, 30);
    fillRect(ctx, '#000', 22, 44, 84, 34);
    paintText(ctx, '0,00', { x: 64, y: 62, color: '#7dff9a', px: 20, weight: 800 });
  },
  led0(ctx, w, h) {
    // The gradient's points are in the cell's own pixels, since the fill happens under the same
    // translation.
    const glow = ctx.createLinearGradient(0, 0, w, h);
    glow.addColorStop(0, '#3b0764');
    glow.addColorStop(0.5, '#7c3aed');
    glow.addColorStop(1, '#06b6d4');
    fillRect(ctx, glow, 0, 0, w, h);
    paintText(ctx, 'CORVENA RACE', { x: w / 2, y: 100, color: '#fff', px: 86, weight: 900, maxWidth: w - 40 });
    paintText(ctx, 'A CIDADE É A PISTA', { x: w / 2, y: 176, color: '#fde047', px: 40, weight: 800, maxWidth: w - 60 });
  },
  led1(ctx, w, h) {
    const tomato = '#b91c1c';
    fillRect(ctx, tomato, 0, 0, w, h);
    fillDisc(ctx, '#fbbf24', 110, 128, 80);
    for (let slice = 0; slice < 6; slice++) {
      // Sine and cosine run at different rates, which scatters the slices instead of setting them
      // in a ring. The farthest possible one reaches 44 × √2 + 12 ≈ 74 px, still inside the 80 px
      // pizza.
      fillDisc(ctx, tomato, 110 + 44 * Math.cos(slice), 128 + 44 * Math.sin(1.7 * slice), 12);
    }
    const column = { x: 220, align: 'left' } as const;
    paintText(ctx, 'PIZZA 24H', { ...column, y: 104, color: '#fff', px: 76, weight: 900, maxWidth: w - 230 });
    const promise = { ...column, y: 166, color: '#fde68a', px: 30, weight: 800, maxWidth: w - 240 };
    paintText(ctx, 'ENTREGA NA MADRUGADA', promise);
  },
  logo(ctx, w, h) {
    const teal = '#0f3a44';
    fillRect(ctx, teal, 0, 0, w, h);
    fillDisc(ctx, '#c4b5fd', w / 2, h / 2, 90);
    // The crescent again: this disc must have the background's colour.
    fillDisc(ctx, teal, w / 2 + 34, h / 2 - 26, 78);
    paintStar(ctx, '#fbbf24', w / 2 + 40, h / 2 + 20, 30, 12);
  },
};

/**
 * Pauses after every cell, so the caller can spread the painting over several steps; until it has
 * run to the end, the later cells are blank. The save and restore keep one painter's line settings
 * and turns away from the next.
 */
function* paintCells(ctx: Context): Generator<void, void> {
  for (const cell of keysOf(CITY_ATLAS_CELLS)) {
    const { x, y, width, height } = CITY_ATLAS_CELLS[cell];
    ctx.save();
    ctx.translate(x, y);
    PAINTERS[cell](ctx, width, height);
    ctx.restore();
    yield;
  }
}

export const citySigns = new SignSheet(ATLAS_PX, paintCells);

/** A rectangle facing +z that shows one cell. It is shared: clone it before transforming it. */
export function cityAtlasPlane(cell: CityCell, widthM: number, heightM: number): BufferGeometry {
  // The key rounds sizes to the centimetre, so widths of 3.001 and 3.004 m share one plane.
  return kitGeometry(`citySign:${cell}:${widthM.toFixed(2)}:${heightM.toFixed(2)}`, () => {
    const { x, y, width, height } = CITY_ATLAS_CELLS[cell];
    const plane = new PlaneGeometry(widthM, heightM);
    // Texture v runs upward but cell y runs downward, so the offset is measured from the cell's
    // lower edge. For `posto` the scales are 0.5 and 0.125 and the offsets 0 and 1 - 640 / 1024 =
    // 0.375.
    return remapUv(plane, width / ATLAS_PX, height / ATLAS_PX, x / ATLAS_PX, 1 - (y + height) / ATLAS_PX);
  });
}
