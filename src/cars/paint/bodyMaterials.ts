/** Materials that only lofted cars wear: window tints, tail lenses and panel seams. Shared, never disposed. */
import type { Material } from 'three';
import { applyPaintCap, bareMat, CAR_MATS, coatedMat } from './carMaterials';

const clearTint = applyPaintCap(coatedMat(0x2a3848, 0.1, 0.04, { envMapIntensity: 2 }));
const limoTint = applyPaintCap(coatedMat(0x010103, 0.3, 0.07, { envMapIntensity: 1.5 }));

/** The tints beside the palette's own dark glass. */
export const TINT_MATS = [clearTint, limoTint] as const;

export function tintMat(tint: string): Material {
  if (tint === 'clear') return clearTint;
  return tint === 'limo' ? limoTint : CAR_MATS.glass;
}

export const tailLensMat = coatedMat(0x3c0508, 0.2, 0.08, { clearcoatRoughness: 0.04 });
export const seamMat = bareMat(0x34363c, 0.25, 0.6);
