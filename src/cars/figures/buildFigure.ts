/**
 * Builds a person from their look, standing: two meshes on a dozen bones, ready to be posed. They face −z, their left
 * is −x, and the soles are `FIGURE_HIP_M` below the root.
 */
import { type Bone, DoubleSide, Group, Skeleton } from 'three';
import type { DollLook } from './dollLook';
import { FigureDraft } from './FigureDraft';
import { addArm, addHips, addLeg, addShoe, addTorso, type Side } from './figureBody';
import { addHair } from './figureHair';
import { addFace } from './figureHead';
import { addOutfit } from './figureOutfits';
import { type Outfit, outfitOf } from './figureOutline';
import { limb } from './figureShapes';
import { rimLitMaterial } from './rimLit';
import { Skull } from './skull';

export interface FigureLeg {
  readonly hip: Bone;
  readonly knee: Bone;
  readonly foot: Bone;
}

export interface FigureArm {
  readonly shoulder: Bone;
  readonly elbow: Bone;
}

export interface FigureRig {
  readonly root: Group;
  /** For what moves the whole person but not their place, such as the bob of a walk. */
  readonly body: Group;
  readonly waist: Bone;
  readonly legL: FigureLeg;
  readonly legR: FigureLeg;
  readonly armL: FigureArm;
  readonly armR: FigureArm;
  /** The caller takes `root` out of the scene. */
  dispose(): void;
}

export const FIGURE_HIP_M = 0.815;
const BONE_M = { thigh: 0.36, shin: 0.36 } as const;
const HIP_X = { m: 0.088, f: 0.092 } as const;
const SHOULDER_X = { m: 0.2, f: 0.178 } as const;
const HEAD_SCALE = 1.12;
const SIDES = [-1, 1] as const;

/** In steps, for they take longer than a frame has to spare. */
export function* figureSteps(look: DollLook): Generator<void, FigureRig> {
  const outfit = outfitOf(look);
  const draft = new FigureDraft();
  const root = new Group();
  const body = new Group();
  root.add(body);
  const pelvis = draft.bone(body, [0, 0, 0]);
  addHips(draft, outfit, pelvis);
  const [legL, legR] = SIDES.map((side) => buildLeg(draft, outfit, side, pelvis));
  yield;
  const waist = draft.bone(pelvis, [0, 0.1, 0.02]);
  addTorso(draft, outfit, waist);
  addOutfit(draft, outfit, waist);
  yield;
  const [armL, armR] = SIDES.map((side) => buildArm(draft, outfit, side, waist));
  yield;
  yield* headSteps(draft, look, waist);
  const skin = rimLitMaterial({ color: look.skin, roughness: 0.72 }, { selfLight: 0.34, rim: 0.2 });
  const cloth = rimLitMaterial(
    { vertexColors: true, roughness: 0.78, side: DoubleSide },
    { selfLight: 0.32, rim: 0.2 },
  );
  const skeleton = new Skeleton(draft.bones);
  const meshes = draft.finish(skin, cloth, skeleton);
  root.add(...meshes);
  const dispose = (): void => {
    skeleton.dispose();
    for (const { geometry } of meshes) geometry.dispose();
    for (const material of [skin, cloth]) material.dispose();
  };
  return { root, body, waist, legL, legR, armL, armR, dispose };
}

function buildLeg(draft: FigureDraft, outfit: Outfit, side: Side, pelvis: Bone): FigureLeg {
  const hip = draft.bone(pelvis, [side * HIP_X[outfit.look.body], -0.015, -0.02]);
  const knee = draft.bone(hip, [0, -BONE_M.thigh, 0]);
  const foot = draft.bone(knee, [0, -BONE_M.shin, 0]);
  addLeg(draft, outfit, hip, knee);
  addShoe(draft, outfit, foot);
  return { hip, knee, foot };
}

function buildArm(draft: FigureDraft, outfit: Outfit, side: Side, waist: Bone): FigureArm {
  const shoulder = draft.bone(waist, [side * SHOULDER_X[outfit.look.body], 0.368, 0]);
  const elbow = draft.bone(shoulder, [0, -outfit.upperArm.length, 0]);
  addArm(draft, outfit, side, shoulder, elbow);
  return { shoulder, elbow };
}

function* headSteps(draft: FigureDraft, look: DollLook, waist: Bone): Generator<void> {
  const skull = new Skull(look.body);
  const neck = draft.spot(waist, [0, 0.46, -0.004]);
  const head = draft.spot(neck, [0, 0.075, -0.012], [0, 0, 0], [HEAD_SCALE, HEAD_SCALE, HEAD_SCALE]);
  draft.skin(limb(0.16, 0.04, 0.05), neck, [0, 0.072, 0]);
  addFace(draft, look, skull, head);
  yield;
  addHair(draft, look, skull, head);
  yield;
}
