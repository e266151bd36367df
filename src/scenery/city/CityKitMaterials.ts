/** The materials of the avenue: kerbs and paint, flats and towers, signals, screens and neon. One set per page. */
import type { Material, MeshBasicMaterial, Texture } from 'three';
import { once } from '@/base/loading/once';
import { registerKitMaterials } from '@/scenery/kit/faintEmissive';
import { groundLight, groundPaint, kitMaterialList, lit, plant, unlit } from '@/scenery/kit/kitMaterials';
import { registerRoadDetail } from '@/scenery/materials/roadDetail';
import { citySigns } from './citySignAtlas';
import { glassBandsTexture, graffitiTexture, residenceTexture } from './cityTextures';

const LAWN_GAIN = 6.8;

/** Painting them takes long, so each is painted on first use, or ahead in a frame of its own. */
const SKINS = {
  residBeige: once(() => residenceTexture(false, 1)),
  residWhite: once(() => residenceTexture(true, 2)),
  bands: once(glassBandsTexture),
  graffiti: once(graffitiTexture),
};
const unpainted = Object.values(SKINS);

/** Or the next sign of the atlas. True when nothing was left. */
export function paintNextSkin(): boolean {
  if (!citySigns.paintWhile(() => false)) return false;
  const paint = unpainted.pop();
  paint?.();
  return !paint;
}

export class CityKitMaterials {
  // The street; `ciclo` is the bike lane.
  readonly curb = lit(0xbdbbb4, 0x121211);
  readonly ciclo = groundPaint([0.3, 0.07, 0.055], 1);
  readonly cicloLine = groundPaint([0.72, 0.72, 0.68], 2);
  readonly paint = groundPaint([0.82, 0.82, 0.78], 2);
  readonly paintWorn = groundPaint([0.32, 0.32, 0.31], 2);
  readonly paintYellow = groundPaint([0.78, 0.6, 0.07], 2);

  // Painted skins. The sign atlas comes as printed signs and as glowing screens.
  readonly residBeige = unlit([0.9, 0.9, 0.9], SKINS.residBeige());
  readonly residWhite = unlit([0.92, 0.92, 0.95], SKINS.residWhite());
  readonly bands = unlit([0.8, 0.82, 0.84], SKINS.bands());
  readonly graffiti = unlit([0.55, 0.55, 0.55], SKINS.graffiti());
  readonly atlas = unlit([1.05, 1.05, 1.05], citySigns.texture);
  readonly led = unlit([1.7, 1.7, 1.7], this.atlas.map);

  // Buildings.
  readonly white = lit(0xe6e4de, 0x2c2b29);
  readonly frame = lit(0x4a4844, 0x0a0a09);
  readonly glassLit = unlit([0.13, 0.19, 0.26]);
  readonly glassDark = unlit([0.05, 0.12, 0.14]);
  readonly blue = lit(0x2f6be0, 0x16357a);

  // The imperial palm: its trunk, and the green shaft under its crown.
  readonly imperial = lit(0x9a948a, 0x16140f);
  readonly palmito = lit(0x5f7c3a, 0x0c1408);

  // Signal lenses, and the filling station.
  readonly green = unlit([0.25, 2.4, 0.8]);
  readonly lensOff = unlit([0.09, 0.07, 0.06]);
  readonly canopyLight = unlit([2, 2, 1.9]);
  readonly orange = lit(0xff7a1a, 0xc04a08);
  readonly navy = lit(0x1a3a7a, 0x0c1c40);

  // The lots between the buildings.
  readonly fence = lit(0x77736a, 0x111110);
  readonly lawn = registerRoadDetail(plant(lit(0x13211a), LAWN_GAIN), 'grass');
  readonly grass = registerRoadDetail(plant(lit(0x12201a), LAWN_GAIN), 'grass');
  readonly neon = [unlit([1.5, 0.35, 2.6]), unlit([0.25, 1.9, 2.4]), unlit([2.6, 0.3, 1.4])];
  readonly wall = lit(0xb9b2a4, 0x1a1814);

  /** Null until `neonPools` is first asked. */
  neonPoolMats: MeshBasicMaterial[] | null = null;
}

let sharedKit: CityKitMaterials | null = null;

export function cityKit(): CityKitMaterials {
  sharedKit ??= registerKitMaterials(new CityKitMaterials());
  return sharedKit;
}

/** The light that each of the three neon colours throws on the ground. */
export function neonPools(glow: Texture): MeshBasicMaterial[] {
  const kit = cityKit();
  kit.neonPoolMats ??= [
    groundLight([0.75, 0.22, 1.2], glow),
    groundLight([0.18, 0.9, 1.15], glow),
    groundLight([1.2, 0.2, 0.7], glow),
  ];
  return kit.neonPoolMats;
}

/** Every material of the kit, for the shader warm-up. */
export function cityKitMaterialList(): Material[] {
  return kitMaterialList(cityKit());
}
