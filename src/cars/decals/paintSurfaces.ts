/**
 * Where stickers and stripes may go on one built car, and where its painted skin lies there. In the body group's
 * frame; u is the station along the car, towards the nose, so z = −u.
 */
import { Color } from 'three';
import { luminance } from '@/base/cssColor';
import { clamp } from '@/base/maths';
import { AS_IS } from '@/cars/build/asIsModels';
import { type BuildContext, topAt } from '@/cars/build/buildContext';
import { cabinSpan } from '@/cars/catalogue/CarSpec';
import { colorEntry } from '@/cars/cosmetics/colorEntry';
import { PAINTS } from '@/cars/cosmetics/paints';
import { rearPlateCover } from '@/cars/fittings/numberPlates';
import { isHoodOpen } from '@/cars/fittings/shapes/hoodState';
import { NOSE, TAIL } from '@/cars/geometry/SideProfile';
import { paintOf } from '@/cars/look/carLook';
import { type BodySurfaceSampler, blendSurface, bodySurfaceSampler } from './bodySurfaceSampler';

const LIGHT_FROM_LUMINANCE = 0.45;
const ARCH_MARGIN_M = 0.05;
/** Nothing is laid closer than this above an arch's top. */
export const ARCH_CLEARANCE_M = 0.015;
/** A flank ends this far under the top of the hood, and is tested for an underside this far out. */
const FLANK = { underTopM: 0.04, outShare: 0.8 } as const;
/** The car's ends are measured at this height. */
const ENDS_Y = 0.6;
/** How far a kit may stand off the shell and still be painted over: a stripe runs on where a sticker would not. */
const KIT_REACH_M = { decals: { top: 0.03, back: 0.012 }, stripes: { top: 0.15, back: 0.15 } } as const;
/** What is laid on the tail dives this far behind the number plate, which often lies in a pocket below the skin. */
const BEHIND_PLATE_M = 0.04;
/** A line ends at separate fenders, and so never comes down to the dark sill, where nothing of it would be left. */
const SEPARATE_FENDERS = { standOffM: 0.03, overSillM: 0.08 } as const;
const HALF_SHARE = { hood: 0.36, roof: 0.336, deck: 0.34, back: 0.8 } as const;
const SHORTEST_M = { roof: 0.3, panel: 0.2 } as const;
const STRIPE_DETAIL = { high: 1, mid: 1.5, low: 2, micro: 1 } as const;
const WALK_STEP_M = 0.02;
/** A walk along the centre line ends at a slope steeper than this, or this far below its start. */
const WALKS = {
  hood: { slope: 0.6, dropM: 0.25 },
  roof: { slope: 0.3, dropM: 0.06 },
  deck: { slope: 0.9, dropM: 0.3 },
};
const SCREEN = { asIsM: 0.03, belowRoofM: 0.035, halvings: 40, topM: 0.015, baseM: 0.04, edgeM: 0.012 } as const;

/** Left, right, hood, top and back. */
export type DecalFace = 'l' | 'r' | 'h' | 't' | 'b';
export type Rect = [uMin: number, uMax: number, vMin: number, vMax: number];
type Band = [halfWidth: number, from: number, to: number];

interface Skin {
  halfWidth(y: number, z: number): number;
  /** Null above a hood that falls away, and under a tail that is drawn up. */
  sideX(side: number, y: number, z: number): number | null;
  /** With a margin; −∞ outside the arches. */
  archTop(z: number): number;
  /** Null over an open hood, too. */
  topY(x: number, z: number): number | null;
  backZ(x: number, y: number): number | null;
}

export interface DecalSurface extends Skin {
  /** The paint is light. */
  light: boolean;
  warm(faces: readonly DecalFace[]): Generator<void, void>;
  rects: Record<DecalFace, Rect>;
}

export interface StripeSurface extends Skin {
  /** The factor on a stripe's step length. */
  detail: number;
  warm(): Generator<void, void>;
  sideHit(side: number, y: number, z: number): boolean;
  glassY(x: number, z: number): number | null;
  side: Rect;
  hood: Band;
  roof: Band;
  deck?: Band;
  back: Band;
  /** The windscreen, between two stations. */
  glass?: { px0: number; px1: number; half(u: number): number };
}

