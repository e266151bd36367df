/** At the highest quality a head lamp is not one lit patch but a thin lit rim round projectors in their bowls. */
import { clamp, lerp } from '@/base/maths';
import type { SurfaceField } from '@/cars/body/panelSplitter';
import type { LampElement } from '@/cars/catalogue/CarSpec';
import { boundsOf, LAMP_DEFAULTS, lampField, lengthOf } from './surfaceFields';

const PROJECTOR = {
  /** Round lamps of these radii are one projector each. */
  roundRadius: { min: 0.018, max: 0.06 },
  /** Flat lamps smaller than this stay whole. */
  minLamp: { width: 0.12, height: 0.045 },
  minRadius: 0.014,
  maxRadius: 0.05,
  maxCount: 3,
  maxRimM: 0.014,
  coreShare: 0.56,
  heightSamples: 21,
  /** Lit areas narrower than this are searched for as thin bands. */
  thinBelowM: 0.04,
} as const;

/**
 * Each field is in metres and positive inside. The entries in bowls pair with cores in solid, as
 * addProjector pushes both; solid also takes whole lamps, so the two arrays need not line up by
 * index.
 */
export interface HeadLampSplit {
  thin: SurfaceField[];
  solid: SurfaceField[];
  /** Size of the smallest solid area. */
  solidMin: number;
  bowls: SurfaceField[];
}

export function isStroke(lamp: LampElement): boolean {
  return lamp.shape === 'line' || lamp.hollow === true;
}

/**
 * For a mirrored lamp without points this is the box of the copy at positive x, which is why later
 * fields compare it with Math.abs(x).
 */
function lampBounds(lamp: LampElement): ReturnType<typeof boundsOf> {
  if (lamp.pts) return boundsOf(lamp.pts);
  const diameter = 2 * (lamp.r ?? LAMP_DEFAULTS.r);
  const { w = LAMP_DEFAULTS.w, h = LAMP_DEFAULTS.h } = lamp.shape === 'round' ? { w: diameter, h: diameter } : lamp;
  const x = lamp.mirror === false ? lamp.x : Math.abs(lamp.x);
  return { left: x - w / 2, right: x + w / 2, bottom: lamp.y - h / 2, top: lamp.y + h / 2 };
}

/** The smaller of a lamp's two extents. */
export function lampSize(lamp: LampElement): number {
  const { left, right, bottom, top } = lampBounds(lamp);
  return Math.min(right - left, top - bottom);
}

function addSolid(split: HeadLampSplit, field: SurfaceField, size: number): void {
  split.solid.push(field);
  split.solidMin = Math.min(split.solidMin, size);
}

/**
 * A stroke counts as thin however large its box is, because its lit width is far less than its
 * extent.
 */
function addWhole(split: HeadLampSplit, lamp: LampElement, field: SurfaceField): void {
  if (isStroke(lamp) || lampSize(lamp) < PROJECTOR.thinBelowM) split.thin.push(field);
  else addSolid(split, field, lampSize(lamp));
}

/**
 * Math.abs(x) makes one field serve the lamps on both sides, so centreX must not be negative. The
 * core is the same disc shrunk: with a radius of 0.05 it is 0.028 - distance, and 0.056 goes into
 * solidMin.
 */
function addProjector(split: HeadLampSplit, centreX: number, centreY: number, radius: number): void {
  const bowl: SurfaceField = ({ x, y }) => radius - lengthOf(Math.abs(x) - centreX, y - centreY);
  const core = PROJECTOR.coreShare * radius;
  addSolid(split, (point) => bowl(point) - radius + core, 2 * core);
  split.bowls.push(bowl);
}

/** Up to three projectors across a flat lamp, each as large as the lamp is tall where it stands. */
function addRimAndProjectors(split: HeadLampSplit, lamp: LampElement, field: SurfaceField): void {
  const { left, right, bottom, top } = lampBounds(lamp);
  const rim = Math.min(PROJECTOR.maxRimM, 0.16 * (top - bottom));
  // Positive only where the lamp's field lies between 0 and rim, which leaves a band along the
  // inside of the edge. A lamp 0.08 tall gets a rim of 0.0128; the cap of 0.014 takes over from a
  // height of 0.0875.
  split.thin.push((point) => Math.min(field(point), rim - field(point)));

  const widest = Math.min(0.3 * (top - bottom), PROJECTOR.maxRadius);
  // A lamp of 0.3 by 0.08 has widest = 0.024, so 0.2744 / 0.0576 gives 4, cut to 3. The lower
  // limit of 1 still tries one projector in a narrow lamp.
  const count = clamp(Math.floor((right - left - 2 * rim) / (2.4 * widest)), 1, PROJECTOR.maxCount);
  const margin = rim + 1.1 * widest;
  const heights = Array.from({ length: PROJECTOR.heightSamples }, (_, k) =>
    lerp(bottom, top, k / (PROJECTOR.heightSamples - 1)),
  );
  for (let k = 0; k < count; k++) {
    // A single projector goes in the middle; k / (count - 1) would be 0 / 0 there.
    const x = lerp(left + margin, right - margin, count === 1 ? 0.5 : k / (count - 1));
    // Sampling the real outline lets a slanted lamp have projectors of different heights and
    // sizes. With nx at 0 the part drawn from sidePts stays negative and cannot count as inside.
    const inside = heights.filter((y) => lampField(lamp, { x, y, z: 0, nx: 0, ny: 0, nz: -1 }) > 0);
    const [lowest, highest] = [Math.min(...inside), Math.max(...inside)];
    // If no sample is inside, the infinities make this -Infinity and the next test skips the
    // projector. A span of 0.072 with a rim of 0.0128 gives 0.0206, which passes.
    const radius = Math.min(widest, (highest - lowest) / 2 - 1.2 * rim);
    if (radius > PROJECTOR.minRadius) addProjector(split, x, (lowest + highest) / 2, radius);
  }
}

export function splitHeadLamps(
  lamps: readonly LampElement[],
  fieldOf: (lamp: LampElement) => SurfaceField,
): HeadLampSplit {
  // solidMin stays Infinity when every lamp ends up thin.
  const split: HeadLampSplit = { thin: [], solid: [], solidMin: Infinity, bowls: [] };
  for (const lamp of lamps) {
    const { left, right, bottom, top } = lampBounds(lamp);
    const radius = lamp.r ?? LAMP_DEFAULTS.r;
    // A lamp with mirror set to false must stay whole, since projector fields would light it on
    // both sides.
    const splittable = !isStroke(lamp) && !lamp.plain && lamp.mirror !== false;
    const fitsProjectors =
      lamp.shape === 'round'
        ? radius >= PROJECTOR.roundRadius.min && radius <= PROJECTOR.roundRadius.max
        : right - left >= PROJECTOR.minLamp.width && top - bottom >= PROJECTOR.minLamp.height;
    if (!splittable || !fitsProjectors) addWhole(split, lamp, fieldOf(lamp));
    else if (lamp.shape === 'round') addProjector(split, Math.abs(lamp.x), lamp.y, radius);
    else addRimAndProjectors(split, lamp, fieldOf(lamp));
  }
  return split;
}
