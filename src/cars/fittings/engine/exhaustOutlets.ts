/**
 * Where the exhaust leaves the car, so that a pipe neither floats behind the bumper nor vanishes inside it. The
 * exhaust effect draws the pipes themselves, and their flames. Heights are the body's until the list is handed over.
 */
import { Box3, type Mesh } from 'three';
import { AS_IS } from '@/cars/build/asIsModels';
import type { BuildContext } from '@/cars/build/buildContext';
import type { ExhaustOutlet } from '@/cars/build/builtCar';
import type { ExhaustTip } from '@/cars/catalogue/CarSpec';
import { addFacePiece, faceOf, onBothSides, probeOver } from '@/cars/fittings/shapes/placing';
import { evenly, type Vec3 } from '@/cars/fittings/shapes/solids';
import { TAIL } from '@/cars/geometry/SideProfile';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { CAR_MATS } from '@/cars/paint/carMaterials';

/** An outlet starts this far inside the bodywork, from which its pipe then just emerges. */
export const OUTLET_INSET_M = { rear: 0.1, side: 0.12 } as const;
export const SIDE_DIRECTION: Vec3 = [0.96, 0.1, 0.26];
/** The name of the rear number plate's holder. */
export const REAR_PLATE = 'rearPlate';
const LOWEST_PROBE_M = 0.1;
const USUAL_HEIGHT_M = 0.22;
const SPREAD = { widthShare: 0.3, cornerFallbackM: 0.15, fromCornerM: 0.14 } as const;
/** The panel round each pair of the `quad` exhaust. It runs back to the floor of a diffuser, or it would hang in there. */
const QUAD_SURROUND = { size: [0.34, 0.15, 0.1], proudM: -0.025 } as const;
/** The pipe ends `tipM` behind its outlet, and should stand out of the bodywork by no less and no more than these. */
const FIT = { tipM: 0.14, leastOutM: 0.015, mostOutM: 0.07, meantOutM: 0.3, buriedM: 0.08, cutWithinM: 0.09 } as const;
/** A buried outlet tries lower places, in steps of this share of its radius. */
const DUCK = { tries: 6, stepShare: 0.1, gainM: 0.02 } as const;

type Tip = ExhaustTip & { sx?: number };

/** The garage's rear exhausts as (x, radius, stretch), given how far out the outer pipes may stand. */
// biome-ignore format: one exhaust a line
const REAR_EXHAUSTS = new Map<string, (spread: number, width: number) => [x: number, r: number, sx?: number][]>([
  ['dual', (spread) => [[-spread, 0.06], [spread, 0.06]]],
  ['center', () => [[-0.075, 0.065], [0.075, 0.065]]],
  ['oval', (spread) => [[-spread, 0.052, 1.7], [spread, 0.052, 1.7]]],
  ['big', (_, width) => [[0.27 * width, 0.1]]],
  ['quad', (spread) => [[-spread - 0.07, 0.048], [0.07 - spread, 0.048], [spread - 0.07, 0.048], [spread + 0.07, 0.048]]],
]);

/** Records an outlet that points up or sideways, and its mirror image. */
export function addOutletPair({ pipes, body }: BuildContext, [x, y, z]: Vec3, r: number, [out, up, back]: Vec3): void {
  for (const side of [-1, 1]) pipes.push({ x: side * x, y: y + body.position.y, z, r, dir: [side * out, up, back] });
}

/** The tips of the look's rear exhaust, or the model's own. */
export function rearTips(build: BuildContext): readonly Tip[] {
  const { pipes, clearance, width } = build.spec;
  const layout = REAR_EXHAUSTS.get(build.look.exhaust);
  if (!layout) return pipes;
  const y = pipes.length > 0 ? pipes.reduce((sum, pipe) => sum + pipe.y, 0) / pipes.length : clearance + USUAL_HEIGHT_M;
  const face = faceOf(build, TAIL);
  const corner = evenly(0.2, width / 2, 36).find((x) => face(0, y) - face(x, y) > SPREAD.cornerFallbackM) ?? width / 2;
  const spread = Math.min(SPREAD.widthShare * width, corner - SPREAD.fromCornerM);
  return layout(spread, width).map(([x, r, sx]) => (sx ? { x, y, r, sx } : { x, y, r }));
}

