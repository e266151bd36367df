/** Where the greenhouse is glass and where it is roof. What is left between them are the pillars. */
import type { BodyShell, ShellSlice } from '@/cars/body/bodyShell';
import type { SurfaceField, SurfacePoint } from '@/cars/body/panelSplitter';
import { AS_IS } from '@/cars/build/asIsModels';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { pillarBand } from './doorCuts';
import { polygonDistance } from './surfaceFields';

/** Metres of bodywork left round the panes. */
const MARGIN = {
  drawnWindow: 0.012,
  belt: 0.035,
  roofEdge: 0.03,
  sideToRoof: 0.02,
  frontPillar: 0.075,
  rearPillar: { usual: 0.2, long: 0.12 },
  screenSide: 0.0375,
  screenBase: 0.03,
  rearGlassBase: 0.04,
} as const;

/** The roof ends where the top has fallen by this much. */
const ROOF_DROP = { usual: 0.035, longRear: 0.0245 } as const;
/** A cabin that starts behind this station is an estate's or a hatchback's. */
const LONG_CABIN_BEHIND = -1.8;

function roofEnd(shell: BodyShell, roofCorner: number, cabinEnd: number, drop: number): number {
  const level = shell.top(roofCorner) - drop;
  let [onRoof, onGlass] = [roofCorner, cabinEnd];
  for (let halving = 0; halving < 40; halving++) {
    const middle = (onRoof + onGlass) / 2;
    if (shell.top(middle) > level) onRoof = middle;
    else onGlass = middle;
  }
  return onRoof;
}

type PaneField = (point: SurfacePoint, slice: ShellSlice) => number;

function sideWindows(spec: CarSpec, shell: BodyShell, rearPillar: number): PaneField {
  const band = pillarBand(spec);
  const { dlo, pillars = [{ ...band, lean: 0 }] } = spec;
  if (!dlo) {
    return ({ y, z }, { yB, yEdge }) =>
      Math.min(
        y - yB - MARGIN.belt,
        yEdge - MARGIN.roofEdge - y,
        -z - shell.rearGlassX(y) - rearPillar,
        shell.frontGlassX(y) - MARGIN.frontPillar + z,
        Math.abs(-z - band.x) - band.w / 2,
      );
  }
  return ({ x: lateral, y, z }, { yB, yEdge, baseHalf }) => {
    // Measured on along the shelf beside the greenhouse, or the window's surround would flood all of it.
    const aboveBelt = y - yB - Math.max(0, Math.abs(lateral) - baseHalf);
    let inside = Math.min(polygonDistance(dlo, -z, y), aboveBelt - MARGIN.drawnWindow, yEdge - MARGIN.drawnWindow - y);
    for (const { x, w, lean = 0 } of pillars) inside = Math.min(inside, Math.abs(-z - x - lean * (y - yB)) - w / 2);
    return inside;
  };
}

export function glassRegions(spec: CarSpec, shell: BodyShell): { glass: SurfaceField; roof: SurfaceField } {
  const { roofFront, roofRear, cabinMin, cabinMax } = shell;
  const asIs = AS_IS.has(spec.id);
  const long = cabinMin < LONG_CABIN_BEHIND;
  const frontLimit = asIs ? roofFront + 0.03 : roofEnd(shell, roofFront, cabinMax, ROOF_DROP.usual);
  const rearLimit = asIs
    ? roofRear - 0.03
    : roofEnd(shell, roofRear, cabinMin, long ? ROOF_DROP.longRear : ROOF_DROP.usual);
  const rearPillar = long ? MARGIN.rearPillar.long : MARGIN.rearPillar.usual;
  const rearInset = spec.rearGlassInset ?? 0.4 * rearPillar;
  const sideWindow = sideWindows(spec, shell, rearPillar);
  /** A black roof is a panel of its own; a painted one runs on to the glass. */
  const panelRoof = asIs || (spec.roofBlack && !spec.roofCarbon);

  // All points of a ring share their station, and a slice is dear to work out.
  const slices = new Map<number, ShellSlice>();
  const cabinSliceAt = (s: number): ShellSlice | null => {
    if (s <= cabinMin || s >= cabinMax) return null;
    const slice = slices.get(s) ?? shell.slice(s);
    slices.set(s, slice);
    return slice.hasCabin ? slice : null;
  };

  const glass: SurfaceField = (point) => {
    const { y } = point;
    const s = -point.z;
    const slice = cabinSliceAt(s);
    if (!slice) return -1;
    const onTop = y - (slice.yEdge - 0.01);
    const insideRoof = slice.topHalf - Math.abs(point.x);
    return Math.max(
      Math.min(sideWindow(point, slice), -insideRoof - MARGIN.sideToRoof),
      Math.min(onTop, insideRoof - MARGIN.screenSide, s - frontLimit, y - slice.yB - MARGIN.screenBase),
      Math.min(onTop, insideRoof - rearInset, rearLimit - s, y - slice.yB - MARGIN.rearGlassBase),
    );
  };

  const roof: SurfaceField = ({ y, z, ny }) => {
    const s = -z;
    if (s <= Math.min(roofRear, rearLimit) - 0.05 || s >= Math.max(roofFront, frontLimit) + 0.05) return -1;
    const slice = cabinSliceAt(s);
    if (!slice) return -1;
    const onTop = y - (slice.yEdge - 0.005);
    if (panelRoof) return Math.min(onTop, s - roofRear, roofFront - s, ny - 0.8);
    const facingUp = ny - (s < roofRear || s > roofFront ? 0.3 : 0.8);
    return Math.min(onTop, s - rearLimit + 0.013, frontLimit + 0.013 - s, facingUp);
  };

  return { glass, roof };
}
