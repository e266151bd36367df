/** Finds the spot on a bumper for a strap: flat, clear of the exhaust, and with nothing below that would cut the loop. */
import { clamp } from '@/base/maths';
import type { ExhaustOutlet } from '@/cars/build/builtCar';
import { bodyExtentAt, type TowProbe } from './towProbe';

export const STRAP_WIDTH_M = 0.046;
export const CM = 0.01;

const HANG_M = { longest: 0.22, shortest: 0.1, fromLip: 0.07 } as const;
/** The loop ends no lower than this. */
const FLOOR_Y = 0.075;
const PIPE = { belowY: 0.7, backwards: 0.5, besideM: 0.08, aboveM: 0.03 } as const;
const PEAK = { lowestY: 0.14, highestY: 0.62, stepM: 0.02, beatsByM: 0.003, lipBelowY: 0.26 } as const;
const HEIGHTS = [0.3, 0.32, 0.34, 0.36, 0.38, 0.4, 0.42, 0.44, 0.28, 0.26, 0.24, 0.22, 0.2, 0.18];
const FLAT = { behindPeakM: 0.025, aroundM: 0.02, unevenM: 0.03, freeFromM: 0.03, bulgeM: 0.02 } as const;
const LOOSE = { behindPeakM: 0.07, lowestY: 0.22, highestY: 0.44 } as const;

export interface TowMount {
  x: number;
  y: number;
  z: number;
  /** −1 at the front, 1 at the rear. */
  o: number;
  /** How far the loop hangs down. */
  len: number;
  /** The body's extent at every centimetre below the mount; −∞ where there is none. */
  surf: number[];
}

/** One upright slice through a bumper. */
interface Slice {
  x: number;
  end: number;
  extentAt(y: number): number;
  /** Where it sticks out most. */
  peak: { y: number; extent: number };
  overPipe: boolean;
  floorY: number;
  /** To try for the mount, the best first. */
  heights: readonly number[];
}

/** Every step from one value up to another, both included. */
function range(from: number, to: number, step: number): number[] {
  return Array.from({ length: Math.max(0, Math.floor((to - from) / step + 1e-6) + 1) }, (_, i) => from + i * step);
}

function isNearPipe({ x, y, r, sx = 1, dir }: ExhaustOutlet, strapX: number): boolean {
  const underTail = y < PIPE.belowY && (!dir || dir[2] > PIPE.backwards);
  return underTail && Math.abs(x - strapX) < r * sx + STRAP_WIDTH_M / 2 + PIPE.besideM;
}

function sliceAt(probe: TowProbe, pipes: readonly ExhaustOutlet[], x: number, end: number): Slice {
  const extentAt = (y: number) => bodyExtentAt(probe, x, y, end);
  let peak = { y: 0, extent: -Infinity };
  for (const y of range(PEAK.lowestY, PEAK.highestY, PEAK.stepM)) {
    if (extentAt(y) > peak.extent + PEAK.beatsByM) peak = { y, extent: extentAt(y) };
  }
  const near = end > 0 ? pipes.filter((pipe) => isNearPipe(pipe, x)) : [];
  if (near.length === 0) return { x, end, extentAt, peak, overPipe: false, floorY: FLOOR_Y, heights: HEIGHTS };
  const floorY = Math.max(...near.map(({ y, r }) => y + r + PIPE.aboveM));
  const lowest = Math.round((floorY + HANG_M.shortest) / CM) * CM;
  const heights = range(lowest, PEAK.highestY, PEAK.stepM).slice(0, HEIGHTS.length);
  return { x, end, extentAt, peak, overPipe: true, floorY, heights };
}

function isFlatAndFree({ extentAt, peak, floorY }: Slice, y: number): boolean {
  const extent = extentAt(y);
  const drops = range(FLAT.freeFromM, Math.min(HANG_M.longest, y - floorY), CM);
  return (
    extent >= peak.extent - FLAT.behindPeakM &&
    [y - FLAT.aroundM, y + FLAT.aroundM].every((beside) => Math.abs(extentAt(beside) - extent) <= FLAT.unevenM) &&
    drops.every((drop) => extentAt(y - drop) <= extent + FLAT.bulgeM)
  );
}

function mountAt({ x, end, extentAt, peak, floorY }: Slice, y: number | undefined, shortest: number): TowMount | null {
  if (y === undefined) return null;
  const len = clamp(y - floorY, shortest, HANG_M.longest);
  const surf = Array.from({ length: Math.ceil(len / CM) + 2 }, (_, drop) => extentAt(y - drop * CM));
  return { x, y, z: end * (Number.isFinite(surf[0]) ? surf[0] : peak.extent), o: end, len, surf };
}

function onFlatFace(slice: Slice): TowMount | null {
  const y = slice.heights.find((height) => isFlatAndFree(slice, height));
  return mountAt(slice, y, HANG_M.shortest);
}

function onLowLip(slice: Slice): TowMount | null {
  return slice.end < 0 && slice.peak.y <= PEAK.lipBelowY ? mountAt(slice, slice.peak.y, HANG_M.fromLip) : null;
}

function nearPeak(slice: Slice): TowMount | null {
  const { heights, extentAt, peak, overPipe } = slice;
  const y = heights.find((height) => extentAt(height) >= peak.extent - LOOSE.behindPeakM);
  return mountAt(slice, overPipe ? y : (y ?? clamp(peak.y, LOOSE.lowestY, LOOSE.highestY)), HANG_M.shortest);
}

/** `end` is −1 for the front and `side` −1 for the left. Null where that corner has no place for a strap. */
export function findTowMount(
  probe: TowProbe,
  pipes: readonly ExhaustOutlet[],
  end: number,
  side: number,
): TowMount | null {
  const slices = probe.places
    .map((x) => sliceAt(probe, pipes, side * x, end))
    .filter(({ peak }) => Number.isFinite(peak.extent))
    .sort((a, b) => Number(a.overPipe) - Number(b.overPipe));
  for (const search of [onFlatFace, onLowLip, nearPeak]) {
    for (const slice of slices) {
      const mount = search(slice);
      if (mount) return mount;
    }
  }
  return null;
}