/** Pipes in the middle go under a plate that they would cover. */
function clearOfPlate({ body, look }: BuildContext, tip: Tip): Tip {
  const plate = look.exhaust === 'center' ? body.getObjectByName(REAR_PLATE) : undefined;
  if (!plate || tip.y > plate.position.y) return tip;
  return { ...tip, y: Math.min(tip.y, plate.position.y - plate.scale.y / 2 - tip.r) };
}

export function rearOutlet(build: BuildContext, { x, y, r, sx }: Tip): ExhaustOutlet {
  const bodywork = faceOf(build, TAIL)(x, Math.max(y, build.spec.clearance + LOWEST_PROBE_M));
  return { x, y, z: bodywork - OUTLET_INSET_M.rear, r, ...(sx && { sx }) };
}

/** The opaque pieces that have been hung on the tail, each with its box in the body's frame. */
function tailFittings({ body, measures }: BuildContext): Map<Mesh, Box3> {
  const fittings = new Map<Mesh, Box3>();
  body.updateWorldMatrix(true, true);
  for (const mesh of meshesUnder(body)) {
    if (!mesh.visible || mesh.name.startsWith('shell:') || Array.isArray(mesh.material) || mesh.material.transparent)
      continue;
    const box = new Box3().setFromObject(mesh).translate(body.position.clone().negate());
    if (box.max.z > measures.rearZ + measures.arches[1].r) fittings.set(mesh, box);
  }
  return fittings;
}

function overlaps({ min, max }: Box3, { x, y, r, sx = 1 }: ExhaustOutlet, margin: number): boolean {
  const half = r * sx + margin;
  return max.x > x - half && min.x < x + half && max.y > y - 1.7 * r && min.y < y + r + margin;
}

/** Answers the rearmost z of body and fittings over the outlet's disc, with its centre at a height. */
function* obstructionOf(
  build: BuildContext,
  outlet: ExhaustOutlet,
  near: readonly Mesh[],
): Generator<void, (y: number) => number> {
  const { spec, entry } = build;
  const { x, r, sx = 1 } = outlet;
  const fittings = yield* probeOver(build, near);
  const grid = evenly(-0.9, 0.9, Math.max(4, Math.ceil((1.8 * r) / 0.014)));
  const disc = grid.flatMap((u) => grid.filter((v) => u * u + v * v <= 0.85).map((v) => [x + u * r * sx, v * r]));
  return (centreY) => {
    const zs = disc.flatMap(([atX, up]) => [
      entry.probeZ.hit(atX, Math.max(centreY + up, spec.clearance + 0.02), spec.length, -1) ?? 0,
      fittings.hit(atX, centreY + up, spec.length, -1) ?? 0,
    ]);
    // A pipe that hangs free under a drawn-up tail still ends at the bumper above it.
    return Math.max(...zs, outlet.z + OUTLET_INSET_M.rear - FIT.leastOutM);
  };
}

/** Hangs the outlet just under the body's lower edge, or lets it pass cleanly through the bodywork above that. */
function againstLowerEdge(
  build: BuildContext,
  outlet: ExhaustOutlet,
  bodyworkZ: number,
  highestY: number,
): ExhaustOutlet {
  const { spec, entry } = build;
  const { x, y, z, r } = outlet;
  const free = !AS_IS.has(spec.id);
  const edge = entry.probeY.hit(x, z - 0.12, 0, 1) ?? 0;
  if (y + r < edge - 0.03) return { ...outlet, y: edge - 0.7 * r };
  const under = edge - r - 0.004;
  if (free && y < edge && y + r > edge - 0.002 && under > 0.45 * spec.clearance) return { ...outlet, y: under };
  if (z + FIT.tipM - bodyworkZ >= FIT.cutWithinM) return outlet;
  const lip = entry.probeY.hit(x, bodyworkZ - 0.03, 0, 1) ?? 0;
  const raised = free && y - r < lip + 0.006 ? Math.min(highestY, lip + 0.008 + r) : y;
  return { ...outlet, y: raised, cut: bodyworkZ - z };
}

