/** Makes pictures small enough to send: what the player picks from the device, and what the game has drawn itself. */
import { registerTexts, tr } from '@/shell/text/texts';

registerTexts({
  'sup.imgPick': 'Escolha uma imagem (foto ou print).',
  'sup.imgHeavy': 'Essa imagem é pesada demais. Tente outra.',
  'sup.imgOpen': 'Não deu para abrir essa imagem. Tente outra (JPG ou PNG).',
  'sup.imgPrep': 'Não deu para preparar a imagem.',
  'sup.imgHeavy2': 'Essa imagem ficou pesada demais. Tente outra.',
});

/** WebP, or JPEG where the browser cannot write WebP. */
export interface ShotImage {
  blob: Blob;
  w: number;
  h: number;
}

type Surface = CanvasRenderingContext2D;

export const LONGEST_SIDE_PX = 1280;
const MOST_PICKED_BYTES = 40 * 1024 * 1024;
/**
 * `bytes` is the aim at every quality, while `lastResortBytes` is accepted only at the lowest one.
 * Four sizes, each 0.8 of the one before, take a side of 1280 through 1024 and 819 to 655.
 */
const BUDGET = { bytes: 150 * 1024, lastResortBytes: 195 * 1024, sizes: 4, shrink: 0.8 } as const;
const QUALITIES = [0.72, 0.6, 0.5] as const;
const UNDER_TRANSPARENT = '#0b0b12';

/**
 * Undefined until the first WebP attempt has produced a blob. After that the answer holds for
 * every later picture.
 */
let writesWebp: boolean | undefined;

/** Throws when the browser has no more memory for one. */
export function drawingSurface(width: number, height: number, fill?: string): Surface {
  const canvas = document.createElement('canvas');
  // A very thin picture can round to nothing: 4000 × 1 scaled by 0.32 would be 0 high, and a
  // canvas without area cannot be encoded.
  canvas.width = Math.max(1, Math.round(width));
  canvas.height = Math.max(1, Math.round(height));
  const surface = canvas.getContext('2d');
  if (!surface) throw new Error('Sem superfície de desenho');
  surface.imageSmoothingQuality = 'high';
  if (fill) {
    surface.fillStyle = fill;
    surface.fillRect(0, 0, canvas.width, canvas.height);
  }
  return surface;
}

function write(canvas: HTMLCanvasElement, type: string, quality: number): Promise<Blob | null> {
  return new Promise((resolve) => canvas.toBlob(resolve, type, quality));
}

async function encode(canvas: HTMLCanvasElement, quality: number): Promise<Blob | null> {
  if (writesWebp !== false) {
    const blob = await write(canvas, 'image/webp', quality);
    // No blob at all says nothing about WebP support, so `writesWebp` stays as it was and the
    // caller gives up.
    if (!blob) return null;
    // `toBlob` falls back to PNG for a type it cannot write, so the blob's own type has to be
    // looked at. Such a PNG is dropped and the canvas is written again as JPEG.
    writesWebp = blob.type === 'image/webp';
    if (writesWebp) return blob;
  }
  return write(canvas, 'image/jpeg', quality);
}

/** Lowers first the quality and then the size. Null when the picture stays too heavy. */
export async function encodeUnderBudget({ canvas }: Surface): Promise<ShotImage | null> {
  let shown = canvas;
  for (let pass = 1; pass <= BUDGET.sizes; pass++) {
    const { width: w, height: h } = shown;
    let blob: Blob | null = null;
    for (const quality of QUALITIES) {
      blob = await encode(shown, quality);
      if (!blob) return null;
      if (blob.size <= BUDGET.bytes) return { blob, w, h };
    }
    // Here `blob` is the one of lowest quality. Up to 195 KB it is taken as it is, which keeps the
    // size instead of shrinking further.
    if (blob && blob.size <= BUDGET.lastResortBytes) return { blob, w, h };
    if (pass === BUDGET.sizes) break;
    // Each pass draws from the canvas before it, and the loop ends before a fifth size would be
    // made.
    const smaller = drawingSurface(w * BUDGET.shrink, h * BUDGET.shrink);
    smaller.drawImage(shown, 0, 0, smaller.canvas.width, smaller.canvas.height);
    shown = smaller.canvas;
  }
  return null;
}

/** Answers the picture, or the text that says why there is none. */
export async function prepareImageFile(file: File): Promise<ShotImage | { error: string }> {
  // A file without a type is let through, and decoding then decides whether it is a picture.
  if (file.type && !file.type.startsWith('image/')) return { error: tr('sup.imgPick') };
  if (file.size > MOST_PICKED_BYTES) return { error: tr('sup.imgHeavy') };
  const picture = await decode(file);
  if (!picture) return { error: tr('sup.imgOpen') };
  try {
    const { source, width, height } = picture;
    // Never above 1, so small pictures are not enlarged. A photo of 4000 × 3000 gets 0.32 and
    // becomes 1280 × 960.
    const scale = Math.min(1, LONGEST_SIDE_PX / Math.max(width, height));
    const surface = drawingSurface(width * scale, height * scale, UNDER_TRANSPARENT);
    surface.drawImage(source, 0, 0, surface.canvas.width, surface.canvas.height);
    // The `await` matters: without it a rejection would slip past the `catch` below.
    return (await encodeUnderBudget(surface)) ?? { error: tr('sup.imgHeavy2') };
  } catch {
    return { error: tr('sup.imgPrep') };
  } finally {
    picture.release();
  }
}

/**
 * Whoever receives one must call `release` once the source has been drawn, and not before.
 */
interface Decoded {
  source: CanvasImageSource;
  width: number;
  height: number;
  release(): void;
}

/** Photos from cameras come out upright. Null when nothing can read the file. */
async function decode(file: File): Promise<Decoded | null> {
  // The element is tried only when the bitmap fails, since the two ways may not read the same
  // formats.
  const picture = (await decodeAsBitmap(file)) ?? (await decodeAsElement(file));
  if (!picture || (picture.width > 0 && picture.height > 0)) return picture;
  // A picture without area is refused, and has to be released here because the caller will never
  // see it.
  picture.release();
  return null;
}

async function decodeAsBitmap(file: File): Promise<Decoded | null> {
  try {
    const source = await createImageBitmap(file, { imageOrientation: 'from-image' });
    return { source, width: source.width, height: source.height, release: () => source.close() };
  } catch {
    return null;
  }
}

async function decodeAsElement(file: File): Promise<Decoded | null> {
  const address = URL.createObjectURL(file);
  // On success the address stays valid until the caller releases it. On failure it is revoked
  // below, as nobody else holds it.
  const release = () => URL.revokeObjectURL(address);
  const source = new Image();
  source.src = address;
  try {
    await source.decode();
    return { source, width: source.naturalWidth, height: source.naturalHeight, release };
  } catch {
    release();
    return null;
  }
}

/** Without the prefix of a data address. Rejects when the bytes cannot be read. */
export function blobToBase64(blob: Blob): Promise<string> {
  return new Promise((resolve, reject) => {
    const reader = new FileReader();
    // Cuts up to and including the first comma. Base64 has no commas of its own, so the data stays
    // whole.
    reader.onload = () => resolve(String(reader.result).replace(/^[^,]*,/, ''));
    reader.onerror = () => reject(reader.error);
    reader.readAsDataURL(blob);
  });
}
