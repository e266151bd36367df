/** Small colour textures painted in code for wheels and traffic. Cars also build in Node, where they go without. */
import { CanvasTexture, SRGBColorSpace } from 'three';
import { leaveToGpu, makeCanvas } from '@/render/textures/canvasTextures';

type Paint = (pen: CanvasRenderingContext2D) => void;

/** Empty, to be painted on bit by bit. Null where there is no drawing surface. */
export function blankTexture(
  width: number,
  height: number,
  anisotropy: number,
): CanvasTexture<HTMLCanvasElement> | null {
  if (typeof document === 'undefined') return null;
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  if (!canvas.getContext('2d')) return null;
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = anisotropy;
  return texture;
}

/** The GPU may ask for the painting again. Null where there is no drawing surface. */
export function paintedTexture(width: number, height: number, anisotropy: number, paint: Paint): CanvasTexture | null {
  const texture = blankTexture(width, height, anisotropy);
  if (!texture) return null;
  repaintTexture(texture, paint);
  return leaveToGpu(texture, () => {
    const [canvas, pen] = makeCanvas(width, height);
    paint(pen);
    return canvas;
  });
}

/** Paints on over what the texture shows. */
export function repaintTexture(texture: CanvasTexture<HTMLCanvasElement>, paint: Paint): void {
  const pen = texture.image.getContext('2d');
  if (pen) paint(pen);
  texture.needsUpdate = true;
}
