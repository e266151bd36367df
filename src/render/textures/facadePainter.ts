/**
 * Paints ten floors of a building at night: concrete flats, a glass tower or an old brick house with shutters.
 * The order of the random draws decides the picture; moving one repaints the whole city.
 */
import type { Random } from '@/base/seededGenerators';
import { type Context2d, fillRect, hsl, type Rect, verticalFade, withStops } from './brush';

/** Concrete flats, a glass curtain wall, and brick with shutters. The number goes into the seed of the picture. */
export const FACADE_STYLE = { flats: 0, glass: 1, brick: 2 } as const;
export type FacadeStyle = (typeof FACADE_STYLE)[keyof typeof FACADE_STYLE];

export const FACADE = { width: 512, height: 1024, floors: 10, slab: 9.6 } as const;

/**
 * 102.4 pixels, of which the slab takes the lowest 9.6.
 */
const FLOOR_HEIGHT = FACADE.height / FACADE.floors;
/**
 * Indexed by the numbers in `FACADE_STYLE`, so the order must match: flats, glass, brick.
 */
const WALL_COLOURS = ['#141518', '#0b0d12', '#1c1411'] as const;
const NEON_HUES = [200, 280, 160, 330] as const;
/**
 * Sixteen panes fill the width. A pane ends 11.2 + 67.2 = 78.4 below the floor's top, which leaves
 * 14.4 of wall above the slab at 92.8.
 */
const PANE = { width: 32, height: 67.2, belowCeiling: 11.2 } as const;
const BAY_WIDTH = 64;

/**
 * `aboveSlab` is the wall between the window's lower edge and the slab. Together with `height` it
 * must stay under 92.8, the room above the slab: flats use 76.8, brick 83.2.
 */
const PUNCHED_WINDOWS = {
  flats: { height: 44.8, aboveSlab: 32, litChance: 0.34, frame: '#5a5e65' },
  brick: { height: 60.8, aboveSlab: 22.4, litChance: 0.3, frame: '#8a8378' },
} as const;

type LitColours = readonly [top: string, bottom: string];

/**
 * One draw picks the family: below `warmShare` amber, the next 0.2 cool white, the rest neon. With
 * 0.62 that is 62, 20 and 18 percent. Neon takes one further draw and the others two, so the share
 * also affects what follows.
 */
function litColours(random: Random, warmShare: number): LitColours {
  const pick = random();
  if (pick < warmShare) return [hsl(36, 88, 58 + 18 * random()), hsl(28, 80, 40 + 12 * random())];
  if (pick < warmShare + 0.2) return [hsl(205, 60, 66 + 14 * random()), hsl(215, 50, 46 + 10 * random())];
  const hue = NEON_HUES[Math.floor(NEON_HUES.length * random())];
  return [hsl(hue, 55, 55), hsl(hue, 45, 30)];
}

function paintLitGlass(context: Context2d, { x, y, w, h }: Rect, colours: LitColours): void {
  fillRect(context, verticalFade(context, y, h, ...colours), x, y, w, h);
}

function paintDarkGlass(context: Context2d, { x, y, w, h }: Rect): void {
  const sheen = withStops(context.createLinearGradient(x, y, x + 0.4 * w, y + h), [
    [0, '#141a26'],
    [0.5, '#0a0d13'],
    [1, '#06080c'],
  ]);
  fillRect(context, sheen, x, y, w, h);
}

function paintWeathering(context: Context2d, random: Random): void {
  const { width, height } = FACADE;
  for (let patch = 0; patch < 40; patch++) {
    const grey = random() < 0.5 ? 0 : 255;
    // Arguments are evaluated from left to right, so x, y, width and height take their draws in
    // that order, after the two for the colour.
    const colour = `rgba(${grey}, ${grey}, ${grey}, ${0.01 + 0.015 * random()})`;
    fillRect(context, colour, width * random(), height * random(), 20 + 120 * random(), 30 + 200 * random());
  }
  for (let streak = 0; streak < 26; streak++) {
    const x = width * random();
    const y = height * random();
    // The fade is 80 to 240 pixels long and the rectangle always 240. Below the last stop the
    // gradient stays transparent, so a short streak shows no lower edge.
    const grime = verticalFade(context, y, 80 + 160 * random(), 'rgba(0, 0, 0, 0.22)', 'rgba(0, 0, 0, 0)');
    fillRect(context, grime, x, y, 3 + 6 * random(), 240);
  }
}

function paintCurtainWall(context: Context2d, random: Random, floorTop: number): void {
  const y = floorTop + PANE.belowCeiling;
  const bottom = y + PANE.height;
  const furniture = 'rgba(30, 36, 46, 0.55)';
  // Set for about a quarter of the floors: their lit panes share one pair of colours, and 70
  // percent of panes are lit instead of 8.
  let openPlan: LitColours | undefined;
  if (random() < 0.26) openPlan = random() < 0.7 ? ['#a9bfd3', '#6f879f'] : ['#d9c29a', '#a3825a'];

  for (let x = 0; x < FACADE.width; x += PANE.width) {
    const pane = { x, y, w: PANE.width, h: PANE.height };
    if (random() < (openPlan ? 0.7 : 0.08)) {
      // `litColours` runs only when there is no shared pair, so a lit pane on an open floor takes
      // no draws for its colour.
      paintLitGlass(context, pane, openPlan ?? litColours(random, 0.5));
      fillRect(context, furniture, x, bottom - 24, pane.w, 3.84);
      // The offset is at most 0.6 × 32 = 19.2, so the 11.2 wide piece ends by 30.4 and stays
      // within its pane.
      if (random() < 0.25) fillRect(context, furniture, x + pane.w * 0.6 * random(), bottom - 48, 11.2, 28.8);
      fillRect(context, 'rgba(255, 255, 255, 0.35)', x, y + 3, pane.w, 3);
    } else {
      paintDarkGlass(context, pane);
    }
    // Painted after the glass and furniture, so that the bar between panes lies over both.
    fillRect(context, '#0c0f15', x, y, 2, pane.h);
  }
}

