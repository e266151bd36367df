/** The gantries of the long descent: a speed limit, and a display that tells the player's own speed back. */
import { type Material, PlaneGeometry } from 'three';
import { once } from '@/base/loading/once';
import { clamp, msToKmh } from '@/base/maths';
import { type Context2d, fillDisc, fillRect } from '@/render/textures/brush';
import { makeCanvas } from '@/render/textures/canvasTextures';
import type { PieceContext } from '@/road/pieces/pieceContext';
import type { RouteGenerator } from '@/road/route/RouteGenerator';
import { FACES_NO_BOTTOM, FACES_SIDES } from '@/scenery/chunk/sizedBox';
import { kitGeometry } from '@/scenery/kit/geometryCache';
import { makeCanvas2d, signMaterial } from '@/scenery/signs/signPainters';
import { CHUNK_LENGTH } from '@/track/routeModel';

/** A gantry stands this far into a chunk with one of these roles. */
export const GANTRY_INTO_CHUNK_M = 26;
/**
 * The display wakes only near chunks with these roles, so a gantry built under another role would
 * stay idle.
 */
const GANTRY_ROLES = new Set(['b3-aviso', 'b3-fim']);

/**
 * Both painted on the sign and compared with the speed, so the two cannot disagree. Exactly 60
 * still counts as within the limit.
 */
const LIMIT_KMH = 60;
const READING = { aheadM: 320, behindM: 40, everyS: 0.12, most: 999 } as const;
/**
 * Negative, so that a standing car's 0 km/h remains a reading of its own.
 */
const NO_READING = -1;

const FRAME = {
  offShoulderM: 1.8,
  height: 7.6,
  beamsY: [6.7, 7.3],
  displayX: -3.6,
  signX: 3,
  camerasX: [-0.6, 0.9],
} as const;
const DISPLAY = { width: 256, height: 128, brightness: 1.15 } as const;
const INK = {
  back: '#050505',
  unlit: '#1a0707',
  dim: '#1a0606',
  dimText: '#2a0a0a',
  over: '#ff2a1a',
  under: '#36ff6a',
} as const;
/**
 * In pixels: the three digits begin at 14, 72 and 130, and the last ends at 176, short of the unit
 * written at 190.
 */
const DIGIT = { left: 14, pitch: 58, top: 14, width: 46, height: 84, stroke: 0.18 * 46 } as const;
/** Top, upper right, lower right, bottom, lower left, upper left, middle. */
const LIT_SEGMENTS = [
  '1111110',
  '0110000',
  '1101101',
  '1111001',
  '0110011',
  '1011011',
  '1011111',
  '1110000',
  '1111111',
  '1111011',
];
const DASH = '0000001';

/** One display serves every gantry. */
const display = once(() => {
  // The canvas starts out painted idle and `shown` says the same, so nothing is repainted until a
  // gantry comes near.
  const [canvas, context] = makeCanvas(DISPLAY.width, DISPLAY.height);
  paintReading(context, NO_READING);
  return { context, material: signMaterial(canvas, DISPLAY.brightness), shown: NO_READING, timer: 0 };
});

/**
 * The alpha test drops what is less than half opaque, so the square plane shows just the round
 * sign.
 */
const limitSign = once(() => {
  const [canvas, context] = makeCanvas2d(128, 128);
  fillDisc(context, '#c81e1e', 64, 64, 62);
  fillDisc(context, '#f4f4f0', 64, 64, 47);
  context.fillStyle = '#111';
  context.font = '900 52px Arial, sans-serif';
  context.fillText(String(LIMIT_KMH), 64, 68);
  context.font = 'bold 13px Arial, sans-serif';
  context.fillText('km/h', 64, 100);
  const material = signMaterial(canvas, 0.95);
  material.setValues({ transparent: true, alphaTest: 0.5 });
  return material;
});

/**
 * The display comes first, and the test relies on that. Calling this makes both materials if they
 * do not exist yet.
 */
export function gantryMaterials(): Material[] {
  return [display().material, limitSign()];
}

export function buildGantry({ b, k, K, ex, tOf }: PieceContext, z: number): void {
  const { offShoulderM, height, beamsY, displayX, signX, camerasX } = FRAME;
  const left = ex(-1, tOf(z), offShoulderM);
  const right = ex(1, tOf(z), offShoulderM);
  for (const x of [left, right]) {
    b.box([0.35, height, 0.35], k.metal, [x, height / 2, z], { faces: FACES_SIDES });
    b.box([0.9, 0.5, 0.9], k.concrete, [x, 0.25, z], { faces: FACES_NO_BOTTOM });
  }
  for (const y of beamsY) b.box([right - left, 0.16, 0.16], k.metal, [(left + right) / 2, y, z]);

  // Each face floats slightly before its box, so the two do not flicker through each other: the
  // display's box ends at z + 0.175 and its face lies at z + 0.19.
  b.box([3.3, 1.75, 0.25], k.dark, [displayX, 6.8, z + 0.05]);
  b.add(face(3, 1.5), display().material, [displayX, 6.8, z + 0.19]);
  b.box([1.8, 1.8, 0.06], k.metal, [signX, 6.9, z + 0.06]);
  b.add(face(1.7, 1.7), limitSign(), [signX, 6.9, z + 0.12]);
  for (const x of camerasX) {
    b.box([0.28, 0.24, 0.55], k.dark, [x, 6.45, z + 0.2]);
    b.box([0.12, 0.12, 0.04], K.red, [x, 6.45, z + 0.48]);
  }
}

