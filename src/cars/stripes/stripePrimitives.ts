/** What all stripe painters share: a layer's settings in metres, where a design goes on a surface, and plain shapes. */
import { Color } from 'three';
import { clamp, lerp } from '@/base/maths';
import { STRIPE_PARTS, type StripeLayer } from '@/cars/look/stripes';
import type { Coat, FaixasMesher } from './FaixasMesher';
import { between, direction, distance, onCircle, type Point, shifted } from './Polyline';
import type { PaintingSurface, PaintingSurfaces, SideSurface } from './paintingSurfaces';

const DEPTH_M = { first: 0.006, perLayer: 0.004, perLevel: 0.0018 } as const;
const STEPS = { size: 35, position: 34, outlineM: 0.005 } as const;
const GRID = { cellM: 0.04, mostCells: 64 } as const;
const DISC = { edgeM: 0.07, twoRingsFromM: 0.14 } as const;
const RING_LEAST_SIDES = 28;
export const TURN = 2 * Math.PI;

/** One layer while it is being painted. */
export class LayerPaint {
  /** From 0 to 1. */
  readonly size: number;
  /** The position twice: from 0 to 1, and from −1 to 1. */
  readonly along: number;
  readonly offset: number;
  readonly outlineM: number;
  readonly c1: Color;
  readonly c2: Color;

  constructor(
    readonly mesher: FaixasMesher,
    readonly layer: StripeLayer,
    readonly surfaces: PaintingSurfaces,
    /** Later layers lie higher. */
    private readonly order: number,
  ) {
    this.size = layer.w / STEPS.size;
    this.along = layer.p / STEPS.position;
    this.offset = 2 * this.along - 1;
    this.outlineM = layer.o * STEPS.outlineM;
    this.c1 = faixasColor(layer.c1);
    this.c2 = faixasColor(layer.c2);
  }

  /** Level 0 is for outlines, 1 for the shape itself, 2 and 3 for details on it. */
  coat(surface: PaintingSurface, level: number, colour: Coat['colour']): Coat {
    const depth = DEPTH_M.first + this.order * DEPTH_M.perLayer + level * DEPTH_M.perLevel;
    return { mesher: this.mesher, surface, depth, colour };
  }

  /** Draws a shape twice: grown by the outline in the second colour, if there is an outline, and then as it is. */
  outlined(surface: PaintingSurface, draw: (coat: Coat, grownM: number) => void): void {
    if (this.outlineM > 0) draw(this.coat(surface, 0, this.c2), this.outlineM);
    draw(this.coat(surface, 1, this.c1), 0);
  }
}

function faixasColor(hex: string): Color {
  return new Color(Number.parseInt(hex, 16));
}

export function layerSurfaces({ layer, surfaces }: LayerPaint): PaintingSurface[] {
  const { hood, roof, sides, back } = STRIPE_PARTS;
  const byPart: [number, PaintingSurface | undefined][] = [
    [hood, surfaces.hood],
    [roof, surfaces.roof],
    [back, surfaces.deck],
    [back, surfaces.back],
    [sides, surfaces.sideL],
    [sides, layer.mirror ? surfaces.sideR : undefined],
  ];
  return byPart.flatMap(([part, surface]) => (surface && layer.parts & part ? [surface] : []));
}

export function isSide(surface: PaintingSurface): surface is SideSurface {
  return surface.id === 'sideL' || surface.id === 'sideR';
}

/** Where one copy of a design goes. */
export interface Spot {
  surface: PaintingSurface;
  centre: Point;
  /** Below 1 where the design had to shrink to fit. */
  fit: number;
}

function centreOn(surface: PaintingSurface, extentM: number, offset: number): Spot {
  const [uMin, uMax, vMin, vMax] = surface.rect;
  const [halfU, halfV] = [(uMax - uMin) / 2, (vMax - vMin) / 2];
  const fit = Math.min(1, halfU / extentM, halfV / extentM);
  const u = clamp(uMin + halfU + offset * halfU, uMin + extentM * fit, uMax - extentM * fit);
  return { surface, centre: [u, vMin + halfV], fit };
}