function* fitOutlet(build: BuildContext, outlet: ExhaustOutlet, near: readonly Mesh[]): Generator<void, ExhaustOutlet> {
  const obstruction = yield* obstructionOf(build, outlet, near);
  yield;
  let { y, z } = outlet;
  let bodyworkZ = obstruction(y);
  for (let step = 1; step <= DUCK.tries && bodyworkZ - OUTLET_INSET_M.rear - z > FIT.buriedM; step++) {
    const lower = outlet.y - step * DUCK.stepShare * outlet.r;
    if (lower - outlet.r < build.spec.clearance / 2) break;
    yield;
    const there = obstruction(lower);
    if (there < bodyworkZ - DUCK.gainM) [y, bodyworkZ] = [lower, there];
  }
  const standsOut = z + FIT.tipM - bodyworkZ;
  if (standsOut < FIT.leastOutM || (standsOut > FIT.mostOutM && standsOut < FIT.meantOutM))
    z = bodyworkZ - OUTLET_INSET_M.rear;
  return againstLowerEdge(build, { ...outlet, y, z }, bodyworkZ, outlet.y);
}

function surroundQuadPipes(build: BuildContext, outlets: readonly ExhaustOutlet[]): void {
  const [inner, outer] = outlets.slice(2);
  const at = [(inner.x + outer.x) / 2, inner.y, QUAD_SURROUND.proudM] as const;
  onBothSides(addFacePiece(build, faceOf(build, TAIL), CAR_MATS.trimGloss, QUAD_SURROUND.size, at));
}

/** Takes the fins of a diffuser away where a pipe would run through them. */
function removeFinsAt(outlets: readonly ExhaustOutlet[], fittings: Map<Mesh, Box3>): void {
  for (const [mesh, box] of fittings) {
    if (!mesh.userData.rearFin || !outlets.some((outlet) => overlaps(box, outlet, 0.015))) continue;
    mesh.removeFromParent();
    fittings.delete(mesh);
  }
}

export function* addExhaustOutlets(build: BuildContext): Generator<void, void> {
  const { spec, look, entry, pipes, uniquePipes, body } = build;
  // An exhaust through the hood or the sides has taken the place of the rear one.
  if (pipes.length > 0) return;
  const tips = uniquePipes ? [] : rearTips(build).map((tip) => clearOfPlate(build, tip));
  for (const { x: station, y, r } of tips.filter(({ side }) => side)) {
    addOutletPair(build, [entry.shell.halfWidth(y, -station) - OUTLET_INSET_M.side, y, -station], r, SIDE_DIRECTION);
  }
  for (const pipe of uniquePipes ?? []) if (pipe.dir) pipes.push({ ...pipe, y: pipe.y + body.position.y });
  const outlets =
    uniquePipes?.filter(({ dir }) => !dir) ?? tips.filter(({ side }) => !side).map((tip) => rearOutlet(build, tip));
  if (look.exhaust === 'quad') surroundQuadPipes(build, outlets);
  yield;
  const fittings = tailFittings(build);
  if (!AS_IS.has(spec.id)) removeFinsAt(outlets, fittings);
  for (const outlet of outlets) {
    yield;
    const near = [...fittings].filter(([, box]) => overlaps(box, outlet, 0)).map(([mesh]) => mesh);
    const fitted = yield* fitOutlet(build, outlet, near);
    pipes.push({ ...fitted, y: fitted.y + body.position.y });
  }
}
