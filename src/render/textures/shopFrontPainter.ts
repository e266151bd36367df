/**
 * Paints the atlas of eight shop fronts: six lit and stocked, two behind their shutters.
 * The order of the random draws decides the picture.
 */
import type { Random } from '@/base/seededGenerators';
import { type Context2d, fillDisc, fillRect, hsl, verticalFade, withStops } from './brush';

/**
 * In pixels and cells: the whole atlas takes a canvas of 1024 by 512.
 */
export const SHOP_ATLAS = { cell: 256, columns: 4, rows: 2 } as const;

const CELL = SHOP_ATLAS.cell;

/** The light of an open shop at its ceiling and at eye height. */
const INTERIORS = [
  ['#f3d8a8', '#b98a4c'],
  ['#e8f4ff', '#8fb4d8'],
  ['#ffcf8a', '#c2652a'],
  ['#f6efe0', '#a89a7c'],
  ['#d9ecff', '#6f8fb6'],
  ['#ffd4a0', '#a0522d'],
] as const;

/** The closed cells, with the colour of their graffiti. */
const CLOSED_SHOPS = new Map([
  [3, 'rgba(80, 190, 120, 0.55)'],
  [6, 'rgba(200, 80, 160, 0.5)'],
]);

function paintClosedShop(context: Context2d, random: Random, graffiti: string): void {
  fillRect(context, verticalFade(context, 0, CELL, '#5d6066', '#3a3c41'), 0, 0, CELL, CELL);
  // Each slat is 7 px high: a light line of 2 px, a gap of 1, a dark line of 2 and another gap of
  // 2.
  for (let y = 4; y < CELL; y += 7) {
    fillRect(context, 'rgba(255, 255, 255, 0.1)', 0, y, CELL, 2);
    fillRect(context, 'rgba(0, 0, 0, 0.28)', 0, y + 3, CELL, 2);
  }
  fillRect(context, 'rgba(20, 20, 22, 0.8)', CELL / 2 - 14, CELL - 18, 28, 6);

  // The tag starts between 40 and 80 and moves right 10 to 24 px in each of nine steps. It can
  // therefore get as far as 296, past the cell, where the clip set by paintShopFronts cuts it off.
  let x = 40 + 40 * random();
  let y = 120 + 40 * random();
  context.strokeStyle = graffiti;
  context.lineWidth = 5;
  context.beginPath();
  context.moveTo(x, y);
  for (let point = 0; point < 9; point++) {
    x += 10 + 14 * random();
    y += (random() - 0.5) * 40;
    context.lineTo(x, y);
  }
  context.stroke();
}

function paintShelves(context: Context2d, random: Random): void {
  for (let shelf = 0; shelf < 4; shelf++) {
    const y = 92 + 34 * shelf;
    fillRect(context, 'rgba(40, 30, 22, 0.55)', 6, y, 244, 4);
    // Each item moves x on by its own width and a gap, at least 8 px together, so the loop ends.
    // The last one may start just before 244 and be 18 px wide, which again relies on the clip.
    for (let x = 8; x < CELL - 12; ) {
      const width = 6 + 12 * random();
      // At most 22 px, so goods stay clear of the shelf above, whose underside is 30 px up.
      const height = 10 + 12 * random();
      const wrapper = hsl(Math.floor(360 * random()), 18 + 30 * random(), 30 + 22 * random());
      fillRect(context, wrapper, x, y - height, width, height);
      x += width + 2 + 4 * random();
    }
  }
}

function paintCustomers(context: Context2d, random: Random): void {
  const silhouette = 'rgba(25, 20, 18, 0.85)';
  for (let person = 0; person < 2; person++) {
    // A customer who stays away uses one draw, one who comes uses two, so this chance also shifts
    // everything drawn later.
    if (random() < 0.35) continue;
    const x = 40 + 170 * random();
    fillDisc(context, silhouette, x, 150, 11);
    // The body runs from just under the head to the bottom edge of the cell, 162 + 94 = 256.
    fillRect(context, silhouette, x - 15, 162, 30, 94);
  }
}

function paintOfferCard(context: Context2d, random: Random): void {
  const x = 20 + 150 * random();
  const y = 120;
  const lettering = 'rgba(255, 255, 255, 0.9)';
  fillRect(context, random() < 0.5 ? 'rgba(220, 40, 40, 0.85)' : 'rgba(250, 200, 30, 0.85)', x, y, 46, 30);
  fillRect(context, lettering, x + 6, y + 10, 34, 4);
  fillRect(context, lettering, x + 6, y + 18, 22, 4);
}

function paintGlazing(context: Context2d): void {
  const reflection = withStops(context.createLinearGradient(0, 0, CELL, CELL), [
    [0.3, 'rgba(255, 255, 255, 0)'],
    [0.42, 'rgba(255, 255, 255, 0.1)'],
    [0.5, 'rgba(255, 255, 255, 0)'],
  ]);
  fillRect(context, reflection, 0, 0, CELL, CELL);
  const frame = '#16171b';
  fillRect(context, frame, 0, 96, CELL, 5);
  // The last bar starts at 252 and would end 1 px inside the neighbouring cell without the clip.
  for (const x of [0, 84, 170, 252]) fillRect(context, frame, x, 0, 5, CELL);
  fillRect(context, frame, 170, 101, 4, CELL - 101);
  fillRect(context, 'rgba(200, 200, 205, 0.8)', 160, 170, 3, 26);
}

/**
 * Works from the back of the shop to the street: light, shelves, lamps, counter, customers, card
 * and glass. Each covers what came before, so the counter hides the lowest goods and the window
 * frame crosses everybody. Moving a step that draws random numbers also changes the steps after
 * it.
 */
function paintOpenShop(context: Context2d, random: Random, [ceiling, eyeHeight]: readonly [string, string]): void {
  const light = withStops(context.createLinearGradient(0, 0, 0, CELL), [
    [0, ceiling],
    [0.55, eyeHeight],
    [1, '#3a2c20'],
  ]);
  fillRect(context, light, 0, 0, CELL, CELL);
  paintShelves(context, random);
  for (let lamp = 0; lamp < 4; lamp++) fillRect(context, 'rgba(255, 255, 245, 0.95)', 20 + 60 * lamp, 18, 34, 5);
  const counterX = 30 + 60 * random();
  fillRect(context, 'rgba(30, 22, 16, 0.9)', counterX, 190, 110, 66);
  paintCustomers(context, random);
  // The chance itself is always drawn; the card takes two more draws only when it is shown.
  if (random() < 0.7) paintOfferCard(context, random);
  paintGlazing(context);
}

export function paintShopFronts(context: Context2d, random: Random): void {
  const { columns, rows } = SHOP_ATLAS;
  for (let cell = 0; cell < columns * rows; cell++) {
    // Lets each painter work from 0 to 256 in its own cell. Cell 6, for example, is moved to x 512
    // and y 256. Without the restore the offsets would add up and the clips would shrink to
    // nothing.
    context.save();
    context.translate((cell % columns) * CELL, Math.floor(cell / columns) * CELL);
    context.beginPath();
    context.rect(0, 0, CELL, CELL);
    context.clip();
    const graffiti = CLOSED_SHOPS.get(cell);
    // Closed cells count in the numbering too, so cell 7 takes interior 7 % 6 = 1, the same as
    // cell 1.
    if (graffiti) paintClosedShop(context, random, graffiti);
    else paintOpenShop(context, random, INTERIORS[cell % INTERIORS.length]);
    context.restore();
  }
}
