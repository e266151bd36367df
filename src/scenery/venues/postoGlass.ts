/** What shines out of windows around the petrol station: the houses across the street, and the shop with its shelves. */
import type { Random } from '@/base/seededGenerators';
import { type Context2d, fillRect, hsl, verticalFade } from '@/render/textures/brush';

const PANE = { width: 18, height: 13, rows: 11, columns: 9 } as const;
/** The first whose share the draw falls below; all others are dark. */
const ROOMS = [
  { below: 0.2, colour: '#b08c55' },
  { below: 0.28, colour: '#7c8fa6' },
  { below: 0.33, colour: '#8c6f49' },
] as const;
const DARK_PANE = '#20242c';

/**
 * The tops lie 24 apart, and a board ends 23 below its top, so shelves never overlap. The last
 * board ends at 339, just above the base strip at 340.
 */
const SHELF_TOPS = [244, 268, 292, 316] as const;

/**
 * A plain pane takes one draw and a detailed one three. The shop is painted later from the same
 * generator, so an added or removed draw here also changes its goods.
 */
export function paintLitWindows(context: Context2d, random: Random, hi: boolean): void {
  fillRect(context, '#14161b', 320, 224, 256, 256);
  for (let row = 0; row < PANE.rows; row++) {
    for (let column = 0; column < PANE.columns; column++) {
      // The last pane starts at 544, 452 and ends at 562, 465, inside the 256-pixel square that
      // starts at 320, 224.
      paintPane(context, random, 328 + 27 * column, 232 + 22 * row, hi);
    }
  }
}

function paintPane(context: Context2d, random: Random, x: number, y: number, hi: boolean): void {
  const { width, height } = PANE;
  const draw = random();
  // The shares must stay in ascending order. A draw of 0.25 fails 0.2 and stops at 0.28, so that
  // room gets 8 percent of the panes; from 0.33 up nothing matches and the pane stays dark.
  const room = ROOMS.find(({ below }) => draw < below);
  fillRect(context, room?.colour ?? DARK_PANE, x, y, width, height);
  if (!hi) return;
  if (room) furnishRoom(context, random(), x, y);
  else if (random() < 0.25) fillRect(context, 'rgba(120,140,170,0.12)', x + 2, y + 1, 6, 11);
  frameWindow(context, x, y);
  // The unit hangs from 14.4 to 18.4 below the pane's top, in the gap before the next row at 22.
  if (random() < 0.12) hangAirConditioner(context, x, y);
}

/** Curtains, blinds or neither. */
function furnishRoom(context: Context2d, draw: number, x: number, y: number): void {
  const { width, height } = PANE;
  fillRect(
    context,
    verticalFade(context, y, height, 'rgba(0,0,0,0.28)', 'rgba(255,240,210,0.12)'),
    x,
    y,
    width,
    height,
  );
  // Three in ten lit rooms get curtains, two in ten blinds, and the other half just the shading.
  if (draw < 0.3) {
    for (const edge of [x, x + width - 6]) fillRect(context, 'rgba(40,20,30,0.45)', edge, y, 6, height);
  } else if (draw < 0.5) {
    for (let down = 1; down <= 11; down += 2) fillRect(context, 'rgba(30,25,20,0.35)', x, y + down, width, 0.7);
  }
}

function frameWindow(context: Context2d, x: number, y: number): void {
  fillRect(context, 'rgba(8,9,12,0.9)', x, y + 6, PANE.width, 0.8);
  fillRect(context, 'rgba(8,9,12,0.9)', x + 8.6, y, 0.8, PANE.height);
  context.strokeStyle = 'rgba(70,74,84,0.9)';
  context.lineWidth = 0.6;
  // The stroke is 0.6 wide and centred 0.3 outside the pane, so it borders the glass without
  // covering it.
  context.strokeRect(x - 0.3, y - 0.3, 18.6, 13.6);
  fillRect(context, 'rgba(90,94,104,0.8)', x - 1, y + 13.2, 20, 1.1);
}

function hangAirConditioner(context: Context2d, x: number, y: number): void {
  fillRect(context, '#5a5e66', x + 11, y + 14.4, 7, 4);
  for (const down of [15.2, 16.6]) fillRect(context, '#3a3d44', x + 12, y + down, 5, 0.6);
}

export function paintShopWindow(context: Context2d, random: Random, hi: boolean): void {
  fillRect(context, '#c4b99f', 576, 224, 256, 128);
  fillRect(context, '#ddd8ca', 576, 224, 256, 10);
  for (const top of SHELF_TOPS) fillShelf(context, random, top, hi);
  // The cooler comes after the shelves but does not cut into them: goods end before 765 and the
  // boards at 762.
  fillRect(context, '#8fb3bc', 766, 236, 62, 106);
  for (const x of [766, 787, 808, 829]) fillRect(context, '#5f7f88', x, 236, 3, 106);
  for (const y of [258, 280, 302, 324]) fillRect(context, '#5f7f88', 766, y, 62, 2);
  fillRect(context, '#7b7465', 576, 340, 256, 12);
}

function fillShelf(context: Context2d, random: Random, top: number, hi: boolean): void {
  // Goods are 5 wide and the step is 6 to 11, which leaves gaps of 1 to 6. The step draws after
  // the body, also when the body ends early through `continue`.
  for (let x = 580; x < 760; x += 6 + Math.floor(6 * random())) {
    const hue = Math.floor(360 * random());
    const height = 14 + Math.floor(4 * random());
    fillRect(context, hsl(hue, 30 + 30 * random(), 32 + 22 * random()), x, top + 2, 5, height);
    if (!hi) continue;
    fillRect(context, 'rgba(255,255,255,0.28)', x + 0.6, top + 2 + 0.35 * height, 3.8, 0.25 * height);
    fillRect(context, 'rgba(255,255,255,0.35)', x + 3.8, top + 2.5, 0.6, height - 1);
    fillRect(context, 'rgba(0,0,0,0.25)', x, top + 2, 0.6, height);
  }
  fillRect(context, '#4b4a4c', 576, top + 19, 186, 4);
  if (hi) for (let x = 584; x < 756; x += 22) fillRect(context, '#e8e2d0', x, top + 19.5, 6, 2.6);
}

export function paintDoor(context: Context2d): void {
  fillRect(context, '#b9ae95', 576, 352, 128, 128);
  fillRect(context, '#6c6a66', 576, 352, 128, 6);
  fillRect(context, '#6c6a66', 637, 352, 6, 128);
  for (const y of [380, 410]) fillRect(context, '#4b4a4c', 588, y, 40, 3);
  // The handles sit 5 pixels to either side of the middle post, which spans 637 to 643.
  for (const x of [628, 648]) fillRect(context, '#d6d6d6', x, 408, 4, 26);
}
