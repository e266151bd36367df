/** What the map's ground, road and water are painted with. Every map paints its own and releases them. */
import { type CanvasTexture, ClampToEdgeWrapping, type DataTexture, RepeatWrapping } from 'three';
import { clamp } from '@/base/maths';
import { between, seededXorshift } from '@/base/seededGenerators';
import { dataTexture, makeCanvas, tiledTexture } from '@/render/textures/canvasTextures';

/**
 * Fixed seeds make the random specks and streaks fall in the same places every time a texture is
 * painted.
 */
const SEEDS = { asphalt: 7, grain: 41, sea: 13 } as const;
/** The map is seen at a slant, and its lines run away from the camera. */
const ANISOTROPY = 16;

/**
 * Specks between two yields: 9000 on the asphalt pause it 15 times, 3600 in the grain 6 times.
 */
const SPECKS_PER_STEP = 600;

/**
 * All measures are pixels of the square tile. Each track stays between two painted lines: the
 * first spans 46 to 98, between the edge line ending at 28 and the dashes starting at 131. A dash
 * fills 216 of the 512 rows, and the rest is the gap before the next repeat.
 */
const ASPHALT = {
  size: 512,
  base: '#26292e',
  specks: 9000,
  patches: 6,
  tracks: { centres: [72, 188, 304, 420], width: 52, alpha: 0.2 },
  edges: { colour: '#ece6da', at: [18, 484], width: 10 },
  dashes: { colour: '#ddd7cc', at: [131, 251, 371], width: 8, length: 216 },
} as const;
const GRAIN = { size: 256, base: '#dcdcdc', specks: 3600 } as const;
const SEA = { size: 128, base: '#0a2140', streaks: 160 } as const;
/**
 * `ripples` must be a whole number, or the waves would break where the tile repeats along the
 * shore.
 */
const FOAM = { size: 64, ripples: 3, slant: 9 } as const;
const GLITCH = { size: 64, line: 2, along: '#ff3ddc', across: '#3dffd0' } as const;

const black = (alpha: number) => `rgba(0,0,0,${alpha})`;
const white = (alpha: number) => `rgba(255,255,255,${alpha})`;

function sharpTile(canvas: HTMLCanvasElement): CanvasTexture {
  const texture = tiledTexture(canvas);
  texture.anisotropy = ANISOTROPY;
  return texture;
}

/** A road with its four lanes, across the texture; it repeats along the road. */
export function* asphaltTexture(): Generator<void, CanvasTexture> {
  const { size, base, specks, patches, tracks, edges, dashes } = ASPHALT;
  const random = seededXorshift(SEEDS.asphalt);
  const [canvas, context] = makeCanvas(size, size);
  const fill = (style: string | CanvasGradient, x: number, y: number, width: number, height: number) => {
    context.fillStyle = style;
    context.fillRect(x, y, width, height);
  };
  // The order matters: the base covers everything, specks, patches and wear darken or lighten it,
  // and the lines come last so that they stay unworn.
  fill(base, 0, 0, size, size);
  for (let i = 0; i < specks; i++) {
    if (i % SPECKS_PER_STEP === 0) yield;
    // Every call of `random` advances one shared sequence, so adding, dropping or reordering a
    // call changes everything painted after it.
    const style = random() < 0.5 ? white(between(random, 0.02, 0.07)) : black(between(random, 0.06, 0.16));
    const side = between(random, 1, 3.5);
    fill(style, size * random(), size * random(), side, side);
  }
  for (let i = 0; i < patches; i++) {
    const style = black(between(random, 0.08, 0.16));
    fill(style, between(random, 40, 460), size * random(), between(random, 30, 90), between(random, 20, 100));
  }
  for (const centre of tracks.centres) {
    const left = centre - tracks.width / 2;
    const worn = context.createLinearGradient(left, 0, left + tracks.width, 0);
    // The entries 0, 1 and 2 become the stops 0, 0.5 and 1, so a track is darkest in its middle
    // and fades out at both sides.
    for (const [stop, alpha] of [0, tracks.alpha, 0].entries()) worn.addColorStop(stop / 2, black(alpha));
    fill(worn, left, 0, tracks.width, size);
  }
  for (const x of edges.at) fill(edges.colour, x, 0, edges.width, size);
  for (const x of dashes.at) fill(dashes.colour, x, 0, dashes.width, dashes.length);
  const texture = sharpTile(canvas);
  // Across the road the border pixels are continued, so one edge of the road does not blend into
  // the other.
  texture.wrapS = ClampToEdgeWrapping;
  return texture;
}

