/** The factory exhausts, and the diffuser that has to make room for whichever pipes the car has. */
import type { ExhaustOutlet } from '@/cars/build/builtCar';
import type { Outline } from '@/cars/catalogue/CarSpec';
import { OUTLET_INSET_M, rearOutlet, rearTips, SIDE_DIRECTION } from '@/cars/fittings/engine/exhaustOutlets';
import { evenly, type Vec3 } from '@/cars/fittings/shapes/solids';
import { TAIL } from '@/cars/geometry/SideProfile';
import { type BodyProbes, halfSpan, zOn } from '../BodyProbes';
import { BEHIND, DOWN, RIGHT, SIDES } from '../shapes/PartMesh';
import { extrudePlate, filletPolygon, filletRect } from '../shapes/partShapes';
import { copiesAt, patch } from '../shapes/surfacePatch';
import type { Finish, UniquePartBuilder } from '../UniquePartBuilder';
import { faceSurface, UNDER_PLATE_M } from './faceParts';

const RAMP = { footM: 0.004, thickM: 0.014, underCarM: 0.22, flatWithinM: 0.07, leastHalfM: 0.25 } as const;
const PANEL = { leastM: 0.03, thickM: 0.022, lipM: 0.018 } as const;
/** A fin's top is lowered until the face there lies within `reachM` of the fin's rear edge. */
const FIN = { thickM: 0.011, tipM: 0.035, reachM: 0.12, stepM: 0.01, fromPipeM: 0.035 } as const;
const UNDER_PIPES = { gapM: 0.02, leastM: 0.07 } as const;
const BETWEEN_PIPES = { gapM: 0.04, leastShare: 0.3 } as const;
const SIDE_EXIT_AHEAD_M = 0.22;
const QUAD = { widthShare: 0.27, gapM: 0.105, r: 0.042, upM: 0.14 } as const;
const EXITS_ELSEWHERE = ['hood', 'hoodmini', 'side'];

type Pipe = Pick<ExhaustOutlet, 'x' | 'y' | 'r' | 'sx'>;

/** Equal pipes in a row across the tail. */
export function pipesAt(kit: UniquePartBuilder, xs: readonly number[], pipe: Omit<Pipe, 'x'>): void {
  kit.pipes = xs.map((x) => rearOutlet(kit.build, { ...pipe, x }));
}

export function quadPipes(kit: UniquePartBuilder): void {
  const x = QUAD.widthShare * kit.body.width;
  const y = kit.build.spec.pipes.at(0)?.y ?? kit.body.clearance + QUAD.upM;
  pipesAt(kit, [-x - QUAD.gapM, -x, x, x + QUAD.gapM], { y, r: QUAD.r });
}

/** A pair that leaves ahead of the rear wheels. */
export function sidePipes(kit: UniquePartBuilder, y: number, r: number): void {
  const z = kit.build.measures.rearZ - kit.build.spec.wheelR - SIDE_EXIT_AHEAD_M;
  const [out, up, back] = SIDE_DIRECTION;
  const x = kit.body.side(y, z) - OUTLET_INSET_M.side;
  kit.pipes = SIDES.map((side) => ({ x: side * x, y, z, r, dir: [side * out, up, back] }));
}

function rearPipesFor({ pipes, build }: UniquePartBuilder): readonly Pipe[] {
  if (pipes) return pipes.filter(({ dir }) => !dir);
  return EXITS_ELSEWHERE.includes(build.look.exhaust) ? [] : rearTips(build).filter(({ side }) => !side);
}

const halfWidthOf = ({ r, sx = 1 }: Pipe) => r * sx;

export interface DiffuserKit {
  h: number;
  /** Its share of the tail's width. */
  frac: number;
  /** As shares of its half-width: 0 is one fin in the middle, any other a pair. */
  fins: readonly number[];
  out: number;
  /** How far the ramp climbs to its rear edge. */
  rise?: number;
  /** The diffuser keeps its height and lets the pipes through, instead of ducking under them. */
  cover?: boolean;
  finMat?: Finish;
  /** A painted strip along its top. */
  lip?: boolean;
}

/** A diffuser as measured on one tail. */
interface Ramp {
  y0: number;
  h: number;
  rise: number;
  half: number;
  /** The z of the face, and of the ramp's rear edge. */
  faceZ(x: number): number;
  edgeZ(x: number): number;
}

/** Under the pipes; or, where that would squash it flat, at its full height between them. */
function sizeAmongPipes(
  body: BodyProbes,
  wanted: Pick<Required<DiffuserKit>, 'h' | 'frac' | 'rise'>,
  pipes: readonly Pipe[],
) {
  if (pipes.length === 0) return wanted;
  const bottom = body.faceBottom(TAIL);
  const lowest = Math.min(...pipes.map(({ y, r }) => y - r));
  const h = Math.max(UNDER_PIPES.leastM, Math.min(wanted.h, lowest - bottom - RAMP.footM - UNDER_PIPES.gapM));
  if (h - wanted.rise > PANEL.leastM || body.busy(TAIL, 0, bottom + 0.035)) return { ...wanted, h };
  const room = Math.min(...pipes.map((pipe) => Math.abs(pipe.x) - halfWidthOf(pipe))) - BETWEEN_PIPES.gapM;
  const share = room / Math.max(0.1, halfSpan(body.contour(TAIL, bottom + 0.016)));
  const fits = room >= RAMP.leastHalfM && share >= BETWEEN_PIPES.leastShare;
  return fits ? { ...wanted, frac: Math.min(wanted.frac, share) } : { ...wanted, h };
}

