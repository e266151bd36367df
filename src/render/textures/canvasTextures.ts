/**
 * What every painted texture is made with: 2D surfaces, byte images and the data textures that carry them to the GPU.
 */
import {
  CanvasTexture,
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  RepeatWrapping,
  SRGBColorSpace,
} from 'three';

const ATLAS_ANISOTROPY = 4;

export function makeCanvas(width: number, height: number): [HTMLCanvasElement, CanvasRenderingContext2D] {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const context = canvas.getContext('2d');
  if (!context) throw new Error('Canvas 2D indisponível');
  return [canvas, context];
}

/** A copy at half the size. The source is emptied, so that a weak device never holds both. */
export function halveCanvas(source: HTMLCanvasElement): HTMLCanvasElement {
  const [half, context] = makeCanvas(Math.max(1, source.width >> 1), Math.max(1, source.height >> 1));
  context.imageSmoothingEnabled = true;
  context.imageSmoothingQuality = 'high';
  context.drawImage(source, 0, 0, half.width, half.height);
  source.width = 0;
  source.height = 0;
  return half;
}

/**
 * Lets go of a big painting as soon as the GPU has it. Whoever asks for it again gets what `paint` makes anew, and only
 * for a moment: a GPU that was lost meanwhile, another renderer's, or a stage that looks up its colours.
 */
export function leaveToGpu<Painted extends CanvasTexture<HTMLCanvasElement>>(
  texture: Painted,
  paint: () => HTMLCanvasElement,
): Painted {
  let painting: HTMLCanvasElement | null = texture.image;
  const letGo = (): void => {
    if (painting) painting.width = painting.height = 0;
    painting = null;
  };
  Object.defineProperty(texture.source, 'data', {
    get: () => {
      if (!painting) {
        painting = paint();
        setTimeout(letGo);
      }
      return painting;
    },
    set: (other: HTMLCanvasElement) => {
      painting = other;
    },
  });
  texture.onUpdate = letGo;
  return texture;
}

export function colourTexture(canvas: HTMLCanvasElement): CanvasTexture<HTMLCanvasElement> {
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  return texture;
}

/** A colour texture that tiles in both directions. */
export function tiledTexture(canvas: HTMLCanvasElement): CanvasTexture<HTMLCanvasElement> {
  const texture = colourTexture(canvas);
  texture.wrapS = RepeatWrapping;
  texture.wrapT = RepeatWrapping;
  return texture;
}

/** A colour texture with lettering or fine detail, which must stay legible at a slant. */
export function atlasTexture(canvas: HTMLCanvasElement): CanvasTexture<HTMLCanvasElement> {
  const texture = colourTexture(canvas);
  texture.anisotropy = ATLAS_ANISOTROPY;
  return texture;
}

/** A mipmapped texture from RGBA bytes whose bottom row comes first: plain data, unless it is said to hold colours. */
export function dataTexture(
  bytes: Uint8Array | null,
  width: number,
  height: number,
  { srgb = false, repeat = false } = {},
): DataTexture {
  const texture = new DataTexture(bytes, width, height);
  texture.magFilter = LinearFilter;
  texture.minFilter = LinearMipmapLinearFilter;
  texture.generateMipmaps = true;
  if (repeat) {
    texture.wrapS = RepeatWrapping;
    texture.wrapT = RepeatWrapping;
  }
  if (srgb) texture.colorSpace = SRGBColorSpace;
  texture.needsUpdate = true;
  return texture;
}

/** As `leaveToGpu`, for the bytes of a data texture. One without any is painted when it is first drawn. */
export function leaveBytesToGpu(texture: DataTexture, make: () => Uint8Array): DataTexture {
  let { data: bytes } = texture.image;
  Object.defineProperty(texture.image, 'data', { get: () => bytes ?? make() });
  texture.onUpdate = () => {
    bytes = null;
  };
  return texture;
}