/** Lies over every ground, in grey, so that no colour looks like plastic. */
export function* grainTexture(): Generator<void, CanvasTexture> {
  const { size, base, specks } = GRAIN;
  const random = seededXorshift(SEEDS.grain);
  const [canvas, context] = makeCanvas(size, size);
  context.fillStyle = base;
  context.fillRect(0, 0, size, size);
  for (let i = 0; i < specks; i++) {
    if (i % SPECKS_PER_STEP === 0) yield;
    const kind = random();
    context.fillStyle = kind < 0.5 ? black(between(random, 0.04, 0.14)) : white(between(random, 0.03, 0.11));
    // The same draw decides shade and size: below 0.1 a speck may grow to 11 pixels, and such a
    // speck is dark, being below 0.5 too.
    const side = between(random, 1, kind < 0.1 ? 11 : 4);
    context.fillRect(size * random(), size * random(), side, side);
  }
  return sharpTile(canvas);
}

export function mapSeaTexture(): CanvasTexture {
  const random = seededXorshift(SEEDS.sea);
  const [canvas, context] = makeCanvas(SEA.size, SEA.size);
  context.fillStyle = SEA.base;
  context.fillRect(0, 0, SEA.size, SEA.size);
  for (let i = 0; i < SEA.streaks; i++) {
    context.fillStyle = `rgba(150,190,255,${between(random, 0.05, 0.25)})`;
    context.fillRect(SEA.size * random(), SEA.size * random(), between(random, 4, 18), 1);
  }
  return sharpTile(canvas);
}

/** From the shore, on its left, out to sea; it repeats along the shore. */
export function foamTexture(): DataTexture {
  const { size, ripples, slant } = FOAM;
  const bytes = new Uint8Array(4 * size * size);
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      const out = x / (size - 1);
      // Swings between 0 and 1. Dividing by `size`, not `size - 1`, makes row 64 equal row 0;
      // `slant` shifts the ripples by 9 radians from shore to sea.
      const wave = 0.5 + 0.5 * Math.sin((ripples * 2 * Math.PI * y) / size + slant * out);
      // Rises quickly from a quarter at the shore to its full factor at `out` 0.054, then fades to
      // 0 at the sea's edge. On a crest at `out` 0 it is 1.1 * 0.25 = 0.275, stored as 70.
      const brightness = 1.1 * (1 - out) ** 2.2 * (0.55 + 0.45 * wave) * Math.min(1, 14 * out + 0.25);
      const at = 4 * (y * size + x);
      bytes.fill(Math.round(255 * clamp(brightness, 0, 1)), at, at + 3);
      bytes[at + 3] = 255;
    }
  }
  const texture = dataTexture(bytes, size, size, { srgb: true });
  texture.wrapT = RepeatWrapping;
  return texture;
}

export function glitchGridTexture(): CanvasTexture {
  const { size, line, along, across } = GLITCH;
  const [canvas, context] = makeCanvas(size, size);
  context.fillStyle = '#000';
  context.fillRect(0, 0, size, size);
  context.fillStyle = along;
  // Only the top and left borders are drawn, since the neighbouring repeats close each cell. The
  // second colour wins where the two lines cross.
  context.fillRect(0, 0, size, line);
  context.fillStyle = across;
  context.fillRect(0, 0, line, size);
  return sharpTile(canvas);
}
