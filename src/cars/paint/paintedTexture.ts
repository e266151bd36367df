/** Small colour textures painted in code for wheels and traffic. Cars also build in Node, where they go without. */
import { CanvasTexture, SRGBColorSpace } from 'three';

/** Null where there is no drawing surface. */
export function paintedTexture(
  width: number,
  height: number,
  anisotropy: number,
  paint: (pen: CanvasRenderingContext2D) => void,
): CanvasTexture | null {
  if (typeof document === 'undefined') return null;
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  const pen = canvas.getContext('2d');
  if (!pen) return null;
  paint(pen);
  const texture = new CanvasTexture(canvas);
  texture.colorSpace = SRGBColorSpace;
  texture.anisotropy = anisotropy;
  return texture;
}

/** Paints on over what the texture shows. */
export function repaintTexture(texture: CanvasTexture, paint: (pen: CanvasRenderingContext2D) => void): void {
  const pen = texture.image.getContext('2d');
  if (pen) paint(pen);
  texture.needsUpdate = true;
}
