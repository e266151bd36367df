/**
 * Hands out traffic and police models. Each body is built once, as a template; a car is a clone that shares its
 * geometry and nearly all its materials. Nothing here disposes a car: whoever asks for one pools it.
 */
import { type Group, Matrix4, type Mesh, type Object3D, type Sprite } from 'three';
import { getOrMake } from '@/base/collections/getOrMake';
import { forkHash } from '@/base/hashes';
import { runSync } from '@/base/loading/slicedJobs';
import { compactGroup } from '@/cars/geometry/compactGeometry';
import { simplifierReady, simplifyGeometry } from '@/cars/geometry/meshSimplifier';
import { type LampReflection, TAIL_RED } from '@/cars/geometry/shapes/plateAndReflection';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { plainPaintMat } from '@/cars/paint/carMaterials';
import { brakeGlowMat, brakeMat, tailGlowMat, tailMat } from '@/cars/paint/lampMaterials';
import { shareWorldMatrix, updateWorldMatrices } from '@/render/worldMatrices';
import { applyTrafficShade } from './fogThinning';
import type { Siren } from './policeSiren';
import { profileCarSteps } from './profileCar';
import { type TrafficMarks, type TrafficTemplate, trafficMarks } from './trafficAssembly';
import { paintSlotMat } from './trafficMaterials';
import { type ProfileKind, VAN_VARIANTS } from './trafficProfiles';
import { buildTruck } from './truckModel';

type Body = ProfileKind | 'truck';
/** "sport" is built as a sedan. */
export type TrafficModelKind = Body | 'sport';

export interface TrafficCar {
  /** Move and turn this. The matrices of everything under it are frozen. */
  group: Group;
  /** May be given any other paint. */
  paintMeshes: Mesh[];
  /** The tail lenses, near and far, and their halo; `setBrakeLamps` switches them. */
  tailLights: Mesh[];
  glow: Mesh;
  /** Has a material of its own, so that it can brighten for one car. */
  reflection: LampReflection;
  length: number;
  width: number;
  /** Turn signals and their halos, hidden until the owner shows them. */
  blinkL: Mesh[];
  blinkR: Mesh[];
  /** Police cars only. */
  siren: Siren | null;
  near: Group;
  far: Group;
  farTail: Mesh;
  /** The far level of detail is showing. */
  farOn: boolean;
  /** Which van; 0 for every other kind. */
  variant: number;
}

const POLICE_PAINT = 0x121316;
/** The tail lamps' reflection. It brightens by colour: by opacity, each braking car would need a batch of its own. */
const REFLECTION = { opacity: 0.45, color: TAIL_RED, braking: TAIL_RED.clone().multiplyScalar(2) } as const;
const NEAR_SIMPLIFY = { maxErr: 0.004, normalW: 0.3 } as const;
/** The people carrier is twice as common as the panel van or the pickup. */
const VAN_ODDS = [0, 1, 1, 2] as const;

const IDENTITY = new Matrix4();

const templates = new Map<string, TrafficTemplate & { simplified: boolean }>();
const byGroup = new WeakMap<Object3D, TrafficCar>();

/** The van body for a serial number or a seed; the same on every device. */
export function vanVariant(seed: number): number {
  return VAN_ODDS[forkHash(seed) & 3];
}

/** The first object that carries a mark; the mark decides its type. */
function findMarked<Marked extends Object3D>(root: Object3D, mark: keyof TrafficMarks): Marked {
  let found: Object3D | undefined;
  root.traverse((object) => {
    if (trafficMarks(object)[mark]) found ??= object;
  });
  if (!found) throw new Error(`A traffic model lacks its "${mark}" part`);
  return found as Marked;
}

function simplifyNearLod(group: Group): void {
  for (const mesh of meshesUnder(findMarked(group, 'lodNear'))) {
    mesh.geometry = simplifyGeometry(mesh.geometry, NEAR_SIMPLIFY);
    mesh.geometry.computeBoundingSphere();
  }
}