/**
 * The size is part of the key, so faces of different sizes never share a geometry.
 */
function face(width: number, height: number) {
  return kitGeometry(`gantryFace|${width}|${height}`, () => new PlaneGeometry(width, height));
}

/** Every step while the route has a descent, tunnel or bridge. */
export function feedSpeedGantry(route: RouteGenerator, d: number, speed: number, dt: number): void {
  const state = display();
  const near = gantryNear(route, d);
  const kmh = near ? Math.round(msToKmh(speed)) : NO_READING;
  state.timer -= dt;
  // While near, a changed speed waits until 0.12 s have passed since the last repaint, which keeps
  // the digits legible and the uploads few. Going idle does not wait, because the timer counts
  // only while near.
  if (kmh === state.shown || (near && state.timer > 0)) return;
  state.timer = READING.everyS;
  state.shown = kmh;
  paintReading(state.context, kmh);
  // Without this flag the new painting would stay on the canvas and never reach the graphics card.
  if (state.material.map) state.material.map.needsUpdate = true;
}

function gantryNear(route: RouteGenerator, d: number): boolean {
  if (route.b3At(d, READING.aheadM)?.id !== 'descida') return false;
  // The first chunk whose gantry lies less than 40 m behind. With chunks of 48 m and d = 1000, 934
  // / 48 gives 19, so the search starts at chunk 20, whose gantry stands at 986; the one before,
  // at 938, is already too far back.
  const first = Math.floor((d - READING.behindM - GANTRY_INTO_CHUNK_M) / CHUNK_LENGTH) + 1;
  for (let start = first * CHUNK_LENGTH; start + GANTRY_INTO_CHUNK_M < d + READING.aheadM; start += CHUNK_LENGTH) {
    // Roles are listed per chunk from the segment's start, so the index is whole only if segments
    // begin on chunk borders. A segment without roles counts as having no gantry.
    const seg = route.segmentAt(start);
    if (seg.biome === 'descida' && GANTRY_ROLES.has(seg.roles?.[(start - seg.start) / CHUNK_LENGTH] ?? '')) return true;
  }
  return false;
}

function paintReading(context: Context2d, kmh: number): void {
  const idle = kmh === NO_READING;
  const over = kmh > LIMIT_KMH;
  const ink = over ? INK.over : INK.under;
  fillRect(context, INK.back, 0, 0, DISPLAY.width, DISPLAY.height);
  // Padding keeps the digits to the right: 60 becomes a blank, 6 and 0, and the blank lights no
  // segment. An idle display shows a dash in all three places, whatever the clamped number is.
  [...String(clamp(kmh, 0, READING.most)).padStart(3)].forEach((digit, place) => {
    const lit = digit === ' ' ? '' : LIT_SEGMENTS[Number(digit)];
    paintDigit(context, DIGIT.left + place * DIGIT.pitch, idle ? DASH : lit, idle ? INK.dim : ink);
  });

  context.fillStyle = idle ? INK.dimText : ink;
  context.font = 'bold 26px Arial, sans-serif';
  context.fillText('km/h', 190, 94);
  context.font = 'bold 15px Arial, sans-serif';
  // The longer word would run off the display.
  if (!idle) context.fillText(over ? 'REDUZA' : 'OBRIGADO', 188, 40, DISPLAY.width - 190);
}

/**
 * The rectangles must follow the order of LIT_SEGMENTS. Down the height of 84 they join without
 * gaps: top bar to 8.28, upper posts to 37.86, middle bar to 46.14, lower posts to 75.72, then the
 * bottom bar.
 */
function paintDigit(context: Context2d, left: number, lit: string, ink: string): void {
  const { top, width, height, stroke } = DIGIT;
  const right = left + width - stroke;
  const bar = (y: number) => [left + stroke, top + y, width - 2 * stroke, stroke];
  const post = (x: number, y: number) => [x, top + y, stroke, height / 2 - 1.5 * stroke];
  const lower = (height + stroke) / 2;
  const segments = [
    bar(0),
    post(right, stroke),
    post(right, lower),
    bar(height - stroke),
    post(left, lower),
    post(left, stroke),
    bar(lower - stroke),
  ];
  // Unlit segments are painted too, in a faint ink, as on a real display.
  segments.forEach(([x, y, w, h], segment) => {
    fillRect(context, lit[segment] === '1' ? ink : INK.unlit, x, y, w, h);
  });
}
