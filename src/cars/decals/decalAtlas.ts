/** One texture with a kit's picture and a line of text, shared by all cars whose stickers look alike. */
import { MeshStandardMaterial } from 'three';
import { CountedCache } from '@/base/collections/CountedCache';
import { getOrMake } from '@/base/collections/getOrMake';
import { DECAL_KITS, type DecalSet, type Sticker } from '@/cars/look/decals';
import { blankTexture, repaintTexture } from '@/cars/paint/paintedTexture';
import { fontArrival, setDecalText, TEXT_BAND } from './stickerPlacement';

/** The picture fills a square at the top left, and the text's band lies under it. */
const PICTURE_PX = 256;
const SHEET = { width: TEXT_BAND.width, height: PICTURE_PX + TEXT_BAND.height, anisotropy: 4 } as const;
const FONT_REQUEST_PX = 96;
const TEXT_SINK = 0.04;
const IDLE_KEPT = 3;

const pictures = new Map<string, Promise<HTMLImageElement | null>>();

async function decodePicture(url: string): Promise<HTMLImageElement | null> {
  try {
    const picture = Object.assign(new Image(), { src: url });
    await picture.decode();
    return picture;
  } catch {
    return null;
  }
}

function pictureAt(url: string): Promise<HTMLImageElement | null> {
  return getOrMake(pictures, url, decodePicture);
}

/** Answers the width that it took. */
function drawText(pen: CanvasRenderingContext2D, set: DecalSet): number {
  const { px, outlinePx, widthPx } = setDecalText(pen, set);
  const [x, y] = [SHEET.width / 2, PICTURE_PX + TEXT_BAND.height / 2 + TEXT_SINK * px];
  pen.textAlign = 'center';
  pen.textBaseline = 'middle';
  if (outlinePx > 0) {
    pen.lineJoin = 'round';
    pen.lineWidth = outlinePx;
    pen.strokeStyle = `#${set.outline}`;
    pen.strokeText(set.text, x, y);
  }
  pen.fillStyle = `#${set.color}`;
  pen.fillText(set.text, x, y);
  return widthPx;
}

export class DecalAtlas {
  readonly texture = blankTexture(SHEET.width, SHEET.height, SHEET.anisotropy);
  readonly material = new MeshStandardMaterial({
    name: 'decal',
    map: this.texture,
    emissiveMap: this.texture,
    emissive: 0xffffff,
    emissiveIntensity: 0.6,
    roughness: 0.5,
    metalness: 0,
    transparent: true,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -4,
  });
  /** Completes when it is drawn. */
  readonly ready: Promise<void>;
  private textPx: number = TEXT_BAND.width;

  constructor(
    readonly key: string,
    set: DecalSet,
  ) {
    this.ready = this.draw(set);
  }

  aspectOf({ k }: Sticker): number {
    return k === 'T' ? this.textPx / TEXT_BAND.height : 1;
  }

  /** Of the point at these shares of a sticker's width and height. */
  uvOf({ k, m }: Sticker, across: number, up: number): [u: number, v: number] {
    const x = m ? 1 - across : across;
    if (k === 'T') return [0.5 + ((x - 0.5) * this.textPx) / SHEET.width, (up * TEXT_BAND.height) / SHEET.height];
    return [(x * PICTURE_PX) / SHEET.width, (TEXT_BAND.height + up * PICTURE_PX) / SHEET.height];
  }

  /** Always both, whatever the first set shows: the next one to share this atlas may show the other. */
  private async draw(set: DecalSet): Promise<void> {
    if (!this.texture) return;
    const [picture] = await Promise.all([pictureAt(DECAL_KITS[set.kit].art), fontArrival(set.font, FONT_REQUEST_PX)]);
    repaintTexture(this.texture, (pen) => {
      if (picture) pen.drawImage(picture, 0, 0, PICTURE_PX, PICTURE_PX);
      this.textPx = drawText(pen, set);
    });
  }
}

const atlases = new CountedCache<DecalAtlas>(IDLE_KEPT, ({ texture, material }) => {
  texture?.dispose();
  material.dispose();
});

export function acquireAtlas(set: DecalSet): DecalAtlas {
  const key = [set.kit, set.text, set.color, set.outline, set.font, Number(set.outlineOn)].join('|');
  return atlases.acquire(key, () => new DecalAtlas(key, set));
}

export function releaseAtlas(atlas: DecalAtlas | null): void {
  if (atlas) atlases.release(atlas.key);
}
