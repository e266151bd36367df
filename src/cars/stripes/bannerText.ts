/** The materials of the stripes: one for all their paint, and one for each text on a windscreen banner. */
import { DataTexture, DoubleSide, MeshStandardMaterial, SRGBColorSpace, type Texture } from 'three';
import { CountedCache } from '@/base/collections/CountedCache';
import { fitFont, fontArrival } from '@/cars/decals/stickerPlacement';
import { paintedTexture, repaintTexture } from '@/cars/paint/paintedTexture';

const SHEET = { width: 512, height: 64, anisotropy: 4 } as const;
/**
 * Font sizes are in pixels of the sheet. `sink` is a share of the size that was fitted.
 */
const LETTERS = { font: 0, px: 54, leastPx: 18, widestPx: 496, spacing: '3px', sink: 0.04 } as const;
const IDLE_KEPT = 3;
export const BANNER_ASPECT = SHEET.width / SHEET.height;

export interface BannerText {
  key: string;
  mat: MeshStandardMaterial;
}

/**
 * One material serves the plain paint of every car, with the colour taken from the vertices. It
 * writes no depth, so layers cover each other by drawing order alone, and the polygon offset pulls
 * them in front of the body.
 */
export const stripeMaterial = new MeshStandardMaterial({
  name: 'faixas',
  vertexColors: true,
  roughness: 0.38,
  metalness: 0,
  side: DoubleSide,
  depthWrite: false,
  polygonOffset: true,
  polygonOffsetFactor: -2,
  polygonOffsetUnits: -4,
});

/**
 * Disposing a three.js material leaves its map alive, so the texture is freed separately.
 */
const texts = new CountedCache<BannerText>(IDLE_KEPT, ({ mat }) => {
  mat.map?.dispose();
  mat.dispose();
});

function letteringMaterial(name: string, map: Texture | null): MeshStandardMaterial {
  // The clone keeps the vertex colours, both sides and the missing depth write; only what differs
  // is set below. The stronger offset brings the letters in front of plain paint, and
  // `forceSinglePass` avoids a second draw for the back faces.
  const material = stripeMaterial.clone();
  material.setValues({
    name,
    map,
    transparent: true,
    forceSinglePass: true,
    polygonOffsetFactor: -3,
    polygonOffsetUnits: -6,
  });
  return material;
}

/** In white: the layer's colour comes from the vertices. */
function drawText(pen: CanvasRenderingContext2D, text: string): void {
  // The same sheet may be drawn twice, and without clearing, the first font would show behind the
  // second.
  pen.clearRect(0, 0, SHEET.width, SHEET.height);
  pen.letterSpacing = LETTERS.spacing;
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  pen.fillStyle = '#fff';
  const px = fitFont(pen, text, LETTERS);
  // At a fitted size of 54 the text sits 0.04 × 54 = 2.16 pixels below the middle, at 34.16.
  pen.fillText(text, SHEET.width / 2, SHEET.height / 2 + LETTERS.sink * px);
}

/** Drawn at once in whatever font is there, and again when the right one is. */
function makeText(key: string): BannerText {
  const draw = (pen: CanvasRenderingContext2D) => drawText(pen, key.toUpperCase());
  const texture = paintedTexture(SHEET.width, SHEET.height, SHEET.anisotropy, draw);
  const entry = { key, mat: letteringMaterial('faixas-texto', texture) };
  void fontArrival(LETTERS.font, LETTERS.px).then(() => {
    // The font may arrive after this entry was dropped, or after another took its key, so the
    // entry itself is compared and not just the key.
    if (texture && texts.holds(key, entry)) repaintTexture(texture, draw);
  });
  return entry;
}

export function acquireFaixasText(text: string): BannerText {
  return texts.acquire(text, () => makeText(text));
}

export function releaseFaixasText(entry: BannerText | null): void {
  if (entry) texts.release(entry.key);
}

/** Compiles to the same program as every banner's. */
export function blankLetteringMaterial(): MeshStandardMaterial {
  // One white pixel is enough: the program depends on there being a map and on its colour space,
  // not on its picture.
  const white = new DataTexture(Uint8Array.of(255, 255, 255, 255), 1, 1);
  return letteringMaterial(
    'faixas-texto-preparo',
    Object.assign(white, { colorSpace: SRGBColorSpace, needsUpdate: true }),
  );
}
