/**
 * The pictures of the night petrol station: one atlas with everything that is printed or lit on it, and the concrete
 * that it stands on. Every device paints the same ones.
 */
import { type CanvasTexture, Color } from 'three';
import { runSync } from '@/base/loading/slicedJobs';
import { parkMillerFromInt, type Random } from '@/base/seededGenerators';
import { type Context2d, fillRect, withStops } from '@/render/textures/brush';
import { atlasTexture, leaveToGpu, makeCanvas, tiledTexture } from '@/render/textures/canvasTextures';
import { GradTex } from '@/render/textures/GradTex';
import { paintDoor, paintLitWindows, paintShopWindow } from './postoGlass';
import { PURPLE, paintBrandBand, paintPumpFace, paintStoreBand, paintTotem } from './postoSigns';

type PaintedTexture = CanvasTexture<HTMLCanvasElement>;

/** A part of the atlas, in texture coordinates. */
export interface AtlasCell {
  readonly u0: number;
  readonly u1: number;
  readonly v0: number;
  readonly v1: number;
}

const ATLAS = { width: 1024, height: 512 } as const;
/** The generator takes the number after a seed. */
const SEEDS = { atlas: 4241, ground: 12_344 } as const;
const FINE_ANISOTROPY = 8;
/**
 * Painting pauses before every 500th speck, the first included: 2600 specks make 6 pauses, 9000
 * make 18.
 */
const SPECKS_PER_STEP = 500;
/**
 * Must match the `glow` cell of the atlas. The radius of 31 in a square of 64 leaves a transparent
 * pixel all round, so the light has no visible edge.
 */
const GLOW = { x: 832, y: 224, size: 64, outerRadius: 31 } as const;

/** By pixel corners. The inset keeps the neighbours from bleeding in. */
function cell(x0: number, y0: number, x1: number, y1: number, inset: number): AtlasCell {
  const { width, height } = ATLAS;
  // Canvas rows count down while v counts up, so the lower edge gives `v0`. For the totem, with an
  // inset of 2, v runs from 1 - 478/512 = 0.066 to 1 - 226/512 = 0.559.
  return {
    u0: (x0 + inset) / width,
    u1: (x1 - inset) / width,
    v0: 1 - (y1 - inset) / height,
    v1: 1 - (y0 + inset) / height,
  };
}

// biome-ignore format: a table
export const POSTO_ATLAS = {
  logo:  cell(0,   0,   1024, 128, 1),
  store: cell(0,   128, 1024, 224, 1),
  totem: cell(0,   224, 192,  480, 2),
  pump:  cell(192, 224, 320,  384, 2),
  win:   cell(320, 224, 576,  480, 2),
  shop:  cell(576, 224, 832,  352, 2),
  door:  cell(576, 352, 704,  480, 2),
  glow:  cell(832, 224, 896,  288, 1),
  /** For flat colours, which the vertices bring. */
  white: cell(896, 224, 960,  288, 8),
} as const;

export const POSTO_PURPLE = new Color(PURPLE);

/** The signs are painted once: wait for this first, or they are lettered in whatever font is there. */
export async function postoFontsReady(): Promise<void> {
  // A font that fails to load does not reject this promise; the signs then fall back on the next
  // family in their list.
  await Promise.allSettled(['800 20px "Barlow Condensed"', '700 20px "Barlow Condensed"'].map(loadFont));
}

/**
 * Being async matters: an error thrown here becomes a rejection that `allSettled` absorbs. Without
 * `document.fonts` it finishes at once.
 */
async function loadFont(font: string): Promise<void> {
  await document.fonts?.load(font);
}

/** `hi` doubles the pixels and adds detail. */
export function paintPostoAtlas(hi = false): PaintedTexture {
  return runSync(postoAtlasSteps(hi));
}

export function* postoAtlasSteps(hi: boolean): Generator<void, PaintedTexture> {
  const scale = hi ? 2 : 1;
  const random = parkMillerFromInt(SEEDS.atlas);
  const [canvas, context] = makeCanvas(ATLAS.width * scale, ATLAS.height * scale);
  // The painters work in units of 1024 by 512 at either size. Scale, alignment and baseline have
  // to be set before the first of them runs.
  context.scale(scale, scale);
  context.textAlign = 'center';
  context.textBaseline = 'middle';
  paintBrandBand(context);
  paintStoreBand(context);
  paintTotem(context);
  paintPumpFace(context, hi);
  yield;
  paintLitWindows(context, random, hi);
  yield;
  // Continues the generator where the windows left it, so swapping these two steps would change
  // both pictures.
  paintShopWindow(context, random, hi);
  yield;
  paintDoor(context);
  paintGlow(context, scale);
  // The `white` cell reads this patch with an inset of 8, so filtering at its edge picks up no
  // neighbour.
  fillRect(context, '#ffffff', 896, 224, 64, 64);
  const texture = Object.assign(atlasTexture(canvas), { anisotropy: hi ? FINE_ANISOTROPY : 1 });
  // The callback can repeat the painting because the seed is fixed and `hi` is captured.
  return leaveToGpu(texture, () => paintPostoAtlas(hi).image);
}