function paintCurtain(context: Context2d, random: Random, { x, y, w, h }: Rect): void {
  const cloth = `hsla(${Math.floor(360 * random())}, 35%, 30%, 0.55)`;
  if (random() < 0.5) fillRect(context, cloth, x, y, w * (0.25 + 0.3 * random()), h);
  else fillRect(context, cloth, x + w * (0.5 + 0.2 * random()), y, w, h);
}

function paintShutter(context: Context2d, random: Random, { x, y, w, h }: Rect): void {
  // The shutter hangs over 20 to 80 percent of the opening. Slats are 3 pixels high and 5 apart,
  // so the glass shows through in gaps of 2.
  const drop = h * (0.2 + 0.6 * random());
  for (let slat = 0; slat < drop; slat += 5) fillRect(context, 'rgba(70, 50, 36, 0.9)', x, y + slat, w, 3);
}

function paintFrame(context: Context2d, { x, y, w, h }: Rect, colour: string, lit: boolean): void {
  // Fades the frame of a dark window. The context is shared, so the alpha must go back to 1
  // afterwards or all later painting would be faint too.
  context.globalAlpha = lit ? 0.8 : 0.3;
  for (const top of [y, y + h - 2]) fillRect(context, colour, x, top, w, 2);
  for (const left of [x, x + w - 2, x + w / 2 - 1]) fillRect(context, colour, left, y, 2, h);
  context.globalAlpha = 1;
}

function paintAirConditioner(context: Context2d, x: number, y: number): void {
  fillRect(context, '#44474c', x, y, 19.2, 12.8);
  for (let slat = 1; slat <= 4; slat++) fillRect(context, 'rgba(0, 0, 0, 0.4)', x + 3, y + 3 * slat, 13.2, 1);
}

function paintBalcony(context: Context2d, slabTop: number): void {
  const height = 32;
  const top = slabTop - height;
  const railing = 'rgba(190, 190, 195, 0.2)';
  fillRect(context, 'rgba(20, 22, 26, 0.55)', 0, top, FACADE.width, height);
  fillRect(context, railing, 0, top, FACADE.width, 2);
  for (let x = 0; x < FACADE.width; x += 16) fillRect(context, railing, x, top, 1, height);
}

/**
 * Works along the floor bay by bay, layering from back to front: glass, curtain, shutter, frame. A
 * balcony comes last, across the whole floor; its 32 pixels equal `aboveSlab` of the flats, so it
 * reaches just up to the windows and veils the air conditioners.
 */
function paintPunchedWindows(context: Context2d, random: Random, slabTop: number, brick: boolean): void {
  const { height: h, aboveSlab, litChance, frame } = brick ? PUNCHED_WINDOWS.brick : PUNCHED_WINDOWS.flats;
  // Drawn before the windows although it is painted after them. Brick skips the draw altogether,
  // as it does those for window width and air conditioner.
  const hasBalcony = !brick && random() < 0.35;
  const bottom = slabTop - aboveSlab;
  for (let bay = 0; bay < FACADE.width; bay += BAY_WIDTH) {
    let w = 32;
    // The wide window leaves (64 - 57.6) / 2 = 3.2 pixels on each side, just enough for the sill's
    // overhang of 3.
    if (!brick) w = random() < 0.2 ? 57.6 : 41.6;
    const opening = { x: bay + (BAY_WIDTH - w) / 2, y: bottom - h, w, h };
    const lit = random() < litChance;
    fillRect(context, 'rgba(160, 160, 165, 0.12)', opening.x - 3, bottom, w + 6, 4);
    if (lit) paintLitGlass(context, opening, litColours(random, 0.62));
    else paintDarkGlass(context, opening);
    if (lit && random() < 0.55) paintCurtain(context, random, opening);
    if (brick) paintShutter(context, random, opening);
    paintFrame(context, opening, frame, lit);
    // The unit spans 8 to 20.8 pixels below the window, inside the 32 of wall above the slab.
    if (!brick && random() < 0.22) paintAirConditioner(context, opening.x + 0.55 * w, bottom + 8);
  }
  if (hasBalcony) paintBalcony(context, slabTop);
}

export function paintFacade(context: Context2d, random: Random, style: FacadeStyle): void {
  const { width, height, floors, slab } = FACADE;
  const glass = style === FACADE_STYLE.glass;
  fillRect(context, WALL_COLOURS[style], 0, 0, width, height);
  // Must precede the floors, so that stains lie on the wall and not across the windows.
  paintWeathering(context, random);
  for (let floor = 0; floor < floors; floor++) {
    // Counts from the ground up: floor 0 begins at 1024 - 102.4 = 921.6 with its slab at 1014.4,
    // and floor 9 begins at 0. The lowest floor thus takes the first draws.
    const floorTop = height - FLOOR_HEIGHT * (floor + 1);
    const slabTop = floorTop + FLOOR_HEIGHT - slab;
    fillRect(context, glass ? '#161a22' : 'rgba(255, 255, 255, 0.035)', 0, slabTop, width, slab);
    fillRect(context, 'rgba(0, 0, 0, 0.35)', 0, slabTop - 2, width, 2);
    if (glass) paintCurtainWall(context, random, floorTop);
    else paintPunchedWindows(context, random, slabTop, style === FACADE_STYLE.brick);
  }
}
