/** The body as a painter sees it: a few flat rectangles, each of which knows where its points lie on the car. */
import { Vector3 } from 'three';
import { lerp } from '@/base/maths';
import { ARCH_CLEARANCE_M, type Rect, type StripeSurface } from '@/cars/decals/paintSurfaces';
import { type Point, Polyline } from './Polyline';

export interface PaintingSurface {
  id: 'hood' | 'roof' | 'deck' | 'back' | 'sideL' | 'sideR' | 'glass';
  rect: Rect;
  /** Which way a design's right and up run along u and v, so that it reads the right way round from outside. */
  right: number;
  up: number;
  /** Roughly away from the car. */
  normal: Vector3;
  /** Null where the car has no skin. */
  at(u: number, v: number): Vector3 | null;
}

/** u is the station and v the height. */
export interface SideSurface extends PaintingSurface {
  /** The top of the wheel arch; −∞ between the arches. */
  arch(u: number): number;
  hit(u: number, v: number): boolean;
}

/** v runs down the windscreen from its top edge. */
export interface GlassSurface extends PaintingSurface {
  halfAt(v: number): number;
}

export interface PaintingSurfaces {
  hood?: PaintingSurface;
  roof?: PaintingSurface;
  deck?: PaintingSurface;
  back: PaintingSurface;
  sideL: SideSurface;
  sideR: SideSurface;
  glass?: GlassSurface;
}

const SHORTEST_M = 0.15;
const GLASS = { steps: 24, leastSamples: 5, leastHalfM: 0.2, measuredDownM: 0.2 } as const;
/** Where a line stands over the flank's top to get round an arch, it is laid down to this much lower. */
const TRIM = { lowestM: 0.08, stepM: 0.01 } as const;
const UPWARDS = new Vector3(0, 1, 0);

function topSurface(id: 'hood' | 'roof' | 'deck', body: StripeSurface): PaintingSurface | undefined {
  const [half, from, to] = body[id] ?? [0, 0, 0];
  if (to - from < SHORTEST_M) return undefined;
  const at = (u: number, v: number) => {
    const y = body.topY(u, -v);
    return y === null ? null : new Vector3(u, y, -v);
  };
  return { id, rect: [-half, half, from, to], right: 1, up: 1, normal: UPWARDS, at };
}

function backSurface(body: StripeSurface): PaintingSurface {
  const [half, bottom, top] = body.back;
  const at = (u: number, v: number) => {
    const z = body.backZ(u, v);
    return z === null ? null : new Vector3(u, v, z);
  };
  return { id: 'back', rect: [-half, half, bottom, top], right: 1, up: 1, normal: new Vector3(0, 0, 1), at };
}

function sideSurface(side: -1 | 1, body: StripeSurface): SideSurface {
  const arch = (u: number) => body.archTop(-u);
  const clearsArch = (u: number, v: number) => v >= arch(u) + ARCH_CLEARANCE_M;
  return {
    id: side < 0 ? 'sideL' : 'sideR',
    rect: body.side,
    right: side,
    up: 1,
    normal: new Vector3(side, 0, 0),
    at(u, v) {
      for (let y = v; y > v - TRIM.lowestM && clearsArch(u, y); y -= TRIM.stepM) {
        const x = body.sideX(side, y, -u);
        if (x !== null) return new Vector3(x, y, -u);
      }
      return null;
    },
    arch,
    hit: (u, v) => clearsArch(u, v) && body.sideHit(side, v, -u),
  };
}

function glassSurface({ glass, glassY }: StripeSurface): GlassSurface | undefined {
  if (!glass) return undefined;
  const centreLine: Point[] = [];
  for (let step = 0; step <= GLASS.steps; step++) {
    const station = lerp(glass.px0, glass.px1, step / GLASS.steps);
    const y = glassY(0, -station);
    if (y === null) break;
    centreLine.push([station, y]);
  }
  if (centreLine.length < GLASS.leastSamples) return undefined;
  const line = new Polyline(centreLine);
  if (line.length <= SHORTEST_M) return undefined;

  const stationAt = (v: number) => line.at(v).point[0];
  const halfAt = (v: number) => glass.half(stationAt(v));
  const half = Math.max(GLASS.leastHalfM, Math.min(halfAt(0), halfAt(GLASS.measuredDownM)));
  const at = (u: number, v: number) => {
    const z = -stationAt(v);
    const y = Math.abs(u) > halfAt(v) ? null : glassY(u, z);
    return y === null ? null : new Vector3(u, y, z);
  };
  return { id: 'glass', rect: [-half, half, 0, line.length], right: -1, up: -1, normal: UPWARDS, at, halfAt };
}

export function paintingSurfaces(body: StripeSurface): PaintingSurfaces {
  return {
    hood: topSurface('hood', body),
    roof: topSurface('roof', body),
    deck: topSurface('deck', body),
    back: backSurface(body),
    sideL: sideSurface(-1, body),
    sideR: sideSurface(1, body),
    glass: glassSurface(body),
  };
}
