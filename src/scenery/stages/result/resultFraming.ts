/** Where on screen the summary leaves room for the car, and the camera pose that puts it there. */
import { MathUtils, Vector3 } from 'three';
import { clamp } from '@/base/maths';
import type { CameraOverride } from '@/player/camera/CameraRig';

export interface ScreenRect {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** The look point is drawn at (`fx`, `fy`) and the car may be `frac` wide, all in shares of the window. */
export interface Framing {
  fx: number;
  fy: number;
  frac: number;
  aspect: number;
}

/** A free strip earns nothing for being wider than `widest` times its height. */
const GRID = { cellPx: 16, marginPx: 10, widest: 3 } as const;
const ROOM = {
  leastWidthPx: 200,
  leastWidthShare: 0.28,
  leastHeightPx: 64,
  lookAt: 0.46,
  fill: 0.9,
  carAspect: 2.1,
} as const;
const WITHOUT_ROOM = { wide: { fx: 0.5, fy: 0.5, frac: 0.55 }, tall: { fx: 0.5, fy: 0.15, frac: 0.92 } } as const;

const LOOK_AT = new Vector3(0.05, 0.62, 0.15);
/** Between the car and a container that stands beside it. */
const LOOK_AT_BOTH = new Vector3(1.25, 0.72, 0.15);
const SWAY = { azimuthDeg: 34, swingDeg: 9, periodS: 18 } as const;
const LENS = {
  tallFov: 46,
  wideFov: 32,
  subjectM: 4.9,
  bothM: 6.8,
  leastFrac: 0.2,
  nearM: 0.3,
  nearPerM: 0.08,
} as const;
const STAND = { nearestM: 6.5, farthestM: 24, heightM: 0.9, risePerM: 0.075 } as const;

function isBlocked(column: number, row: number, taken: readonly ScreenRect[]): boolean {
  const { cellPx, marginPx } = GRID;
  const [left, top] = [column * cellPx, row * cellPx];
  return taken.some(
    ({ x, y, w, h }) =>
      left < x + w + marginPx && left + cellPx > x - marginPx && top < y + h + marginPx && top + cellPx > y - marginPx,
  );
}

/**
 * The largest that the car fits into. Row by row, the free cells above each column are a histogram, whose rectangles a
 * stack finds in one pass.
 */
export function largestFreeRect(width: number, height: number, taken: readonly ScreenRect[]): ScreenRect | null {
  const { cellPx } = GRID;
  const leastColumns = Math.min(ROOM.leastWidthPx, ROOM.leastWidthShare * width) / cellPx;
  const leastRows = ROOM.leastHeightPx / cellPx;
  const columns = Math.ceil(width / cellPx);
  // The extra column stays at 0 and closes every rectangle that is still open.
  const freeAbove = new Array<number>(columns + 1).fill(0);
  let best: ScreenRect | null = null;
  let bestScore = 0;
  for (let row = 0; row * cellPx < height; row++) {
    const open: number[] = [];
    for (let column = 0; column <= columns; column++) {
      if (column < columns) freeAbove[column] = isBlocked(column, row, taken) ? 0 : freeAbove[column] + 1;
      while (open.length > 0 && freeAbove[open[open.length - 1]] >= freeAbove[column]) {
        const high = freeAbove[open[open.length - 1]];
        open.pop();
        const left = (open.at(-1) ?? -1) + 1;
        const wide = column - left;
        // Of equal ones the widest, so that the car stands in the middle of the gap.
        const score = Math.min(wide, GRID.widest * high) * high + wide / columns;
        if (score <= bestScore || wide < leastColumns || high < leastRows) continue;
        bestScore = score;
        const x = left * cellPx;
        best = { x, y: (row - high + 1) * cellPx, w: Math.min(width - x, wide * cellPx), h: high * cellPx };
      }
      open.push(column);
    }
  }
  return best;
}

/** `taken` is null when there is no panel to measure. */
export function framingFor(width: number, height: number, taken: readonly ScreenRect[] | null): Framing {
  const aspect = width / Math.max(1, height);
  const room = taken && largestFreeRect(width, height, taken);
  if (!room) return { ...(width > height ? WITHOUT_ROOM.wide : WITHOUT_ROOM.tall), aspect };
  return {
    fx: (room.x + room.w / 2) / width,
    fy: (room.y + ROOM.lookAt * room.h) / height,
    frac: Math.min(ROOM.fill * room.w, ROOM.carAspect * room.h) / width,
    aspect,
  };
}

/** The rig reads this one record every frame. */
export class ResultShot implements CameraOverride {
  readonly pos = new Vector3();
  readonly look = LOOK_AT.clone();
  readonly both = true;
  readonly hard = true;
  fov = 34;
  shiftX = 0;
  shiftY = 0;
  near: number = LENS.nearM;
}

/**
 * Stands back until the car fits its room.
 * @param swayS how long the camera has been swaying
 * @param company 1 when a container stands beside the car, which then has to fit as well
 */
export function aimShot(shot: ResultShot, { fx, fy, frac, aspect }: Framing, swayS: number, company = 0): void {
  const azimuth = MathUtils.degToRad(SWAY.azimuthDeg + SWAY.swingDeg * Math.sin((2 * Math.PI * swayS) / SWAY.periodS));
  shot.fov = aspect < 1 ? LENS.tallFov : LENS.wideFov;
  const halfTangent = Math.tan(MathUtils.degToRad(shot.fov / 2)) * aspect;
  const seenM = MathUtils.lerp(LENS.subjectM, LENS.bothM, company) / Math.max(LENS.leastFrac, frac);
  const distance = clamp(seenM / (2 * halfTangent), STAND.nearestM, STAND.farthestM);
  const { look } = shot;
  look.lerpVectors(LOOK_AT, LOOK_AT_BOTH, company);
  shot.pos.set(
    look.x - Math.sin(azimuth) * distance,
    STAND.heightM + STAND.risePerM * distance,
    look.z + Math.cos(azimuth) * distance,
  );
  shot.near = Math.max(LENS.nearM, LENS.nearPerM * distance);
  shot.shiftX = 0.5 - fx;
  shot.shiftY = 0.5 - fy;
}
