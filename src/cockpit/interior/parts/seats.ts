/** The bucket seats in front. Their backs are shortened until they fit under the roof. */
import { Group, type Matrix4, Vector3 } from 'three';
import { lerp, smoothstep } from '@/base/maths';
import { curvePoints, gridSurface, type SeamLine } from '../../cabinShapes';
import type { InteriorContext } from '../interiorContext';
import { addPiece, UP } from './pieces';

/** By which the backs lean to the rear. */
export const RECLINE = 0.36;
const [COS, SIN] = [Math.cos(RECLINE), Math.sin(RECLINE)];
/** Of the back, behind the hip. */
const BACK_Z = 0.07;
/** Along the back, from its foot to the top of the headrest. */
const BACK = { from: 0.02, to: 0.82 } as const;
/** More of them where the headrest rounds off, or it would end in a point. The seams stop below. */
const CROWN = [0.785, 0.8, 0.81, 0.816] as const;
const FIT = { step: 0.02, least: 0.7, roofGapM: 0.03 } as const;
const CUSHION_POINTS = 33;
const BACK_POINTS = 41;

export interface SeatBack {
  /** Of its height. */
  readonly scale: number;
  halfWidthAt(e: number): number;
  /** How far the bolsters stand forward. */
  wingAt(e: number): number;
  /** In the cabin's frame: at height `e` and depth `o` of the back of the seat at `x`, moved across by `dx`. */
  pointAt(x: number, dx: number, e: number, o: number): Vector3;
}

const roundingAt = (e: number) => (e > 0.66 ? 1 - ((e - 0.66) / 0.16) ** 4 : 1);

function fitUnderRoof({ layout }: InteriorContext): number {
  const { hip, topY, rearZ } = layout;
  const fits = (scale: number): boolean => {
    for (let e = 0.4; e < 0.821; e += 0.04) {
      for (const o of [-0.03, 0.06 * Math.max(0.2, roundingAt(e))]) {
        const y = hip.y + e * scale * COS - o * SIN;
        const z = hip.z + BACK_Z + e * scale * SIN + o * COS;
        if (y > topY(z) - FIT.roofGapM || z > rearZ + 0.02) return false;
      }
    }
    return true;
  };
  for (let scale = 1; scale > FIT.least; scale -= FIT.step) if (fits(scale)) return scale;
  return FIT.least;
}

export function seatBackOf(cabin: InteriorContext): SeatBack {
  const { hip } = cabin.layout;
  const { seatHalf } = cabin.widths;
  const scale = fitUnderRoof(cabin);
  return {
    scale,
    halfWidthAt(e) {
      const along = (e - BACK.from) / (BACK.to - BACK.from);
      const neck = Math.exp(-(((e - 0.62) / 0.045) ** 2));
      const narrowing = 0.56 + 0.44 * (e > 0.56 ? (1 - neck) * 0.62 : 1);
      return (seatHalf + 0.015 * Math.sin(Math.PI * along)) * narrowing * Math.max(0.15, roundingAt(e));
    },
    wingAt: (e) => 0.07 * smoothstep(0.04, 0.12, e) * (1 - smoothstep(0.42, 0.56, e)) * Math.max(0, roundingAt(e)),
    pointAt: (x, dx, e, o) =>
      new Vector3(x + dx, hip.y + e * scale * COS - o * SIN, hip.z + BACK_Z + e * scale * SIN + o * COS),
  };
}

export function* buildSeat(cabin: InteriorContext, back: SeatBack, x: number): Generator<void, void> {
  const seat = new Group();
  seat.position.copy(cabin.layout.hip).setX(x);
  seat.updateMatrix();
  cabin.inner.add(seat);
  addCushion(cabin, seat);
  yield;
  addBack(cabin, seat, back);
  yield;
}

/** Columns `from` to `to` of every row; a part that runs past the last column goes on at the first. */
function part(rows: readonly Vector3[][], from: number, to: number): Vector3[][] {
  return rows.map((row) => Array.from({ length: to - from + 1 }, (_, i) => row[(from + i) % row.length]));
}

