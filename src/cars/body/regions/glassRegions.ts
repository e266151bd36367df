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

/** A field of the greenhouse, told the cross-section that the point lies in. */
type PaneField = (point: SurfacePoint, slice: ShellSlice) => number;

/** What lies off the cabin is outside every pane. */
function onCabin(shell: BodyShell): (field: PaneField) => SurfaceField {
  // All points of a ring share their station, and a slice is dear to work out.
  const slices = new Map<number, ShellSlice>();
  return (field) => (point) => {
    const s = -point.z;
    if (s <= shell.cabinMin || s >= shell.cabinMax) return -1;
    const slice = slices.get(s) ?? shell.slice(s);
    slices.set(s, slice);
    return slice.hasCabin ? field(point, slice) : -1;
  };
}

/** Stations at which the roof ends, and the metres of body that are left behind the last side window. */
interface RoofLimits {
  front: number;
  rear: number;
  rearPillar: number;
}

function limitsOf(spec: CarSpec, shell: BodyShell): RoofLimits {
  const { roofFront, roofRear, cabinMin, cabinMax } = shell;
  const long = cabinMin < LONG_CABIN_BEHIND;
  const rearPillar = long ? MARGIN.rearPillar.long : MARGIN.rearPillar.usual;
  if (AS_IS.has(spec.id)) return { front: roofFront + 0.03, rear: roofRear - 0.03, rearPillar };
  return {
    front: roofEnd(shell, roofFront, cabinMax, ROOF_DROP.usual),
    rear: roofEnd(shell, roofRear, cabinMin, long ? ROOF_DROP.longRear : ROOF_DROP.usual),
    rearPillar,
  };
}

/** All the side glass, before pillars divide it. */
function sideWindows({ dlo }: CarSpec, shell: BodyShell, rearPillar: number): PaneField {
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

/** Windscreen and rear window. */
function screens({ backGlass, rearGlassInset }: CarSpec, { front, rear, rearPillar }: RoofLimits): PaneField {
  const rearInset = rearGlassInset ?? 0.4 * rearPillar;
  return ({ x, y, z }, { yB, yEdge, topHalf }) => {
    const onTop = y - (yEdge - 0.01);
    const insideRoof = topHalf - Math.abs(x);
    const windscreen = Math.min(onTop, insideRoof - MARGIN.screenSide, -z - front, y - yB - MARGIN.screenBase);
    if (backGlass) return windscreen;
    return Math.max(windscreen, Math.min(onTop, insideRoof - rearInset, rear + z, y - yB - MARGIN.rearGlassBase));
  };
}

type Pillar = NonNullable<CarSpec['pillars']>[number];

/** The pillars from the tail to the nose. */
function pillarsOf(spec: CarSpec): Pillar[] {
  return [...((spec.dlo && spec.pillars) ?? [pillarBand(spec)])].sort((a, b) => a.x - b.x);
}

function aheadOf({ x, lean = 0 }: Pillar, { y, z }: SurfacePoint, { yB }: ShellSlice): number {
  return -z - x - lean * (y - yB);
}

/** Each pane is a field of its own. As a notch in one field, a pillar would slip between the slices and break up. */
function panesBetween(pillars: readonly Pillar[], sides: SurfaceField): PaneField[] {
  return [undefined, ...pillars].map((behind, i) => {
    const ahead = pillars.at(i);
    return (point, slice) =>
      Math.min(
        sides(point),
        behind ? aheadOf(behind, point, slice) - behind.w / 2 : 1,
        ahead ? -aheadOf(ahead, point, slice) - ahead.w / 2 : 1,
      );
  });
}

/** A black roof is a panel of its own; a painted one runs on to the glass. */
function roofPanel(spec: CarSpec, { roofFront, roofRear }: BodyShell, { front, rear }: RoofLimits): PaneField {
  const ownPanel = AS_IS.has(spec.id) || (spec.roofBlack && !spec.roofCarbon);
  return ({ y, z, ny }, { yEdge }) => {
    const s = -z;
    if (s <= Math.min(roofRear, rear) - 0.05 || s >= Math.max(roofFront, front) + 0.05) return -1;
    const onTop = y - (yEdge - 0.005);
    if (ownPanel) return Math.min(onTop, s - roofRear, roofFront - s, ny - 0.8);
    const facingUp = ny - (s < roofRear || s > roofFront ? 0.3 : 0.8);
    return Math.min(onTop, s - rear + 0.013, front + 0.013 - s, facingUp);
  };
}

interface Greenhouse {
  glass: SurfaceField[];
  /** The panes of `glass`, joined across the black pillars. */
  framed: SurfaceField[];
  roof: SurfaceField;
}

export function glassRegions(spec: CarSpec, shell: BodyShell): Greenhouse {
  const limits = limitsOf(spec, shell);
  const cabinField = onCabin(shell);
  const window = sideWindows(spec, shell, limits.rearPillar);
  const sides = remembering(
    cabinField((point, slice) => Math.min(window(point, slice), Math.abs(point.x) - slice.topHalf - MARGIN.sideToRoof)),
  );
  const ends = cabinField(screens(spec, limits));
  const pillars = pillarsOf(spec);
  const painted = pillars.filter(({ w }) => w > 2 * WINDOW_TRIM_M);
  return {
    glass: [ends, ...panesBetween(pillars, sides).map(cabinField)],
    framed: [ends, ...panesBetween(painted, sides).map(cabinField)],
    roof: cabinField(roofPanel(spec, shell, limits)),
  };
}
