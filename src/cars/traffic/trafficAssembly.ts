/**
 * What all traffic models share: their lights and shadow, the merge that makes them cheap to draw, and the near and
 * far levels of detail. The parts that the game changes on each car are found again on a clone by their marks.
 */
import {
  type BufferGeometry,
  Group,
  type Material,
  type Mesh,
  MeshStandardMaterial,
  type Object3D,
  PlaneGeometry,
} from 'three';
import { mergeGroupByMaterialNow } from '@/cars/geometry/mergeGroup';
import { joinShapes } from '@/cars/geometry/shapes/joinShapes';
import type { Corner } from '@/cars/geometry/shapes/orientedGeometry';
import { addLampReflection } from '@/cars/geometry/shapes/plateAndReflection';
import { meshesUnder } from '@/cars/geometry/vertexBuffers';
import { CAR_MATS } from '@/cars/paint/carMaterials';
import { blinkerGlowMat, blinkerMat, tailGlowMat, tailMat } from '@/cars/paint/lampMaterials';
import { addBox, addPart, placedBox, SIDES, type Size } from './partPlacing';
import { shadowMat } from './trafficMaterials';

export interface TrafficMarks {
  /** A tail lamp, near or far, which brightens under braking. */
  tail?: boolean;
  /** The halo around the tail lamps. */
  glow?: boolean;
  /** Their reflection on the road. */
  reflect?: boolean;
  /** A turn signal or its halo: -1 left, 1 right. */
  blink?: number;
  sirenRed?: boolean;
  sirenBlue?: boolean;
  /** The sprites that glow around the light bar. */
  glowRed?: boolean;
  glowBlue?: boolean;
  lodNear?: boolean;
  lodFar?: boolean;
  farTail?: boolean;
}

/** The model that all cars of one body are cloned from. */
export interface TrafficTemplate {
  group: Group;
  length: number;
  width: number;
}

export type FarPart = readonly [BufferGeometry, Material];

/** The tail lamps of the far model. A box at x = 0 stands once, any other on both sides. */
export interface FarTail {
  y: number;
  z: number;
  boxes: readonly (readonly [x: number, dy: number, w: number, h: number])[];
}

export const LENS_DEPTH = 0.04;
const MIN_CHROME_METALNESS = 0.85;
const DARK_TRIMS = ['trimMatte', 'trimGloss', 'grille', 'lensHousing', 'rubber', 'sidewall', 'disc', 'carbon'] as const;

export function trafficMarks(object: Object3D): TrafficMarks {
  return object.userData;
}

/** Special meshes change from car to car, so they are never merged and show at both levels of detail. */
function isSpecialMesh(mesh: Object3D): boolean {
  const { tail, glow, reflect, blink, sirenRed, sirenBlue } = trafficMarks(mesh);
  return Boolean(tail || glow || reflect || blink || sirenRed || sirenBlue);
}

/** The dark frame behind a lens of this size. */
export function addLampHousing(group: Group, w: number, h: number, [x, y, z]: Corner): void {
  addBox(group, CAR_MATS.lensHousing, [w + 0.06, h + 0.05, 0.03], [x, y, z - 0.012 * Math.sign(z)]);
}

function hideAsBlinker(mesh: Mesh, side: number): void {
  mesh.visible = false;
  trafficMarks(mesh).blink = side;
}

function addBlinkerGlow(group: Group, side: number, [x, y, z]: Corner, size: number): void {
  hideAsBlinker(addPart(group, blinkerGlowMat, new PlaneGeometry(size, 0.7 * size), [side * x, y, z + 0.1]), side);
}

/** The left and right turn signal of one end, unlit; with a `glowSize`, a halo for each. */
export function addBlinkers(group: Group, size: Size, at: Corner, glowSize = 0): void {
  const [x, y, z] = at;
  for (const side of SIDES) {
    hideAsBlinker(addBox(group, blinkerMat, size, [side * x, y, z + 0.02 * Math.sign(z)]), side);
    if (glowSize > 0) addBlinkerGlow(group, side, at, glowSize);
  }
}

/** The red haze behind a vehicle of this width, and the streaks that reach back on the road from `rearZ`. */
export function addTailGlow(group: Group, width: number, y: number, rearZ: number): void {
  trafficMarks(addPart(group, tailGlowMat, new PlaneGeometry(1.9 * width, 1.1), [0, y, rearZ + 0.12])).glow = true;
  trafficMarks(addLampReflection(group, 0.9 * width, rearZ)).reflect = true;
}

export function addBlobShadow(group: Group, width: number, length: number): void {
  addPart(group, shadowMat, new PlaneGeometry(width, length).rotateX(-Math.PI / 2), [0, 0.02, 0]).renderOrder = -1;
}

function liteMaterial(material: Mesh['material']): Mesh['material'] {
  if (material === CAR_MATS.glass) return CAR_MATS.glassLite;
  if (DARK_TRIMS.some((name) => CAR_MATS[name] === material)) return CAR_MATS.darkLite;
  const isChrome = material instanceof MeshStandardMaterial && material.metalness >= MIN_CHROME_METALNESS;
  return isChrome ? CAR_MATS.metalLite : material;
}

/** Swaps the trim for three cheap materials and merges the model by material; the tail lenses become one mesh. */
export function liteAndMerge(group: Group): void {
  for (const mesh of meshesUnder(group)) if (!isSpecialMesh(mesh)) mesh.material = liteMaterial(mesh.material);
  const tails = mergeGroupByMaterialNow(group, isSpecialMesh).get(tailMat);
  if (tails) trafficMarks(tails).tail = true;
}

/** Moves the merged model into the near level, and adds the hidden far level made of `farParts`. */
export function addTrafficLod(group: Group, farParts: readonly FarPart[], tail: FarTail): void {
  const near = new Group();
  trafficMarks(near).lodNear = true;
  near.add(...meshesUnder(group).filter((mesh) => !isSpecialMesh(mesh) && mesh.material !== shadowMat));

  const far = new Group();
  trafficMarks(far).lodFar = true;
  far.visible = false;
  for (const [shape, material] of farParts) addPart(far, material, joinShapes([shape]));
  const lenses = tail.boxes.flatMap(([x, dy, w, h]) =>
    (x === 0 ? [0] : [-x, x]).map((centre) => placedBox([w, h, LENS_DEPTH], [centre, dy, 0])),
  );
  const farTail = trafficMarks(addPart(far, tailMat, joinShapes(lenses), [0, tail.y, tail.z + 0.03]));
  farTail.tail = true;
  farTail.farTail = true;
  group.add(near, far);
}