/** Builds the template of a body, unless there is one, in steps that each fit between two frames of the menu. */
export function* templateSteps(body: Body, variant: number): Generator<void, TrafficTemplate> {
  const key = variant > 0 ? `${body}:${variant}` : body;
  let template = templates.get(key);
  if (!template) {
    const built =
      body === 'truck'
        ? buildTruck()
        : yield* profileCarSteps(body, body === 'van' ? VAN_VARIANTS[variant] : undefined);
    runSync(compactGroup(built.group, 0));
    // A car that could not wait may have brought its own meanwhile.
    template = getOrMake(templates, key, () => ({ ...built, simplified: false }));
    yield;
  }
  // The simplifier may arrive after the first cars; those keep their finer geometry.
  if (!template.simplified && simplifierReady()) {
    template.simplified = true;
    simplifyNearLod(template.group);
  }
  return template;
}

function ownGlow(group: Group, mark: keyof TrafficMarks): Sprite {
  const sprite = findMarked<Sprite>(group, mark);
  sprite.material = sprite.material.clone();
  return sprite;
}

function sirenOf(group: Group): Siren {
  return {
    red: findMarked(group, 'sirenRed'),
    blue: findMarked(group, 'sirenBlue'),
    glowRed: ownGlow(group, 'glowRed'),
    glowBlue: ownGlow(group, 'glowBlue'),
  };
}

/** Only the root ever moves, and the hidden level of detail should cost nothing until it shows. */
function freezeMatrices(root: Group): void {
  root.traverse((object) => {
    object.updateMatrix();
    object.matrixAutoUpdate = object === root;
    const { parent, children, matrix } = object;
    if (parent && children.length === 0 && matrix.equals(IDENTITY)) shareWorldMatrix(object, parent);
  });
  root.updateMatrixWorld = (force) => updateWorldMatrices(root, force);
}

/** Police cars ignore the paint, and all but vans the variant. The first car of a body takes some milliseconds. */
export function makeTrafficCar(kind: TrafficModelKind, paint: number, vanBody = 0): TrafficCar {
  const variant = kind === 'van' ? vanBody % VAN_VARIANTS.length : 0;
  const template = runSync(templateSteps(kind === 'sport' ? 'sedan' : kind, variant));
  const group = template.group.clone();
  const meshes = meshesUnder(group);
  const car: TrafficCar = {
    group,
    paintMeshes: meshes.filter((mesh) => mesh.material === paintSlotMat),
    tailLights: meshes.filter((mesh) => trafficMarks(mesh).tail),
    glow: findMarked(group, 'glow'),
    reflection: findMarked(group, 'reflect'),
    length: template.length,
    width: template.width,
    blinkL: meshes.filter((mesh) => trafficMarks(mesh).blink === -1),
    blinkR: meshes.filter((mesh) => trafficMarks(mesh).blink === 1),
    siren: kind === 'police' ? sirenOf(group) : null,
    near: findMarked(group, 'lodNear'),
    far: findMarked(group, 'lodFar'),
    farTail: findMarked(group, 'farTail'),
    farOn: false,
    variant,
  };
  for (const mesh of car.paintMeshes) mesh.material = plainPaintMat(kind === 'police' ? POLICE_PAINT : paint);
  car.reflection.material = car.reflection.material.clone();
  car.reflection.material.opacity = REFLECTION.opacity;
  freezeMatrices(group);
  applyTrafficShade(car);
  byGroup.set(group, car);
  return car;
}

/** The car that an object in the scene is the group of, if it is one. */
export function trafficCarOf(group: Object3D): TrafficCar | undefined {
  return byGroup.get(group);
}

export function setBrakeLamps(car: TrafficCar, braking: boolean): void {
  for (const lens of car.tailLights) lens.material = braking ? brakeMat : tailMat;
  car.glow.material = braking ? brakeGlowMat : tailGlowMat;
  car.reflection.material.color.copy(braking ? REFLECTION.braking : REFLECTION.color);
}
