/** Where along the car the shell is sliced: evenly, and more closely wherever its shape changes fast. */
import { lerp } from '@/base/maths';
import type { Loft } from './shellSection';

const SLICING = {
  defaultCount: 150,
  /** Share of cosine spacing, which crowds the slices towards nose and tail. */
  crowding: 0.55,
  besideCornerM: 0.012,
  besideArchM: 0.001,
  endZoneM: 0.3,
  endRiseM: 0.015,
} as const;

/** A slice is dropped when the next lies closer than this. */
const MIN_GAP = { plain: 0.0019, end: 0.0002, asked: 0 } as const;

interface Slice {
  s: number;
  minGap: number;
}

const byStation = (a: Slice, b: Slice) => a.s - b.s;
const plain = (s: number): Slice => ({ s, minGap: MIN_GAP.plain });

function baseSlices({ spec, sMin, sMax }: Loft): number[] {
  const count = spec.slices ?? SLICING.defaultCount;
  return Array.from({ length: count + 1 }, (_, k) => {
    const t = k / count;
    return lerp(sMin, sMax, lerp(t, 0.5 - 0.5 * Math.cos(Math.PI * t), SLICING.crowding));
  });
}

/** A steep end face spans few stations but much height, so it is sliced by height. */
function endSlices({ skin, sMin, sMax }: Loft): number[] {
  const nearEnd = (s: number) => s < sMin + SLICING.endZoneM || s > sMax - SLICING.endZoneM;
  return skin
    .slice(1)
    .flatMap(([s, y], i) => {
      const [fromS, fromY] = skin[i];
      if (!nearEnd(s) && !nearEnd(fromS)) return [];
      const parts = Math.ceil(Math.abs(y - fromY) / SLICING.endRiseM);
      return Array.from({ length: Math.max(0, parts - 1) }, (_, k) => lerp(fromS, s, (k + 1) / parts));
    })
    .filter((s) => s > sMin + 0.0005 && s < sMax - 0.0005);
}

/** A slice just before and just after each end of a wheel arch keeps its edge upright. */
function archSlices({ spec }: Loft, sorted: Slice[]): number[] {
  const inArch = (s: number) => Number.isFinite(spec.archAt(-s));
  return sorted.slice(1).flatMap((slice, i) => {
    let [before, after] = [sorted[i].s, slice.s];
    if (inArch(before) === inArch(after)) return [];
    for (let halving = 0; halving < 30; halving++) {
      const middle = (before + after) / 2;
      if (inArch(middle) === inArch(before)) before = middle;
      else after = middle;
    }
    return [before - SLICING.besideArchM, before + SLICING.besideArchM];
  });
}

/** The stations of all slices, from tail to nose. */
export function sliceStations(loft: Loft): number[] {
  const { spec, sMin, sMax } = loft;
  const inside = (s: number) => s > sMin && s < sMax;
  const corners = [loft.cabinMin, loft.roofRear, loft.roofFront, loft.cabinMax];
  const slices = [
    ...baseSlices(loft).map(plain),
    ...corners
      .flatMap((s) => [s - SLICING.besideCornerM, s + SLICING.besideCornerM])
      .filter(inside)
      .map(plain),
    ...(spec.extraSlices ?? []).filter(inside).map((s) => ({ s, minGap: MIN_GAP.asked })),
    ...(spec.fullEnds ? endSlices(loft) : []).map((s) => ({ s, minGap: MIN_GAP.end })),
  ].sort(byStation);
  slices.push(...archSlices(loft, slices).map(plain));
  slices.sort(byStation);
  for (let i = slices.length - 2; i > 0; i--) {
    if (slices[i + 1].s - slices[i].s < slices[i].minGap) slices.splice(i, 1);
  }
  return slices.map(({ s }) => s);
}
