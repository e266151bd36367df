/** Materials that only lofted cars wear: window tints, lamp lenses, panel seams and the engine bay. Shared, never disposed. */
import { BackSide, DoubleSide, type Material } from 'three';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { NEONS } from '@/cars/cosmetics/lights';
import { CALIPER_COLORS } from '@/cars/cosmetics/wheels';
import type { CarLook } from '@/cars/look/carLook';
import { applyPaintCap, bareMat, CAR_MATS, coatedMat, perColor } from './carMaterials';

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
export const lampCoverMat = coatedMat(0xffffff, 0, 0.14, {
  transparent: true,
  opacity: 0.12,
  clearcoatRoughness: 0.12,
  depthWrite: false,
});

export const linerSideMat = Object.assign(CAR_MATS.trimMatte.clone(), { side: DoubleSide });
export const bayUndersideMat = bareMat(0x3c3f45, 0.05, 0.92, { side: BackSide });
export const baySkinMat = bareMat(0x15161a, 0.3, 0.75, { side: DoubleSide });
export const aluminiumMat = bareMat(0xa4aab2, 0.9, 0.35);

const STOCK_ACCENT = 0xe0102a;
const accentMat = perColor((hex) => bareMat(hex, 0.2, 0.4, { emissive: hex, emissiveIntensity: 0.25 }));

/** Valve covers and pinstripes take the calipers' colour, else that of a steady underglow. */
export function accentHex({ caliperColor, neon }: CarLook): number {
  if (caliperColor !== 'stock') return colorEntry(CALIPER_COLORS, caliperColor).hex;
  return neon === 'off' || neon === 'rgb' ? STOCK_ACCENT : colorEntry(NEONS, neon).hex;
}

export function accentMatOf(look: CarLook): Material {
  return accentMat(accentHex(look));
}
