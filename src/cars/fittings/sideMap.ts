/** The finished side of a body as handles, mirrors and strips see it: where it lies, and what to keep clear of. */
import { smoothstep } from '@/base/maths';
import { flareBand, sideSwells } from '@/cars/body/regions/sideRegions';
import { boundsOf } from '@/cars/body/regions/surfaceFields';
import type { BuildContext } from '@/cars/build/buildContext';
import type { CarSpec } from '@/cars/catalogue/CarSpec';

const FRAME_M = 0.02;

export interface SideArch {
  z: number;
  y: number;
  /** Radius over the flare, and of the opening itself. */
  r: number;
  open: number;
}

/** A rectangle on the side, from its rear lower corner to its front upper one, in stations and heights. */
type SideBlock = readonly [rear: number, bottom: number, front: number, top: number];

export interface SideMap {
  /** Of the right side, with its flares and creases. */
  x(y: number, z: number): number;
  arches: readonly SideArch[];
  blocks: readonly SideBlock[];
}

function blocksOf({ sideVents = [], sideIntake }: CarSpec): SideBlock[] {
  const blocks: SideBlock[] = sideVents.map(({ pts }) => {
    const { left, bottom, right, top } = boundsOf(pts);
    return [left, bottom, right, top];
  });
  if (sideIntake) {
    const [station, y, length, height] = sideIntake;
    blocks.push([station - length / 2, y - height / 2, station + length / 2, y + height / 2]);
  }
  return blocks.map(([rear, bottom, front, top]) => [rear - FRAME_M, bottom - FRAME_M, front + FRAME_M, top + FRAME_M]);
}

export function sideMapOf(build: BuildContext): SideMap {
  const { spec, measures, entry } = build;
  const swells = sideSwells(build);
  // Working out a cross-section is dear, and strips ask for the same spot several times over.
  const known = new Map<number, number>();
  const measure = (y: number, z: number) => {
    const point = { x: entry.shell.halfWidth(y, z), y, z, nx: 1, ny: 0, nz: 0 };
    return swells.reduce(
      (x, { field, relief }) =>
        x + (relief?.width ? relief.depth * (relief.along?.(z) ?? 1) * smoothstep(0, relief.width, field(point)) : 0),
      point.x,
    );
  };
  return {
    x(y, z) {
      const key = Math.round(z * 1e4) * 2 ** 15 + Math.round(y * 1e4);
      const x = known.get(key) ?? measure(y, z);
      known.set(key, x);
      return x;
    },
    arches: measures.arches.map(({ z, r }) => ({ z, y: spec.wheelR, r: r + flareBand(spec), open: r })),
    blocks: blocksOf(spec),
  };
}