function paintSampler({ body, finishes }: BuildContext): BodySurfaceSampler {
  return bodySurfaceSampler(body, (material) => [finishes.body, finishes.hood, finishes.roof].includes(material));
}

function isOnFlank({ entry: { shell, probeY } }: BuildContext, y: number, z: number): boolean {
  const underside = probeY.hit(FLANK.outShare * shell.halfWidth(y, z), z, 0, 1);
  return underside !== null && y >= underside && y <= shell.top(-z) - FLANK.underTopM;
}

function skinOf(build: BuildContext, sampler: BodySurfaceSampler, reach: { top: number; back: number }): Skin {
  const { spec, measures, entry, look } = build;
  const { halfWidth } = entry.shell;
  const plateAt = rearPlateCover(build);
  const openFromZ = isHoodOpen(look) ? -measures.cabinFront : -Infinity;
  return {
    halfWidth,
    sideX(side, y, z) {
      const painted = sampler.side(side, y, z);
      const x = blendSurface(side * halfWidth(y, z), painted, side);
      return x === painted || isOnFlank(build, y, z) ? x : null;
    },
    archTop(z) {
      for (const arch of measures.arches) {
        const heightSq = (arch.r + ARCH_MARGIN_M) ** 2 - (z - arch.z) ** 2;
        if (heightSq > 0) return spec.wheelR + Math.sqrt(heightSq);
      }
      return -Infinity;
    },
    topY: (x, z) => (z < openFromZ ? null : blendSurface(topAt(build, x, z), sampler.top(x, z), 1, reach.top)),
    backZ(x, y) {
      const z = blendSurface(entry.probeZ.hit(x, y, spec.length, -1), sampler.back(x, y), 1, reach.back);
      return z === null ? null : Math.min(z, (plateAt(x, y) ?? Infinity) - BEHIND_PLATE_M);
    },
  };
}

function flankHeights({ spec }: BuildContext): [bottom: number, top: number] {
  return [spec.clearance + 0.04, Math.min(...spec.cabin.map(([, y]) => y)) - 0.015];
}

function backRect({ spec, measures: { profile }, entry }: BuildContext): Rect {
  const half = HALF_SHARE.back * entry.shell.halfWidth(ENDS_Y, profile.rearZ(ENDS_Y) - 0.15);
  const lidY = profile.topY(profile.edgeX(ENDS_Y, TAIL) + 0.12);
  return [-half, half, spec.clearance + 0.15, Math.max(spec.clearance + 0.4, lidY - 0.05)];
}

function decalRects(build: BuildContext): DecalSurface['rects'] {
  const { width, cabinWidth, roof } = build.spec;
  const { profile, cabinFront } = build.measures;
  const [noseZ, tailZ] = [profile.frontZ(ENDS_Y) + 0.06, profile.rearZ(ENDS_Y) - 0.06];
  const hoodEnd = profile.edgeX(profile.topY(cabinFront + 0.3) - 0.04, NOSE);
  const [hoodHalf, roofHalf] = [HALF_SHARE.hood * width, HALF_SHARE.roof * width * cabinWidth];
  return {
    l: [noseZ, tailZ, ...flankHeights(build)],
    r: [-tailZ, -noseZ, ...flankHeights(build)],
    h: [-hoodHalf, hoodHalf, cabinFront + 0.1, Math.max(cabinFront + 0.3, hoodEnd - 0.12)],
    t: [-roofHalf, roofHalf, roof[0] + 0.1, Math.max(roof[0] + 0.3, roof[1] - 0.1)],
    b: backRect(build),
  };
}

export function decalSurfaceOf(build: BuildContext): DecalSurface {
  const sampler = paintSampler(build);
  const paint = new Color(colorEntry(PAINTS, paintOf(build.look, build.spec.fixedPaint)).hex);
  const axes = { l: 'x', r: 'x', h: 'y', t: 'y', b: 'z' } as const;
  return {
    ...skinOf(build, sampler, KIT_REACH_M.decals),
    light: luminance(paint) > LIGHT_FROM_LUMINANCE,
    warm: (faces) => sampler.warm(faces.map((face) => axes[face])),
    rects: decalRects(build),
  };
}