function roomUnderPlate(body: BodyProbes): number {
  const plateBottom = (body.plateY(TAIL) ?? Infinity) - UNDER_PLATE_M;
  return Math.max(UNDER_PIPES.leastM, plateBottom - body.faceBottom(TAIL) - RAMP.footM);
}

function measureRamp(body: BodyProbes, { h, frac, rise }: ReturnType<typeof sizeAmongPipes>, out: number): Ramp {
  const y0 = body.faceBottom(TAIL) + RAMP.footM;
  const contour = body.contour(TAIL, y0 + 0.012);
  const flat = contour.find(([, z]) => contour[0][1] - z > RAMP.flatWithinM)?.[0] ?? halfSpan(contour);
  const above = [y0 + h / 2, y0 + h].map((y) => halfSpan(body.contour(TAIL, y)));
  const half = Math.max(RAMP.leastHalfM, frac * Math.min(flat, ...above));
  const faceZ = (x: number) => zOn(contour, x);
  return { y0, h, rise, half, faceZ, edgeZ: (x) => faceZ(x) + out * (1 - (x / half) ** 8) };
}

function addRamp(kit: UniquePartBuilder, { y0, rise, half, faceZ, edgeZ }: Ramp, mat: Finish): void {
  const xs = evenly(-half, half, kit.n(22, 8));
  const rows = [
    xs.map((x): Vec3 => [x, y0 + 0.012, faceZ(x) - RAMP.underCarM]),
    xs.map((x): Vec3 => [x, y0 + rise + RAMP.thickM, edgeZ(x)]),
    xs.map((x): Vec3 => [x, y0 + rise, edgeZ(x) + 0.004]),
    xs.map((x): Vec3 => [x, y0 - 0.002, faceZ(x) - RAMP.underCarM]),
  ];
  kit.mesh(mat).facets(rows, [[0, 1, 0.3], BEHIND, DOWN]);
  kit.mesh(mat).caps(rows, RIGHT);
}

function addPanel(kit: UniquePartBuilder, { y0, h, rise, half }: Ramp): void {
  if (h - rise <= PANEL.leastM) return;
  const up = (h - rise) / 2;
  // biome-ignore format: a drawing reads best with its points side by side
  const trapezoid: Outline = [[-half, -up], [half, -up], [0.96 * half, up], [-0.96 * half, up]];
  const surface = faceSurface(kit.body, TAIL, 0, y0 + rise + up);
  patch(kit.mesh('gloss'), filletPolygon(trapezoid, 0.025, kit.n(3, 1)), surface, PANEL.thickM, {
    rings: [0, 0.5, 0.9, 1],
  });
}

function addLipStrip(kit: UniquePartBuilder, { y0, h, half }: Ramp): void {
  const outline = filletRect(2.04 * half, 0.026, 0.012, kit.n(3, 1));
  patch(kit.mesh('paint*'), outline, faceSurface(kit.body, TAIL, 0, y0 + h + 0.014), PANEL.lipM);
}

function addFin(kit: UniquePartBuilder, { y0, h, rise, faceZ, edgeZ }: Ramp, x: number, mat: Finish): void {
  const edge = edgeZ(x) - 0.004;
  const rampTop = y0 + rise + RAMP.thickM;
  const tip = rampTop + FIN.tipM;
  const lowestTop = tip + 0.02;
  const inFace = (y: number) => kit.body.faceZ(TAIL, x, y) - 0.014;
  const outOfReach = (y: number) => inFace(y) < edge - FIN.reachM;
  let top = Math.max(lowestTop, y0 + h);
  while (top > lowestTop && outOfReach(top)) top = Math.max(lowestTop, top - FIN.stepM);
  if (outOfReach(top)) top = tip;
  const topZ = Math.min(inFace(top), edge - 0.03);
  const outline: Vec3[] = [
    [x, y0 + 0.004, faceZ(x) - 0.16],
    [x, rampTop - 0.002, edge],
    [x, tip, edge - 0.008],
    [x, top, topZ],
    [x, top, topZ - 0.06],
  ];
  extrudePlate(kit.mesh(mat), outline, RIGHT, FIN.thickM);
}

export function diffuserKit(kit: UniquePartBuilder, options: DiffuserKit): void {
  const { frac, fins, out, rise = 0.045, cover, finMat = 'carbon*' } = options;
  const h = Math.min(options.h, roomUnderPlate(kit.body));
  const pipes = rearPipesFor(kit);
  const ramp = measureRamp(kit.body, sizeAmongPipes(kit.body, { h, frac, rise }, cover ? [] : pipes), out);
  addRamp(kit, ramp, finMat);
  addPanel(kit, ramp);
  if (options.lip) addLipStrip(kit, ramp);
  for (const x of fins.flatMap((share) => copiesAt(share * ramp.half, share !== 0))) {
    const atPipe = pipes.some((pipe) => Math.abs(x - pipe.x) < halfWidthOf(pipe) + FIN.fromPipeM);
    if (!atPipe) addFin(kit, ramp, x, finMat);
  }
}
