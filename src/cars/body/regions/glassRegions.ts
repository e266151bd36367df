/** Where the greenhouse is glass and where it is roof. What is left between them are the pillars. */
import type { BodyShell, ShellSlice } from '@/cars/body/bodyShell';
import type { SurfaceField, SurfacePoint } from '@/cars/body/panelSplitter';
import { AS_IS } from '@/cars/build/asIsModels';
import type { CarSpec } from '@/cars/catalogue/CarSpec';
import { pillarBand } from './doorCuts';
import { polygonDistance, remembering } from './surfaceFields';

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

/** The black surround of every pane. A pillar too slim to show between two surrounds is all black. */
export const WINDOW_TRIM_M = 0.016;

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

type Pillar = NonNullable<CarSpec['pillars']>[number];

/** The pillars from the tail to the nose. */
function pillarsOf(spec: CarSpec): Pillar[] {
  return ((spec.dlo && spec.pillars) ?? [pillarBand(spec)]).toSorted((a, b) => a.x - b.x);
}

function aheadOf({ x, lean = 0 }: Pillar, { y, z }: SurfacePoint, { yB }: ShellSlice): number {
  return -z - x - lean * (y - yB);
}

/** All the side glass, before pillars divide it. */
function sideWindows(spec: CarSpec, shell: BodyShell, rearPillar: number): PaneField {
  const { dlo } = spec;
  if (!dlo) {
    return ({ y, z }, { yB, yEdge }) =>
      Math.min(
        y - yB - MARGIN.belt,
        yEdge - MARGIN.roofEdge - y,
        -z - shell.rearGlassX(y) - rearPillar,
        shell.frontGlassX(y) - MARGIN.frontPillar + z,
      );
  }
  return ({ x: lateral, y, z }, { yB, yEdge, baseHalf }) => {
    // Measured on along the shelf beside the greenhouse, or the window's surround would flood all of it.
    const aboveBelt = y - yB - Math.max(0, Math.abs(lateral) - baseHalf);
    return Math.min(polygonDistance(dlo, -z, y), aboveBelt - MARGIN.drawnWindow, yEdge - MARGIN.drawnWindow - y);
  };
}

interface Greenhouse {
  glass: SurfaceField[];
  /** The same panes, joined across the black pillars. */
  framed: SurfaceField[];
  roof: SurfaceField;
}

export function glassRegions(spec: CarSpec, shell: BodyShell): Greenhouse {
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

  const sides = remembering((point) => {
    const slice = cabinSliceAt(-point.z);
    return slice ? Math.min(sideWindow(point, slice), Math.abs(point.x) - slice.topHalf - MARGIN.sideToRoof) : -1;
  });

  const screens: SurfaceField = ({ x, y, z }) => {
    const s = -z;
    const slice = cabinSliceAt(s);
    if (!slice) return -1;
    const onTop = y - (slice.yEdge - 0.01);
    const insideRoof = slice.topHalf - Math.abs(x);
    const front = Math.min(onTop, insideRoof - MARGIN.screenSide, s - frontLimit, y - slice.yB - MARGIN.screenBase);
    if (spec.backGlass) return front;
    return Math.max(front, Math.min(onTop, insideRoof - rearInset, rearLimit - s, y - slice.yB - MARGIN.rearGlassBase));
  };

  // Each pane is a field of its own. As a notch in one field, a pillar would slip between the slices and break up.
  const panesBetween = (pillars: Pillar[]) =>
    [undefined, ...pillars].map((behind, i): SurfaceField => {
      const ahead = pillars.at(i);
      return (point) => {
        const slice = cabinSliceAt(-point.z);
        if (!slice) return -1;
        return Math.min(
          sides(point),
          behind ? aheadOf(behind, point, slice) - behind.w / 2 : 1,
          ahead ? -aheadOf(ahead, point, slice) - ahead.w / 2 : 1,
        );
      };
    });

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

  const pillars = pillarsOf(spec);
  const painted = pillars.filter(({ w }) => w > 2 * WINDOW_TRIM_M);
  return { glass: [screens, ...panesBetween(pillars)], framed: [screens, ...panesBetween(painted)], roof };
}