/** One on each surface of the layer, and a mirrored twin where it stands more than `twinFromM` off the centre line. */
export function spotsOf(paint: LayerPaint, extentM: number, twinFromM: number): Spot[] {
  return layerSurfaces(paint).flatMap((surface) => {
    const spot = centreOn(surface, extentM, paint.offset);
    const [u, v] = spot.centre;
    const twinned = paint.layer.mirror && !isSide(surface) && Math.abs(u) > twinFromM * spot.fit;
    return twinned ? [spot, { ...spot, centre: [-u, v] }] : [spot];
  });
}

/** Leads from a design's own coordinates, x to the viewer's right and y up, to the surface's. */
export type Frame = (point: Point) => Point;

export function localFrame({ right, up }: PaintingSurface, [u, v]: Point, scale: number, flip = false): Frame {
  return ([x, y]) => [u + (flip ? -x : x) * scale * right, v + y * scale * up];
}

/** How many steps of about `stepM` cover a length at the car's level of detail. */
export function stepsOver({ mesher }: Coat, length: number, stepM: number, least: number, most: number): number {
  return clamp(Math.ceil(length / (stepM * mesher.coarseness)), least, most);
}

export function cellsOver(coat: Coat, lengthM: number, least = 1, most: number = GRID.mostCells): number {
  return stepsOver(coat, lengthM, GRID.cellM, least, most);
}

/** The corners go round: the start and the end of one edge, then the end and the start of the opposite one. */
export function quadPatch(coat: Coat, [a, b, c, d]: readonly Point[]): void {
  const nu = cellsOver(coat, Math.max(distance(a, b), distance(d, c)));
  const nv = cellsOver(coat, Math.max(distance(a, d), distance(b, c)));
  coat.mesher.patch(coat, nu, nv, (along, across) => between(between(a, b, along), between(d, c, along), across));
}

/** Over the surface's whole height; its far end lies `lean` further along u. */
export function bandPatch(coat: Coat, centre: number, half: number, lean = 0): void {
  const [, , vMin, vMax] = coat.surface.rect;
  // biome-ignore format: one edge a line
  quadPatch(coat, [
    [centre - half, vMin], [centre + half, vMin],
    [centre + half + lean, vMax], [centre - half + lean, vMax],
  ]);
}

/** For small blobs, which may show their corners. */
export function discPatch(coat: Coat, centre: Point, radius: number, leastSides = 8, mostSides = 16): void {
  const sides = stepsOver(coat, TURN * radius, DISC.edgeM, leastSides, mostSides);
  const rings = radius > DISC.twoRingsFromM ? 2 : 1;
  coat.mesher.patch(coat, sides, rings, (round, inwards) => onCircle(centre, radius * (1 - inwards), TURN * round));
}

/** A ring, or the part of one between two angles, fine enough to look round. */
export function ringPatch(coat: Coat, centre: Point, inner: number, outer: number, from = 0, to = TURN): void {
  const sides = cellsOver(coat, (to - from) * outer, Math.ceil((RING_LEAST_SIDES * (to - from)) / TURN));
  coat.mesher.patch(coat, sides, cellsOver(coat, outer - inner), (round, inwards) =>
    onCircle(centre, lerp(outer, inner, inwards), lerp(from, to, round)),
  );
}

/** `extension` lengthens the ribbon at both ends, or shortens it; `shear` slants them. */
export function ribbonAlong(coat: Coat, path: readonly Point[], half: number, extension = 0, shear = 0): void {
  const last = path.length - 1;
  if (last < 1) return;
  coat.mesher.patch(coat, last, 1, (along, across) => {
    const i = Math.round(along * last);
    const heading = direction(path[Math.max(i - 1, 0)], path[Math.min(i + 1, last)]);
    const side = 2 * across - 1;
    const beyondEnd = i === 0 ? -extension : i === last ? extension : 0;
    return shifted(path[i], heading, beyondEnd + side * shear, side * half);
  });
}