/** The last station on the way towards `limit` before the panel falls away. */
function walk(build: BuildContext, start: number, limit: number, panel: keyof typeof WALKS): number {
  const { slope, dropM } = WALKS[panel];
  const step = Math.sign(limit - start) * WALK_STEP_M;
  const startY = topAt(build, 0, -start);
  if (startY === null) return start;
  let [u, y] = [start, startY];
  for (let left = Math.floor(Math.abs(limit - start) / WALK_STEP_M); left > 0; left--) {
    const next = topAt(build, 0, -(u + step));
    if (next === null || Math.abs(next - y) > WALK_STEP_M * slope || startY - next > dropM) break;
    [u, y] = [u + step, next];
  }
  return u;
}

function roofBand(build: BuildContext): Band {
  const { roof, width, cabinWidth } = build.spec;
  const [rear, front] = roof;
  const middle = (rear + front) / 2;
  const from = clamp(walk(build, middle, rear - 0.3, 'roof') + 0.02, rear + 0.02, rear + 0.1);
  const to = clamp(walk(build, middle, front + 0.3, 'roof') - 0.02, front - 0.1, front - 0.02);
  return [HALF_SHARE.roof * width * cabinWidth, from, Math.max(from + SHORTEST_M.roof, to)];
}

function deckBand(build: BuildContext): Band | undefined {
  const { spec } = build;
  // The shell is closed over a pick-up's bed, and a stripe would hang in the air there.
  if (spec.bed) return undefined;
  const to = cabinSpan(spec).rear - 0.04;
  const from = walk(build, to - 0.02, -spec.length / 2 - 0.3, 'deck') + 0.03;
  return to - from > SHORTEST_M.panel ? [HALF_SHARE.deck * spec.width, from, to] : undefined;
}

function windscreenTop({ spec, entry: { shell } }: BuildContext): number {
  if (AS_IS.has(spec.id)) return shell.roofFront + SCREEN.asIsM;
  const edgeY = shell.top(shell.roofFront) - SCREEN.belowRoofM;
  let [above, below] = [shell.roofFront, shell.cabinMax];
  for (let halving = 0; halving < SCREEN.halvings; halving++) {
    const u = (above + below) / 2;
    if (shell.top(u) > edgeY) above = u;
    else below = u;
  }
  return (above + below) / 2;
}

function windscreenBand(build: BuildContext): StripeSurface['glass'] {
  const { shell } = build.entry;
  const [px0, px1] = [windscreenTop(build) + SCREEN.topM, shell.cabinMax - SCREEN.baseM];
  const half = (u: number) => {
    const { hasCabin, topHalf } = shell.slice(u);
    return hasCabin ? Math.max(0, topHalf - SCREEN.edgeM) : 0;
  };
  return px1 - px0 > SHORTEST_M.panel ? { px0, px1, half } : undefined;
}

export function stripeSurfaceOf(build: BuildContext): StripeSurface {
  const { spec, tier, entry } = build;
  const { profile, cabinFront } = build.measures;
  const sampler = paintSampler(build);
  const hoodEnd = walk(build, cabinFront + 0.07, spec.length / 2 + 0.3, 'hood') - 0.04;
  const [, backHalf, backBottom, backTop] = backRect(build);
  const [sideBottom, sideTop] = flankHeights(build);
  return {
    ...skinOf(build, sampler, KIT_REACH_M.stripes),
    detail: STRIPE_DETAIL[tier],
    warm: () => sampler.warm(['x', 'y', 'z']),
    sideHit(side, y, z) {
      const painted = sampler.side(side, y, z);
      const behindFender =
        spec.pods && Math.abs(painted ?? 0) > entry.shell.halfWidth(y, z) + SEPARATE_FENDERS.standOffM;
      return painted !== null && !behindFender;
    },
    glassY: (x, z) => topAt(build, x, z),
    side: [
      profile.edgeX(ENDS_Y, TAIL) + 0.06,
      profile.edgeX(ENDS_Y, NOSE) - 0.06,
      sideBottom + (spec.pods ? SEPARATE_FENDERS.overSillM : 0),
      sideTop,
    ],
    hood: [HALF_SHARE.hood * spec.width, cabinFront + 0.05, Math.max(cabinFront + 0.25, hoodEnd)],
    roof: roofBand(build),
    deck: deckBand(build),
    back: [backHalf, backBottom, Math.max(spec.clearance + 0.3, backTop - 0.08)],
    glass: windscreenBand(build),
  };
}
