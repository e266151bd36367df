/**
 * One car while it is being built: what was asked for, the finished body to measure against, and what the steps have
 * added so far. Every step takes this context and nothing else, and places its pieces by asking the body where its
 * surface is, since an offset that suits one model floats or sinks on the next.
 *
 * The frame is the body's: x across, y up from the road, the nose towards −z. Records count stations towards the
 * nose, so z = −station.
 */
import { type BufferGeometry, Group, type Material, Mesh } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import type { BodyEntry } from '@/cars/body/bodyCache';
import type { BodyParts } from '@/cars/body/bodyRecord';
import type { SourceMap } from '@/cars/geometry/mergeGroup';
import { resolveParts } from '@/cars/geometry/sharing/partReferences';
import type { UniquePartState } from '@/cars/kits/uniqueParts';
import type { CarLook } from '@/cars/look/carLook';
import type { BuildOptions, ExhaustOutlet, MirrorGlass, WheelSpacer } from './builtCar';
import type { BodyPlan } from './plan/bodyPlan';
import { type CarFinishes, finishesOf } from './steps/carFinishes';

export const LOW_STANCE_DROP_M = 0.05;
const FLAT_SEARCH = { fromM: 0.15, stepM: 0.01, toleranceM: 0.03 } as const;
const ABOVE_ANY_CAR_M = 4;

/** The flat lens of the right one of a pair of lamps that stand on the body instead of lying in it. */
export interface ExtraLamp {
  x: number;
  y: number;
  z: number;
  w: number;
  h: number;
  round: boolean;
  front: boolean;
}

export interface BuildContext extends Readonly<BodyPlan> {
  /** With its `unica` slots resolved; `unique` names those that get a factory part. */
  readonly look: CarLook;
  readonly unique: UniquePartState | null;
  readonly options: BuildOptions;
  readonly lowStance: boolean;
  readonly finishes: CarFinishes;
  /** Shell, panels and probes. Shared with other builds: add to it only what holds for every look. */
  readonly entry: BodyEntry;
  /** The entry's panels as real geometry, and where each ends up in the merged car. */
  readonly parts: BodyParts;
  readonly mergedInto: SourceMap;

  /** What stands on the road: the wheels, and the body group. */
  readonly root: Group;
  /** What sinks with a low stance. Its meshes are merged by material at the end, so steps may add many small ones. */
  readonly body: Group;

  /** A lit lamp surface joins one of these, in `headMat` or `tailMat`, and is then switched with the rest. */
  headLights: Mesh[];
  tailLights: Mesh[];
  /** Known once the body group is merged. */
  paintMeshes: Mesh[];
  readonly wheels: Group[];
  readonly spacer: WheelSpacer;
  readonly pipes: ExhaustOutlet[];
  /** A factory exhaust's, in the body's frame: they stand in for the model's own when `pipes` is filled. */
  uniquePipes: ExhaustOutlet[] | null;
  readonly mirrors: MirrorGlass[];
  readonly extraLamps: ExtraLamp[];
  /** Gives back what the car shares with others and that is counted. */
  readonly borrowed: (() => void)[];
}

/** One stage of a build. A long one is a generator that yields often; there is a pause after each in any case. */
export type BuildStep = (build: BuildContext) => Iterable<void> | void;

export function openBuild(
  plan: BodyPlan,
  entry: BodyEntry,
  look: CarLook,
  options: BuildOptions,
  unique: UniquePartState | null = null,
): BuildContext {
  const lowStance = look.stance === 'low';
  const body = new Group();
  body.position.y = lowStance ? -LOW_STANCE_DROP_M : 0;
  return {
    ...plan,
    look,
    unique,
    options,
    lowStance,
    finishes: finishesOf(look, plan.spec),
    entry,
    parts: resolveParts(entry.parts),
    mergedInto: new Map(),
    root: new Group().add(body),
    body,
    headLights: [],
    tailLights: [],
    paintMeshes: [],
    wheels: [],
    spacer: { now: 0, max: 0, calipers: null },
    pipes: [],
    uniquePipes: null,
    mirrors: [],
    extraLamps: [],
    borrowed: [],
  };
}

/** Adds a piece to the body. Merging copies the geometry, so it may be a cached one. */
export function addMesh(build: BuildContext, geometry: BufferGeometry, material: Material, x = 0, y = 0, z = 0): Mesh {
  const mesh = new Mesh(geometry, material);
  mesh.position.set(x, y, z);
  build.body.add(mesh);
  return mesh;
}

function remembered({ entry }: BuildContext, key: string, measure: () => number): number {
  return getOrMake(entry.surfaceMemo, key, measure);
}

/** The z of the nose or the tail at (x, y); beside the body, that of the outline's end at this height. */
export function surfaceZ(build: BuildContext, front: boolean, x: number, y: number): number {
  return remembered(build, `${front ? 'front' : 'rear'} ${x.toFixed(5)} ${y.toFixed(5)}`, () => {
    const { profile } = build.measures;
    const inwards = front ? 1 : -1;
    const hit = build.entry.probeZ.hit(x, y, -inwards * build.spec.length, inwards);
    return hit ?? (front ? profile.frontZ(y) : profile.rearZ(y));
  });
}

/** The height of the body at (x, z); null beside it. */
export function topAt({ entry }: BuildContext, x: number, z: number): number | null {
  return entry.probeY.hit(x, z, ABOVE_ANY_CAR_M, -1);
}

/** The height of the body at (x, z); beside it, that of the outline. */
export function surfaceY(build: BuildContext, x: number, z: number): number {
  const measure = () => topAt(build, x, z) ?? build.measures.profile.topY(-z);
  return remembered(build, `top ${x.toFixed(4)} ${z.toFixed(4)}`, measure);
}

/** How far from the centre line the nose or the tail stays flat, within `tolerance`, at height y. */
export function flatHalfWidth(
  build: BuildContext,
  front: boolean,
  y: number,
  tolerance: number = FLAT_SEARCH.toleranceM,
): number {
  const centreZ = surfaceZ(build, front, 0, y);
  const half = build.spec.width / 2;
  for (let x: number = FLAT_SEARCH.fromM; x < half; x += FLAT_SEARCH.stepM) {
    if (Math.abs(surfaceZ(build, front, x, y) - centreZ) > tolerance) return x;
  }
  return half;
}

/** Where on an end of the car a piece goes. */
export interface FaceSpot {
  front: boolean;
  x: number;
  y: number;
  /** The piece leans with the surface over this height. */
  height: number;
  /** How far its centre stands out of the surface. */
  proud: number;
}

/** Adds a piece, modelled round its own centre, on the nose or the tail. */
export function placeOnSurface(
  build: BuildContext,
  geometry: BufferGeometry,
  material: Material,
  spot: FaceSpot,
): Mesh {
  const { front, x, y, height, proud } = spot;
  const mesh = addMesh(build, geometry, material, x, y, surfaceZ(build, front, x, y) + (front ? -proud : proud));
  const lean = surfaceZ(build, front, x, y + height / 2) - surfaceZ(build, front, x, y - height / 2);
  mesh.rotation.x = Math.atan2(lean, height);
  return mesh;
}
