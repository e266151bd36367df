/** What the panels of a body are drawn in where the look has no say. */
import type { Material } from 'three';
import type { RegionSpec } from '@/cars/body/panelSplitter';
import { seamMat, tailLensMat } from './bodyMaterials';
import { CAR_MATS, colorPaintMat } from './carMaterials';
import { headMat, tailDimMat, tailMat } from './lampMaterials';

const { amber, chrome, darkChrome, grille, lensHousing, redLine, trimGloss, trimMatte } = CAR_MATS;
const TRIM = { amber, chrome, darkChrome, grille, lensHousing, redLine, trimGloss, trimMatte } as const;
const LAMPS = { headLamp: headMat, tailLamp: tailMat, dimLamp: tailDimMat, tailLens: tailLensMat } as const;
const FINISHES = { ...TRIM, ...LAMPS, seam: seamMat } as const;

/** A paint's colour, or the name of a material: so a body can also be cut where there are none. */
export type PanelFinish = number | keyof typeof FINISHES;

export function panelMaterials(regions: readonly RegionSpec[]): Map<string, Material> {
  const materialOf = (finish: PanelFinish) => (typeof finish === 'number' ? colorPaintMat(finish) : FINISHES[finish]);
  return new Map(regions.flatMap(({ key, mat }) => (mat === undefined ? [] : [[key, materialOf(mat)] as const])));
}
