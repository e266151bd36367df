/**
 * Most scenery glows very faintly so that it never sinks to pure black. Low quality drops that glow, which lets
 * materials that differ only in it be drawn together.
 */
import { MeshLambertMaterial } from 'three';
import { kitMaterialList } from './kitMaterials';

/** A glow whose brightest channel (0 to 255) reaches this is part of the look and always stays. */
const FAINT_EMISSIVE_MAX = 32;

const faintGlows = new Map<MeshLambertMaterial, number>();
let glowOff = false;

function isFaint(hex: number): boolean {
  return hex !== 0 && Math.max(hex >> 16, (hex >> 8) & 0xff, hex & 0xff) < FAINT_EMISSIVE_MAX;
}

export function registerKitMaterials<Kit extends object>(kit: Kit): Kit {
  for (const material of kitMaterialList(kit)) {
    if (!(material instanceof MeshLambertMaterial) || faintGlows.has(material)) continue;
    const glow = material.emissive.getHex();
    if (!isFaint(glow) || material.defines?.SNOW_FADE !== undefined) continue;
    faintGlows.set(material, glow);
    if (glowOff) material.emissive.setHex(0);
  }
  return kit;
}

export function setFaintEmissiveOff(off: boolean): void {
  if (off === glowOff) return;
  glowOff = off;
  for (const [material, glow] of faintGlows) material.emissive.setHex(off ? 0 : glow);
}