/** A seam along one column, in the cabin's frame. */
function seamOf(rows: readonly Vector3[][], column: number, toCabin: Matrix4, normal: Vector3): SeamLine {
  return {
    pts: rows.map((row) => row[column % row.length].clone().applyMatrix4(toCabin)),
    nrm: normal.clone().transformDirection(toCabin),
  };
}

function addCushion({ counts, widths, palette, seams }: InteriorContext, seat: Group): void {
  const w = widths.seatHalf;
  const rows = Array.from({ length: counts.seat }, (_, j) => {
    const t = j / (counts.seat - 1);
    const drop = 0.05 * smoothstep(0.82, 1, t) + 0.03;
    const bolster = 0.065 * (1 - 0.5 * smoothstep(0.7, 1, t));
    const half = [
      [w, -0.08],
      [w + 0.006, -0.02],
      [w - 0.012, bolster],
      [w - 0.06, bolster + 0.005],
      [w - 0.1, 0.012],
    ];
    const left = half.map(([x, y]) => [-x, y]);
    const section = [...left, [0, -0.004], ...half.reverse()];
    const z = lerp(0.05, -0.45, t);
    return curvePoints(
      section.map(([x, y]) => new Vector3(x, y - drop, z)),
      CUSHION_POINTS,
    );
  });
  addPiece(seat, gridSurface(part(rows, 0, 11)), palette.leather);
  addPiece(seat, gridSurface(part(rows, 11, 21)), palette.insert);
  addPiece(seat, gridSurface(part(rows, 21, 32)), palette.leather);
  seams.push(seamOf(rows, 11, seat.matrix, UP), seamOf(rows, 21, seat.matrix, UP));
}

function addBack({ counts, palette, seams }: InteriorContext, seat: Group, shape: SeatBack): void {
  const back = new Group();
  back.position.z = BACK_Z;
  back.rotation.x = RECLINE;
  back.scale.y = shape.scale;
  seat.add(back);
  const count = Math.round(1.4 * counts.seat);
  const evenly = Array.from({ length: count }, (_, j) => lerp(BACK.from, BACK.to, j / (count - 1)));
  const heights = [...evenly, ...CROWN].sort((a, b) => a - b);
  const rows = heights.map((e) => {
    const [w, wing, thick] = [shape.halfWidthAt(e), shape.wingAt(e), 0.05 * Math.max(0.2, roundingAt(e))];
    const half = [
      [0.42 * w, -0.026],
      [0.62 * w, -0.03 - 0.4 * wing],
      [0.86 * w, -0.04 - wing],
      [w, -0.02 - 0.8 * wing],
      [0.98 * w, 0.6 * thick],
      [0.7 * w, thick],
    ];
    const left = half.map(([x, z]) => [-x, z]);
    const section = [[0, -0.02], ...left, [0, 1.1 * thick], ...half.reverse()];
    return curvePoints(
      section.map(([x, z]) => new Vector3(x, e, z)),
      BACK_POINTS,
      true,
    );
  });
  // The last row closes the headrest.
  const top = rows[heights.length - 1];
  const middle = top.reduce((sum, point) => sum.add(point), new Vector3()).divideScalar(top.length);
  rows.push(top.map(() => middle));
  addPiece(back, gridSurface(part(rows, 35, 47)), palette.insert);
  addPiece(back, gridSurface(part(rows, 6, 14)), palette.leather);
  addPiece(back, gridSurface(part(rows, 14, 27)), palette.shell);
  addPiece(back, gridSurface(part(rows, 27, 35)), palette.leather);
  back.updateMatrix();
  const toCabin = seat.matrix.clone().multiply(back.matrix);
  const forward = new Vector3(0, 0, -1);
  const sewn = rows.slice(0, heights.indexOf(CROWN[0]));
  seams.push(seamOf(sewn, 35, toCabin, forward), seamOf(sewn, 6, toCabin, forward));
}
