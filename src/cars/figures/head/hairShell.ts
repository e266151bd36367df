/** Shells around the skull, of which hair, hats, hoods and masks are made. */
import { type BufferGeometry, type Color, Vector3 } from 'three';
import { surface } from '../figureShapes';
import type { HeadDraft } from './headDraft';
import { SKULL_TOP, type Skull } from './skull';

export type ByAngle = (angle: number) => number;

export const HALF_TURN = Math.PI;
const SHELL_CENTRE = new Vector3(0, 0.08, 0);
const LIP_CENTRE = new Vector3(0, 0.6, 0);
const DOME_ROWS = 5;
export const LIP_M = 0.0028;

/** 0 at the front, 1 at the back, for angles up to a full turn. */
export function backness(angle: number): number {
  return 1 - Math.abs(angle - HALF_TURN) / HALF_TURN;
}

/** How far an angle is from the front. */
export const degreesFromFront = (angle: number): number => 180 * backness(angle);

/** A line around the head that is alike on both sides, from its heights by degrees from the front. */
export function byAngle(...rows: (readonly [degrees: number, value: number])[]): ByAngle {
  return (angle) => {
    const degrees = degreesFromFront(angle);
    const next = rows.findIndex(([at]) => at >= degrees);
    if (next < 0) return rows[rows.length - 1][1];
    if (next === 0) return rows[0][1];
    const [[from, a], [to, b]] = [rows[next - 1], rows[next]];
    return a + ((b - a) * (degrees - from)) / (to - from);
  };
}

export const raised =
  (line: ByAngle, by: number): ByAngle =>
  (angle) =>
    line(angle) + by;

export interface Shell {
  /** Its lower line. */
  readonly edge: ByAngle;
  /** How far it stands off, by the share of its height. */
  readonly off: (angle: number, share: number) => number;
  /** Without an upper line it closes over the head. */
  readonly top?: ByAngle;
  readonly rows?: number;
  readonly sides?: number;
  readonly lip?: number;
  /** Below this height it hangs straight down. */
  readonly hang?: number;
  /** Where it is open. */
  readonly skip?: (angle: number, y: number) => boolean;
}

/** The rim that turns in toward the head, and the shell itself. */
function hairShell(skull: Skull, shell: Shell): BufferGeometry[] {
  const { edge, off, top, rows = 8, sides = 16, lip = LIP_M, hang = Number.NEGATIVE_INFINITY, skip } = shell;
  const angles = Array.from({ length: sides + 1 }, (_, side) => (2 * Math.PI * side) / sides);
  const topOf: ByAngle = top ?? ((angle) => Math.max(0.195, edge(angle) + 0.006));
  const around = (pointAt: (angle: number) => Vector3): Vector3[] => angles.map(pointAt);
  const point = (angle: number, y: number, away: number): Vector3 =>
    skull.point(angle, Math.max(y, hang), away).setY(y);
  const rim = around((angle) => point(angle, edge(angle) - 0.0025, Math.max(lip, 0.45 * off(angle, 0))));
  const wall = Array.from({ length: rows + 1 }, (_, row) =>
    around((angle) => {
      const share = row / rows;
      const y = edge(angle) + (topOf(angle) - edge(angle)) * share;
      return point(angle, y, off(angle, top ? share : 0.8 * share));
    }),
  );
  if (top) wall.push(around((angle) => skull.point(angle, top(angle) + 0.004, lip)));
  else
    for (let row = 1; row <= DOME_ROWS; row++) wall.push(around((angle) => domePoint(skull, shell, topOf, angle, row)));
  const sheet = (points: Vector3[][], centre: Vector3): BufferGeometry => {
    const keeps = (row: number, column: number): boolean => {
      const y = (points[row][column].y + points[row + 1][column + 1].y) / 2;
      return !skip?.((angles[column] + angles[column + 1]) / 2, y);
    };
    return surface(points, centre, { closed: true, keeps });
  };
  return [sheet([rim, wall[0]], LIP_CENTRE), sheet(wall, SHELL_CENTRE)];
}

function domePoint(skull: Skull, { off }: Shell, topOf: ByAngle, angle: number, row: number): Vector3 {
  const share = row / DOME_ROWS;
  const rise = (share * Math.PI) / 2;
  const from = topOf(angle);
  const away = off(angle, 0.8 + 0.2 * share);
  const { rx, rz, cz } = skull.ringAt(from);
  const y = from + (SKULL_TOP + away + 0.002 - from) * Math.sin(rise);
  const shrink = Math.cos(rise);
  return new Vector3((rx + away) * shrink * Math.sin(angle), y, cz - (rz + away) * shrink * Math.cos(angle));
}

export function wearShell({ draft, skull, head }: HeadDraft, colour: Color | number, shell: Shell): void {
  for (const piece of hairShell(skull, shell)) draft.wear(piece, colour, head);
}