function paintGlow(context: Context2d, scale: number): void {
  const size = GLOW.size * scale;
  const glow = new GradTex(size, size).radial(size / 2, size / 2, 0, GLOW.outerRadius * scale, [
    [0, 'rgba(255,255,255,1)'],
    [0.3, 'rgba(255,255,255,0.55)'],
    [0.65, 'rgba(255,255,255,0.14)'],
    [1, 'rgba(255,255,255,0)'],
  ]);
  // `putImageData` ignores the context's scale, so the position and the gradient's size are
  // multiplied by hand.
  context.putImageData(glow.imageData(), GLOW.x * scale, GLOW.y * scale);
}

/** Concrete slabs, which join up where the texture repeats. */
export function paintAsphalt(hi = false): PaintedTexture {
  return runSync(asphaltSteps(hi));
}

export function* asphaltSteps(hi: boolean): Generator<void, PaintedTexture> {
  const scale = hi ? 2 : 1;
  const random = parkMillerFromInt(SEEDS.ground);
  const [canvas, context] = makeCanvas(256 * scale, 256 * scale);
  context.scale(scale, scale);
  fillRect(context, '#3a3d44', 0, 0, 256, 256);
  for (let speck = 0; speck < 2600; speck++) {
    if (speck % SPECKS_PER_STEP === 0) yield;
    // Three draws a speck: a grey from 46 to 67, then the place in whole units.
    const grey = 46 + Math.floor(22 * random());
    const colour = `rgba(${grey},${grey + 2},${grey + 6},0.5)`;
    fillRect(context, colour, Math.floor(256 * random()), Math.floor(256 * random()), 2, 2);
  }
  for (let stain = 0; stain < 9; stain++) {
    paintSpot(context, 256 * random(), 256 * random(), 20 + 50 * random(), [
      [0, 'rgba(10,12,16,0.35)'],
      [1, 'rgba(10,12,16,0)'],
    ]);
  }
  // Delegating passes the pauses of the fine wear on to whoever runs these steps.
  if (hi) yield* wearConcrete(context, random);
  // The joints are painted last, over specks and stains, and on the top and left edges only. Where
  // the texture repeats, the next tile's edge closes the slab.
  fillRect(context, 'rgba(12,13,16,0.85)', 0, 0, 256, 3);
  fillRect(context, 'rgba(12,13,16,0.85)', 0, 0, 3, 256);
  return Object.assign(tiledTexture(canvas), { anisotropy: hi ? FINE_ANISOTROPY : 1 });
}

function* wearConcrete(context: Context2d, random: Random): Generator<void> {
  for (let speck = 0; speck < 9000; speck++) {
    if (speck % SPECKS_PER_STEP === 0) yield;
    const grey = 40 + Math.floor(34 * random());
    const colour = `rgba(${grey},${grey + 1},${grey + 5},${0.25 + 0.35 * random()})`;
    fillRect(context, colour, 256 * random(), 256 * random(), 0.6 + 0.8 * random(), 0.6 + 0.8 * random());
  }
  // `paintCrack` sets no stroke style, so this one serves all five cracks.
  context.strokeStyle = 'rgba(14,15,19,0.55)';
  context.lineWidth = 0.6;
  for (let crack = 0; crack < 5; crack++) paintCrack(context, random);
  for (let spot = 0; spot < 4; spot++) {
    paintSpot(context, 256 * random(), 256 * random(), 6 + 14 * random(), [
      [0, 'rgba(6,6,9,0.5)'],
      [0.75, 'rgba(10,10,14,0.3)'],
      [1, 'rgba(70,72,80,0)'],
    ]);
  }
  // A light rim directly beside the joints, which take up the first 3 units.
  fillRect(context, 'rgba(90,94,104,0.35)', 3, 3, 253, 1.2);
  fillRect(context, 'rgba(90,94,104,0.35)', 3, 3, 1.2, 253);
}

function paintCrack(context: Context2d, random: Random): void {
  let x = 256 * random();
  let y = 256 * random();
  let heading = 2 * Math.PI * random();
  context.beginPath();
  context.moveTo(x, y);
  // Fourteen steps of 5 units, each turning by at most 0.45 radians, give a wandering line no
  // longer than 70. It is stroked once as a single path, so the translucent colour does not darken
  // at the bends.
  for (let step = 0; step < 14; step++) {
    heading += 0.9 * (random() - 0.5);
    x += 5 * Math.cos(heading);
    y += 5 * Math.sin(heading);
    context.lineTo(x, y);
  }
  context.stroke();
}

function paintSpot(context: Context2d, x: number, y: number, radius: number, stops: [number, string][]): void {
  // The last stop should be fully transparent, since the fill is a square around the circle and
  // the corners take that colour.
  const spot = withStops(context.createRadialGradient(x, y, 0, x, y, radius), stops);
  fillRect(context, spot, x - radius, y - radius, 2 * radius, 2 * radius);
}
